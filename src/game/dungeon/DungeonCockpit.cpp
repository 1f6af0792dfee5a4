#include "DungeonCockpit.h"

#include "DungeonEncounters.h"
#include "DungeonSound.h"
#include "app/Log.h"
#include "directgraphics/GsCopy.h"
#include "text/Format.h"

namespace {

constexpr std::u16string_view ExtraFloorCutIn = u"extra_floor.eso";

template <std::size_t Count>
void MakeObjects(std::array<SCockpitObject, Count>& objects, const std::array<SCockpitPiece, Count>& pieces,
                 const CVGSSVTexture& atlas) {
    for (std::size_t i = 0; i < Count; ++i) {
        objects[i] = MakeObject(pieces[i], atlas);
    }
}

void Load(CVGSSVTexture& picture, std::u16string_view name) {
    MayFail(picture.Load(DungeonArchive, CockpitPictures, name));
    MayFail(picture.UpdateTexture());
}

bool IsMember(std::int32_t member) {
    return member >= 0 && member < std::ssize(CockpitArt::Names);
}

}  // namespace

void CDungeonCockpit::Setup(std::int32_t place, CDungeonSound& sound) {
    Release();
    m_place = place;
    m_sound = &sound;
    for (std::size_t i = 0; i < m_pictures.size(); ++i) {
        if (static_cast<CockpitImage>(i) != CockpitImage::Wall &&
            static_cast<CockpitImage>(i) != CockpitImage::Passer) {
            Load(m_pictures[i], CockpitImageNames[i]);
        }
    }
    SetupObjects();
    LoadWalls(place, false);
    RebuildEsoParts();
    MayFail(m_ticker.Setup());
    m_isShown = true;
}

void CDungeonCockpit::SetupObjects() {
    const CVGSSVTexture& atlas = Picture(CockpitImage::Atlas);
    MakeObjects(m_frame, CockpitArt::Frame, atlas);
    MakeObjects(m_valueLabels, CockpitArt::ValueLabels, atlas);
    for (std::size_t i = 0; i < m_mapCorners.size(); ++i) {
        m_mapCorners[i] = MakeObject({CockpitArt::MapCorners[i], CockpitArt::MapCorner}, atlas);
    }
    m_scanLines.fill(MakeObject({{}, CockpitArt::ScanLines[0]}, atlas));
    for (std::size_t member = 0; member < m_members.size(); ++member) {
        m_members[member].back() = MakeObject(CockpitArt::Names[member], atlas);
        for (std::size_t i = 0; i < CockpitArt::Status.size(); ++i) {
            SCockpitObject& object = m_members[member][i] = MakeObject(CockpitArt::Status[i], atlas);
            object.position.y += CockpitArt::MemberHeight * static_cast<std::int32_t>(member);
        }
    }
    for (std::size_t look = 0; look < m_buttons.size(); ++look) {
        for (std::size_t i = 0; i < m_buttons[look].size(); ++i) {
            m_buttons[look][i] = MakeObject(
                {CockpitArt::Buttons[i], CockpitArt::Button(static_cast<CockpitArt::ButtonLook>(look), i)}, atlas);
        }
    }
    LightButtons();
    m_floorIcon = MakeObject(CockpitArt::FloorIcon, atlas);
    m_keyLabel = MakeObject(CockpitArt::KeyLabel, atlas);
    m_warningPlate = MakeObject(CockpitArt::Warning, atlas);

    m_banner.Setup(atlas);
    m_shutter.Setup(Picture(CockpitImage::Shutter), Picture(CockpitImage::Hints));
    m_portraits.Setup(Picture(CockpitImage::Exclamation),
                      {&Picture(CockpitImage::Portrait1), &Picture(CockpitImage::Portrait2),
                       &Picture(CockpitImage::Portrait3), &Picture(CockpitImage::Portrait4)});
    m_lamps.Setup(atlas);
    m_luck.Setup(atlas);

    m_valueDigits.SetGlyphs(CockpitArt::ValueDigits);
    m_bannerDigits.SetGlyphs(CockpitArt::BannerDigits);
    m_hpDigits.SetGlyphs(CockpitArt::HpDigits);
    m_luckDigits.SetGlyphs(CockpitArt::LuckDigits);
}

void CDungeonCockpit::Release() {
    m_players.reset();
    m_ticker.Release();
    for (CVGSSVTexture& picture : m_pictures) {
        picture.Release();
    }
    m_defeatPicture.Release();
    m_isShown = m_hasLetterbox = m_hasExtraCutIn = false;
    m_warning.Stop();
    m_keyFlash.Stop();
}

void CDungeonCockpit::OnLostDevice() {
    for (CVGSSVTexture& picture : m_pictures) {
        MayFail(picture.SurrenderTexture());
    }
    MayFail(m_ticker.GetTextures().ReleaseTextures());
}

