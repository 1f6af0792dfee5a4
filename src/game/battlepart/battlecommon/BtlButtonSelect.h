// The buttons of battle menus: rows, grids and lists that mouse, keys and pads walk through in the same way.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "battlecommon/BattleDraw.h"

/// The look that is shown is also where the mouse meets the button.
struct SBtlButtonLooks {
    static constexpr SBattleSprite Nothing{0, 0, 1, 1, {0, 0, 1, 1}};

    SBattleSprite normal = Nothing, hover = Nothing, pressed = Nothing, disabled = Nothing;

    /// All looks are this one: a place to point at.
    static constexpr SBtlButtonLooks Area(const SBattleSprite& area) { return {area, area, area, area}; }
};

class CBtlButtonSelect {
public:
    enum State : std::uint8_t {
        Hovered = 1,
        Pressed = 2,
        Greyed = 4,  ///< It can be looked at, but not decided.
        Disabled = 8,
        Hidden = 0x10,
        Decided = 0x20,
    };

    /// Null for a hidden one.
    const SBattleSprite* GetLook() const;
    bool Has(std::uint8_t mask) const { return (state & mask) != 0; }
    bool CanHaveFocus() const { return !Has(Disabled | Hidden); }
    /// Follows the mouse.
    void Update();
    HRESULT Draw(const CTexture* texture) const;

    SBtlButtonLooks looks;
    std::uint8_t state = 0;
};

/// To which button each direction leads; -1 for none.
struct SBtlButtonWays {
    std::int8_t up = -1, down = -1, left = -1, right = -1;
    bool operator==(const SBtlButtonWays&) const = default;
};

class CBtlButtonSelectList {
public:
    explicit CBtlButtonSelectList(std::size_t count) : m_buttons(count) {}

    void SetLooks(std::size_t button, const SBtlButtonLooks& looks, POINT offset = {});
    /// The first one is for when no button has the focus.
    void SetWays(std::span<const SBtlButtonWays> ways) { m_ways = ways; }

    // Each also clears the button's other states, but a greyed one stays greyed.
    void SetGreyed(std::size_t button, bool on) { SetState(button, CBtlButtonSelect::Greyed, on); }
    void SetDisabled(std::size_t button, bool on) { SetState(button, CBtlButtonSelect::Disabled, on); }
    void SetHidden(std::size_t button, bool on) { SetState(button, CBtlButtonSelect::Hidden, on); }
    bool Has(std::size_t button, std::uint8_t mask) const { return m_buttons.at(button).Has(mask); }
    /// All buttons are plain again.
    void ClearStates();

    // -1 for none.
    std::int32_t GetHovered() const { return Find(CBtlButtonSelect::Hovered); }
    std::int32_t GetDecided() const { return Find(CBtlButtonSelect::Decided); }
    void SetHovered(std::int32_t button);
    /// Adds the focus without taking it from others.
    void RestoreHovered(std::int32_t button);

    /// The keys have walked in this frame.
    bool HasMoved() const { return m_moved; }
    bool FollowsMouse() const { return m_followsMouse; }
    /// Where the keys have led; -1 beyond the buttons.
    std::int32_t GetKeyButton() const { return m_keyButton; }

    /// Once a frame. True when a button was decided.
    bool Update();
    /// The same, but with the mouse on no button the last one keeps the focus: Enter goes on working.
    bool UpdateKeepingFocus();
    HRESULT DrawAll(const CTexture* texture) const;

private:
    std::int32_t Find(std::uint8_t state) const;
    void SetState(std::size_t button, std::uint8_t flag, bool on);
    bool IsButton(std::int32_t number) const {
        return number >= 0 && static_cast<std::size_t>(number) < m_buttons.size();
    }
    CBtlButtonSelect& At(std::int32_t number) { return m_buttons[static_cast<std::size_t>(number)]; }
    std::int32_t Walk(std::int32_t from, std::int8_t SBtlButtonWays::*direction) const;
    void UpdateKeys();
    void UpdateMouse();

    std::vector<CBtlButtonSelect> m_buttons;
    std::span<const SBtlButtonWays> m_ways;
    std::int32_t m_captured = -1;
    std::int32_t m_keyButton = -1;
    bool m_followsMouse = false;
    bool m_moved = false;
};
