#include "BattleInterruptBalloon.h"

#include <algorithm>

#include "CharDataAccess.h"
#include "app/CrtRand.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "battlecommon/BattleChar.h"
#include "battlecommon/BattleCtrl.h"
#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleMenuArt.h"
#include "soundcontrol/CharacterVoice.h"
#include "window/GameWindow.h"

namespace {

constexpr std::uint32_t SlideTime = 250;                     // ms
constexpr std::int32_t DecisionTime = 500, ShakeTime = 200;  // ms
constexpr std::int32_t Edge = 256, MarkerEdge = 128, Top = 230;
constexpr std::uint8_t Opaque = 255, Waiting = 192, Earlier = 128;

struct SLayout {
    std::int32_t start, place, distance;  ///< Of the pictures: x off the screen, x of the first, and on to the next.
    POINT marker, balloon;                ///< Relative to a picture.
    std::int32_t name;
    std::int32_t panel, buttons;
};
constexpr std::array<SLayout, BattleSideCount> Layouts{{
    {800, 590, -120, {-64, 64}, {-30, -140}, 118, 599, 604},
    {-Edge, -46, 120, {180, 64}, {30, -140}, 138, 0, 5},
}};
constexpr std::int32_t PanelTop = 407, ButtonTop = 413;
constexpr std::int32_t NameBorder = 2, SignWidth = 16;

const SLayout& LayoutOf(std::int32_t side) {
    return Layouts.at(static_cast<std::size_t>(side));
}

/// Two buttons side by side. When neither has the focus, every key leads to the first.
constexpr SBtlButtonWays Ways[] = {{0, 0, 0, 0}, {0, 0, 1, 1}, {1, 1, 0, 0}};

SBtlButtonLooks MakeLooks(const std::array<RECT, 2>& cells) {
    const SBattleSprite lit = BattlePiece(0, 0, cells[1]);
    return {.normal = BattlePiece(0, 0, cells[0]), .hover = lit, .pressed = lit};
}

HRESULT DrawWhole(const CVGSSVTexture* picture, std::int32_t x, std::int32_t y, std::int32_t edge, std::uint8_t alpha) {
    const CVTexture* const texture = picture ? picture->GetVTexture() : nullptr;
    if (!texture) {
        return S_OK;
    }
    const SBattleSprite sprite[] = {{x, y, edge, edge, {0, 0, Edge, Edge}, 0xFFFFFF, alpha}};
    return BattleDrawSprites(texture, sprite);
}

}  // namespace

SWork_BattleInterruptChk::SWork_BattleInterruptChk(std::int32_t side, bool isPlayer)
    : m_side(side), m_isPlayer(isPlayer) {
    MayFail(LoadCutinImage(side == 0 ? TargetMarkerRight : TargetMarkerLeft, m_marker));
    MayFail(LogHr(m_marker.UpdateTexture()));
    m_buttons.SetWays(Ways);
}

// Where they are.

std::int32_t SWork_BattleInterruptChk::PlaceX(std::size_t place) const {
    return LayoutOf(m_side).place + LayoutOf(m_side).distance * static_cast<std::int32_t>(place);
}

void SWork_BattleInterruptChk::Slide(SShown& shown, std::int32_t toX, std::uint8_t fromAlpha,
                                     std::uint8_t toAlpha) const {
    shown.x.SetMs(SlideTime, shown.x.Value(), static_cast<float>(toX), TweenMode::Decelerating);
    shown.alpha.Set(SlideTime, fromAlpha, toAlpha);
}

void SWork_BattleInterruptChk::DropDeclined() {
    std::erase_if(m_shown, [](const std::unique_ptr<SShown>& each) { return !each->isAccepted; });
    for (std::size_t i = 0; i < m_shown.size(); ++i) {
        SShown& shown = *m_shown[i];
        shown.x.Set(0, 0, static_cast<float>(PlaceX(i)));
        shown.alpha.Set(0, 0, Earlier);
    }
    m_current = m_shown.empty() ? 0 : m_shown.size() - 1;
}

