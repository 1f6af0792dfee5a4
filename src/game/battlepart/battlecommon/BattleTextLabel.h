// A short text of the battle's displays: names, notices, explanations. It is laid out only when it changes.
#pragma once

#include <string>
#include <string_view>

#include "textcontrol/TextField.h"

class CBattleTextLabel {
public:
    static constexpr std::size_t MostCharacters = 511;
    /// With a shadow to the right and below.
    struct SLook {
        std::uint32_t face = DefaultTextFace;
        std::uint16_t size = 18;
        bool hasShadow = true;
        POINT shadow{1, 1};
        std::uint16_t shadowAlpha = 256;
        /// Above 0 the text is one line, with smaller letters where it would be wider than this.
        std::int32_t lineWidth = 0;
    };

    CBattleTextLabel() = default;
    ~CBattleTextLabel() { Release(); }
    CBattleTextLabel(const CBattleTextLabel&) = delete;
    CBattleTextLabel& operator=(const CBattleTextLabel&) = delete;

    /// `room`: the edge of a square that has to hold the glyphs. Texts without a `lineWidth` are cut where they need
    /// more. A label that exists keeps its room.
    HRESULT Create(std::int32_t room, const SLook& look);
    void Release();
    bool Exists() const { return m_room > 0; }

    HRESULT SetText(std::u16string_view text);
    /// Lays the text out anew.
    HRESULT SetSize(std::uint16_t size);
    const std::u16string& GetText() const { return m_text; }
    /// Zeros without a text.
    SIZE GetExtent();
    /// E_FAIL for a label that doesn't exist.
    HRESULT Draw(std::int32_t x, std::int32_t y, std::uint8_t alpha = 255, COLORREF color = White);

private:
    HRESULT Apply();

    CTextFieldCharTextureBuffer m_glyphs;
    CTextField m_field;
    std::int32_t m_room = 0;
    SLook m_look;
    COLORREF m_color = White;
    std::u16string m_text;
};
