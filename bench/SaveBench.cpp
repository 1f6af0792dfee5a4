#include "SaveBench.h"

#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "AppFolders.h"
#include "Bench.h"
#include "BenchScreen.h"
#include "DataChar.h"
#include "DataFileWriter.h"
#include "GameTables.h"
#include "SaveParts.h"
#include "TableBench.h"
#include "VariableWriter.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/LocalSaveData.h"
#include "savecontrol/LocalSaveDeque.h"
#include "savecontrol/SaveThumbnail.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "tasksystem/TaskControler.h"
#include "text/Text.h"
#include "userinterface/UIFControl.h"

namespace {

std::atomic<std::chrono::milliseconds> diskDelay{};

}  // namespace

/// Takes the place of the system's function in this program, so that a disk can be slow.
int fsync(int descriptor) {
    std::this_thread::sleep_for(diskDelay.load());
    return fdatasync(descriptor);
}

namespace {

/// A game that can be saved, in a folder of its own.
class Game {
public:
    Game() {
        WriteDataFile(m_folder / "tev" / "sarvel.var", WriteVariableFile(ParseVariableSource("local gold")));
        AppFolders().data = AppFolders().save = FromUtf8(m_folder.string() + "/");
        m_screen.OpenOn(TheGraphics);
        TheTaskController = std::make_unique<CTaskController>(m_control, TheGraphics);
        JoinSaveParts();
        ScenarioVariablesInit();
        LocalSaveRegisterData(TheLocalSaveData());
    }
    ~Game() {
        LocalSaveClearRotations();
        LocalSaveReleaseData();
        ScenarioVariablesRelease();
        TheTaskController.reset();
        TheGraphics.Release();
        std::filesystem::remove_all(m_folder);
    }

private:
    const std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / ("kestrova_bench" + std::to_string(getpid()));
    BenchScreen m_screen;
    GsUIF::CControl m_control;
};

bool FillParty() {
    constexpr int Skills = 1500, SkillItems = 500;
    CSkillInfoCtrl& skills = GetSkillInfoCtrl();
    for (std::uint32_t heroine = 1; heroine <= 4; ++heroine) {
        CCharInfo* character = nullptr;
        if (Failed(CreateCharFromSetting(heroine, true, character))) {
            return false;
        }
    }
    for (int i = 0; i < Skills; ++i) {
        CSkillInfo* const skill = skills.CreateSkill(u"FoundAlicia", 0);
        if (!skill || (i < SkillItems && Failed(GetItemInfoCtrl().AddSkillItem(*skill, false, nullptr, 0)))) {
            return false;
        }
    }
    return true;
}

}  // namespace

std::string MeasureSave() {
    const Game game;
    bool works = true;
    const double save = BestOf(5, [&] { works = works && LocalSaveSaveSlot(1, nullptr) == S_OK; });
    const double load = BestOf(5, [&] { works = works && LocalSaveLoadSlot(1) == S_OK; });
    std::array<char, 64> text{};
    std::snprintf(text.data(), text.size(), works ? "%.1f ms, %.1f ms" : "failed", save * 1000, load * 1000);
    return text.data();
}

std::string MeasureKeeping() {
    using namespace std::chrono_literals;
    const Game game;
    AppFolders().data = SampleDataFolder();
    bool works = Succeeded(LoadDataChar()) && FillParty() && Succeeded(SaveDataCaptureScreen());
    LocalSaveInitRotations();
    const auto measureLongest = [] {
        double longest = 0;
        for (int rest = 0; rest < 20; ++rest) {
            longest = std::max({longest, BestOf(1, LocalSaveKeepGame), BestOf(1, [] { AutoSaveExecute(); })});
            std::this_thread::sleep_for(20ms);
        }
        return longest * 1000;
    };
    const double usual = measureLongest();
    diskDelay = 500ms;
    const double slow = measureLongest();
    diskDelay = 0ms;
    LocalSaveFinishKeeping();
    works = works && LocalSaveIsSlotFile(InterruptSlot) && TheAutoSaves.GetSaveCount() == RotationSlotCount;
    TheLocalSaveData().Reset();
    ReleaseDataChar();
    std::array<char, 64> text{};
    std::snprintf(text.data(), text.size(), works ? "%.1f ms; %.1f ms" : "failed", usual, slow);
    return text.data();
}

std::string MeasureRotations() {
    const Game game;
    LocalSaveInitRotations();
    for (std::uint32_t count = 0; count < RotationSlotCount; ++count) {
        TheAutoSaves.SaveToOldest();
        TheQuickSaves.SaveToOldest();
    }
    const double seconds = BestOf(5, LocalSaveInitRotations);
    std::array<char, 64> text{};
    std::snprintf(text.data(), text.size(), "%.1f ms for %zu saves", seconds * 1000,
                  TheAutoSaves.GetSaveCount() + TheQuickSaves.GetSaveCount());
    return text.data();
}

std::string MeasureRecoveryPoint() {
    const Game game;
    AppFolders().data = SampleDataFolder();
    bool works = Succeeded(LoadDataChar()) && FillParty();
    const double seconds = BestOf(20, [&] { works = works && TheLocalSaveData().StoreRecoveryPoint1() == S_OK; });
    TheLocalSaveData().Reset();
    ReleaseDataChar();
    std::array<char, 64> text{};
    std::snprintf(text.data(), text.size(), works ? "%.2f ms" : "failed", seconds * 1000);
    return text.data();
}
