#include "battlecommon/BattleWindow.h"

#include "app/Log.h"
#include "battlecommon/BattleTask.h"
#include "windowcontrol/AdvWindow.h"

namespace {

constexpr std::int32_t Unanswered = 2;

std::int32_t answer = Unanswered;

CTaskInfo* GetWindow() {
    return BattleGetTaskSlot(BattleSlot::MessageWindow);
}

}  // namespace

void ShowMessageWindow(bool animate) {
    if (CTaskInfo* const window = GetWindow()) {
        MayFail(AdvWindowShow(window, animate));
    }
}

void HideMessageWindow(bool animate) {
    if (CTaskInfo* const window = GetWindow()) {
        MayFail(AdvWindowHide(window, animate));
    }
}

void BattleClearMessageWindow() {
    CTaskInfo* const window = GetWindow();
    if (window && AdvWindowIsMoving(window)) {
        MayFail(AdvWindowRequestClear(window));  // it keeps its text while it fades
    } else if (window) {
        MayFail(AdvWindowClearText(window));
        MayFail(AdvWindowSetFace(window, 0));
    }
    CAdvTextInfoPack& text = TheBattleText();
    const std::int32_t face = text.facePicture, effect = text.charEffect;
    text.Clear();
    text.facePicture = face;
    text.charEffect = effect;
}

HRESULT OpenDialog(CTaskInfo& task, std::u16string_view text, bool question, const DialogLabels& labels) {
    TaskSlot& slot = BattleTaskSlot(BattleSlot::Dialog);
    answer = Unanswered;
    const SBattlePriorities priorities = BattleGetPriorities(BattleSlot::Dialog);
    const HRESULT hr = question ? QueryDialogEsCreate(slot, &task,
                                                      YesOrCancel({.text = text,
                                                                   .labels = labels,
                                                                   .movePriority = priorities.move,
                                                                   .drawPriority = priorities.draw}),
                                                      answer)
                                : MessageDialogEsCreate(slot, &task,
                                                        {.text = text,
                                                         .lines = MessageLines::Centred,
                                                         .movePriority = priorities.move,
                                                         .drawPriority = priorities.draw});
    if (hr == S_FALSE) {
        answer = AnswerYes;
    }
    return LogHr(hr);
}

bool IsDialogYes() {
    return answer == AnswerYes;
}

bool IsDialogClosed() {
    return !TaskIsActive(BattleGetTaskSlot(BattleSlot::Dialog));
}
