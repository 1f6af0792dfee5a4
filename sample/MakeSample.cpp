// make_sample <sources> <target folder>: writes the sample game.
#include <cstdio>
#include <filesystem>
#include <fstream>

namespace {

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
    return WriteStore(game) ? 0 : 1;
}
