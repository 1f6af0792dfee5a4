#include "ApsGeneral.h"

#include "AdvWork.h"
#include "GameTables.h"
#include "app/Log.h"
#include "savecontrol/GlobalSave.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioTask.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "scenariocontrol/ScriptStd.h"
#include "systemoption/SystemInf.h"

namespace {

CLocalSceneParam& Scene() {
    return CurrentGameState().GetSceneParam();
}

constexpr std::uint32_t BitMask(std::int32_t bit) {
    return 1u << (static_cast<std::uint32_t>(bit) & 31);
}

/// The title under which the next saves appear.
HRESULT SetTitle(ScriptCall& call, const std::u16string& title) {
    Scene().SetSaveTitle(title);
    return call.Next();
}
/// A failure is in the log already.
HRESULT GoOn(ScriptCall& call, HRESULT hr) {
    if (Failed(hr)) {
        call.work.CountMistake();
    }
    return call.Next();
}
HRESULT PushTitle(ScriptCall& call) {
    return GoOn(call, Scene().PushTitle());
}
HRESULT PopTitle(ScriptCall& call) {
    return GoOn(call, Scene().PopTitle());
}
HRESULT ClearTitles(ScriptCall& call) {
    Scene().ClearTitleStack();
    return call.Next();
}
HRESULT SetSceneValue(ScriptCall& call, std::int32_t value) {
    Scene().SetSceneValue(static_cast<std::uint32_t>(value));
    return call.Next();
}

/// 0: whether effects on the screen are on, 1: whether the player is asked the question of number 15.
HRESULT AskSetting(ScriptCall& call, std::int32_t setting) {
    constexpr std::uint32_t StoryQuestion = 15;
    bool isOn = false;
    if (setting == 0) {
        isOn = TheSystemInf.IsScreenEffectEnabled(false);
    } else if (setting == 1) {
        isOn = TheSystemInf.IsConfirmEnabled(StoryQuestion);
    } else {
        call.ReportMistake(Here(), u"設定番号が不正です。: val=%u", setting);
    }
    TRY(ScenarioSetResult(isOn ? 1 : 0));
    return call.Next();
}

/// For the extras.
HRESULT UnlockScene(ScriptCall& call, std::int32_t scene) {
    constexpr std::int32_t SceneCount = 20;
    if (scene < 0 || scene >= SceneCount) {
        call.ReportMistake(Here(), u"シーン番号が不正です。");
    } else {
        GlobalSaveUnlockScene(static_cast<std::uint32_t>(scene));
    }
    return call.Next();
}
HRESULT UnlockSong(ScriptCall& call, std::int32_t song) {
    if (song <= 0) {
        call.ReportMistake(Here(), u"０以下の値は指定できません。");
    } else {
        GlobalSaveUnlockSong(static_cast<std::uint32_t>(song));
    }
    return call.Next();
}
HRESULT SetClearFlag(ScriptCall& call, std::int32_t flag) {
    GlobalSaveSetClearFlag(static_cast<std::uint32_t>(flag));
    return call.Next();
}
/// The title shows the picture of that number ("title2.png") from now on, if there is one.
HRESULT SetTitleBit(ScriptCall& call, std::int32_t bit) {
    GlobalSaveSetTitleValue(BitMask(bit));
    return call.Next();
}

HRESULT SetDifficulty(ScriptCall& call, std::int32_t difficulty) {
    const std::uint32_t before = LocalSaveGetDifficulty();
    LocalSaveSetDifficulty(static_cast<std::uint32_t>(difficulty));
    if (Failed(LoadAdvPartyTables(LocalSaveGetDifficulty()))) {
        call.ReportMistake(Here(), u"there are no enemies for difficulty %d", difficulty);
        LocalSaveSetDifficulty(before);  // with one that has no enemies, no save could be loaded
        TRY(LogHr(LoadAdvPartyTables(before)));
    }
    return call.Next();
}

// What a save is marked with besides its title. The save screen shows only the bits.
HRESULT SetSaveBit(ScriptCall& call, std::int32_t bit) {
    SLocalSaveHeader& header = LocalSaveCurrentHeader();
    header.bits |= BitMask(bit);
    TRY(LogHr(TheLocalSaveData().SetSaveInfo(header)));
    return call.Next();
}
HRESULT SetSaveValue(ScriptCall& call, std::int32_t value) {
    LocalSaveCurrentHeader().value = static_cast<std::uint8_t>(value);
    return call.Next();
}

/// 0: saving, 1: quick saving.
HRESULT AllowSaving(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t flag, bool allow) {
    constexpr std::int32_t Last = CAdvSaveData::QuickSaveAllowed;
    if (flag < 0 || flag > Last) {
        call.ReportMistake(Here(), u"第１引数：設定項目の値は 0 ～ %u の範囲で指定してください。", Last);
    } else {
        adventure.SetActionFlag(static_cast<CAdvSaveData::Flag>(flag), allow);
    }
    return call.Next();
}

/// Motor 0 or 1, a speed up to 10, and a duration in milliseconds.
HRESULT VibratePad(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t motor, std::int32_t speed,
                   std::int32_t duration) {
    constexpr std::int32_t LastMotor = 1, TopSpeed = 10, FullStrength = 65535;
    const bool isMotor = motor >= 0 && motor <= LastMotor;
    const bool isSpeed = speed >= 0 && speed <= TopSpeed;
    if (!isMotor) {
        call.ReportMistake(Here(), u"第１引数：振動タイプの値は 0 ～ %u の範囲で指定してください。", LastMotor);
    }
    if (!isSpeed) {
        call.ReportMistake(Here(), u"第２引数：速度は 0 ～ 10 の範囲で指定してください。");
    }
    if (isMotor && isSpeed) {
        const std::int32_t strength = speed * FullStrength / (TopSpeed + 1);
        TRY(adventure.SetVibration(static_cast<std::uint32_t>(motor), static_cast<std::uint32_t>(strength), duration));
    }
    return call.Next();
}

HRESULT Ignore(ScriptCall& call) {
    return call.Next();
}
HRESULT IgnoreText(ScriptCall& call, const std::u16string& /*text*/) {
    return call.Next();
}

constexpr ScriptCommand Commands[] = {
    Command<SetTitle>(55, "save-title"),
    Command<PushTitle>(56, "save-title-push"),
    Command<PopTitle>(57, "save-title-pop"),
    Command<ClearTitles>(58, "save-title-forget"),
    Command<SetSceneValue>(59, "scene-value"),
    Command<AskSetting>(107, "ask-setting"),
    Command<UnlockScene>(169, "unlock-scene"),
    Command<SetDifficulty>(174, "difficulty"),
    Command<SetTitleBit>(318, "title-picture"),
    Command<ScriptRefuse>(326),
    Command<VibratePad>(338, "pad-vibration"),
    Command<AllowSaving>(411, "allow-saving"),
    Command<Ignore, SkipCheck::No>(416),
    Command<IgnoreText, SkipCheck::No>(420),
    Command<UnlockSong>(429, "unlock-song"),
    Command<SetClearFlag, SkipCheck::No>(433, "clear-flag"),
    Command<SetSaveBit, SkipCheck::No>(435, "save-bit"),
    Command<SetSaveValue>(440, "save-value"),
};

}  // namespace

std::span<const ScriptCommand> ApsGeneralCommands() {
    return Commands;
}
