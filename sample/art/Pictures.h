// The sample game's pictures.
#pragma once

#include <string>
#include <vector>

#include "Canvas.h"

// Places, 800 x 600.
Picture PaintHarbour();  ///< The town at dusk.
Picture PaintHarbourInFog();
Picture PaintHarbourWithShip();  ///< At night, in the light of the lighthouse.
Picture PaintHarbourOfLights();
Picture PaintStaffGround();  ///< The same, dark enough for names before it.
Picture PaintHarbourAtDawn();
Picture PaintCliffPath();
Picture PaintCottage();
Picture PaintShop();
Picture PaintLampRoom();
Picture PaintDarkLampRoom();
Picture PaintTitle(bool isLampLit);  ///< The harbour with the game's name.

Picture PaintVeil();  ///< White, 400 x 300: a plane that scripts stretch and colour.

// People from head to foot, 400 x 690, with alpha. The story shows the upper 600 rows.
enum class Mood : unsigned char { Smiling, Laughing, Calm, Sad, Surprised, Firm, Crying };
Picture PaintAlicia(Mood mood);
Picture PaintAliciaWithLamp();
Picture PaintVeta(Mood mood);
Picture PaintNoemi(Mood mood);
Picture PaintRuna(Mood mood);
Picture PaintKeeper(Mood mood);  ///< Alicia's grandfather.

// For scenes in space. Planks, water and grass, 128 x 128, tile seamlessly.
Picture PaintPlanks();
Picture PaintWater();
Picture PaintGrass();
Picture PaintNightSky();              ///< 1024 x 1024, without a star; the horizon lies at 640.
Picture PaintFoggyNight();            ///< The same, over the cape.
Picture PaintFogBank();               ///< 512 x 128, with alpha.
Picture PaintLighthouse(bool isLit);  ///< 512 x 512, with alpha, on its rock.
Picture PaintIsland();                ///< 1024 x 1024, with alpha: from above, with its beach and shallows.
// What stands on it or sails around it, 256 x 256, with alpha.
Picture PaintFirs();
Picture PaintSmallHouse();
Picture PaintSmallShip();

Picture PaintLogo();  ///< 800 x 600, the sign of its makers.
/// 512 x 256: a waving lamp in two steps at the right, four strips of a running light at the left.
Picture PaintWaitScreen(int number);
Picture PaintTitleLamps();  ///< 88 x 60: one that burns, and one that doesn't.
/// 800 wide, as high as the lines need. An empty line ends a group; its first line is the heading.
Picture PaintStaffRole(const std::vector<std::u16string>& lines);
/// A row for each button of the title's menu, 240 x 56: at rest, and beside it with the focus.
Picture PaintTitleMenu();
/// The pieces of the message window and its wait icons, 640 x 320.
Picture PaintSkin();
Picture PaintPortrait(const Picture& figure);  ///< Its head, for the window beside the text.
Picture PaintDialogFrames();                   ///< 64 x 64: the lines of a window, and beside them its ground.
Picture PaintDialogButtons();                  ///< 256 x 256: three looks of a button, eight of a check box.
Picture PaintSaveDataWindow();                 ///< 512 x 512: everything that the save screen is made of.
Picture PaintControlGuide();                   ///< 512 x 512: keys as small caps, and words for what they do.
Picture PaintPetal();                          ///< 64 x 64, with alpha.
Picture PaintEveningLight();                   ///< 256 x 256, with alpha.
Picture PaintChoices();
Picture PaintSystemTray();
Picture PaintBackLog();

// The field map.
/// 800 x 600: the coast from above. Its right third lies behind the list of places.
enum class TownHour { Noon, FoggyNight };
Picture PaintTownMap(TownHour hour);
Picture PaintFieldMapPieces();  ///< 512 x 512: all that is drawn on the map.
Picture PaintMapFace(const Picture& figure);

