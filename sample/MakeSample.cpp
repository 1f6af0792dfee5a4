// make_sample <sources> <target folder>: writes the sample game.
#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "ArchiveWriter.h"
#include "SampleSounds.h"
#include "VariableWriter.h"

namespace {

std::string ReadText(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    std::ostringstream text;
    text << file.rdbuf();
    if (!file) {
        throw std::runtime_error(path.string() + " can't be read");
    }
    return text.str();
}

void WriteBytes(const std::filesystem::path& path, const std::vector<std::byte>& bytes) {
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    if (!file.flush()) {
        throw std::runtime_error(path.string() + " can't be written");
    }
}

/// The archive of the compiled story.
void WriteScenarioArchive(const std::filesystem::path& story, const std::filesystem::path& data) {
    const std::string variables = ReadText(story / "variables.txt");
    WriteBytes(data / "tev.arc", MakeArchive({{u"sarvel.var", WriteVariableFile(ParseVariableSource(variables))}}));
}

/// Definitions that the game reads as text.
void CopyDefinitions(const std::filesystem::path& story, const std::filesystem::path& data) {
    std::filesystem::copy_file(story / "eudd.dtax", data / "eudd.dtax",
                               std::filesystem::copy_options::overwrite_existing);
}

/// The store that points the program at the sample, with its saves inside the sample's folder.
bool WriteStore(const std::filesystem::path& game) {
    std::ofstream store(game / "store.ini");
    const std::string root = std::filesystem::absolute(game).string();
    store << "[Software\\Brex\\Sarvel]\n"
          << "Install=" << root << "/\n"
          << "Data=" << root << "/data/\n"
          << "Voice=" << root << "/voice/\n"
          << "Patch=0\n"
          << "MultiUser=0\n";
    return store.good();
}

}  // namespace

int main(int argc, char** argv) {
    if (argc != 3) {
        std::fputs("make_sample <sources> <target folder>\n", stderr);
        return 2;
    }
    const std::filesystem::path game = argv[2];
    std::filesystem::create_directories(game / "data");
    std::filesystem::create_directories(game / "voice");
    try {
        WriteScenarioArchive(argv[1], game / "data");
        CopyDefinitions(argv[1], game / "data");
        WriteSampleSounds(game / "data");
    } catch (const std::exception& mistake) {
        std::fprintf(stderr, "%s\n", mistake.what());
        return 1;
    }
    return WriteStore(game) ? 0 : 1;
}
