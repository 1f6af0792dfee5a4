#include "systemoption/KeyAssignInfo.h"

#include "app/ByteReader.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "app/SaveDataChunk.h"
#include "window/KeyCodes.h"

namespace {

constexpr SaveTag TableTag = MakeTag("KyAI");
constexpr SaveTag AssignTag = MakeTag("As@:");

/// As the settings number the pad's inputs; KeyAssignNames.cpp has them all.
namespace Pad {
constexpr std::uint8_t Up = 0, Down = 1, Left = 2, Right = 3, Start = 4, Back = 5;
constexpr std::uint8_t LeftShoulder = 8, RightShoulder = 9, A = 10, B = 11, X = 12, Y = 13;
constexpr std::uint8_t LeftTrigger = 14, RightTrigger = 15;
constexpr std::uint8_t StickLeft = 16, StickRight = 17, StickUp = 18, StickDown = 19;
}  // namespace Pad

struct DefaultKeys {
    std::uint64_t action;
    std::array<std::uint8_t, 2> keyboard{};  ///< 0 for none, as virtual-key codes begin at 1.
    std::vector<std::uint8_t> joystick;
    std::vector<std::uint8_t> pad;
};

const std::vector<DefaultKeys>& GetDefaultKeys() {
    static const std::vector<DefaultKeys> keys{
        {Button::Up, {VK_UP}, {3, 16}, {Pad::Up, Pad::StickUp}},
        {Button::Down, {VK_DOWN}, {2, 24}, {Pad::Down, Pad::StickDown}},
        {Button::Left, {VK_LEFT}, {1, 28}, {Pad::Left, Pad::StickLeft}},
        {Button::Right, {VK_RIGHT}, {0, 20}, {Pad::Right, Pad::StickRight}},
        {Button::Confirm, {VK_RETURN}, {32}, {Pad::A}},
        {Button::Cancel, {VK_ESCAPE}, {33}, {Pad::B}},
        {Button::Menu, {VK_APPS, VK_SPACE}, {35}, {Pad::Y}},
        {Button::PreviousPage, {VK_PRIOR}, {36}, {Pad::LeftShoulder}},
        {Button::NextPage, {VK_NEXT}, {37}, {Pad::RightShoulder}},
        {Button::FastForward, {VK_CONTROL}, {34}, {Pad::X}},
        {Button::Skip, {VK_F7}, {}, {}},
        {Button::Auto, {VK_F6}, {}, {Pad::Start}},
        {Button::Backlog, {VK_BACK}, {}, {Pad::Back}},
        {Button::ToggleWindows, {VK_F4}, {}, {}},
        {Button::Settings, {VK_F1}, {}, {}},
        {Button::Save, {VK_F2}, {}, {}},
        {Button::Load, {VK_F3}, {}, {}},
        {Button::QuickSave, {VK_F8}, {}, {Pad::LeftTrigger}},
        {Button::QuickLoad, {VK_F9}, {}, {Pad::RightTrigger}},
        {Button::Strafe, {VK_SHIFT}, {}, {}},
        {Button::Dash, {VK_TAB}, {}, {}},
    };
    return keys;
}

}  // namespace

CKeyAssignInfo TheKeyAssign;

void CKeyAssignInfo::Clear() {
    *this = {};
}

CKeyAssignInfo::Table::const_iterator CKeyAssignInfo::FindKey(const SKeyAssignKey& key) const {
    return std::ranges::find_if(m_table, [&](const SKeyAssign& assign) { return assign.key.IsSameKey(key); });
}

const SKeyAssign* CKeyAssignInfo::Add(std::uint64_t action, const SKeyAssignKey& key) {
    m_lastFound.reset();
    const auto hasEntry = [&] {
        return std::ranges::any_of(m_table, [&](const SKeyAssign& assign) { return assign.action == action; });
    };
    const bool taken = key.IsUnassigned() ? hasEntry() : FindKey(key) != m_table.end();
    if (action == 0 || taken) {
        LogFail(E_INVALIDARG);
        return nullptr;
    }
    m_table.erase({action, {}});  // its placeholder, now that there is a key
    return &*m_table.insert({action, key}).first;
}

