// A whole run of the real program on the sample game, without a screen, with a script in the player's place.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "LogReader.h"
#include "TestFiles.h"
#include "base/Color.h"
#include "base/Geometry.h"

/// The player's way from the start into the first scene. A "+" behind it counts frames from there.
inline const std::string ToStory = "until title\n+40 click 600 348\nuntil story\n";

/// Runs only draw what screenshots need. For each kind of screen one test has every frame drawn, so that the sanitizers
/// see that code, too: start, stage with its effects, battle, dungeon, field map, shop and status menu.
inline const std::string DrawEverything = "draw everything\n";

struct Screenshot {
    std::uint32_t width = 0;
    std::uint32_t height = 0;
    std::vector<D3DCOLOR> pixels;
    D3DCOLOR At(std::uint32_t x, std::uint32_t y) const { return pixels.at(std::size_t{y} * width + x); }
};

/// A file's content, as ChangeData takes it.
std::string Text(const std::vector<std::byte>& bytes);

/// An installation of its own with the sample's data: settings, saves, log and screenshots are this journey's alone,
/// and stay from one run to the next.
class Journey {
public:
    Journey();

    /// The process's exit code. CONTRIBUTING.md describes the script's lines.
    int Run(std::string_view script, std::string_view arguments = "", const std::string& environment = "");

    /// Gives this installation a copy of the data with one file changed; without content the file goes. Folders of data
    /// are named as in the sample: "data/tev.arc".
    void ChangeData(const std::string& file, const std::optional<std::string>& content);

    /// A new game plays this script in place of the sample's story. Its variables: rv, a and seen.
    void TellStory(std::string_view script);
    /// A new game begins with this script, which uses no variables and jumps into the sample's story.
    void BeginStory(std::string_view script);
    /// The same for any other script of the sample.
    void ChangeScript(const std::string& name, std::string_view script);

    /// The last run's log. When the file is damaged, it is empty, and the test has failed.
    std::vector<LogLine> Log() const;
    bool LogHas(std::u16string_view text) const;
    std::vector<std::u16string> Errors() const;  ///< Lines of the log that report an error.
    std::string Output() const { return ReadAll(File("output")); }

    Screenshot GetScreenshot(std::string_view name) const;
    /// A save's file, by its slot in three digits; empty when there is none.
    std::string ReadSave(const std::string& slot) const { return ReadAll(File("SaveData/Sarvel" + slot + ".bin")); }
    Path File(std::string_view name) const;  ///< Below the installation's folder.
    const TempFolder& Folder() const { return m_folder; }

private:
    void PutStore(const std::string& gameFolder) const;

    TempFolder m_folder;
};

/// The same screen, but for the icon behind the text, which blinks: by default that of the first page.
void ExpectSameScreen(const Journey& journey, std::string_view before, std::string_view after,
                      const RECT& icon = {300, 470, 350, 535});