HRESULT SWork_BattleInterruptChk::Add(CBattleChar& character) {
    if (m_shown.size() == static_cast<std::size_t>(BattleSlotCount)) {
        return LogFail(E_FAIL);
    }
    auto shown = std::make_unique<SShown>();
    shown->character = &character;
    shown->picture = character.pictures.PickCutin();
    shown->x.Set(0, 0, static_cast<float>(LayoutOf(m_side).start));
    Slide(*shown, PlaceX(m_shown.size()), 0, Opaque);
    m_shown.push_back(std::move(shown));
    return S_OK;
}

void SWork_BattleInterruptChk::Start(const CBattleChar* reacted) {
    m_reacted = reacted;
    m_state = State::ShowNext;
}

void SWork_BattleInterruptChk::Close() {
    for (const std::unique_ptr<SShown>& shown : m_shown) {
        Slide(*shown, LayoutOf(m_side).start, static_cast<std::uint8_t>(shown->alpha.Value()), 0);
    }
    m_state = State::Closing;
}

bool SWork_BattleInterruptChk::HasAccepted(const CBattleChar& character) const {
    return std::ranges::any_of(m_shown, [&](const std::unique_ptr<SShown>& each) {
        return each->character == &character && each->isAccepted;
    });
}

bool SWork_BattleInterruptChk::IsAsking() const {
    const bool isOpen = m_state != State::Idle && m_state != State::Closing;
    return isOpen && m_current < m_shown.size() && !m_shown[m_current]->isDone;
}

CBattleChar* SWork_BattleInterruptChk::GetCurrent() const {
    return m_current < m_shown.size() ? m_shown[m_current]->character : nullptr;
}

/// Before the current one.
std::int32_t SWork_BattleInterruptChk::CountAccepted() const {
    const auto end = m_shown.begin() + static_cast<std::ptrdiff_t>(std::min(m_current, m_shown.size()));
    return static_cast<std::int32_t>(
        std::count_if(m_shown.begin(), end, [](const std::unique_ptr<SShown>& each) { return each->isAccepted; }));
}

// Asking.

bool SWork_BattleInterruptChk::StepSlides() {
    const bool hurries = TheInput.IsButtonDown(Button::FastForward);
    const std::uint32_t elapsed = hurries ? SlideTime : TheFrameTimer.GetElapsed();
    bool isRunning = false;
    for (const std::unique_ptr<SShown>& shown : m_shown) {
        const bool slides = shown->x.StepMs(elapsed);
        const bool fades = shown->alpha.Update(static_cast<std::int32_t>(elapsed));
        shown->shake.Update(static_cast<std::int32_t>(elapsed));
        isRunning = isRunning || slides || fades;
    }
    return isRunning;
}

HRESULT SWork_BattleInterruptChk::Step(CTaskInfo& task, CWork_Battle& work) {
    switch (m_state) {
        case State::Idle:
            return S_OK;
        case State::ShowNext:
            return ShowNext(task, work);
        case State::Appear:
            if (!StepSlides()) {
                SShown& shown = *m_shown[m_current];
                shown.isLit = true;
                shown.shake.Set(ShakeTime, 0, 16);
                m_decision.Set(m_isPlayer ? 0 : DecisionTime, 0, Opaque);
                m_state = State::Decide;
            }
            return S_OK;
        case State::Decide:
            return Decide();
        case State::Closing:
            if (!StepSlides()) {
                m_shown.clear();
                m_state = State::Idle;
            }
            return S_OK;
    }
    return S_OK;
}

