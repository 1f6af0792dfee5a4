// A piece of text on the screen: characters with fonts and styles of their own, laid out in a box.
//
//     CTextFieldCharTextureBuffer m_glyphs;             // one for all fields of a screen, declared before them
//     CTextField m_text;
//
//     m_glyphs.Init(TheGraphics, {{256}});
//     m_text.Init(TheGraphics);
//     m_glyphs.Attach(m_text);
//     m_text.SetSize(400, 100);
//     m_text.SetPosition(20, 30);
//     m_text.SetText({.text = u"是否要結束遊戲？"});
//     ... and in each frame, inside a scene:
//     m_text.Draw();
//
// Set flags, spacing and size before the text: they count from the next change of text on. A source line is the text
// between newlines; columns count its characters from 0. Main thread only.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

#include "base/Geometry.h"
#include "base/Result.h"
#include "textcontrol/TextCharStyle.h"
#include "textcontrol/TextFieldCharRender.h"
#include "userinterface/UIFItem.h"

namespace TextFieldFlag {
// Where the lines lie in the box:
inline constexpr std::uint32_t BlockStart = 0;
inline constexpr std::uint32_t BlockCentre = 1;
inline constexpr std::uint32_t BlockEnd = 2;
inline constexpr std::uint32_t BlockCentreIfSingle = 3;  ///< A single line in the middle; several as with BlockStart.
/// Columns from right to left, from the field's position on to the left. Styles need TextStyleFlag::Vertical.
inline constexpr std::uint32_t Vertical = 0x80;
inline constexpr std::uint32_t RoomForOutline = 0x200;
}  // namespace TextFieldFlag

/// How characters are placed along their line (first row) and across it (second row). Combine one of each with |.
/// Default is Start and Bottom.
namespace TextPlacement {
inline constexpr std::uint32_t Start = 0x10, Centre = 0x11, End = 0x12, Spread = 0x13;
inline constexpr std::uint32_t Top = 0x20, Middle = 0x24, Bottom = 0x28;
inline constexpr std::uint32_t Default = 0x38;
}  // namespace TextPlacement

inline constexpr std::uint32_t DefaultTextFace = 2;

struct STextHyperlinkInfo;

struct STextFieldString {
    std::u16string_view text{};  ///< Up to its end or its first 0.
    std::uint32_t face = DefaultTextFace;
    std::uint16_t size = 24;
    std::uint16_t weight = 0;
    STextCharStyle style{};
    std::uint32_t placement = TextPlacement::Default;
};

/// Which fields of an STextStyleChange count.
namespace TextChange {
inline constexpr std::uint32_t Face = 0x001;
inline constexpr std::uint32_t Size = 0x002;  ///< Also takes the style's lineExtent.
inline constexpr std::uint32_t Weight = 0x004;
inline constexpr std::uint32_t Color = 0x008;
inline constexpr std::uint32_t ShadowColor = 0x010;
inline constexpr std::uint32_t OutlineColor = 0x020;
inline constexpr std::uint32_t Flags = 0x040;
inline constexpr std::uint32_t ShadowOffset = 0x080;
inline constexpr std::uint32_t OutlineRadius = 0x100;
inline constexpr std::uint32_t ShadowAlpha = 0x200;
inline constexpr std::uint32_t OutlineAlpha = 0x400;
inline constexpr std::uint32_t Quality = 0x800;
}  // namespace TextChange

struct STextStyleChange {
    std::uint16_t line = 0;
    std::uint16_t column = 0;
    std::uint32_t count = 0xFFFFFFFF;  ///< Characters; newlines don't count, and the change goes on behind them.
    std::uint32_t face = DefaultTextFace;
    std::uint16_t size = 24;
    std::uint16_t weight = 0;
    STextCharStyle style{};
    std::uint32_t mask = 0;  ///< TextChange
};

namespace TextRubyMode {
inline constexpr std::uint32_t Start = 0, Centre = 1, End = 2, Spread = 3;
inline constexpr std::uint32_t BaseStyle = 0x10;  ///< Looks like the character below it.
}  // namespace TextRubyMode

/// Small characters that tell how to read the base below them.
struct STextRubyRequest {
    std::uint16_t line = 0;
    std::uint16_t column = 0;
    std::uint16_t count = 0;  ///< Characters of the base.
    std::uint32_t mode = TextRubyMode::Spread;
    std::u16string_view text{};
    std::uint32_t face = DefaultTextFace;
    std::uint16_t size = 12;
    std::uint16_t weight = 0;
    STextCharStyle style{};
};

class CTextField {
public:
    class CChar;
    class CRubyChar;

    static constexpr std::int32_t NoColorId = -1;
    /// The colour of an id; nothing leaves the character its own.
    using ColorResolver = std::function<std::optional<COLORREF>(std::int32_t id)>;

    CTextField();
    ~CTextField();
    CTextField(const CTextField&) = delete;
    CTextField& operator=(const CTextField&) = delete;

    /// With a control the field also becomes one of its items, below the parent.
    HRESULT Init(CGraphics& graphics, GsUIF::CControl* control = nullptr, GsUIF::CItem* parent = nullptr,
                 std::uint16_t itemId = 0);
    void Release();

    HRESULT SetSize(std::int32_t width, std::int32_t height);  ///< At least 1 x 1.
    void SetPosition(std::int32_t x, std::int32_t y);
    POINT GetPosition() const { return m_position; }
    void SetFlags(std::uint32_t flags) { m_flags = flags; }  ///< TextFieldFlag
    void SetLineSpace(std::int32_t pixels) { m_lineSpace = pixels; }
    void SetCharSpace(std::int32_t pixels) { m_charSpace = pixels; }
    void SetColorResolver(ColorResolver resolver) { m_colorResolver = std::move(resolver); }
    bool HasTextLayer() const { return static_cast<bool>(m_textLayer); }
    /// E_NOT_INITIALISED without a control.
    HRESULT EnableLinks(bool enable);

