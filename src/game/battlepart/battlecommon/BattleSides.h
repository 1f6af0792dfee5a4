// Who fights, and who stands where. Slot 0 is the front; the others stand behind it.
#pragma once

#include <array>
#include <span>

#include "battlecommon/BattleChar.h"
#include "battlecommon/BattleParam.h"

class CBattleSides {
public:
    using Places = std::array<CBattleChar*, BattleSlotCount>;

    CBattleSides() = default;
    CBattleSides(const CBattleSides&) = delete;
    CBattleSides& operator=(const CBattleSides&) = delete;

    // Up to CountMembers, sides and slots that don't exist give E_INVALIDARG, null or 0, with a line in the log.

    /// Null empties the slot. With `oneCharacter` the same one stands in all four.
    HRESULT SetupMembers(std::int32_t side, std::int32_t slot, CCharInfo* character, bool oneCharacter);
    HRESULT SetChar(std::int32_t side, std::int32_t slot, CBattleChar* character);
    CBattleChar* GetChar(std::int32_t side, std::int32_t slot) const;
    CBattleChar* GetChar(const SBattlePlace& place) const { return GetChar(place.side, place.slot); }
    /// Also an empty slot.
    HRESULT SwapSlots(std::int32_t side, std::int32_t a, std::int32_t b);
    std::int32_t CountMembers(std::int32_t side) const;
    /// All four, null where nobody stands.
    const Places& GetPlaces(std::int32_t side) const { return Get(side).places; }
    /// Changes the line-up. Help that was meant for one companion still reaches him where he stands now.
    void SetPlaces(std::int32_t side, const Places& places);
    /// All members of both sides, also those without a character or a place. Not the partners.
    template <typename Action>
    void ForEachMember(Action action);

    void SaveFormation(std::int32_t side);
    bool IsFormationChanged() const;

    /// Moves up those who stand; behind them come those who are down, then empty slots.
    HRESULT CompactSide(std::int32_t side);
    // S_FALSE when nobody moved. `oldFront` is the slot in which the old front now stands.
    HRESULT MoveToFront(std::int32_t side, std::int32_t slot, std::int32_t& oldFront);
    HRESULT RotateFront(std::int32_t side, std::int32_t& oldFront);
    /// The one who steps forward begins no action in this turn.
    HRESULT ReplaceDownedFront(std::int32_t side);
    /// Its first member takes all four slots.
    HRESULT RebuildSide(std::int32_t side);
    void ResetSelections(std::int32_t side, std::int32_t slot);

    // A partner fights for others of the side, who have its HP: a frame partner for those who are made for it
    // (CharDefineFlag::HasPartner), a shared one for all. Null, or `on` false: nobody.
    HRESULT SetupFramePartner(std::int32_t side, bool on, CCharInfo* character);
    HRESULT SetupSharedPartner(std::int32_t side, bool on, CCharInfo* character);
    /// `align`: the partner comes fresh, at the members' level.
    HRESULT LinkPartner(std::int32_t side, bool align);
    bool IsOneCharacter(std::int32_t side) const { return Get(side).oneCharacter; }
    bool HasFramePartner(std::int32_t side) const { return Get(side).framePartner; }
    bool HasSharedPartner(std::int32_t side) const { return Get(side).sharedPartner; }
    bool HasPartner(std::int32_t side) const { return HasFramePartner(side) || HasSharedPartner(side); }

    void RecalcAll();
    HRESULT LoadAllCutins();
    void ReleaseAllCutins();
    void RaiseDownedPlayers();
    /// Marks the sheets with the names of those who fight; the others need not be loaded.
    void SelectNamePlates(std::span<bool> images) const;

protected:
    void ResetSides();

    BattleScripts m_scripts = BattleScripts::Load;

private:
    struct SSide {
        std::array<CBattleChar, BattleSlotCount> members;
        Places places{};
        CBattleChar partner;
        bool oneCharacter = false;
        bool framePartner = false;
        bool sharedPartner = false;
    };

    static bool Exists(std::int32_t side, std::int32_t slot) {
        return side >= 0 && side < BattleSideCount && slot >= 0 && slot < BattleSlotCount;
    }
    SSide& Get(std::int32_t side) { return m_sides.at(static_cast<std::size_t>(side)); }
    const SSide& Get(std::int32_t side) const { return m_sides.at(static_cast<std::size_t>(side)); }
    HRESULT SetupMember(std::int32_t side, std::int32_t slot, CCharInfo& character, bool group);
    HRESULT SetupPartner(std::int32_t side, CCharInfo* character);
    HRESULT BringForward(std::int32_t side, std::int32_t slot, std::int32_t& oldFront);

    std::array<SSide, BattleSideCount> m_sides;
    std::int32_t m_savedSide = -1;
    Places m_savedPlaces{};
};

template <typename Action>
void CBattleSides::ForEachMember(Action action) {
    for (SSide& side : m_sides) {
        for (CBattleChar& member : side.members) {
            action(member);
        }
    }
}
