#include "TableBench.h"

#include <malloc.h>

#include <cstdio>
#include <filesystem>

#include "AppFolders.h"
#include "Bench.h"
#include "GameTables.h"
#include "skillinfo/AbilityTrees.h"
#include "text/Text.h"

std::u16string SampleDataFolder() {
    const std::filesystem::path bin = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    return FromUtf8((bin / "../game/data/").string());
}

std::string MeasureTables() {
    AppFolders().data = SampleDataFolder();
    bool loaded = true;
    const std::size_t before = mallinfo2().uordblks;
    const double seconds =
        BestOf(5, [&] { loaded = loaded && Succeeded(LoadDataChar()) && Succeeded(LoadAbilityTrees()); });
    const std::size_t used = mallinfo2().uordblks - before;
    ReleaseDataChar();
    AppFolders() = {};
    if (!loaded) {
        return "the sample's tables were not loaded";
    }
    char line[64];
    std::snprintf(line, sizeof(line), "%.1f ms, %.1f MB", seconds * 1000, static_cast<double>(used) / (1 << 20));
    return line;
}