    HRESULT SetText(const STextFieldString& string);
    HRESULT AddText(const STextFieldString& string);
    void Clear();
    /// Takes away what stands behind this many characters, line ends included.
    void CutAfter(std::size_t count);
    /// Takes away the lines behind this one, as they are laid out. It must exist.
    void CutAfterLine(std::size_t line) { CutAfter(m_lines[line].first + m_lines[line].count); }
    /// The text stays on one line, as wide as the field: in smaller letters, and ending with "…" where these don't do.
    HRESULT KeepToOneLine();
    /// In the same way it stays within the field.
    HRESULT KeepToBox();
    std::size_t GetCharCount() const { return m_characters.size(); }
    HRESULT ChangeStyle(const STextStyleChange& change);
    HRESULT AddRuby(const STextRubyRequest& request);
    /// Nobody follows links: the field takes them, and keeps none.
    void AddLink(const STextHyperlinkInfo& /*link*/) {}
    /// The further lines of a source line that is too long start below its character of this column.
    void SetIndent(std::uint16_t line, std::uint16_t column);
    /// From here to the next entry the resolver gives the colour for this id.
    void SetDefaultColor(std::uint16_t line, std::uint16_t column, std::int32_t colorId);

    /// Brings layout and glyphs up to date. Drawing and the getters below do it by themselves. Force: everything anew.
    HRESULT Update(bool force = false);
    HRESULT Draw(std::uint32_t alpha = 255);
    /// The first characters of one line, as laid out.
    HRESULT DrawLine(std::uint32_t line, std::uint32_t count, std::uint32_t alpha = 255);

    /// The field takes the effect over; null takes it away. Characters that come later have none.
    void SetCharEffect(std::unique_ptr<CTextFieldCharaEffect> effect);
    void UpdateEffects(std::uint32_t elapsed);

    // A rectangle around all visible characters: around what is painted (GetTextRect) or around their cells
    // (GetLayoutRect). In the field's pixels or the screen's.
    HRESULT GetTextRect(RECT& rect, bool onScreen);
    HRESULT GetLayoutRect(RECT& rect, bool onScreen);
    /// In the field's pixels. Empty when the last line is.
    HRESULT GetLastCharRect(RECT& rect);
    /// Of the lines as laid out, since the last Update.
    std::int32_t GetLineCount() const { return static_cast<std::int32_t>(m_lines.size()); }
    /// Characters of a laid-out line; -1, and a log line, when there is none.
    std::int32_t GetLineEnd(std::uint32_t line) const;

private:
    friend class CTextFieldCharTextureBuffer;

    /// What waits to be done.
    struct SDirty {
        bool layout = false;
        bool colors = false;
        bool bounds = false;
    };
    struct SSourceLine {
        std::size_t first = 0;
        std::size_t count = 0;
    };
    struct SLine {
        std::size_t first = 0;
        std::size_t count = 0;  ///< Without the newline.
    };
    struct SRuby {
        STextRubyRequest request;  ///< Without its text.
        std::size_t first = 0;     ///< Of the ruby characters.
        std::size_t count = 0;
        SIZE extent;
    };
    using Position = std::pair<std::uint16_t, std::uint16_t>;  ///< Source line and column.

    bool IsVertical() const { return (m_flags & TextFieldFlag::Vertical) != 0; }
    void SetBufferDirty();
    COLORREF ResolveColor(const CChar& character) const;
    HRESULT ChangeChar(CChar& character, const STextStyleChange& change, bool& repack);
    bool HasMoreLines() const { return m_lines.size() > 1; }
    bool LeavesBox() const;
    HRESULT Shorten(bool (CTextField::*isTooLong)() const);

    /// Everything that drawing needs; places the glyphs anew.
    HRESULT Prepare();
    void Layout();
    void PlaceRuby(const SRuby& ruby);
    std::optional<std::size_t> FindRubyBase(const STextRubyRequest& request) const;
    void ApplyDefaultColors();
    void UpdateBounds();
    HRESULT PlaceGlyphs();

    HRESULT GetBounds(const RECT& bounds, RECT& rect, bool onScreen);
    HRESULT BeginDraw();
    void QueueChar(CChar& character, std::uint32_t alpha);
    void QueueRuby(const CRubyChar& ruby, std::uint32_t alpha);

    std::vector<std::unique_ptr<CChar>> m_characters;
    std::vector<std::unique_ptr<CRubyChar>> m_rubyCharacters;
    std::vector<SRuby> m_rubies;
    std::vector<SSourceLine> m_sourceLines;
    std::vector<SLine> m_lines;
    std::map<std::uint16_t, std::uint16_t> m_indents;
    std::map<Position, std::int32_t> m_defaultColors;

    SDirty m_dirty;
    std::uint32_t m_flags = 0;
    std::int32_t m_lineSpace = 0;
    std::int32_t m_charSpace = 0;
    SIZE m_size;
    POINT m_position;
    RECT m_textRect;
    RECT m_layoutRect;
    ColorResolver m_colorResolver;

    CGraphics* m_graphics = nullptr;
    GsUIF::CItemOwner m_textLayer;
    CTextFieldCharTextureBuffer* m_buffer = nullptr;
    CTextFieldCharRender m_render;
    std::unique_ptr<CTextFieldCharaEffect> m_effect;
};

/// How long automatic reading waits for a text, in ms.
std::uint32_t TextCalcCharWait(std::uint32_t characters);
