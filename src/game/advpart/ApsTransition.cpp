#include "ApsTransition.h"

#include <algorithm>
#include <numbers>

#include "EffectCommand.h"
#include "Fade.h"
#include "Transition.h"
#include "advobject/AdvObjectBg.h"
#include "advobject/AdvObjectManager.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScriptStd.h"
#include "soundcontrol/SndManager.h"
#include "tasksystem/TaskUtility.h"

namespace {

// Transitions.

/// Effects that differ only in a direction or mode follow each other.
struct SEffectGroup {
    std::int32_t first;
    HRESULT (*start)(const STransition& transition, std::uint32_t variant, std::uint32_t edge);
};

constexpr std::int32_t EffectCount = 39;
constexpr SEffectGroup EffectGroups[] = {
    {0, [](const STransition& t, std::uint32_t, std::uint32_t) { return TransCrossFadeStart(t); }},
    {1, [](const STransition& t, std::uint32_t, std::uint32_t) { return TransDissolveStart(t); }},
    {2, [](const STransition& t, std::uint32_t mode, std::uint32_t) { return TransRollFlipStart(t, mode); }},
    {6, [](const STransition& t, std::uint32_t mode,
           std::uint32_t) { return TransZoomStart(t, mode | TransZoomLate, 50.0f); }},
    {9, [](const STransition& t, std::uint32_t,
           std::uint32_t) { return TransZoomStart(t, TransZoomBoth | TransZoomLate, 2.2f); }},
    {10,
     [](const STransition& t, std::uint32_t direction, std::uint32_t edge) {
         constexpr float EighthTurn = std::numbers::pi_v<float> / 4;
         return TransWipeStart(t, (static_cast<float>(direction) - 2) * EighthTurn, edge);
     }},
    {18, [](const STransition& t, std::uint32_t from, std::uint32_t) { return TransSlideInStart(t, from); }},
    {26, [](const STransition& t, std::uint32_t to, std::uint32_t) { return TransSlideOutStart(t, to); }},
    {34, [](const STransition& t, std::uint32_t direction, std::uint32_t) { return TransScrollStart(t, direction); }},
    {38, [](const STransition& t, std::uint32_t, std::uint32_t) { return TransMosaicStart(t); }},
};

HRESULT StartEffect(const STransition& transition, std::int32_t effect, std::int32_t edge) {
    const SEffectGroup& group = *std::prev(std::ranges::upper_bound(EffectGroups, effect, {}, &SEffectGroup::first));
    return group.start(transition, static_cast<std::uint32_t>(effect - group.first), static_cast<std::uint32_t>(edge));
}

HRESULT StartTransition(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t layer, std::int32_t order,
                        std::int32_t effect, std::int32_t edge, std::int32_t duration) {
    constexpr std::int32_t LayerCount = 5;
    if (layer < 0 || layer >= LayerCount) {
        call.ReportMistake(Here(), u"レイヤー番号が不正です。");
        layer = 0;
    }
    if (effect < 0 || effect >= EffectCount) {
        call.ReportMistake(Here(), u"効果番号が不正です。");
        effect = 0;
    }
    TaskDeactivateDetach(adventure.GetTask(AdvTask::Transition));
    if (ArePassingEffectsShown()) {
        TRY(LogHr(StartEffect({.slot = adventure.Slot(AdvTask::Transition),
                               .parent = adventure.GetAdventureTask(),
                               .drawPriority = GetEffectPriority(layer, order),
                               .duration = GetEffectTime(duration)},
                              effect, edge)));
    }
    return call.NextFrame();  // the old screen is taken when this frame is drawn
}

HRESULT WaitForTransition(ScriptCall& call, CTWork_Adventure& adventure) {
    return WaitForEffect(call, adventure, AdvTask::Transition);
}

// Fades.

/// Sounds end, too.
HRESULT LeaveOnlyColor(CTWork_Adventure& adventure, COLORREF color) {
    TheObjectManager.DeletePresetSets();
    TRY(adventure.ClearStage());
    TheSndManager.DeleteAllObjects();
    return LogHr(AdvObjectCreateColorBg(TheObjectManager, 1, 1, 0, color));
}

class CTevWork_Fade final : public IScriptCommandWork {
public:
    COLORREF color;
};

HRESULT WaitForFade(ScriptCall& call) {
    CTevWork_Fade* item = nullptr;
    CTWork_Adventure* adventure = nullptr;
    TRY(call.GetPending(item));
    TRY(call.GetOwner(adventure));
    ScenarioCheckSkip();
    if (!ScenarioIsSkipping() && FadeIsRunning(adventure->GetTask(AdvTask::Fade))) {
        return S_OK;
    }
    TRY(LeaveOnlyColor(*adventure, item->color));
    return call.Next();
}

HRESULT FadeTo(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t duration, COLORREF color,
               std::uint32_t blend = GsBlendNormal) {
    const bool isSeen = duration != 0 && ArePassingEffectsShown();
    if (isSeen) {
        TRY(LogHr(FadeStart(GetEffectPlace(adventure, AdvTask::Fade),
                            {.duration = GetEffectTime(duration), .color = color, .blend = blend})));
    }
    TRY(adventure.HideWindow(isSeen));
    auto item = std::make_unique<CTevWork_Fade>();
    item->color = color;
    return call.Wait(std::move(item), WaitForFade);
}

HRESULT StopRumble(CTWork_Adventure& adventure) {
    TRY(adventure.SetVibration(0, 0, 0));
    return adventure.SetVibration(1, 0, 0);
}

HRESULT FadeOut(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t duration, bool white) {
    TRY(StopRumble(adventure));
    return FadeTo(call, adventure, duration, white ? White : Black);
}

HRESULT FadeToWhite(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t duration, bool asLight) {
    TRY(StopRumble(adventure));
    return FadeTo(call, adventure, duration, White, asLight ? GsBlendAdd : GsBlendNormal);
}

HRESULT FadeToColor(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t duration, std::int32_t color) {
    return FadeTo(call, adventure, duration, {static_cast<std::uint32_t>(color)});
}

constexpr ScriptCommand Commands[] = {
    Command<StartTransition>(124, "transition"), Command<WaitForTransition>(125, "transition-wait"),
    Command<FadeOut>(126, "fade-out"),           Command<ScriptRefuse>(127),
    Command<FadeToWhite>(128, "fade-white"),     Command<ScriptRefuse>(129),
    Command<FadeToColor>(130, "fade-color"),     Command<ScriptRefuse>(131),
};

}  // namespace

std::span<const ScriptCommand> ApsTransitionCommands() {
    return Commands;
}
