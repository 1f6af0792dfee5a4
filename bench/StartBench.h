#pragma once

#include <filesystem>
#include <string>

/// Printed in place of figures when the program has failed.
inline constexpr const char* DidNotRun = "the program did not run";

/// What a run of the program took.
struct ProgramUse {
    bool ended = false;
    long kilobytes = 0;  ///< At most, at any time.
    double cpuSeconds = 0;
};
/// Plays this script without a screen, on the installation of the store.
ProgramUse PlayProgram(const std::string& script, const std::filesystem::path& store);
/// Where the program lies; the sample game is in "../game" from there.
std::filesystem::path ProgramFolder();

/// Starts the program itself on the sample game, without a screen.
std::string MeasureStart();
/// What a picture that stands still costs: the title, the story at a message, and bare OpenGL that draws and presents.
std::string MeasureStillScreens();
