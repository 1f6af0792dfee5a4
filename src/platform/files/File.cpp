#include "files/File.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <utility>

#include "files/NativePath.h"

namespace {

constexpr mode_t NewFileMode = 0666;

int OpenRetrying(const char* path, int flags) {
    int descriptor;
    do {
        descriptor = open(path, flags | O_CLOEXEC, NewFileMode);
    } while (descriptor < 0 && errno == EINTR);
    return descriptor;
}

HRESULT LastError() {
    return ResultFromErrno(errno);
}

/// "Not found" tells apart whether the file is missing or already its folder.
HRESULT OpenError(const std::string& path) {
    const int error = errno;
    const std::string folder = path.substr(0, path.find_last_of('/') + 1);
    if (error == ENOENT && !folder.empty() && access(folder.c_str(), F_OK) != 0) {
        return E_PATH_NOT_FOUND;
    }
    return ResultFromErrno(error);
}

}  // namespace

HRESULT ResultFromErrno(int error) {
    switch (error) {
        case ENOENT:
            return E_FILE_NOT_FOUND;
        case ENOTDIR:
            return E_PATH_NOT_FOUND;
        case EACCES:
        case EPERM:
        case EISDIR:
            return E_ACCESS_DENIED;
        case EBADF:
            return E_INVALID_HANDLE;
        case ENOMEM:
            return E_OUTOFMEMORY;
        case EIO:
            return E_WRITE_FAULT;
        case EBUSY:
        case ETXTBSY:
        case EAGAIN:
            return E_SHARING_VIOLATION;
        case EINVAL:
            return E_INVALIDARG;
        case ENOSPC:
        case EDQUOT:
        case EFBIG:
            return E_DISK_FULL;
        case EEXIST:
            return E_ALREADY_EXISTS;
        case EROFS:
            return E_READ_ONLY;
        default:
            return E_FAIL;
    }
}

File::~File() {
    Close();
}

File::File(File&& other) noexcept : m_descriptor(std::exchange(other.m_descriptor, -1)) {}

File& File::operator=(File&& other) noexcept {
    if (this != &other) {
        Close();
        m_descriptor = std::exchange(other.m_descriptor, -1);
    }
    return *this;
}

HRESULT File::Open(const Path& path, FileMode mode) {
    Close();
    constexpr int Flags[] = {O_RDONLY, O_RDWR | O_CREAT, O_RDWR | O_CREAT | O_TRUNC};
    struct stat status {};
    const std::string native = NativePath(path, status);
    if (S_ISDIR(status.st_mode) || S_ISFIFO(status.st_mode)) {  // a pipe might never open
        return E_ACCESS_DENIED;
    }
    m_descriptor = OpenRetrying(native.c_str(), Flags[static_cast<int>(mode)]);
    return IsOpen() ? S_OK : OpenError(native);
}

HRESULT File::OpenInMemory() {
    Close();
    m_descriptor = memfd_create("file", MFD_CLOEXEC);
    return IsOpen() ? S_OK : LastError();
}

void File::Close() {
    if (m_descriptor >= 0) {
        close(std::exchange(m_descriptor, -1));
    }
}

HRESULT File::Duplicate(File& out) const {
    const int descriptor = fcntl(m_descriptor, F_DUPFD_CLOEXEC, 0);
    if (descriptor < 0) {
        return LastError();
    }
    out.Close();
    out.m_descriptor = descriptor;
    return S_OK;
}

HRESULT File::Reopen(File& out) const {
    std::int64_t position = 0;
    TRY(Tell(position));
    // Through the descriptor, so that it is this very file even when its name has gone to another one.
    const int descriptor = OpenRetrying(("/proc/self/fd/" + std::to_string(m_descriptor)).c_str(), O_RDONLY);
    if (descriptor < 0) {
        return LastError();
    }
    out.Close();
    out.m_descriptor = descriptor;
    return out.Seek(position, SeekFrom::Start);
}

HRESULT File::GetSize(std::uint64_t& size) const {
    struct stat status {};
    if (fstat(m_descriptor, &status) != 0) {
        return LastError();
    }
    size = static_cast<std::uint64_t>(status.st_size);
    return S_OK;
}

