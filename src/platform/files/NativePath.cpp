#include "files/NativePath.h"

#include <dirent.h>
#include <unistd.h>

#include <algorithm>
#include <memory>

#include "text/Text.h"

namespace {

bool Exists(const std::string& path) {
    return access(path.c_str(), F_OK) == 0;
}

/// The name in the folder that differs from the wanted one in case only, or an empty text.
std::string FindNoCase(const std::string& folder, const std::string& wanted) {
    const std::unique_ptr<DIR, int (*)(DIR*)> list(opendir(folder.empty() ? "." : folder.c_str()), closedir);
    const std::u16string name = FromUtf8(wanted);
    std::string found;
    while (const dirent* entry = list ? readdir(list.get()) : nullptr) {
        // Among several, always the same one.
        if (CompareNoCase(FromUtf8(entry->d_name), name) == 0 && (found.empty() || found > entry->d_name)) {
            found = entry->d_name;
        }
    }
    return found;
}

}  // namespace

std::string NativePath(const Path& path) {
    std::string native = ToUtf8(path);
    std::replace(native.begin(), native.end(), '\\', '/');
    if (native.empty() || Exists(native)) {
        return native;
    }
    std::string resolved;
    for (std::size_t start = 0; start < native.size();) {
        const std::size_t end = std::min(native.find('/', start), native.size());
        const std::string name = native.substr(start, end - start);
        if (!name.empty() && !Exists(resolved + name)) {
            const std::string found = FindNoCase(resolved, name);
            if (found.empty()) {
                return resolved + native.substr(start);
            }
            resolved += found;
        } else {
            resolved += name;
        }
        if (end < native.size()) {
            resolved += '/';
        }
        start = end + 1;
    }
    return resolved;
}
