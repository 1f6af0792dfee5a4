// Which keys, joystick inputs and pad buttons trigger which action.
#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <functional>
#include <optional>
#include <set>
#include <string>

#include "base/Result.h"
#include "files/File.h"

class CInputPlus;

/// One key or input. The low byte is its number on the device, the next byte the device.
struct SKeyAssignKey {
    static constexpr std::uint32_t Unassigned = 0xFFFFFFFF;  ///< Keeps an action listed that has no key.

    // Devices.
    static constexpr std::uint32_t Keyboard = 0;       ///< With the mouse; numbers are virtual-key codes.
    static constexpr std::uint32_t FirstJoystick = 1;  ///< 32 of them; inputs 0 to 31 are directions, then buttons.
    static constexpr std::uint32_t FirstPad = 33;      ///< Four of them; numbers are button indices.
    static constexpr std::uint32_t DeviceEnd = 37;

    std::uint32_t code = Unassigned;
    bool shift = false;
    bool ctrl = false;
    bool alt = false;

    static constexpr SKeyAssignKey Of(std::uint32_t device, std::uint32_t number) { return {device << 8 | number}; }
    constexpr bool IsUnassigned() const { return code == Unassigned; }
    constexpr std::uint32_t Device() const { return code >> 8 & 0xFF; }
    constexpr std::uint32_t Number() const { return code & 0xFF; }
    /// The same key with the same modifiers; all unassigned ones are the same.
    constexpr bool IsSameKey(const SKeyAssignKey& other) const {
        return code == other.code && (IsUnassigned() || Modifiers() == other.Modifiers());
    }
    constexpr std::uint32_t Modifiers() const { return (ctrl ? 4u : 0u) | (shift ? 2u : 0u) | (alt ? 1u : 0u); }
    constexpr std::strong_ordering operator<=>(const SKeyAssignKey& other) const {
        const auto byCode = code <=> other.code;
        return byCode != 0 ? byCode : Modifiers() <=> other.Modifiers();
    }
    constexpr bool operator==(const SKeyAssignKey& other) const = default;
};

struct SKeyAssign {
    std::uint64_t action = 0;  ///< One bit, see GameResGetActionName.
    SKeyAssignKey key;
    constexpr auto operator<=>(const SKeyAssign&) const = default;
};

/// Ordered by action, then key; a key belongs to one action at most.
class CKeyAssignInfo {
public:
    using Table = std::set<SKeyAssign>;

    const Table& GetAll() const { return m_table; }
    void Clear();
    /// A key replaces the action's placeholder, which is an entry with an unassigned key. Null when the key is taken;
    /// for a placeholder, when the action already has an entry.
    const SKeyAssign* Add(std::uint64_t action, const SKeyAssignKey& key);
    bool RemoveKey(const SKeyAssignKey& key);
    bool RemoveAction(std::uint64_t action);
    /// The action's entries one by one, null after the last; action 0 goes through the whole table.
    const SKeyAssign* FindFirst(std::uint64_t action);
    const SKeyAssign* FindNext();
    std::uint64_t FindActionByKey(const SKeyAssignKey& key) const;  ///< 0 when it has none.
    std::int32_t IndexOf(const SKeyAssign& assign) const;           ///< -1 when it isn't here.
    /// Takes over the other table's entries; a key that is assigned here already ends it with false.
    bool Merge(const CKeyAssignInfo& other);
    bool operator==(const CKeyAssignInfo& other) const { return m_table == other.m_table; }

    HRESULT Write(File& file) const;
    HRESULT Read(File& file);

    using AddPadKey = std::function<void(std::uint64_t action, std::uint32_t button)>;
    /// Replaces the input's key map by this table and the three mouse buttons. Pads have key maps of their own: their
    /// buttons are handed out one by one, whichever pad they were assigned on.
    void ApplyToInput(CInputPlus& input, const AddPadKey& addPadKey) const;

private:
    Table::const_iterator FindKey(const SKeyAssignKey& key) const;
    const SKeyAssign* FindFrom(Table::const_iterator from);

    Table m_table;
    std::uint64_t m_searchedAction = 0;
    std::optional<SKeyAssign> m_lastFound;
};

/// The assignment in force.
extern CKeyAssignInfo TheKeyAssign;

bool SystemInfSetDefaultKeyMap(CKeyAssignInfo& keys);

/// One table for each page of the settings: the keyboard, sixteen joysticks, the pads.
inline constexpr std::size_t KeyAssignPageCount = 18;
using KeyAssignPages = std::array<CKeyAssignInfo, KeyAssignPageCount>;
bool KeyAssignSplitKeyboard(KeyAssignPages& pages, const CKeyAssignInfo& all);
bool KeyAssignSplitControllers(KeyAssignPages& pages, const CKeyAssignInfo& all);
bool KeyAssignSplitXInput(KeyAssignPages& pages, const CKeyAssignInfo& all);
bool KeyAssignSplitAll(KeyAssignPages& pages, const CKeyAssignInfo& all);
/// The assignments of the devices from `first` to before `end`. An action without one there gets a placeholder, so that
/// every page lists every action.
bool KeyMapFilterByDevice(CKeyAssignInfo& to, const CKeyAssignInfo& all, std::uint32_t first, std::uint32_t end);