// The status menu, 1024 x 1024: frames and buttons, and what lies around the members.
Picture PaintStatusMenu(const std::vector<std::u16string_view>& names);
Picture PaintItemTransfer();  ///< 256 x 256
Picture PaintStatusMembers();
Picture PaintMemberName(std::u16string_view name);
Picture PaintMember(const Picture& figure);  ///< 300 x 300
void PaintAbilityPieces(Canvas& canvas);     ///< What the first sheet has for abilities and skills.
Picture PaintAbilityIcon(std::int32_t effect);
Picture PaintStatusWord(std::u16string_view text, SIZE size, int height = 16);

// The dungeon's cockpit. Places count from 1.
Picture PaintCockpit(const std::vector<std::u16string_view>& names);  ///< 512 x 512
Picture PaintCockpitSubtitles();                                      ///< 512 x 512
Picture PaintCockpitHints();                                          ///< 512 x 512
Picture PaintCockpitShutter(bool isOmen);
Picture PaintCockpitWall(int place, bool isExtra);  ///< 128 x 128, tiles seamlessly.
Picture PaintCockpitPasser(int place, bool isExtra);
Picture PaintRarePortrait(const Picture& figure, Ink ink);
Picture PaintExclamation();
Picture PaintFloorSelect();                              ///< 512 x 512
Picture PaintDefeat();                                   ///< 800 x 600
Picture PaintWalker(const Picture& figure, bool turns);  ///< 96 x 112: small, with a large head.
Picture PaintRemark(const Picture& figure, std::u16string_view text);
Picture PaintCutInBand(std::u16string_view text, Ink ink);  ///< 512 x 128
Picture PaintChest();
Picture PaintShade(const Picture& figure);  ///< Dark, with eyes that glow.

// The sheets of battles, 512 x 512 unless it is said otherwise.
Picture PaintBattleState();  ///< 256 x 256: gauges and frames.
Picture PaintBattleDigits();
Picture PaintBattleIcons();
Picture PaintBattleWords();              ///< What skills do, and whose phase it is.
Picture PaintBattleSongs(bool isTitle);  ///< 256 x 256: titles, or the strips behind them.
/// Panels of the menus.
Picture PaintBattlePanel(const std::vector<std::u16string_view>& names);
Picture PaintBattleButtons();
Picture PaintSoftEdge(bool isRight);  ///< 256 x 256: white that runs out.
/// 256 x 256: one sign of the banner with which a battle begins.
Picture PaintBattleSign(std::u16string_view sign, bool isFirstWord);
Picture PaintVictoryCondition();
/// 1024 x 1024, in three colours.
Picture PaintBattleResult(int number, const std::vector<Picture>& heroines,
                          const std::vector<std::u16string_view>& names);

// Those whom the heroines fight, as large as figures, and the signs of a fight.
Picture PaintMarshRat();
Picture PaintTideCrab();
Picture PaintWisp();
Picture PaintDrownedGuard();
Picture PaintBlow();                                          ///< 256 x 256: a flash of light.
Picture PaintCutInBand();                                     ///< 512 x 256: behind whoever interrupts others.
Picture PaintTargetMarker(bool isRight);                      ///< 256 x 256.
Picture PaintBalloon(std::u16string_view text, bool isLeft);  ///< 256 x 256: what he calls out.

// The dungeon. Each of these, 512 x 512, covers one side of a cell.
struct DungeonWalls {
    Picture wall, lampWall, otherWall, floor, otherFloor, ceiling;
};
DungeonWalls PaintDungeonWalls(int place);  ///< 1 to 4.
Picture PaintGilded(const Picture& picture);
/// A sign that warns of what is near, 1 to 3; 128 x 128, with alpha.
Picture PaintOmen(int number);
Picture PaintFlame();               ///< 256 x 256, white: scenes colour it.
Picture PaintShine();               ///< 128 x 128: a soft white light.
Picture PaintStairwell();           ///< 256 x 256: the way down, from above.
Picture PaintPortal();              ///< 256 x 256: a whirl of light.
Picture PaintRing();                ///< 256 x 256: a ring of light.
Picture PaintMapTile(int number);   ///< 16 x 16, 1 to 10: floor, wall, the party, and what objects look like.
Picture PaintFadeMask(int number);  ///< 80 x 60: what is bright goes first.
