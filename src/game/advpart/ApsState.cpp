#include "ApsState.h"

#include "DataChar.h"
#include "savecontrol/GlobalSave.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/ScenarioVariable.h"

namespace {

HRESULT GetDifficulty(ScriptCall& call, std::int32_t& difficulty) {
    difficulty = static_cast<std::int32_t>(LocalSaveGetDifficulty());
    return call.Next();
}

HRESULT CountItem(ScriptCall& call, std::int32_t& count, const std::u16string& item) {
    const CItemInfo* const stack = GetItemInfoCtrl().FindAny(item);
    count = stack ? stack->count + stack->equippedCount : 0;
    return call.Next();
}

HRESULT GetClearFlag(ScriptCall& call, std::int32_t& answer, std::int32_t flag) {
    answer = GlobalSaveIsClearFlag(static_cast<std::uint32_t>(flag)) ? 1 : 0;
    return call.Next();
}

/// Scripts work on the game state's own variables: there is nothing to bring back.
HRESULT RestoreVariable(ScriptCall& call, const std::u16string& name) {
    if (LocalVariableNames().Find(name) < 0) {
        call.ReportMistake(Here(), u"ローカル腳本変数 \"%s\" は存在していません。", name);
    }
    return call.Next();
}

constexpr ScriptCommand Commands[] = {
    Command<GetDifficulty>(175, "get-difficulty"),
    Command<RestoreVariable>(421, "variable-restore"),
    Command<CountItem>(432, "get-item-count"),
    Command<GetClearFlag>(434, "get-clear-flag"),
};

}  // namespace

std::span<const ScriptCommand> ApsStateCommands() {
    return Commands;
}
