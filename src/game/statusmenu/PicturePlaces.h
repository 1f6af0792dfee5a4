// Where small pictures go in the status menu's common sheet while it is open, each from its container.
#pragma once

#include <string_view>

#include "StatusMenuArt.h"

struct SPicturePlace {
    std::u16string_view container;
    RECT place;
};

namespace StatusMenuArt {

inline constexpr SPicturePlace NameMid{u"StatusCharaNameMid.wag", Piece(588, 671, 146, 27)};
inline constexpr SPicturePlace AbilityName{u"StatusAbilityName.wag", Piece(107, 823, 194, 28)};

// What a skill is, on whom it works, when it is paid for, and for how long it works.
inline constexpr SPicturePlace SkillType{u"StatusMenuSdSkillType.wag", Piece(588, 608, 148, 20)};
inline constexpr SPicturePlace SkillTarget{u"StatusMenuSdTarget.wag", Piece(588, 629, 148, 20)};
inline constexpr SPicturePlace SkillTiming{u"StatusMenuSdTiming.wag", Piece(588, 650, 148, 20)};
inline constexpr SPicturePlace SkillDuration{u"StatusMenuSdDuration.wag", Piece(737, 629, 80, 20)};

}  // namespace StatusMenuArt