bool CKeyAssignInfo::RemoveKey(const SKeyAssignKey& key) {
    if (key.IsUnassigned()) {
        LogFail(E_INVALIDARG);
        return false;
    }
    const auto found = FindKey(key);
    if (found == m_table.end()) {
        return false;
    }
    m_table.erase(found);
    return true;
}

bool CKeyAssignInfo::RemoveAction(std::uint64_t action) {
    return std::erase_if(m_table, [&](const SKeyAssign& assign) { return assign.action == action; }) != 0;
}

const SKeyAssign* CKeyAssignInfo::FindFirst(std::uint64_t action) {
    m_searchedAction = action;
    return FindFrom(m_table.begin());
}

const SKeyAssign* CKeyAssignInfo::FindNext() {
    return m_lastFound ? FindFrom(m_table.upper_bound(*m_lastFound)) : nullptr;
}

const SKeyAssign* CKeyAssignInfo::FindFrom(Table::const_iterator from) {
    const auto found = std::find_if(from, m_table.cend(), [&](const SKeyAssign& assign) {
        return m_searchedAction == 0 || assign.action == m_searchedAction;
    });
    if (found == m_table.end()) {
        m_lastFound.reset();
        return nullptr;
    }
    m_lastFound = *found;
    return &*found;
}

std::uint64_t CKeyAssignInfo::FindActionByKey(const SKeyAssignKey& key) const {
    const auto found = FindKey(key);
    return found == m_table.end() ? 0 : found->action;
}

std::int32_t CKeyAssignInfo::IndexOf(const SKeyAssign& assign) const {
    const auto found = m_table.find(assign);
    return found == m_table.end() ? -1 : static_cast<std::int32_t>(std::distance(m_table.begin(), found));
}

bool CKeyAssignInfo::Merge(const CKeyAssignInfo& other) {
    for (const SKeyAssign& assign : other.m_table) {
        if (assign.key.IsUnassigned() && FindFirst(assign.action)) {
            continue;
        }
        if (!Add(assign.action, assign.key)) {
            return false;
        }
    }
    return true;
}

HRESULT CKeyAssignInfo::Write(File& file) const {
    ByteWriter head;
    head.Write(TableTag);
    head.Write(static_cast<std::uint32_t>(m_table.size()));
    TRY(WriteCheckedBlock(file, head));
    for (const SKeyAssign& assign : m_table) {
        ByteWriter entry;
        entry.Write(AssignTag);
        entry.Write(assign.action);
        entry.Write(assign.key.code);
        entry.Write(assign.key.ctrl);
        entry.Write(assign.key.shift);
        entry.Write(assign.key.alt);
        TRY(WriteCheckedBlock(file, entry));
    }
    return S_OK;
}

HRESULT CKeyAssignInfo::Read(File& file) {
    constexpr std::size_t HeadSize = 8;
    constexpr std::size_t EntrySize = 19;
    Clear();
    std::array<std::byte, HeadSize> head;
    TRY(ReadCheckedBlock(file, head));
    ByteReader headReader(head);
    if (headReader.Read<SaveTag>() != TableTag) {
        return LogFail(E_FILE_CORRUPT);
    }
    for (auto count = headReader.Read<std::uint32_t>(); count > 0; --count) {
        std::array<std::byte, EntrySize> entry;
        TRY(ReadCheckedBlock(file, entry));
        ByteReader reader(entry);
        const auto tag = reader.Read<SaveTag>();
        const auto action = reader.Read<std::uint64_t>();
        const auto code = reader.Read<std::uint32_t>();
        const auto ctrl = reader.Read<std::uint8_t>();
        const auto shift = reader.Read<std::uint8_t>();
        const auto alt = reader.Read<std::uint8_t>();
        if (tag != AssignTag || ctrl > 1 || shift > 1 || alt > 1) {
            return LogFail(E_FILE_CORRUPT);
        }
        if (!Add(action, {code, shift != 0, ctrl != 0, alt != 0})) {
            return LogFail(E_FAIL);
        }
    }
    return S_OK;
}

