#include "StatusMenuBench.h"

#include <chrono>
#include <cstdio>
#include <thread>

#include "BenchGame.h"
#include "DataChar.h"
#include "GameTables.h"
#include "StatusMenu.h"
#include "app/ThreadWorker.h"
#include "partylist/StdPartyInfo.h"
#include "tasksystem/TaskUtility.h"

namespace {

bool isShown = false;

/// Handler of the task that holds the game: the menu is its child and has become visible.
int OnMenuMessage(CTaskInfo& /*task*/, int message, std::intptr_t /*param*/) {
    isShown = isShown || message == TaskMsg_ChildVisibleChanged;
    return 0;
}

HRESULT JoinHeroines() {
    for (std::uint32_t place = 0; place < CStdPartyInfo::PlaceCount; ++place) {
        CCharInfo* heroine = nullptr;
        TRY(CreateCharFromSetting(place + 1, true, heroine));
        TRY(TheStdParty.SetMember(place, heroine));
    }
    return S_OK;
}

/// In milliseconds; negative when it didn't open.
double OpenOnce() {
    using Clock = std::chrono::steady_clock;
    constexpr auto frameTime = std::chrono::microseconds(16667);
    constexpr int mostFrames = 300;
    SStatusMenuResult result;
    TaskSlot menu;
    if (Failed(OpenStatusMenu(&menu, nullptr, {.result = &result, .members = TheStdParty.Members()}))) {
        return -1;
    }
    isShown = false;
    const Clock::time_point start = Clock::now();
    for (int frame = 0; frame < mostFrames && !isShown; ++frame) {
        std::this_thread::sleep_until(start + frame * frameTime);
        TheThreadWorker.AccountFrameTime(16);
        BenchGame::Frame();
        if (frame == 1) {  // by now the other child, the frozen picture, is shown
            menu->SetMessageHandler(OnMenuMessage);
        }
    }
    const double spent = std::chrono::duration<double, std::milli>(Clock::now() - start).count();
    TaskKill(menu);
    BenchGame::Frame();
    return isShown ? spent : -1;
}

}  // namespace

std::string MeasureStatusMenu() {
    const BenchGame game;
    if (!game.IsReady() || Failed(LoadDataChar()) || Failed(JoinHeroines())) {
        return "no drawing device, or no sample game";
    }
    const double first = OpenOnce(), again = OpenOnce();
    TheStdParty.Clear();
    GetCharInfoList().ReleaseAll();
    ReleaseDataChar();
    char line[64];
    std::snprintf(line, sizeof line, "%.0f ms, the second time %.0f ms", first, again);
    return line;
}