void CDungeonCockpit::OnResetDevice() {
    for (CVGSSVTexture& picture : m_pictures) {
        MayFail(picture.UpdateTexture());
    }
    MayFail(m_ticker.GetTextures().RestoreTextures());
}

void CDungeonCockpit::SetFrameStyle(std::int32_t areaMode) {
    const bool isOmen = areaMode != 0;
    for (std::size_t i = 0; i < m_frame.size(); ++i) {
        RECT source = CockpitArt::Frame[i].source;
        source.top += isOmen ? CockpitArt::OmenFrame : 0;
        source.bottom += isOmen ? CockpitArt::OmenFrame : 0;
        m_frame[i].source = source;
    }
    for (SCockpitObject& line : m_scanLines) {
        line.source = CockpitArt::ScanLines[isOmen ? 1 : 0];
    }
    m_shutter.SetPicture(Picture(isOmen ? CockpitImage::OmenShutter : CockpitImage::Shutter));
}

void CDungeonCockpit::SetWallColor(COLORREF color) {
    for (SCockpitObject& wall : m_walls) {
        wall.color = color;
    }
}

void CDungeonCockpit::LoadWalls(std::int32_t place, bool isExtra) {
    constexpr POINT Position{121, 6};
    constexpr CockpitImage Images[] = {CockpitImage::Wall, CockpitImage::Passer};
    for (std::size_t i = 0; i < m_walls.size(); ++i) {
        CVGSSVTexture& picture = Picture(Images[i]);
        picture.Release();
        Load(picture, Format(CockpitImageNames[static_cast<std::size_t>(Images[i])], place, isExtra ? u"a" : u""));
        m_walls[i].position = Position;
        m_walls[i].isVisible = true;
        m_walls[i].ShowWhole(picture);
    }
    m_walls[0].address = D3DTADDRESS_WRAP;
}

HRESULT CDungeonCockpit::SetAreaSubtitle(std::int32_t place, std::int32_t stage) {
    constexpr std::int32_t Places = 4, Stages = 4;
    constexpr RECT Target = CockpitArt::Banner[3].source;
    if (place < 1 || place > Places || stage < 0 || stage >= Stages) {
        return LogFail(E_INVALIDARG);
    }
    CVGSSVTexture& atlas = Picture(CockpitImage::Atlas);
    TRY(GsCopyFromTextureLevel(atlas.GetImage(), Target.left, Target.top, Picture(CockpitImage::Subtitles).GetImage(),
                               CockpitArt::Subtitle(place, stage)));
    return atlas.UpdateTexture();
}

void CDungeonCockpit::LightButtons(DungeonMoveCommand command, DungeonMoveCommand hovered) {
    using enum DungeonMoveCommand;
    using namespace CockpitArt;
    const DungeonMoveCommand pressed = command == StepRight ? TurnRight : command == StepLeft ? TurnLeft : command;
    for (std::size_t i = 0; i < Buttons.size(); ++i) {
        const auto button = static_cast<DungeonMoveCommand>(i + 1);
        const bool isPressed = button == pressed;
        m_buttons[HoverGlow][i].isVisible = isPressed || (pressed == None && button == hovered);
        m_buttons[HoverGlow][i].blend = GsBlendAdd;
        m_buttons[FaceOverlay][i].blend = isPressed ? GsBlendAdd : GsBlendNormal;
        m_buttons[PressedGlow][i].isVisible = isPressed;
        m_buttons[PressedGlow][i].blend = GsBlendAdd;
    }
}

void CDungeonCockpit::StartBanner(bool isExtra) {
    StopBanner();
    m_hasExtraCutIn = isExtra;
    if (isExtra) {
        StartScreenCutIn(ExtraFloorCutIn);
    } else {
        StartFloorNumber();
    }
}

/// The lines along the window and the banner set out together.
void CDungeonCockpit::StartFloorNumber() {
    m_lineFrames = 0;
    m_banner.Start();
}

void CDungeonCockpit::StopBanner() {
    m_banner.Stop();
    if (std::exchange(m_hasExtraCutIn, false) && m_players) {
        m_players->StopCutIn();
    }
}

void CDungeonCockpit::StartShutter(CockpitShutter kind, std::int32_t staging) {
    AbortCommentCutIn();
    SetHintRow(staging);
    m_shutter.Start(kind);
    m_sound->Play(ShutterRises(kind) ? DungeonSe::ShutterRises : DungeonSe::ShutterFalls);
}

void CDungeonCockpit::StartRareEnsyutu(std::int32_t member) {
    if (!IsMember(member)) {
        LogFail(E_FAIL);
        return;
    }
    if (FindPartyMember(member + 1)) {
        m_portraits.Start(static_cast<std::size_t>(member));
    }
}

