// Notices and questions in the game's own look. Screens ask for them like this:
//
//     hr = QueryDialogEsCreate(m_dialog, &task, YesOrCancel({.text = u"是否決定要這麼做？"}), m_answer);
//
// The dialog is over when the slot is empty again. S_FALSE says that the player has switched this one off: no dialog
// comes, the slot stays empty, and the answer stays as it was.
//
// The Inter forms hold the whole game and show its last picture behind themselves; E_ROOT_PENDING while another modal
// screen is about to open.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>

#include "base/Geometry.h"
#include "base/Result.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskInfo.h"
#include "userinterface/UIFControl.h"

/// How the lines stand: as a block in the middle, or each by itself.
enum class MessageLines : std::uint8_t { Block = 0, AlsoBlock = 1, Centred = 2, Right = 3, Spread = 4 };

struct SMessageDialogParam {
    std::u16string_view text;
    MessageLines lines = MessageLines::Block;
    std::uint32_t confirm = Confirm::Always;  ///< Below Confirm::Count the dialog offers to be switched off.
    std::uint32_t movePriority = 0;
    std::uint32_t drawPriority = 0;
    bool silent = false;  ///< It opens without its sound.
};

/// The answer is 0 when the player cancelled, else the button's number from the left, from 1 on.
struct SQueryDialogParam {
    std::u16string_view text;
    std::uint32_t buttonCount = 2;                ///< 1 to 4.
    std::array<std::u16string_view, 4> labels{};  ///< Empty ones say "是", "否", "取消" and "重試".
    std::uint32_t defaultButton = 0;              ///< From 1 on; 0 for none.
    bool canCancel = false;
    std::uint32_t confirm = Confirm::Always;  ///< Below Confirm::Count the dialog offers to be switched off.
    std::uint32_t movePriority = 0;
    std::uint32_t drawPriority = 0;
    bool silent = false;                  ///< It opens without its sound.
    std::optional<POINT> cursorReturn{};  ///< Where the cursor goes after an answer by mouse; else where it was.
    GsUIF::OwnerToken owner = 0;          ///< Of an opener who has one; see CControl::AcquireOwner.
};

inline constexpr std::int32_t AnswerYes = 1;
inline constexpr std::uint32_t CancelButton = 2;
/// A question of "是" and "取消", unless it has other labels. Escape and the right mouse button cancel it. It begins on
/// "取消": where nothing is lost, let AnswerYes be the default button.
SQueryDialogParam YesOrCancel(SQueryDialogParam query);

/// `byMouse` receives whether the player closed the dialog with the mouse; it may be null.
HRESULT MessageDialogEsCreate(TaskSlot& slot, CTaskInfo* parent, const SMessageDialogParam& message,
                              bool* byMouse = nullptr);
HRESULT MessageDialogInterCreate(const SMessageDialogParam& message, bool* byMouse = nullptr);

/// The answer must live as long as the dialog.
HRESULT QueryDialogEsCreate(TaskSlot& slot, CTaskInfo* parent, const SQueryDialogParam& query, std::int32_t& answer,
                            bool* byMouse = nullptr);
HRESULT QueryDialogInterCreate(const SQueryDialogParam& query, std::int32_t& answer, bool* byMouse = nullptr);
/// Becomes true with the answer, before the dialog has closed. False for null.
bool QueryDialogIsAnswered(const CTaskInfo* dialog);
