// The text of a message window: a page that appears little by little.
//
//     m_text.Init(TheGraphics, {.maxLines = 4, .glyphs = &m_glyphs, .getLineStyle = ..., .getCharStyle = ...});
//     m_text.SetSize(800, 600);
//     m_text.SetText({.records = pack.text.GetRecords(), .charWait = 20, .ruby = &pack.lineRuby});
//     ... and in each frame:
//     m_text.Update(elapsed);
//     m_text.Draw();
#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "textcontrol/TextField.h"
#include "textcontrol/TextFieldCharEffect.h"

class CTextCharDefColorInfoBuffer;
class CTextFontInfoBuffer;
class CTextHyperlinkInfoBuffer;
class CTextIndentInfoBuffer;
class CTextRubyInfoBuffer;

/// How a window's text looks, asked for with each text.
struct SAdvTextLineStyle {
    std::uint32_t face = DefaultTextFace;
    std::int16_t size = 24;
    std::uint16_t rubySize = 12;
    std::uint16_t weight = 0;
    std::int16_t charSpace = 0;
    std::int16_t lineSpace = 0;
    std::uint32_t placement = 0;  ///< TextPlacement::Start to Spread; 0 leaves it to SetDrawFlags.
    COLORREF textColor = White;
    COLORREF shadowColor = Black;
    std::uint8_t quality = 5;
    bool isDecorated = true;  ///< With shadow and outline.
};

/// What font changes within a text can switch to.
struct SAdvTextAltStyle {
    std::int16_t size = 24;
    COLORREF color = White;
};

enum class TextFeedMode : std::uint8_t {
    Characters = 0,
    Page = 1,     ///< All at once.
    Columns = 2,  ///< All lines at once, each character by character.
};

struct SAdvTextParam {
    std::uint32_t maxLines = 0;
    GsUIF::CControl* control = nullptr;
    GsUIF::CItem* parent = nullptr;
    std::uint16_t itemId = 0;
    CTextFieldCharTextureBuffer* glyphs = nullptr;  ///< Must outlive the text.
    std::function<HRESULT(SAdvTextAltStyle&, SAdvTextLineStyle&)> getLineStyle;
    std::function<HRESULT(STextCharStyle&, const SAdvTextAltStyle&, const SAdvTextLineStyle&)> getCharStyle;
    CTextField::ColorResolver getColor;
};

/// A page, or what joins it: everything from this place on is added to the text.
struct SAdvTextPage {
    std::span<const std::string> records;  ///< Code page 950, a line each.
    std::uint32_t startRecord = 0;
    std::uint32_t startOffset = 0;  ///< Bytes.
    std::uint32_t charWait = 0;     ///< Ms; with 0 the text is there at once.
    const CTextFontInfoBuffer* fonts = nullptr;
    const CTextRubyInfoBuffer* ruby = nullptr;
    const CTextHyperlinkInfoBuffer* hyperlinks = nullptr;
    const CTextIndentInfoBuffer* indents = nullptr;
    const CTextCharDefColorInfoBuffer* defaultColors = nullptr;
};

/// 1 to 3: trembling, 4 to 6: popping up, each stronger than the one before. Null for others.
std::unique_ptr<CTextFieldCharaEffect> AdvTextCreateCharEffect(std::uint32_t number);

class CAdvText {
public:
    static constexpr std::uint32_t MaxAlpha = 256;

    CAdvText() = default;
    ~CAdvText() { Release(); }
    CAdvText(const CAdvText&) = delete;
    CAdvText& operator=(const CAdvText&) = delete;

    HRESULT Init(CGraphics& graphics, const SAdvTextParam& param);
    void Release();

    void SetPosition(std::int32_t x, std::int32_t y) { m_field.SetPosition(x, y); }  ///< Moves the text with it.
    HRESULT SetSize(std::int32_t width, std::int32_t height) { return m_field.SetSize(width, height); }
    void SetAlpha(std::uint32_t alpha) { m_alpha = std::min(alpha, MaxAlpha); }
    HRESULT SetDrawFlags(std::uint32_t placement);  ///< TextPlacement bits beside the default ones.
    HRESULT SetFeedMode(TextFeedMode mode);
    HRESULT SetCharEffect(std::uint32_t number);  ///< See AdvTextCreateCharEffect; 0 for none.

    /// For a new page.
    void Clear();
    /// What doesn't fit is logged and left out.
    HRESULT SetText(const SAdvTextPage& page);
    /// Of the text that is appearing, or that appeared last, line ends included.
    std::size_t GetCharCount() const { return m_charCount; }

    HRESULT Update(std::uint32_t elapsed);
    HRESULT Draw();
    bool IsFeeding() const { return m_state == State::Feeding; }
    HRESULT FinishFeed();  ///< S_FALSE when nothing was feeding.

    /// Without shadow, outline and grey: quick to make while texts fly by. Counts from the next text or Restyle on.
    void SetPlain(bool plain) { m_plainWanted = plain; }
    bool IsPlainApplied() const { return m_plainApplied; }
    /// Asks for the styles again, after settings have changed.
    HRESULT Restyle(bool update);

    /// Does nothing for a text without a control.
    void SetLinksEnabled(bool enable);
    HRESULT GetLastCharScreenRect(RECT& rect);

private:
    enum class State : std::uint8_t { Idle, Feeding, Complete };
    static constexpr std::uint32_t AllColumns = 0xFFFFFFFF;

    struct SStyles {
        SAdvTextAltStyle alternate;
        SAdvTextLineStyle line;
        STextCharStyle character{.flags = 0};
    };
    HRESULT GetStyles(SStyles& styles);

    HRESULT AppendRecords(const SAdvTextPage& page, const SStyles& styles);
    HRESULT ApplyInfoBuffers(const SAdvTextPage& page, const SStyles& styles, std::uint16_t startColumn);
    HRESULT FitGlyphs();
    HRESULT MeasureLines();
    void StepFeed(std::uint32_t elapsed);
    /// False at the end of the page.
    bool StepCharacter();
    bool StepColumn();

    SAdvTextParam m_param;
    CTextField m_field;
    std::uint32_t m_placement = TextPlacement::Default;
    std::uint32_t m_alpha = MaxAlpha;
    TextFeedMode m_feedMode = TextFeedMode::Characters;
    bool m_plainWanted = false;
    bool m_plainApplied = false;

    bool m_isInitialised = false;
    bool m_isPageComplete = false;
    State m_state = State::Idle;
    std::vector<std::uint32_t> m_lineLengths;  ///< Of the lines as laid out.
    std::uint32_t m_feedLine = 0;
    std::uint32_t m_feedColumn = 0;  ///< Characters of the line that are shown.
    std::uint32_t m_time = 0;
    std::uint32_t m_charWait = 0;
    std::uint32_t m_startDelay = 0;  ///< Calls of Update before the first character.
    std::size_t m_charCount = 0;
};
