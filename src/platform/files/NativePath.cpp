#include "files/NativePath.h"

#include <dirent.h>
#include <sys/stat.h>

#include <algorithm>
#include <ctime>
#include <map>
#include <memory>
#include <mutex>

#include "text/Text.h"

namespace {

/// The names in a folder, by their lower-case form.
class Listing {
public:
    explicit Listing(const std::string& folder) {
        const std::unique_ptr<DIR, int (*)(DIR*)> list(opendir(folder.c_str()), closedir);
        while (const dirent* entry = list ? readdir(list.get()) : nullptr) {
            std::string& name = m_names[ToLower(FromUtf8(entry->d_name))];
            // Among several, always the same one.
            if (name.empty() || name > entry->d_name) {
                name = entry->d_name;
            }
        }
    }

    const std::string* Find(const std::string& name) const {
        const auto found = m_names.find(ToLower(FromUtf8(name)));
        return found == m_names.end() ? nullptr : &found->second;
    }

private:
    std::map<std::u16string, std::string> m_names;
};

/// Listings of folders, for as long as these don't change. Most look-ups are for loose files that don't exist.
class ListingCache {
public:
    std::string Find(const std::string& folder, const struct stat& status, const std::string& name) {
        const std::lock_guard guard(m_lock);
        Known& known = m_known[folder];
        const bool same = known.listing && known.device == status.st_dev && known.inode == status.st_ino &&
                          known.changed.tv_sec == status.st_mtim.tv_sec &&
                          known.changed.tv_nsec == status.st_mtim.tv_nsec;
        if (!same) {
            known = {status.st_dev, status.st_ino, status.st_mtim, std::make_unique<Listing>(folder)};
        }
        const std::string* found = known.listing->Find(name);
        std::string result = found ? *found : "";
        // A folder's time is coarse: what has just changed may change again and show the same time.
        if (!IsOld(status.st_mtim)) {
            m_known.erase(folder);
        }
        return result;
    }

private:
    struct Known {
        dev_t device = 0;
        ino_t inode = 0;
        timespec changed{};
        std::unique_ptr<Listing> listing;
    };

    static bool IsOld(const timespec& changed) {
        constexpr std::time_t Coarsest = 2;
        return std::time(nullptr) - changed.tv_sec > Coarsest;
    }

    std::mutex m_lock;
    std::map<std::string, Known> m_known;
};

ListingCache& Listings() {
    static ListingCache listings;
    return listings;
}

/// Resolves the path as far as it exists. False when its last part doesn't.
bool Resolve(std::string& path, struct stat& status) {
    if (stat(path.c_str(), &status) == 0) {
        return true;
    }
    const std::size_t end = path.find_last_not_of('/');
    if (end == std::string::npos) {
        return false;
    }
    const std::size_t slash = path.find_last_of('/', end);
    std::string folder = slash == std::string::npos ? "./" : path.substr(0, slash + 1);
    const std::string name = path.substr(slash + 1, end - slash);
    const std::string rest = path.substr(end + 1);
    struct stat folderStatus {};
    const bool exists = Resolve(folder, folderStatus);
    const std::string found = exists ? Listings().Find(folder, folderStatus, name) : "";
    path = (slash == std::string::npos ? "" : folder) + (found.empty() ? name : found) + rest;
    return !found.empty() && stat(path.c_str(), &status) == 0;
}

}  // namespace

std::string NativePath(const Path& path) {
    struct stat status {};
    return NativePath(path, status);
}

std::string NativePath(const Path& path, struct stat& status) {
    std::string native = ToUtf8(path);
    std::replace(native.begin(), native.end(), '\\', '/');
    if (native.empty() || !Resolve(native, status)) {
        status = {};
    }
    return native;
}
