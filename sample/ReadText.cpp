#include "ReadText.h"

#include <fstream>
#include <sstream>
#include <stdexcept>

std::string ReadText(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    std::ostringstream text;
    text << file.rdbuf();
    if (!file) {
        throw std::runtime_error(path.string() + " can't be read");
    }
    return text.str();
}
