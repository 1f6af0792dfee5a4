#include "Journey.h"

#include <gtest/gtest.h>
#include <sys/wait.h>

#include <cstdlib>
#include <filesystem>

#include "ArchiveWriter.h"
#include "MemoryImageSource.h"
#include "ScenarioAssembler.h"
#include "ScriptCommands.h"
#include "VariableWriter.h"
#include "base/Geometry.h"
#include "text/Text.h"
#include "user/wag/PngLoader.h"

namespace fs = std::filesystem;

namespace {

/// The log lies beside the program, so every journey gets a program of its own.
void PlaceProgram(const fs::path& to) {
    std::error_code failed;
    fs::create_hard_link(KESTROVA_PROGRAM, to, failed);
    if (failed) {
        fs::copy_file(KESTROVA_PROGRAM, to);
    }
}

CTevVariableDataBase StoryVariables() {
    return ParseVariableSource(
        "global seen\nlocal rv\nlocal a\nlocal nCheat\nlocal nInTraning\nlocal nDungeonMissionExecNo\n");
}

std::vector<std::byte> Assemble(std::string_view script) {
    CScriptCommandTable commands;
    FillScriptCommandTable(commands);
    return AssembleScenario(script, commands.Words(), StoryVariables());
}

}  // namespace

std::string Text(const std::vector<std::byte>& bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

Journey::Journey() {
    PutStore(KESTROVA_SAMPLE_GAME);
    PlaceProgram(ToUtf8(m_folder.Root()) + "kestrova");
}

void Journey::PutStore(const std::string& gameFolder) const {
    m_folder.Put("store.ini", "[Software\\Brex\\Sarvel]\nInstall=" + ToUtf8(m_folder.Root()) + "\nData=" + gameFolder +
                                  "/data/\nVoice=" + gameFolder + "/voice/\nPatch=0\nMultiUser=0\n");
}

void Journey::ChangeData(const std::string& file, const std::optional<std::string>& content) {
    const fs::path game = ToUtf8(m_folder.Root()) + "game";
    if (!fs::exists(game)) {
        fs::copy(KESTROVA_SAMPLE_GAME, game, fs::copy_options::recursive);
        PutStore(game);
    }
    fs::remove(game / file);
    if (content) {
        m_folder.Put("game/" + file, *content);
    }
}

void Journey::TellStory(std::string_view script) {
    ChangeData(
        "data/tev.arc",
        Text(MakeArchive({{u"sarvel.var", WriteVariableFile(StoryVariables())}, {u"main2.bin", Assemble(script)}})));
}

void Journey::BeginStory(std::string_view script) {
    ChangeScript("main2", script);
}

void Journey::ChangeScript(const std::string& name, std::string_view script) {
    ChangeData("data/tev/" + name + ".bin", Text(Assemble(script)));  // a plain file wins over one in the archive
}

int Journey::Run(std::string_view script, std::string_view arguments, const std::string& environment) {
    m_folder.Put("script", script);
    const std::string command = "cd \"" + ToUtf8(m_folder.Root()) + "\" && " + environment +
                                " KESTROVA_STORE=store.ini KESTROVA_SCRIPT=script timeout -k 60 900 ./kestrova " +
                                std::string(arguments) + " >output 2>&1";
    const int status = std::system(command.c_str());
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

Path Journey::File(std::string_view name) const {
    return m_folder.Root() + FromUtf8(name);
}

std::vector<LogLine> Journey::Log() const {
    const std::optional<std::vector<LogLine>> lines = ReadLog(Bytes(ReadAll(File("Sarvel.log"))));
    EXPECT_TRUE(lines) << "the log is damaged; the program said:\n" << Output();
    return lines.value_or(std::vector<LogLine>());
}

bool Journey::LogHas(std::u16string_view text) const {
    return std::ranges::any_of(Log(), [&](const LogLine& line) { return line.text.find(text) != line.text.npos; });
}

std::vector<std::u16string> Journey::Errors() const {
    std::vector<std::u16string> errors;
    for (const LogLine& line : Log()) {
        if (line.type == LogType::Error) {
            errors.push_back(Format(u"%s(%u) : %s", FromUtf8(line.file), line.line, line.text));
        }
    }
    return errors;
}

Screenshot Journey::GetScreenshot(std::string_view name) const {
    MemoryImageSource source(Bytes(ReadAll(File(name))));
    CPngLoader loader;
    Screenshot picture;
    EXPECT_EQ(loader.Init(&source), ImageResult::Ok);
    const ImageResult result = loader.Decode([&](const SImagePixel& pixel) {
        picture.width = pixel.width;
        picture.height = pixel.height;
        picture.pixels.push_back(D3DCOLOR::Argb(pixel.alpha, pixel.red, pixel.green, pixel.blue));
    });
    EXPECT_EQ(result, ImageResult::Ok) << name;
    return picture;
}

void ExpectSameScreen(const Journey& journey, std::string_view before, std::string_view after, const RECT& icon) {
    const Screenshot first = journey.GetScreenshot(before), second = journey.GetScreenshot(after);
    ASSERT_EQ(first.pixels.size(), second.pixels.size());
    for (std::size_t at = 0; at < first.pixels.size(); ++at) {
        const POINT place{static_cast<std::int32_t>(at % first.width), static_cast<std::int32_t>(at / first.width)};
        ASSERT_TRUE(first.pixels[at] == second.pixels[at] || icon.Contains(place))
            << after << ": " << place.x << ", " << place.y;
    }
}
