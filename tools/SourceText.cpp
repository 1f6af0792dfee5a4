#include "SourceText.h"

#include <algorithm>
#include <fstream>
#include <iterator>

namespace fs = std::filesystem;

std::vector<fs::path> ListSources(const fs::path& folder, std::string_view extension) {
    std::vector<fs::path> files;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
        const fs::path& path = entry.path();
        if (entry.is_regular_file() && path.extension() == extension && !path.filename().string().starts_with('.')) {
            files.push_back(path);
        }
    }
    std::ranges::sort(files);
    return files;
}

std::string ReadSource(const fs::path& file) {
    constexpr std::string_view ByteOrderMark = "\xEF\xBB\xBF";
    std::ifstream in(file, std::ios::binary);
    std::string text((std::istreambuf_iterator<char>(in)), {});
    if (!in) {
        throw std::runtime_error(file.string() + ": it can't be read");
    }
    return text.starts_with(ByteOrderMark) ? text.substr(ByteOrderMark.size()) : text;
}
