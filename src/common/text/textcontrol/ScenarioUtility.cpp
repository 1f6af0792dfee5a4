#include "textcontrol/ScenarioUtility.h"

#include "app/Log.h"
#include "savecontrol/LocalSaveData.h"
#include "soundcontrol/SndManager.h"
#include "textcontrol/AdvTextInfoPack.h"

bool CTevString::Assign(std::string_view text) {
    if (text.size() > MaxLength) {
        LogFail(E_INVALIDARG);
        return false;
    }
    m_text = text;
    return true;
}

bool CTevString::Copy(const CTevString& other) {
    if (&other == this) {
        LogFail(E_INVALIDARG);
        return false;
    }
    return Assign(other.m_text);
}

void ScenarioClearTextInfo(std::int32_t window) {
    if (window != 0 && window != AllMessageWindows) {
        LogFail(E_INVALIDARG);
        return;
    }
    CurrentGameState().Find(TextInfoSavePart)->Clear();
}

CAdvTextInfoPack* ScenarioGetCurrentTextInfo() {
    if (CurrentGameState().GetSceneParam().GetCurrentWindow() != 0) {
        LogFail(E_INVALIDARG);
        return nullptr;
    }
    return CurrentGameState().Find(TextInfoSavePart);
}

void ScenarioDeleteAllSounds() {
    TheSndManager.DeleteAllObjects();
}