HRESULT SWork_BattleInterruptChk::ShowNext(CTaskInfo& task, CWork_Battle& work) {
    const auto next = std::ranges::find_if(m_shown, [](const std::unique_ptr<SShown>& each) { return !each->isDone; });
    if (next == m_shown.end()) {
        m_state = State::Idle;
        return S_OK;
    }
    m_current = static_cast<std::size_t>(next - m_shown.begin());
    SShown& shown = **next;
    LayOutButtons();
    shown.character->RunLabelToEnd(task, work, u"Interrupt");
    if (const CCharSkillData* const skill = shown.character->currentSkill; HoldsSkill(skill)) {
        // The name is centred on the picture, and has to fit on the screen.
        const std::int32_t middle = LayoutOf(m_side).place + LayoutOf(m_side).name;
        const std::int32_t room = 2 * (std::min(middle, GameWindow::ClientWidth - middle) - NameBorder);
        TRY(shown.name.Create(64, {.size = 16,
                                   .shadow = {1, 2},
                                   .shadowAlpha = 224,
                                   .lineWidth = room - (IsSteadfast(skill) ? SignWidth : 0)}));
        TRY(shown.name.SetText(SkillDataGetName(skill->skill)));
        LogPrint(Here(), LogType::Information, u"Battle : %s (%d-%d) could react with %s",
                 CharDataGetName(*shown.character->data), shown.character->place.side, shown.character->place.slot,
                 skill->skill.data.name.View());
    }
    m_hasNew = true;
    m_state = State::Appear;
    return S_OK;
}

void SWork_BattleInterruptChk::LayOutButtons() {
    constexpr std::int32_t distance = 100;
    const std::int32_t x = LayoutOf(m_side).buttons + LayoutOf(m_side).distance * CountAccepted();
    m_buttons.SetLooks(0, MakeLooks(MenuButtonArt::Accept), {x, ButtonTop});
    m_buttons.SetLooks(1, MakeLooks(MenuButtonArt::Decline), {x + distance, ButtonTop});
    m_buttons.ClearStates();
}

HRESULT SWork_BattleInterruptChk::Decide() {
    StepSlides();
    if (m_isPlayer ? AskPlayer() : !m_decision.Update(static_cast<std::int32_t>(TheFrameTimer.GetElapsed()))) {
        Advance();
    }
    return S_OK;
}

/// True when he has answered. Enter and a click accept, unless a button has the focus: then they are for that.
bool SWork_BattleInterruptChk::AskPlayer() {
    SShown& shown = *m_shown[m_current];
    m_buttons.Update();
    const bool isFree = m_buttons.GetHovered() < 0;
    const std::int32_t decided = m_buttons.GetDecided();
    const bool accepts = decided == 0 || (isFree && TheInput.IsButtonPushed(Button::MouseLeft | Button::Confirm));
    const bool declines = decided == 1 || TheInput.IsButtonPushed(Button::MouseRight | Button::Cancel);
    if (accepts && shown.character->reactionVoice != 0) {
        MayFail(PlayCharacterVoice(shown.character->reactionVoice));
    }
    shown.isAccepted = accepts || !declines;
    return accepts || declines;
}

/// Those who will react close up, those who have declined leave, and the others move on.
void SWork_BattleInterruptChk::Advance() {
    std::size_t place = 0;
    for (std::size_t i = 0; i < m_shown.size(); ++i) {
        SShown& shown = *m_shown[i];
        if (i > m_current) {
            Slide(shown, PlaceX(place++), 0, Opaque);
        } else if (shown.isAccepted) {
            Slide(shown, PlaceX(place++), Opaque, Waiting);
        } else {
            Slide(shown, LayoutOf(m_side).start, Opaque, 0);
        }
    }
    m_shown[m_current]->isDone = true;
    const bool isLast = m_current + 1 == m_shown.size();
    m_current += isLast ? 0 : 1;
    m_state = isLast ? State::Idle : State::ShowNext;
}

// Drawing.

std::uint8_t SWork_BattleInterruptChk::GetAlpha(const SShown& shown) const {
    return shown.character == m_reacted ? Opaque : static_cast<std::uint8_t>(shown.alpha.Value());
}

