// No piece of a sheet lies on another.
#include <gtest/gtest.h>

#include "AbilityArt.h"
#include "PicturePlaces.h"
#include "skillinfo/AbilityTreeLines.h"

namespace {

bool Overlap(const RECT& a, const RECT& b) {
    return a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;
}

void ExpectApart(const std::vector<RECT>& pieces) {
    for (std::size_t a = 0; a < pieces.size(); ++a) {
        EXPECT_TRUE(pieces[a].right <= StatusMenuArt::Edge && pieces[a].bottom <= StatusMenuArt::Edge) << a;
        for (std::size_t b = 0; b < a; ++b) {
            EXPECT_FALSE(Overlap(pieces[a], pieces[b])) << a << " and " << b;
        }
    }
}

/// The pieces of the ability page, and the places for pictures that are loaded while the menu is open.
std::vector<RECT> AbilityPieces() {
    using namespace StatusMenuArt;
    using namespace Abilities;
    std::vector<RECT> pieces{Points,     Level, Cost,  CostUnit,
                             SmallLevel, Rise,  Needs, GsRectFromPosSize(Abilities::Digits.plus)};
    for (const SPicturePlace& picture : {NameMid, AbilityName, SkillType, SkillTarget, SkillTiming, SkillDuration}) {
        pieces.push_back(picture.place);
    }
    for (const SGsFrameSlices& slices : {Common::TitleLine, Common::TitleGlow, Rule, UprightRule}) {
        pieces.push_back(GsRectFromPosSize(slices.start));
        pieces.push_back(GsRectFromPosSize(slices.middle));
        pieces.push_back(GsRectFromPosSize(slices.end));
    }
    for (std::int32_t n = 0; n < 11; ++n) {
        const StatusMenu::SAbilityLinePiece* const line = StatusMenu::GetAbilityLinePiece(n);
        pieces.push_back(Piece(line->x, line->y, 11, 11));
    }
    for (std::int32_t n = 0; n < 16; ++n) {
        pieces.push_back(Common::SkillProperty(n));
    }
    for (std::size_t n = 0; n < IconCount; ++n) {
        pieces.push_back(IconPlace(n));
    }
    for (std::int32_t n = 0; n < FrameCount; ++n) {
        pieces.push_back(NodeFrame(n));
    }
    for (std::int32_t n = 0; n < 6; ++n) {
        pieces.push_back(Arrow(n / 3, n % 3));
    }
    for (std::int32_t n = 0; n < EffectCount; ++n) {
        pieces.push_back(Effect(n));
    }
    return pieces;
}

}  // namespace

TEST(StatusMenuArt, PiecesLieApart) {
    using namespace StatusMenuArt;
    std::vector<RECT> common{Common::Frame,    Common::Background,  Common::SidePanel, Common::PlayTime,
                             Common::Colon,    Common::Money,       Common::BarArrow,  Common::BarArrowLit,
                             Common::BarThumb, Common::BarThumbLit, Common::BarLine,   Common::Cursor};
    common.insert(common.end(),
                  {Items::Button, Items::TurnBack, Items::TurnForward, Items::Details, Items::DetailsLit, Items::Slash,
                   Items::Times, Items::New, Items::Worn, Items::KeyItem, Items::UsedIcon, Items::EquipmentIcon,
                   Items::MaterialIcon, Items::UnknownUsedIcon, Items::SkillIcon, Items::UnknownEquipmentIcon});
    common.insert(common.end(), Items::Captions.begin(), Items::Captions.end());
    common.insert(common.end(), Items::Commands.begin(), Items::Commands.end());
    common.insert(common.end(), Items::Containers.begin(), Items::Containers.end());
    for (const std::array<RECT, 2>& badges : Items::MemberBadges) {
        common.insert(common.end(), badges.begin(), badges.end());
    }
    common.insert(common.end(), Common::Labels.begin(), Common::Labels.end());
    common.insert(common.end(), Common::Titles.begin(), Common::Titles.end());
    for (const SGsNumberCells& cells :
         {Common::SideDigits, Common::LargeDigits, Common::SmallDigits, Items::CountDigits}) {
        for (const SGsImageCell& digit : cells.digits) {
            common.push_back(GsRectFromPosSize(digit));
        }
    }
    const std::vector<RECT> abilities = AbilityPieces();
    common.insert(common.end(), abilities.begin(), abilities.end());
    ExpectApart(common);

    std::vector<RECT> members{Members::FirstBadge, Members::OtherBadge, Members::NameBand, Members::Level,
                              Members::Hp,         Members::Slash,      Members::NextLevel};
    members.insert(members.end(), Members::Bands.begin(), Members::Bands.end());
    for (std::size_t place = 0; place < Members::Pictures.size(); ++place) {
        const POINT picture = Members::Pictures[place], name = Members::Names[place];
        members.push_back(Piece(picture.x, picture.y, Members::Picture.cx, Members::Picture.cy));
        members.push_back(Piece(name.x, name.y, Members::NameLimit.cx, Members::NameLimit.cy));
        members.push_back(Members::Decorations[place].piece);
    }
    ExpectApart(members);
}
