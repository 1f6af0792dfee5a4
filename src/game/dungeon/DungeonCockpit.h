// What frames the view of the dungeon: a window in which the party walks, the values of the party and of the floor, the
// buttons to move with, and all that flashes, opens and closes around them.
//
//     cockpit.Setup(place, sounds);
//     ... in each frame:
//     cockpit.Update(GetDungeonTime());
//     cockpit.Draw(dungeon);             // inside a CScene, over the view and the map
//
// Members of the party count from 0 to 3 here, by their numbers. Whoever isn't in the party is not shown.
#pragma once

#include <memory>

#include "CockpitEffects.h"
#include "CockpitPlayers.h"
#include "CockpitTicker.h"
#include "DungeonMoveInterface.h"
#include "DungeonState.h"
#include "VGSSVTexture.h"
#include "directgraphics/SpriteQuad.h"

class CCharInfo;
class CDungeonSound;

class CDungeonCockpit {
public:
    static constexpr std::int32_t NoHint = -1;

    /// `sound` must outlive the cockpit. Pictures that are missing are not seen.
    void Setup(std::int32_t place, CDungeonSound& sound);
    void Release();

    void Update(const SDungeonTime& time);
    void Draw(const SDungeonState& dungeon);

    void Show() { m_isShown = true; }
    void Hide() { m_isShown = false; }
    bool IsShown() const { return m_isShown; }
    /// Black bars above and below, while a floor is chosen. They stay when all else is hidden.
    void SetLetterbox(bool on) { m_hasLetterbox = on; }
    void SetQuestTickerVisible(bool visible) { m_ticker.SetVisible(visible); }

    /// Gives the video memory back, for a while; OnResetDevice takes it again.
    void OnLostDevice();
    void OnResetDevice();

    // How the place looks.
    void SetFrameStyle(std::int32_t areaMode);
    void SetWallColor(COLORREF color);
    void LoadWalls(std::int32_t place, bool isExtra);
    /// Which name the banner shows. A stage is thirty floors, counted from 0.
    HRESULT SetAreaSubtitle(std::int32_t place, std::int32_t stage);

    /// The button of a command, or else the one under the mouse. Without both the buttons are at rest.
    void LightButtons(DungeonMoveCommand command = DungeonMoveCommand::None,
                      DungeonMoveCommand hovered = DungeonMoveCommand::None);

    // The floor's number, across the screen. On an extra floor an animation comes before it.
    void StartBanner(bool isExtra);
    void StopBanner();

    void StartShutter(CockpitShutter kind, std::int32_t staging = NoHint);
    /// The shutter shows the hint for a staging; none with NoHint.
    void SetHintRow(std::int32_t staging) { m_shutter.SetHint(staging); }

    // Faces that announce something rare.
    void StartRareEnsyutu(std::int32_t member);
    void EndRareEnsyutu(std::int32_t member);

    void StartLampFlash(MazeObjectKind kind) { m_lamps.Start(kind); }
    void StartWarningPulse();
    void StopWarningPulse() { m_warning.Stop(); }
    bool IsWarning() const { return m_warning.isRunning; }
    std::uint32_t GetWarningTime() const { return m_warning.time; }
    void StartLuckPulse() { m_luck.StartPulse(); }
    void StartLuckFade() { m_luck.StartFade(); }
    void StopLuckFade() { m_luck.StopFade(); }
    bool IsLuckFading() const { return m_luck.IsFading(); }
    /// The mark of the luck in violet, for an extra floor.
    void ShowGitaiMark(bool visible) { m_luck.ShowGitaiMark(visible); }
    void StartValueFlash() { m_keyFlash.Start(); }

    // Those who walk in the window, and what is played there. A battle takes all that away, and RebuildEsoParts brings
    // it back.
    void ReleaseEsoPlayers() { m_players.reset(); }
    void RebuildEsoParts();
    /// `turned`: the member looks at the player.
    void SetWalkTexture(std::int32_t member, bool turned);
    void StartCommentCutIn(std::int32_t member, CockpitComment kind);
    void AbortCommentCutIn();
    bool IsCommentRunning() const { return m_players && m_players->IsCommentRunning(); }
    /// An animation of "dgsg.arc" over the whole screen. One that is missing counts as ended.
    void StartScreenCutIn(std::u16string_view file) { Players().StartCutIn(file); }
    bool IsScreenCutInRunning() const { return m_players && m_players->IsCutInRunning(); }
    /// For DungeonCutinSetup, DungeonCutinUpdate and the loading of each part of a staging.
    CEsoOnePlay& GetStagingPlayer() { return Players().GetStaging(); }

    // The party was beaten. Its picture covers everything.
    HRESULT LoadDefeat();
    HRESULT DrawDefeat() const { return m_defeat.Draw(); }

private:
    using Party = std::array<const CCharInfo*, CockpitArt::Members>;

    const CVGSSVTexture& Picture(CockpitImage image) const { return m_pictures[static_cast<std::size_t>(image)]; }
    CVGSSVTexture& Picture(CockpitImage image) { return m_pictures[static_cast<std::size_t>(image)]; }
    /// Made anew when they are gone.
    CCockpitPlayers& Players();
    void SetupObjects();
    void StartFloorNumber();
    void MoveWindow(std::uint32_t step);
    void FlashKeys(std::uint32_t elapsed);
    void Warn(std::uint32_t elapsed);

    void DrawParty(const Party& party);
    void DrawFloor(std::int32_t floor);
    void DrawFrame(const CDungeonSaveData& record, bool showsTruth);
    void DrawBanner(std::int32_t floor);
    static void DrawLetterbox();
    void DrawNumber(const CNumberSprite& digits, POINT topRight, std::int64_t value,
                    D3DCOLOR color = D3DCOLOR::From(White, 255), std::uint16_t alpha = 255);

    std::int32_t m_place = 1;
    CDungeonSound* m_sound = nullptr;
    bool m_isShown = false;
    bool m_hasLetterbox = false;
    bool m_hasExtraCutIn = false;  // the banner waits for it
    std::uint32_t m_scroll = 0;
    std::uint32_t m_lineFrames = 0;

    std::array<CVGSSVTexture, CockpitImageCount> m_pictures;
    std::array<SCockpitObject, 4> m_frame, m_mapCorners, m_valueLabels;
    std::array<SCockpitObject, 2> m_walls, m_scanLines;
    std::array<std::array<SCockpitObject, 6>, CockpitArt::ButtonLooks> m_buttons;
    std::array<std::array<SCockpitObject, 5>, CockpitArt::Members> m_members;
    SCockpitObject m_floorIcon, m_keyLabel, m_warningPlate;
    SCockpitClock m_warning, m_keyFlash;

    CCockpitBanner m_banner;
    CCockpitShutter m_shutter;
    CCockpitPortraits m_portraits;
    CCockpitLamps m_lamps;
    CCockpitLuck m_luck;
    CCockpitTicker m_ticker;
    std::unique_ptr<CCockpitPlayers> m_players;

    CNumberSprite m_valueDigits, m_bannerDigits, m_hpDigits, m_luckDigits;
    CSpriteQuad m_quad;

    CVGSSVTexture m_defeatPicture;
    SCockpitObject m_defeat;
};