void CKeyAssignInfo::ApplyToInput(CInputPlus& input, const AddPadKey& addPadKey) const {
    input.ClearKeyMap();
    input.AddKeyMap(Button::MouseLeft, SKeyAssignKey::Keyboard, VK_LBUTTON);
    input.AddKeyMap(Button::MouseRight, SKeyAssignKey::Keyboard, VK_RBUTTON);
    input.AddKeyMap(Button::MouseMiddle, SKeyAssignKey::Keyboard, VK_MBUTTON);
    for (const auto& [action, key] : m_table) {
        if (key.IsUnassigned() || key.Device() >= SKeyAssignKey::DeviceEnd) {
            continue;
        }
        if (key.Device() >= SKeyAssignKey::FirstPad) {
            addPadKey(action, key.Number());
        } else {
            input.AddKeyMap(action, key.Device(), key.Number());
        }
    }
}

bool SystemInfSetDefaultKeyMap(CKeyAssignInfo& keys) {
    keys.Clear();
    bool added = true;
    const auto add = [&](std::uint64_t action, std::uint32_t device, std::uint32_t number) {
        added = keys.Add(action, SKeyAssignKey::Of(device, number)) && added;
    };
    for (const DefaultKeys& row : GetDefaultKeys()) {
        for (const std::uint8_t key : row.keyboard) {
            if (key != 0) {
                add(row.action, SKeyAssignKey::Keyboard, key);
            }
        }
        for (const std::uint8_t input : row.joystick) {
            add(row.action, SKeyAssignKey::FirstJoystick, input);
        }
        for (const std::uint8_t button : row.pad) {
            add(row.action, SKeyAssignKey::FirstPad, button);
        }
    }
    return added;
}

bool KeyMapFilterByDevice(CKeyAssignInfo& to, const CKeyAssignInfo& all, std::uint32_t first, std::uint32_t end) {
    to.Clear();
    const auto isHere = [&](const SKeyAssign& assign) {
        return !assign.key.IsUnassigned() && assign.key.Device() >= first && assign.key.Device() < end;
    };
    for (const SKeyAssign& assign : all.GetAll()) {
        if (isHere(assign) && !to.Add(assign.action, assign.key)) {
            return false;
        }
    }
    for (const SKeyAssign& assign : all.GetAll()) {
        if (!to.FindFirst(assign.action) && !to.Add(assign.action, {})) {
            return false;
        }
    }
    return true;
}

namespace {

constexpr std::size_t KeyboardPage = 0;
constexpr std::size_t PadPage = KeyAssignPageCount - 1;

}  // namespace

bool KeyAssignSplitKeyboard(KeyAssignPages& pages, const CKeyAssignInfo& all) {
    return KeyMapFilterByDevice(pages[KeyboardPage], all, SKeyAssignKey::Keyboard, SKeyAssignKey::FirstJoystick);
}

bool KeyAssignSplitControllers(KeyAssignPages& pages, const CKeyAssignInfo& all) {
    for (std::uint32_t joystick = SKeyAssignKey::FirstJoystick; joystick < PadPage; ++joystick) {
        if (!KeyMapFilterByDevice(pages[joystick], all, joystick, joystick + 1)) {
            return false;
        }
    }
    return true;
}

bool KeyAssignSplitXInput(KeyAssignPages& pages, const CKeyAssignInfo& all) {
    return KeyMapFilterByDevice(pages[PadPage], all, SKeyAssignKey::FirstPad, SKeyAssignKey::DeviceEnd);
}

bool KeyAssignSplitAll(KeyAssignPages& pages, const CKeyAssignInfo& all) {
    return KeyAssignSplitKeyboard(pages, all) && KeyAssignSplitControllers(pages, all) &&
           KeyAssignSplitXInput(pages, all);
}
