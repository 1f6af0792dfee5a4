#include "battlecommon/BattleChar.h"

#include "app/Log.h"
#include "battlecommon/BattleTask.h"

HRESULT CBattleChar::Setup(SBattlePlace newPlace, CCharInfo& character, bool group, BattleScripts scripts) {
    constexpr std::int32_t lastSlot = 4;
    if (newPlace.side < 0 || newPlace.side > 1 || newPlace.slot < 0 || newPlace.slot > lastSlot) {
        return LogFail(E_INVALIDARG);
    }
    Release();
    isGroup = group;
    place = newPlace;
    data = &character;
    if (scripts == BattleScripts::Load) {
        if (const HRESULT hr = script.Load(GetScriptName()); Failed(hr)) {
            DebugErrorBox(Here(), DataFault::Error, character.define->key, u"Failed BtlScript Load. [%s] hr%08x",
                          GetScriptName(), hr);
        }
    }
    character.BindSkillSlots();
    character.Recalc();
    return S_OK;
}

void CBattleChar::Reset() {
    ResetState();
    clips.ReleaseClips();
    pictures.ReleaseCutins();
    pictures.ReleaseExtraImage();
    animationTask = nullptr;
    m_next = m_previous = nullptr;
}

void CBattleChar::Release() {
    script.Release();
    Reset();
}

std::u16string_view CBattleChar::GetScriptName() const {
    return data && data->define ? data->define->scriptLabel.View() : std::u16string_view();
}

HRESULT CBattleChar::RunScriptLabel(CTaskInfo& task, CWork_Battle& work, std::u16string_view label) {
    if (!data) {
        return LogFail(E_FAIL);
    }
    work.labelChar = this;
    const HRESULT hr = script.Run(task, work, label);
    if (Succeeded(hr)) {
        work.labelChar = nullptr;
    }
    return hr;
}

void CBattleChar::RunLabelToEnd(CTaskInfo& task, CWork_Battle& work, std::u16string_view label, bool ofPartner) {
    if (!data) {
        return;
    }
    if (label == u"OutESO") {
        Set(BattleCharFlag::Leaving);
    }
    CBattleChar& owner = ofPartner && partner ? *partner : *this;
    CBattleChar* const before = std::exchange(work.labelChar, this);
    MayFail(owner.script.RunToEnd(task, work, label));
    work.labelChar = before;
}

HRESULT CBattleChar::SetPartner(CBattleChar* other, bool shareSlots) {
    if (!data || (!other && !partner)) {
        return S_OK;
    }
    partner = other;
    return LogHr(data->SetBaseChar(other ? other->data : nullptr, shareSlots));
}