HRESULT File::SetSize(std::uint64_t size) const {
    return ftruncate(m_descriptor, static_cast<off_t>(size)) == 0 ? S_OK : LastError();
}

HRESULT File::Tell(std::int64_t& position) const {
    const off_t at = lseek(m_descriptor, 0, SEEK_CUR);
    if (at < 0) {
        return LastError();
    }
    position = at;
    return S_OK;
}

HRESULT File::Seek(std::int64_t distance, SeekFrom from) const {
    constexpr int Whence[] = {SEEK_SET, SEEK_CUR, SEEK_END};
    if (lseek(m_descriptor, distance, Whence[static_cast<int>(from)]) >= 0) {
        return S_OK;
    }
    return errno == EINVAL ? E_NEGATIVE_SEEK : LastError();
}

HRESULT File::ReadSome(void* to, std::size_t count, std::size_t& got) const {
    got = 0;
    while (got < count) {
        const ssize_t read = ::read(m_descriptor, static_cast<char*>(to) + got, count - got);
        if (read == 0) {
            break;
        }
        if (read > 0) {
            got += static_cast<std::size_t>(read);
        } else if (errno != EINTR) {
            return LastError();
        }
    }
    return m_descriptor >= 0 ? S_OK : E_INVALID_HANDLE;
}

HRESULT File::Read(void* to, std::size_t count) const {
    std::size_t got = 0;
    const HRESULT hr = ReadSome(to, count, got);
    return Succeeded(hr) && got < count ? E_END_OF_FILE : hr;
}

HRESULT File::Write(const void* from, std::size_t count) const {
    std::size_t done = 0;
    while (done < count) {
        const ssize_t written = ::write(m_descriptor, static_cast<const char*>(from) + done, count - done);
        if (written > 0) {
            done += static_cast<std::size_t>(written);
        } else if (written == 0) {
            return E_WRITE_FAULT;
        } else if (errno != EINTR) {
            return LastError();
        }
    }
    return m_descriptor >= 0 ? S_OK : E_INVALID_HANDLE;
}

HRESULT File::Flush() const {
    return fsync(m_descriptor) == 0 ? S_OK : LastError();
}

bool FileExists(const Path& path) {
    struct stat status {};
    NativePath(path, status);
    return status.st_mode != 0 && !S_ISDIR(status.st_mode);
}

bool FolderExists(const Path& path) {
    struct stat status {};
    NativePath(path, status);
    return S_ISDIR(status.st_mode);
}

HRESULT DeleteFile(const Path& path) {
    const std::string native = NativePath(path);
    return unlink(native.c_str()) == 0 ? S_OK : OpenError(native);
}

HRESULT RenameFile(const Path& from, const Path& to) {
    const std::string native = NativePath(from);
    return rename(native.c_str(), NativePath(to).c_str()) == 0 ? S_OK : OpenError(native);
}

HRESULT MakeFolder(const Path& path) {
    const std::string native = NativePath(path);
    for (std::size_t end = native.find('/', 1);; end = native.find('/', end + 1)) {
        const std::string folder = native.substr(0, end);
        if (mkdir(folder.c_str(), 0777) != 0) {
            const int error = errno;  // a folder that is there may answer in other ways than EEXIST
            struct stat status {};
            if (stat(folder.c_str(), &status) != 0) {
                return ResultFromErrno(error);
            }
            if (!S_ISDIR(status.st_mode)) {
                return E_ALREADY_EXISTS;
            }
        }
        if (end == std::string::npos) {
            return S_OK;
        }
    }
}

HRESULT ReadWholeFile(const Path& path, std::vector<std::byte>& out) {
    out.clear();
    File file;
    std::uint64_t size = 0;
    TRY(file.Open(path, FileMode::Read));
    TRY(file.GetSize(size));
    out.resize(static_cast<std::size_t>(size));
    const HRESULT hr = file.Read(out.data(), out.size());
    if (Failed(hr)) {
        out.clear();
    }
    return hr;
}
