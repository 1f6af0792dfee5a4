#include "ApsEffect.h"

#include <algorithm>

#include "EffectCommand.h"
#include "EsoAnimation.h"
#include "Flash.h"
#include "FocusLine.h"
#include "Shake.h"
#include "Smooth.h"
#include "Surprise.h"
#include "Vibrate.h"
#include "tasksystem/TaskUtility.h"

namespace {

/// Where a command puts its effect. Most commands don't say, and get the default.
struct SPlaceArguments {
    std::int32_t layer = 0;
    std::int32_t order = 0;
};

/// Reports a place that doesn't exist, and uses it all the same.
SPlaceArguments CheckPlace(const ScriptCall& call, std::int32_t layer, std::int32_t order) {
    constexpr std::uint32_t LastLayer = 4, LastOrder = 0xFFFFFF;
    if (static_cast<std::uint32_t>(layer) > LastLayer || static_cast<std::uint32_t>(order) > LastOrder) {
        call.ReportMistake(Here(), u"there is no layer %d with the order %d", layer, order);
    }
    return {layer, order};
}

/// For an effect that doesn't exist, or whose values its start has refused: the story goes on without it.
HRESULT GoOnWithout(ScriptCall& call, HRESULT refused) {
    call.ReportMistake(Here(), u"the effect can't be shown: hr%08x", refused);
    return call.Next();
}

/// The new effect takes the place of one that goes on for ever. That one therefore ends even where the settings hide
/// the new one.
template <typename Start>
HRESULT RunPassing(ScriptCall& call, CTWork_Adventure& adventure, AdvTask effect, const SPlaceArguments& place,
                   Start start) {
    if (!ArePassingEffectsShown()) {
        TaskDeactivateDetach(adventure.GetTask(effect));
        return call.Next();
    }
    const HRESULT hr = start(GetEffectPlace(adventure, effect, place.layer, place.order));
    return Succeeded(hr) ? WaitForEffect(call, adventure, effect) : GoOnWithout(call, hr);
}

/// An effect that can go on for ever. Saves then remember it.
template <typename Param>
struct TLastingEffect {
    AdvTask task;
    TAdvSavedEffect<Param> CAdvSaveData::*saved;
};
constexpr TLastingEffect<SVibrateParam> Vibration{AdvTask::Vibrate, &CAdvSaveData::vibration};
constexpr TLastingEffect<SShakeParam> Shaking{AdvTask::Shake, &CAdvSaveData::shake};
constexpr TLastingEffect<SFocusLineParam> FocusLines{AdvTask::FocusLine, &CAdvSaveData::focusLines};
constexpr TLastingEffect<SSmoothParam> Blur{AdvTask::Smooth, &CAdvSaveData::smooth};

template <typename Param, typename Start>
HRESULT Run(ScriptCall& call, CTWork_Adventure& adventure, const TLastingEffect<Param>& effect,
            const SPlaceArguments& place, const Param& param, bool isEndless, Start start) {
    if (!isEndless) {
        adventure.record.*effect.saved = {};
        return RunPassing(call, adventure, effect.task, place, start);
    }
    const SEffectPlace at = GetEffectPlace(adventure, effect.task, place.layer, place.order);
    if (const HRESULT hr = start(at); Failed(hr)) {
        adventure.record.*effect.saved = {};
        return GoOnWithout(call, hr);
    }
    adventure.record.*effect.saved = {.active = true, .drawPriority = at.drawPriority, .param = param};
    return call.Next();
}

template <typename Param, typename Stop>
HRESULT StopAndWait(ScriptCall& call, CTWork_Adventure& adventure, const TLastingEffect<Param>& effect, Stop stop) {
    adventure.record.*effect.saved = {};
    if (CTaskInfo* const task = adventure.GetTask(effect.task); TaskIsActive(task)) {
        TRY(LogHr(stop(task)));
    }
    return WaitForEffect(call, adventure, effect.task);
}

// Vibration.

/// As a fixed-point number with 16 fractional bits.
std::int32_t ToFixed(std::int64_t value, std::int64_t divisor = 1) {
    return static_cast<std::int32_t>((value << 16) / divisor);
}

struct SVibration {
    std::int32_t duration, rate, x, y;
    std::int32_t zoomX = 0, zoomY = 0;  ///< Percent.
    std::int32_t rotation = 0;          ///< Tenths of a degree.
};

HRESULT RunVibration(ScriptCall& call, CTWork_Adventure& adventure, const SPlaceArguments& place,
                     const SVibration& vibration) {
    constexpr std::int32_t Percent = 100, HalfTurn = 1800, SlowestDecay = 50, FastestRate = 0x7FFF;
    constexpr std::int64_t PiInMillionths = 3141593;
    const std::int32_t rate = std::clamp(vibration.rate, 0, FastestRate);
    const std::int32_t decay = ToFixed(std::max(rate / 4, SlowestDecay));
    const SVibrateParam param{.amplitudeX = ToFixed(vibration.x),
                              .decayY = decay,
                              .amplitudeY = ToFixed(vibration.y),
                              .decayX = decay,
                              .zoomX = ToFixed(vibration.zoomX, Percent),
                              .zoomXDecay = decay,
                              .zoomY = ToFixed(vibration.zoomY, Percent),
                              .zoomYDecay = decay,
                              .rotation = ToFixed(vibration.rotation * PiInMillionths / HalfTurn, 1000000),
                              .rotationDecay = decay,
                              .speed = ToFixed(rate),
                              .sustain = static_cast<std::uint32_t>(vibration.duration),
                              .cycles = 4};
    return Run(call, adventure, Vibration, place, param, vibration.duration == 0,
               [&](const SEffectPlace& at) { return VibrateStart(at, param, true); });
}

HRESULT Vibrate(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t duration, std::int32_t rate, std::int32_t x,
                std::int32_t y) {
    return RunVibration(call, adventure, {}, {duration, rate, x, y});
}

HRESULT VibrateCustom(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t layer, std::int32_t order,
                      std::int32_t duration, std::int32_t rate, std::int32_t x, std::int32_t y, std::int32_t zoomX,
                      std::int32_t zoomY, std::int32_t rotation) {
    return RunVibration(call, adventure, CheckPlace(call, layer, order),
                        {duration, rate, x, y, zoomX, zoomY, rotation});
}

HRESULT StopVibration(ScriptCall& call, CTWork_Adventure& adventure) {
    return StopAndWait(call, adventure, Vibration, VibrateStop);
}

// Flash and surprise.

HRESULT Flash(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t color) {
    const SFlash flash{.color = {static_cast<std::uint32_t>(color)}, .maxAlpha = 128, .blend = GsBlendAdd, .hold = 100};
    return RunPassing(call, adventure, AdvTask::Flash, {},
                      [&](const SEffectPlace& at) { return FlashStart(at, flash); });
}

HRESULT FlashCustom(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t layer, std::int32_t order,
                    std::int32_t rise, std::int32_t hold, std::int32_t fall, std::int32_t repetitions,
                    std::int32_t blend, std::int32_t opacity, std::int32_t color) {
    constexpr std::uint32_t Most = 255;
    const SPlaceArguments place = CheckPlace(call, layer, order);
    if (repetitions == 0) {
        return call.Next();
    }
    const SFlash flash{.color = {static_cast<std::uint32_t>(color)},
                       .maxAlpha = std::min(static_cast<std::uint32_t>(opacity), Most),
                       .blend = static_cast<std::uint32_t>(blend),
                       .rise = static_cast<std::uint32_t>(rise),
                       .hold = static_cast<std::uint32_t>(hold),
                       .fall = static_cast<std::uint32_t>(fall),
                       .repetitions = std::min(static_cast<std::uint32_t>(repetitions), Most)};
    return RunPassing(call, adventure, AdvTask::Flash, place,
                      [&](const SEffectPlace& at) { return FlashStart(at, flash); });
}

/// Three strengths, each plain, under a colour and in light.
HRESULT Surprise(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t duration, std::int32_t preset) {
    constexpr std::int32_t Strengths = 3;
    constexpr float ZoomSteps[Strengths] = {0.02f, 0.05f, 0.1f};
    constexpr struct {
        COLORREF color;
        std::uint32_t alpha, blend;
    } Overlays[] = {{White, 0, GsBlendNormal}, {{0x8080FF}, 255, GsBlendMulti}, {{0x808080}, 255, GsBlendAdd}};

    if (preset < 0 || preset >= Strengths * static_cast<std::int32_t>(std::size(Overlays))) {
        call.ReportMistake(Here(), u"there is no preset %d", preset);
        preset = 0;
    }
    const std::int32_t strength = preset % Strengths;
    const auto& overlay = Overlays[preset / Strengths];
    const SSurprise surprise{.duration = static_cast<std::uint32_t>(duration),
                             .zoomStepX = ZoomSteps[strength],
                             .zoomStepY = ZoomSteps[strength],
                             .copyAlpha = 100,
                             .extraCopies = static_cast<std::uint32_t>(strength) + 3,
                             .overlayColor = overlay.color,
                             .overlayAlpha = overlay.alpha,
                             .overlayBlend = overlay.blend};
    return RunPassing(call, adventure, AdvTask::Surprise, {},
                      [&](const SEffectPlace& at) { return SurpriseStart(at, surprise); });
}

// Shake.

struct SShaking {
    std::int32_t x, y, period;
    std::int32_t swings;
    bool halfSwingMore, decays;
};

HRESULT RunShake(ScriptCall& call, CTWork_Adventure& adventure, const SPlaceArguments& place, const SShaking& shake) {
    constexpr std::int32_t AlsoEndless = -1;
    constexpr std::uint32_t Sine = 1;
    const auto swings = static_cast<std::uint32_t>(shake.swings == AlsoEndless ? 0 : shake.swings);
    const SShakeParam param{.amplitudeX = shake.x,
                            .amplitudeY = shake.y,
                            .period = static_cast<std::uint32_t>(shake.period),
                            .swings = swings * 2 | (shake.halfSwingMore ? 1u : 0u),
                            .wave = Sine,
                            .decay = shake.decays};
    return Run(call, adventure, Shaking, place, param, param.swings == 0,
               [&](const SEffectPlace& at) { return ShakeStart(at, param, true); });
}

HRESULT Shake(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t x, std::int32_t y, std::int32_t period,
              std::int32_t swings, bool halfSwingMore, bool decays) {
    return RunShake(call, adventure, {}, {x, y, period, swings, halfSwingMore, decays});
}

HRESULT ShakeCustom(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t layer, std::int32_t order,
                    std::int32_t x, std::int32_t y, std::int32_t period, std::int32_t swings, bool halfSwingMore,
                    bool decays) {
    constexpr std::int32_t LayerCount = 5;
    if (layer < 0 || layer >= LayerCount) {
        call.ReportMistake(Here(), u"there is no layer %d", layer);
        layer = 0;
    }
    return RunShake(call, adventure, {layer, order}, {x, y, period, swings, halfSwingMore, decays});
}

HRESULT StopShake(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t halfSwings) {
    return StopAndWait(call, adventure, Shaking, [halfSwings](CTaskInfo* task) {
        return ShakeSetAmount(task, static_cast<std::uint32_t>(halfSwings));
    });
}

// Focus lines.

HRESULT RunFocusLines(ScriptCall& call, CTWork_Adventure& adventure, const SPlaceArguments& place,
                      std::int32_t duration, const SFocusLineParam& param) {
    return Run(call, adventure, FocusLines, place, param, duration == 0, [&](const SEffectPlace& at) {
        return FocusLineStart(at, static_cast<std::uint32_t>(duration), param, true);
    });
}

HRESULT ShowFocusLines(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t duration, std::int32_t preset,
                       std::int32_t x, std::int32_t y, std::int32_t color, bool blur, bool flicker) {
    constexpr std::int32_t PresetCount = 12;
    if (preset < 0 || preset >= PresetCount) {
        call.ReportMistake(Here(), u"プリセット番号が不正です。");
        preset = 0;
    }
    SFocusLineParam param;
    TRY(FocusLineSetPreset(param, static_cast<std::uint32_t>(preset), POINT{x, y}, {static_cast<std::uint32_t>(color)},
                           blur, flicker));
    return RunFocusLines(call, adventure, {}, duration, param);
}

HRESULT ShowCustomFocusLines(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t layer, std::int32_t order,
                             std::int32_t duration, std::int32_t x, std::int32_t y, std::int32_t interval,
                             std::int32_t lines, std::int32_t lifetime, std::int32_t lengthMin, std::int32_t lengthMax,
                             std::int32_t widthMin, std::int32_t widthMax, std::int32_t opacity, std::int32_t color,
                             std::int32_t blurStrength, bool flicker) {
    const auto fromPercent = [](std::int32_t percent) {
        return static_cast<float>(static_cast<std::uint32_t>(percent)) * 0.01f;
    };
    return RunFocusLines(call, adventure, CheckPlace(call, layer, order), duration,
                         {.flags = SFocusLineParam::Blur | (flicker ? SFocusLineParam::Flicker : 0),
                          .centre = {x, y},
                          .spawnInterval = static_cast<std::uint32_t>(interval),
                          .linesPerSpawn = static_cast<std::uint32_t>(lines),
                          .lifetime = static_cast<std::uint32_t>(lifetime),
                          .lengthMin = fromPercent(lengthMin),
                          .lengthMax = fromPercent(lengthMax),
                          .widthMin = widthMin,
                          .widthMax = widthMax,
                          .alpha = static_cast<std::uint8_t>(opacity),
                          .color = {static_cast<std::uint32_t>(color)},
                          .blurStrength = static_cast<std::uint8_t>(blurStrength)});
}

HRESULT StopFocusLines(ScriptCall& call, CTWork_Adventure& adventure) {
    return StopAndWait(call, adventure, FocusLines, FocusLineStop);
}

// Animations.

HRESULT PlayAnimation(ScriptCall& call, CTWork_Adventure& adventure, const std::u16string& name, bool loop) {
    constexpr std::size_t NameLimit = 261;
    if (name.size() >= NameLimit) {
        call.ReportMistake(Here(), u"エフェクト名が長すぎます。");
        return call.Next();
    }
    const std::size_t colon = std::min(name.find(u':'), name.size());
    const SEsoEffectParam param{.name = name.substr(0, colon),
                                .layer = name.substr(std::min(colon + 1, name.size())),
                                .loop = loop,
                                .endWhenDone = !loop};
    const auto start = [&](const SEffectPlace& at) {
        const HRESULT hr = EsoEffectStart(at.slot, at.parent, at.movePriority, at.drawPriority, param);
        return Succeeded(hr) && !TaskIsActive(at.slot) ? E_NOT_FOUND : hr;
    };
    if (!loop) {
        return RunPassing(call, adventure, AdvTask::Animation, {}, start);
    }
    const HRESULT hr = start(GetEffectPlace(adventure, AdvTask::Animation));
    return Succeeded(hr) ? call.Next() : GoOnWithout(call, hr);
}

HRESULT StopAnimation(ScriptCall& call, CTWork_Adventure& adventure) {
    TaskDeactivateDetach(adventure.GetTask(AdvTask::Animation));
    return call.Next();
}

// Blur.

constexpr std::uint32_t LongestBlurTime = 30000, LargestBlurRadius = 100;

bool CheckBlurValue(const ScriptCall& call, bool isValid, std::u16string_view complaint) {
    if (!isValid) {
        call.ReportMistake(Here(), complaint);
    }
    return isValid;
}
void CheckBlurTime(const ScriptCall& call, std::int32_t time) {
    CheckBlurValue(call, static_cast<std::uint32_t>(time) <= LongestBlurTime,
                   u"時間指定が不正です。時間は 30000 msec 以内で指定してください。");
}
bool CheckBlurRadius(const ScriptCall& call, std::int32_t radius) {
    return CheckBlurValue(call, static_cast<std::uint32_t>(radius) <= LargestBlurRadius, u"半径が不正です。");
}

/// Blur doesn't fade in. The time only decides whether the next command runs at once or in the next frame.
HRESULT EndBlurCommand(ScriptCall& call, std::int32_t time) {
    return time == 0 ? call.Next() : call.NextFrame();
}

HRESULT BlurCustom(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t layer, std::int32_t order,
                   std::int32_t time, std::int32_t steps, std::int32_t radius, std::int32_t strength) {
    constexpr std::uint32_t LayerCount = 5, OrderLimit = 0x1000000;
    CheckBlurTime(call, time);
    const bool isValid =
        CheckBlurValue(call, static_cast<std::uint32_t>(layer) < LayerCount, u"レイヤー指定が不正です。") &&
        CheckBlurValue(call, static_cast<std::uint32_t>(order) < OrderLimit, u"優先度指定が不正です。") &&
        CheckBlurValue(call, steps >= 1 && steps <= static_cast<std::int32_t>(CSmooth::MaxSteps),
                       u"ステップ数が不正です。") &&
        CheckBlurRadius(call, radius);
    if (isValid) {
        const SEffectPlace place = GetEffectPlace(adventure, Blur.task, layer, order);
        const SSmoothParam param{static_cast<std::uint32_t>(steps), radius, static_cast<std::uint32_t>(strength)};
        TRY(LogHr(SmoothStart(place, param)));
        adventure.record.smooth = {.active = true, .drawPriority = place.drawPriority, .param = param};
    }
    return EndBlurCommand(call, time);
}

HRESULT BlurUsual(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t layer, std::int32_t order,
                  std::int32_t time) {
    return BlurCustom(call, adventure, layer, order, time, 5, 1, 255);
}

HRESULT CheckBlur(ScriptCall& call, std::int32_t time, std::int32_t radius, std::int32_t /*value*/) {
    CheckBlurTime(call, time);
    CheckBlurRadius(call, radius);
    return EndBlurCommand(call, time);
}

HRESULT StopBlur(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t time) {
    CheckBlurTime(call, time);
    TaskDeactivateDetach(adventure.GetTask(Blur.task));
    adventure.record.smooth = {};
    return call.Next();
}

constexpr ScriptCommand Commands[] = {
    Command<Vibrate>(108, "vibrate"),
    Command<VibrateCustom>(109, "vibrate-custom"),
    Command<StopVibration>(110, "vibrate-stop"),
    Command<Flash>(111, "flash"),
    Command<FlashCustom>(112, "flash-custom"),
    Command<Surprise>(113, "surprise"),
    Command<Shake>(115, "shake"),
    Command<ShakeCustom>(116, "shake-custom"),
    Command<StopShake>(117, "shake-stop"),
    Command<ShowFocusLines>(118, "focus-lines"),
    Command<ShowCustomFocusLines>(119, "focus-lines-custom"),
    Command<StopFocusLines>(120, "focus-lines-stop"),
    Command<PlayAnimation>(121, "animation"),
    Command<StopAnimation>(123, "animation-stop"),
    Command<BlurUsual>(269, "blur"),
    Command<BlurCustom>(270, "blur-custom"),
    Command<CheckBlur>(271),
    Command<StopBlur>(272, "blur-stop"),
};

}  // namespace

std::span<const ScriptCommand> ApsEffectCommands() {
    return Commands;
}
