// The names of a list's rows in view. Each has a text field of its own. Only a few are rendered in a frame, so that
// scrolling through a long list never stalls.
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "textcontrol/TextField.h"

class CItemNameStock {
public:
    using Slot = std::int32_t;
    static constexpr Slot None = -1;

    /// Empty, with room for so many names.
    void Create(std::size_t count);
    /// None when all are taken. The name comes into the picture with one of the next updates. A wider one gets smaller
    /// letters, then it is cut.
    Slot Add(std::u16string_view name, COLORREF color, std::int32_t width);
    /// Also while the name still waits to be rendered.
    void Remove(Slot slot);
    /// Renders names that wait: at least one, and as many as a frame has time for.
    HRESULT Update();
    bool IsSet(Slot slot) const { return slot != None && m_names[Index(slot)]->isSet; }
    HRESULT SetColor(Slot slot, COLORREF color);
    HRESULT Draw(Slot slot, POINT at);

private:
    struct SName {
        CTextFieldCharTextureBuffer glyphs;  ///< Its own: scrolling renders only new names.
        CTextField field;
        std::u16string text;
        COLORREF color;
        std::int32_t width = 0;
        bool isCreated = false, isUsed = false, isSet = false;
    };

    static std::size_t Index(Slot slot) { return static_cast<std::size_t>(slot); }
    static HRESULT Set(SName& name);

    std::vector<std::unique_ptr<SName>> m_names;
    std::deque<Slot> m_waiting;
};
