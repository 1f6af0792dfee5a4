#include "StoryBench.h"

#include <unistd.h>

#include <cstdio>
#include <fstream>

#include "ArchiveWriter.h"
#include "DataFileWriter.h"
#include "ScenarioAssembler.h"
#include "ScriptCommands.h"
#include "StartBench.h"
#include "VariableWriter.h"

namespace fs = std::filesystem;

namespace {

/// The sample's data with a story of so many pages.
class Installation {
public:
    explicit Installation(int pages) {
        const fs::path game = ProgramFolder() / "../game";
        fs::create_directories(m_folder / "data");
        for (const fs::directory_entry& entry : fs::directory_iterator(game / "data")) {
            if (entry.path().filename() != "tev.arc") {
                fs::create_symlink(fs::absolute(entry.path()), m_folder / "data" / entry.path().filename());
            }
        }
        CScriptCommandTable commands;
        FillScriptCommandTable(commands);
        const CTevVariableDataBase variables = ParseVariableSource("global seen\nlocal rv\n");
        std::string story;
        for (int page = 0; page < pages; ++page) {
            story += "[艾莉希亞] 「第" + std::to_string(page) + "頁，海風帶著鹽味。」\n\n";
        }
        WriteDataFile(
            m_folder / "data/tev.arc",
            MakeArchive({{u"sarvel.var", WriteVariableFile(variables)},
                         {u"main2.bin", AssembleScenario(story + "to-title\n", commands.Words(), variables)}}));
        std::ofstream(Store()) << "[Software\\Brex\\Sarvel]\nInstall=" << m_folder.string()
                               << "/\nData=" << m_folder.string()
                               << "/data/\nVoice=" << (ProgramFolder() / "../game/voice/").string()
                               << "\nPatch=0\nMultiUser=0\n";
    }
    ~Installation() { fs::remove_all(m_folder); }
    Installation(const Installation&) = delete;
    Installation& operator=(const Installation&) = delete;

    fs::path Store() const { return m_folder / "store.ini"; }

private:
    const fs::path m_folder = fs::temp_directory_path() / ("kestrova-story-" + std::to_string(getpid()));
};

ProgramUse Skip(int pages) {
    const Installation installation(pages);
    // A frame for each page.
    return PlayProgram("until title\n+40 click 600 348\nuntil story\n+100 hold Ctrl\n+" + std::to_string(pages) +
                           " release Ctrl\nuntil title\n+1 quit\n",
                       installation.Store());
}

}  // namespace

std::string MeasureSkippedLines() {
    constexpr int Few = 1000, Many = 10000;
    const ProgramUse few = Skip(Few), many = Skip(Many);
    if (!few.ended || !many.ended) {
        return DidNotRun;
    }
    char line[96];
    std::snprintf(line, sizeof(line), "%.1f s, %ld MB; 1,000 lines: %.1f s, %ld MB", many.cpuSeconds,
                  many.kilobytes / 1024, few.cpuSeconds, few.kilobytes / 1024);
    return line;
}