void CDungeonCockpit::EndRareEnsyutu(std::int32_t member) {
    if (IsMember(member)) {
        m_portraits.End(static_cast<std::size_t>(member));
    }
}

void CDungeonCockpit::StartWarningPulse() {
    m_sound->Play(DungeonSe::Warning);
    m_warning.Start();
}

CCockpitPlayers& CDungeonCockpit::Players() {
    if (!m_players) {
        m_players = std::make_unique<CCockpitPlayers>(m_place);
    }
    return *m_players;
}

void CDungeonCockpit::RebuildEsoParts() {
    m_players.reset();
    CEsoOnePlay::StaticRelease();
    Players();
}

void CDungeonCockpit::SetWalkTexture(std::int32_t member, bool turned) {
    if (IsMember(member)) {
        Players().SetWalkTexture(static_cast<std::size_t>(member), turned);
    }
}

void CDungeonCockpit::StartCommentCutIn(std::int32_t member, CockpitComment kind) {
    if (!IsMember(member)) {
        LogFail(E_FAIL);
        return;
    }
    Players().StartComment(static_cast<std::size_t>(member), kind);
}

void CDungeonCockpit::AbortCommentCutIn() {
    if (m_players) {
        m_players->AbortComment();
    }
}

HRESULT CDungeonCockpit::LoadDefeat() {
    constexpr RECT Screen{0, 0, 800, 600};
    HRESULT failure = S_OK;
    TRY(m_defeatPicture.Load(DungeonArchive, CockpitPictures, DefeatPicture));
    if (!m_defeatPicture.CheckLoad(failure)) {
        return failure;
    }
    m_defeat = {.source = Screen, .texture = &m_defeatPicture, .isVisible = true};
    return m_defeatPicture.UpdateTexture();
}

void CDungeonCockpit::Update(const SDungeonTime& time) {
    MoveWindow(time.step);
    if (m_hasExtraCutIn && !IsScreenCutInRunning()) {
        m_hasExtraCutIn = false;
        StartFloorNumber();
    }
    m_banner.Update(time.elapsed);
    m_shutter.Update(time.step);
    m_luck.Update(time.elapsed);
    FlashKeys(time.elapsed);
    m_lamps.Update(time.elapsed);
    Warn(time.elapsed);
    m_portraits.Update(time.step, *m_sound);
    if (m_players) {
        m_players->Update(time.step);
    }
    m_ticker.Update(time.elapsed);
}

/// The wall passes by, and two lights run along it.
void CDungeonCockpit::MoveWindow(std::uint32_t step) {
    constexpr std::uint32_t TimePerPixel = 16;
    constexpr std::int32_t Width = 558, PasserWay = 556, Left = 121;
    constexpr std::int32_t LineSteps = 50, LineStep = 32, LineLeft = -333, LineRight = 1133, LineTop = 5,
                           LineBottom = 129;
    const auto way = static_cast<std::int32_t>(m_scroll / TimePerPixel);
    m_walls[0].source.left = -way;
    m_walls[0].source.right = Width - way;
    const std::int32_t passer = m_walls[1].source.Width();
    m_walls[1].position.x = way % (passer + PasserWay) - passer + Left;
    m_scroll += step;

    const std::int32_t line = static_cast<std::int32_t>(m_lineFrames++ % LineSteps) * LineStep;
    m_scanLines[0].position = {line + LineLeft, LineTop};
    m_scanLines[1].position = {LineRight - line, LineBottom};
    m_banner.MoveLines(line + LineLeft, LineRight - line);
}

void CDungeonCockpit::FlashKeys(std::uint32_t elapsed) {
    constexpr std::uint32_t Length = 500;
    if (m_keyFlash.time > Length) {
        m_keyFlash.Stop();
    }
    m_keyLabel.blend = m_keyFlash.isRunning ? GsBlendAdd : GsBlendNormal;
    m_keyFlash.time += m_keyFlash.isRunning ? elapsed : 0;
}

void CDungeonCockpit::Warn(std::uint32_t elapsed) {
    constexpr std::uint32_t Flickering = 500, Flicker = 50;
    constexpr float LeastLight = 0.6f, Growth = 1.0f / 40;
    m_warningPlate.isVisible = m_warning.isRunning;
    if (!m_warning.isRunning) {
        return;
    }
    const std::uint32_t time = m_warning.time;
    const bool flickers = time < Flickering;
    m_warningPlate.SetAlpha(flickers ? 1 - static_cast<float>(time % Flicker) / (2 * Flicker)
                                     : LeastLight + BreatheLight(time));
    m_warningPlate.transform.scaleX = flickers ? 1 : 1 + Growth * BreatheLight(time);
    m_warning.time += elapsed;
}