HRESULT SWork_BattleInterruptChk::Draw() {
    TRY(DrawPictures());
    TRY(DrawNames());
    TRY(DrawBalloons());
    const SLayout& layout = LayoutOf(m_side);
    for (const std::unique_ptr<SShown>& shown : m_shown) {
        if (shown->character == m_reacted) {
            TRY(DrawMarker(shown->X() + layout.marker.x, Top + layout.marker.y));
        }
    }
    return m_isPlayer && m_state == State::Decide ? DrawQuestion() : S_OK;
}

HRESULT SWork_BattleInterruptChk::DrawMarker(std::int32_t x, std::int32_t y) const {
    return DrawWhole(&m_marker, x, y, MarkerEdge, Opaque);
}

HRESULT SWork_BattleInterruptChk::DrawPictures() const {
    for (std::size_t i = std::min(m_current + 1, m_shown.size()); i-- > 0;) {
        const SShown& shown = *m_shown[i];
        TRY(DrawWhole(shown.picture, shown.X(), Top, Edge, GetAlpha(shown)));
    }
    return S_OK;
}

HRESULT SWork_BattleInterruptChk::DrawNames() {
    for (std::size_t i = 0; i < m_shown.size(); ++i) {
        if (m_shown[i]->isLit && m_shown[i]->name.Exists()) {
            TRY(DrawName(*m_shown[i], i % 2 != 0));
        }
    }
    return S_OK;
}

HRESULT SWork_BattleInterruptChk::DrawName(SShown& shown, bool isOdd) const {
    constexpr std::int32_t evenTop = 195, oddTop = 175, aboveQuestion = 28;
    constexpr std::uint32_t half = 0x80000000, dark = 0x80202020;
    const CCharSkillData* const skill = shown.character->currentSkill;
    const std::int32_t sign = IsSteadfast(skill) ? SignWidth : 0;
    const SIZE text = shown.name.GetExtent();
    const std::int32_t width = text.cx + sign;
    const std::int32_t left = shown.X() + LayoutOf(m_side).name - width / 2;
    const std::int32_t top = Top + (isOdd ? oddTop : evenTop) - (m_isPlayer ? aboveQuestion : 0) - text.cy / 2;
    TRY(BattleDrawGradient({left - NameBorder, top - NameBorder, left + width + NameBorder, top + text.cy + NameBorder},
                           {(GetSkillColor(skill) & 0xFFFFFF) | half}, {dark}));
    if (sign > 0) {
        TRY(BattleDrawOne(BattleImage::Icon, BattlePiece(left, top + NameBorder, BattleSteadfastIcon), Opaque));
    }
    return shown.name.Draw(left + sign, top);
}

/// What they call out.
HRESULT SWork_BattleInterruptChk::DrawBalloons() const {
    constexpr int range = 8;
    const auto shake = [] { return CrtRand() % range - range / 2; };
    for (auto each = m_shown.rbegin(); each != m_shown.rend(); ++each) {
        const SShown& shown = **each;
        if (!shown.isLit) {
            continue;
        }
        const POINT place{shown.X() + LayoutOf(m_side).balloon.x, Top + LayoutOf(m_side).balloon.y};
        const POINT moved = shown.shake.IsRunning() ? POINT{place.x + shake(), place.y + shake()} : place;
        TRY(DrawWhole(&shown.character->pictures.GetExtraImage(), moved.x, moved.y, Edge, GetAlpha(shown)));
    }
    return S_OK;
}

HRESULT SWork_BattleInterruptChk::DrawQuestion() const {
    SBattleSprite panel = BattlePiece(LayoutOf(m_side).panel + LayoutOf(m_side).distance * CountAccepted(), PanelTop,
                                      MenuButtonArt::DecisionPanel);
    panel.width = 204;
    TRY(BattleDrawOne(BattleImage::MenuButton, panel, Opaque));
    return m_buttons.DrawAll(BattleGetImage(BattleImage::MenuButton));
}
