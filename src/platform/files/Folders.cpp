#include "files/Folders.h"

#include <pwd.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "files/ConfigFolder.h"
#include "text/Text.h"

namespace {

std::string HomeFolder() {
    if (const char* home = std::getenv("HOME"); home && *home == '/') {
        return home;
    }
    const passwd* user = getpwuid(getuid());
    return user ? user->pw_dir : "/";
}

/// The value of XDG_DOCUMENTS_DIR="..." in the user's list of folders, or an empty text.
std::string NamedDocumentsFolder() {
    constexpr std::string_view Key = "XDG_DOCUMENTS_DIR=\"";
    constexpr std::string_view Home = "$HOME";
    std::ifstream list(ConfigFolder() + "/user-dirs.dirs");
    std::string found;
    for (std::string line; std::getline(list, line);) {
        if (line.starts_with(Key)) {
            found = line.substr(Key.size(), line.find('"', Key.size()) - Key.size());
        }
    }
    if (found.starts_with(Home)) {
        found.replace(0, Home.size(), HomeFolder());
    }
    while (found.size() > 1 && found.ends_with('/')) {
        found.pop_back();
    }
    return found.starts_with('/') ? found : "";
}

}  // namespace

std::string ConfigFolder() {
    const char* folder = std::getenv("XDG_CONFIG_HOME");
    return folder && *folder == '/' ? folder : HomeFolder() + "/.config";
}

Path ProgramPath() {
    std::error_code error;
    return FromUtf8(std::filesystem::read_symlink("/proc/self/exe", error).string());
}

Path DocumentsFolder() {
    const std::string named = NamedDocumentsFolder();
    return FromUtf8(named.empty() ? HomeFolder() + "/Documents" : named);
}
