// A list with four rows that scrolls: of skills, or of those whom a skill can reach. It slides in and out.
#pragma once

#include <algorithm>
#include <array>
#include <string>
#include <vector>

#include "app/Tween.h"
#include "battlecommon/BattleTextLabel.h"
#include "battlecommon/BtlButtonSelect.h"

class CBattleScrollList {
public:
    static constexpr std::int32_t RowCount = 4;
    struct SPlace {
        std::int32_t rowX, arrowX;
        float away;  ///< How far it slides.
    };
    struct SEntry {
        std::u16string text;
        bool isUsable = true;  ///< Others can be looked at, but not chosen.
    };

    explicit CBattleScrollList(const SPlace& place);

    /// Begins to slide in, scrolled to the entry `first` as far as the list goes.
    HRESULT Open(std::vector<SEntry> entries, std::int32_t first);
    void Close();
    bool IsOpen() const { return m_isOpen; }
    /// In each frame. False once it stands, or is gone.
    bool Slide();
    float GetShift() const { return m_slide.Value(); }  ///< 0 when it stands.

    /// Lets the player choose, with the focus on this entry: once it stands, and when the choice comes back to it.
    void Unlock(std::int32_t entry);
    void Lock();

    enum class Change : std::uint8_t { None, Focus, Decided };
    Change Update();
    // -1 for none.
    std::int32_t GetFocused() const { return EntryOf(m_buttons.GetHovered()); }
    std::int32_t GetDecided() const { return EntryOf(m_buttons.GetDecided()); }
    std::int32_t GetFocusedRow() const { return GetFocused() < 0 ? -1 : GetFocused() - m_top; }
    static std::int32_t RowTop(std::int32_t row) { return FirstRowY + RowDistance * row; }

    HRESULT DrawTexts(std::int32_t shiftY);
    HRESULT DrawArrows(const CTexture* image) const { return m_buttons.DrawAll(image); }

private:
    static constexpr std::int32_t FirstRowY = 464, RowDistance = 29;
    enum Part : std::uint8_t { UpArrow = 0, FirstRow = 1, DownArrow = 5, ButtonCount = 6 };

    std::int32_t Count() const { return static_cast<std::int32_t>(m_entries.size()); }
    std::int32_t EntryOf(std::int32_t button) const;
    std::int32_t LastRowButton() const { return std::min(Count() - m_top, RowCount); }
    bool ScrollTo(std::int32_t top);
    void SetupButtons(std::int32_t focus);
    bool ScrollByArrow();
    bool ScrollByWheelOrPage();

    const SPlace m_place;
    CBtlButtonSelectList m_buttons{ButtonCount};
    std::vector<SEntry> m_entries;
    std::array<CBattleTextLabel, RowCount> m_texts;
    std::int32_t m_top = 0;
    std::int32_t m_row = -1;  // the button of the row that had the focus last
    bool m_isOpen = false;
    CFloatTween m_slide;
};
