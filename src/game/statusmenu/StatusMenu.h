// The status menu: party, skills, items and the storage. It can be opened from any part of the game, which stands still
// meanwhile. When it goes on, the opener reads the result.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string_view>
#include <vector>

#include "tasksystem/TaskInfo.h"

class CCharInfo;
class CItemInfo;
class CSkillInfo;

/// What the party has just got. The pages mark it.
using CNewAcquisitionItemList = std::vector<const CItemInfo*>;
using CNewAcquisitionSkillList = std::vector<const CSkillInfo*>;

/// How the menu ended.
struct SStatusMenuResult {
    enum Code : std::int32_t { Closed = 0, LoadSlot = 1, ReturnToTitle = 2 };

    Code code = Closed;
    std::int32_t value = 0;  ///< The slot.
};

namespace StatusMenuFlag {
inline constexpr std::uint32_t MaySave = 0x1, MayLoad = 0x2;
inline constexpr std::uint32_t MayHandleItems = 0x10;   ///< Items can be used, moved and discarded.
inline constexpr std::uint32_t MayChangeSkills = 0x20;  ///< The members can be given other skills.
inline constexpr std::uint32_t Overflow = 0x40;         ///< Something has to go before the player can leave.
inline constexpr std::uint32_t CheckCapacity = 0x80;    ///< Nobody leaves while bag or storage are too full.
inline constexpr std::uint32_t StatusPage = 0x100, SkillPage = 0x200, ItemPage = 0x300, StoragePage = 0x400;
inline constexpr std::uint32_t NewSkillPage = 0x500, StartPage = 0xF00;  ///< StartPage is the mask for all of these.
inline constexpr std::uint32_t OnePage = 0x1000;                         ///< Leaving the page closes the menu.
inline constexpr std::uint32_t ViewOnly = 0x2000;
inline constexpr std::uint32_t CaptureForSave = 0x10000000;  ///< With MaySave: saves show the screen below the menu.
}  // namespace StatusMenuFlag

/// What the menu asks of whoever opened it.
struct SStatusMenuNotify : STaskEvent {
    enum Code : std::int32_t {
        CanUseItem = 3,  ///< Answered in the two flags.
        UseItem = 4,     ///< The opener does it himself.
    };

    CItemInfo* item = nullptr;
    bool isUsable = false;
    bool isUsedByOpener = false;  ///< The opener also takes the used piece away.
};

struct SStatusMenuParam {
    SStatusMenuResult* result = nullptr;  ///< Must outlive the menu.
    std::array<CCharInfo*, 4> members{};  ///< Of the party, in its order.
    std::u16string_view caption{};        ///< Asked before the menu closes; empty for no question.
    std::uint32_t flags = 0;              ///< StatusMenuFlag
    std::uint32_t mode = 0;               ///< UsePlace: from where it is opened.
    bool* byMouse = nullptr;              ///< Whether the player used the mouse, before and afterwards; may be null.
    CNewAcquisitionItemList newItems{};
    CNewAcquisitionSkillList newSkills{};
};

/// The slot and the caller, who hears what the menu asks for, may be null. E_ROOT_PENDING while another modal screen is
/// about to open.
HRESULT OpenStatusMenu(TaskSlot* slot, CTaskInfo* caller, const SStatusMenuParam& param);

// After new things were found: opens the menu only when there are too many, and the player can't leave before enough
// are discarded. S_FALSE when everything fits.
HRESULT OpenStatusMenuForNewItems(TaskSlot* slot, CTaskInfo* caller, CNewAcquisitionItemList items);
HRESULT OpenStatusMenuForNewSkills(TaskSlot* slot, CTaskInfo* caller, CNewAcquisitionSkillList skills);
