#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <climits>
#include <csignal>
#include <cstdio>
#include <cstdlib>

#include "files/File.h"
#include "files/NativePath.h"
#include "text/Text.h"

namespace {

/// The file that a link leads to, so that the link itself is not replaced.
std::string FollowLinks(const std::string& path) {
    char target[PATH_MAX];
    return realpath(path.c_str(), target) ? target : path;
}

bool IsReadOnly(const std::string& path) {
    struct stat status {};
    return stat(path.c_str(), &status) == 0 && (status.st_mode & (S_IWUSR | S_IWGRP | S_IWOTH)) == 0;
}

/// Makes a rename in the folder of this file last.
void SyncFolderOf(const std::string& path) {
    const std::size_t slash = path.find_last_of('/');
    const std::string folder = slash == std::string::npos ? "." : path.substr(0, slash + 1);
    const int descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (descriptor >= 0) {
        fsync(descriptor);
        close(descriptor);
    }
}

}  // namespace

bool FileIsReadOnly(const Path& path) {
    return IsReadOnly(NativePath(path));
}

void TurnWriteSignalsIntoErrors() {
    std::signal(SIGXFSZ, SIG_IGN);
    std::signal(SIGPIPE, SIG_IGN);
}

SafeFileWriter::SafeFileWriter(const Path& target) : m_targetPath(FollowLinks(NativePath(target))) {
    if (IsReadOnly(m_targetPath)) {
        m_firstError = E_READ_ONLY;
        return;
    }
    m_besidePath = m_targetPath + ".new";
    unlink(m_besidePath.c_str());  // what a killed program left
    m_firstError = m_beside.Open(FromUtf8(m_besidePath), FileMode::Create);
}

SafeFileWriter::~SafeFileWriter() {
    if (m_beside.IsOpen()) {
        m_beside.Close();
        unlink(m_besidePath.c_str());
    }
}

HRESULT SafeFileWriter::Write(std::span<const std::byte> bytes) {
    if (Succeeded(m_firstError)) {
        m_firstError = m_beside.Write(bytes.data(), bytes.size());
    }
    return m_firstError;
}

HRESULT SafeFileWriter::Commit() {
    if (Succeeded(m_firstError)) {
        m_firstError = m_beside.Flush();
    }
    if (Failed(m_firstError)) {
        return m_firstError;
    }
    struct stat old {};
    if (stat(m_targetPath.c_str(), &old) == 0) {
        chmod(m_besidePath.c_str(), old.st_mode & 07777);
    }
    if (rename(m_besidePath.c_str(), m_targetPath.c_str()) != 0) {
        return m_firstError = ResultFromErrno(errno);
    }
    m_beside.Close();
    SyncFolderOf(m_targetPath);
    return S_OK;
}

HRESULT ReplaceFile(const Path& path, std::span<const std::byte> content) {
    SafeFileWriter writer(path);
    TRY(writer.Write(content));
    return writer.Commit();
}
