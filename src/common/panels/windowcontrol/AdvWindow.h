// The message window: text that appears little by little, the speaker's name and face, all in the look of a skin. The
// story has one, and a battle has one of its own. Everybody holds it as a task:
//
//     AdvWindowCreate(m_window, &task, {.movePriority = 10, .drawPriority = ..., .pack = &pack});
//     AdvWindowSetSkinByName(m_window, u"Normal");
//     AdvWindowSetPlacement(m_window, position, SIZE{-1, -1});  // as large as the skin says
//     AdvWindowSetText(m_window, {.records = pack.text.GetRecords(), .startsWithName = true});
//     AdvWindowShow(m_window, true);
//     ... until AdvWindowIsTextComplete(m_window)
//
// A null task gives E_INVALIDARG, or false, unless something else is said.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "base/Geometry.h"
#include "base/Result.h"
#include "tasksystem/TaskInfo.h"
#include "textcontrol/AdvText.h"
#include "windowcontrol/SkinInfo.h"

class CAdvTextInfoPack;
class CVTexture;

struct SAdvWindowCreateParams {
    std::uint32_t movePriority = 0;
    std::uint32_t drawPriority = 0;
    std::uint32_t textureEdge = 1024;    ///< Of the skin's texture; the skins' pictures must be as large.
    GsUIF::CControl* control = nullptr;  ///< For the links in texts; null for none.
    std::uint16_t itemId = 0;            ///< Of the item that holds the links.
    std::uint32_t maxLines = 4;
    const CAdvTextInfoPack* pack = nullptr;  ///< The page that the window shows. Must outlive the window.
    std::uint32_t faceEdge = 0;              ///< Of the largest face; 0 for a window without faces.
};

/// With startsWithName, record 0 is the speaker's name; startRecord and the buffers count from the record after it.
struct SAdvWindowPage {
    std::span<const std::string> records;
    bool startsWithName = false;
    std::uint32_t startRecord = 0;
    std::uint32_t startOffset = 0;  ///< Bytes.
    TextFeedMode feedMode = TextFeedMode::Characters;
    const CTextFontInfoBuffer* fonts = nullptr;
    const CTextRubyInfoBuffer* ruby = nullptr;
    const CTextHyperlinkInfoBuffer* hyperlinks = nullptr;
    const CTextIndentInfoBuffer* indents = nullptr;
    const CTextCharDefColorInfoBuffer* defaultColors = nullptr;
};

/// It starts hidden and without a skin. An existing window in the slot stays as it is.
HRESULT AdvWindowCreate(TaskSlot& slot, CTaskInfo* parent, const SAdvWindowCreateParams& params);

/// E_FAIL for a skin that isn't there. Position and size stay.
HRESULT AdvWindowSetSkinByName(CTaskInfo* window, std::u16string_view skin);
/// Null without a skin.
const AdvWindow::CSkinInfo* AdvWindowGetSkinInfo(const CTaskInfo* window);
/// Of the message window's text. E_FAIL without a skin.
HRESULT AdvWindowGetFontFace(const CTaskInfo* window, std::int32_t& face);
HRESULT AdvWindowGetNameFontFace(const CTaskInfo* window, std::int32_t& face);
/// What the wait icon draws in this state, and from which texture. E_NOT_INITIALISED without a skin.
HRESULT AdvWindowGetSkinImage(const CTaskInfo* window, bool shown, WaitIconState state, SWaitIconImage& image,
                              std::shared_ptr<const CVTexture>& texture);

/// What is left out stays. A size with a negative side means the skin's own.
HRESULT AdvWindowSetPlacement(CTaskInfo* window, std::optional<POINT> position, std::optional<SIZE> size);
HRESULT AdvWindowGetPlacement(const CTaskInfo* window, POINT& position, SIZE& size);

// With `animate` it fades, unless the player has switched that off.
HRESULT AdvWindowShow(CTaskInfo* window, bool animate);
HRESULT AdvWindowHide(CTaskInfo* window, bool animate);
bool AdvWindowIsShown(const CTaskInfo* window);
bool AdvWindowIsMoving(const CTaskInfo* window);
/// Jumps to the end of the fade. S_FALSE when none was running.
HRESULT AdvWindowStopMotion(CTaskInfo* window);

HRESULT AdvWindowSetText(CTaskInfo* window, const SAdvWindowPage& page);
HRESULT AdvWindowClearText(CTaskInfo* window);
/// The next text starts on an empty page.
HRESULT AdvWindowRequestClear(CTaskInfo* window);
/// Shows the pack's page anew, all of its text at once. S_OK without a window.
HRESULT AdvWindowRefreshText(CTaskInfo* window);
/// Also true before there was any text.
bool AdvWindowIsTextComplete(const CTaskInfo* window);
HRESULT AdvWindowFinishText(CTaskInfo* window);
HRESULT AdvWindowGetCharCount(const CTaskInfo* window, std::size_t& count);
/// Of the last character.
HRESULT AdvWindowGetTextBounds(CTaskInfo* window, RECT& bounds);

/// See AdvTextCreateCharEffect; 0 for none.
HRESULT AdvWindowSetCharEffect(CTaskInfo* window, std::uint32_t effect);
/// After settings of the text have changed.
HRESULT AdvWindowRestyle(CTaskInfo* window);
/// Text without decoration, quick to make, while texts fly by.
HRESULT AdvWindowSetPlain(CTaskInfo* window, bool plain);
/// The number of a face picture, or 0 for none. A face that can't be loaded is not shown.
HRESULT AdvWindowSetFace(CTaskInfo* window, std::uint32_t face);

/// Null without a window.
const CAdvTextInfoPack* AdvWindowGetInfoPack(const CTaskInfo* window);
/// Lets the page's voices fade out. S_OK without a window.
HRESULT AdvWindowStopVoices(const CTaskInfo* window);

// The video memory can be given up while the window isn't shown.
HRESULT AdvWindowSaveTextures(CTaskInfo* window);
HRESULT AdvWindowRestoreTextures(CTaskInfo* window);
