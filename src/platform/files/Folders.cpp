#include "files/Folders.h"

#include <glib.h>

#include <filesystem>

#include "files/ConfigFolder.h"
#include "text/Text.h"

std::string ConfigFolder() {
    return g_get_user_config_dir();
}

Path ProgramPath() {
    std::error_code error;
    return FromUtf8(std::filesystem::read_symlink("/proc/self/exe", error).string());
}

Path DocumentsFolder() {
    const char* const documents = g_get_user_special_dir(G_USER_DIRECTORY_DOCUMENTS);
    return FromUtf8(documents ? documents : std::string(g_get_home_dir()) + "/Documents");
}
