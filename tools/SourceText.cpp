#include "SourceText.h"

#include <algorithm>
#include <fstream>
#include <iterator>

#include "text/Text.h"

namespace fs = std::filesystem;

std::vector<fs::path> ListSources(const fs::path& folder, std::string_view extension) {
    std::vector<fs::path> files;
    if (!fs::exists(folder)) {
        return files;
    }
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
    if (const std::string readable = ToUtf8(FromUtf8(text)); readable != text) {
        const auto mistake = std::ranges::mismatch(text, readable).in1;
        const auto line = 1 + std::count(text.begin(), mistake, '\n');
        throw std::runtime_error(file.string() + ":" + std::to_string(line) + ": save the file as UTF-8");
    }
    return text.starts_with(ByteOrderMark) ? text.substr(ByteOrderMark.size()) : text;
}

std::string_view Trim(std::string_view text) {
    for (const std::string_view blank :
         {std::string_view(" "), std::string_view("\t"), std::string_view("\r"), WideBlank}) {
        if (text.starts_with(blank)) {
            return Trim(text.substr(blank.size()));
        }
        if (text.ends_with(blank)) {
            return Trim(text.substr(0, text.size() - blank.size()));
        }
    }
    return text;
}
