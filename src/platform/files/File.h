// Files of the system: exact reads and writes, names found whatever their case and slashes.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "base/Result.h"

/// '/' and '\' both separate folders, and the case need not match the disk's: opening resolves them.
using Path = std::u16string;

/// The result for an errno value; never S_OK.
HRESULT ResultFromErrno(int error);

enum class FileMode {
    Read,       ///< Must exist.
    ReadWrite,  ///< Opened, or made when missing.
    Create,     ///< Made anew, for reading and writing.
};

enum class SeekFrom { Start = 0, Current = 1, End = 2 };

/// One open file. The position belongs to the open file: a duplicate shares it.
class File {
public:
    File() = default;
    ~File();
    File(File&& other) noexcept;
    File& operator=(File&& other) noexcept;

    HRESULT Open(const Path& path, FileMode mode);
    /// An empty one that has no name and goes with its last handle.
    HRESULT OpenInMemory();
    void Close();
    bool IsOpen() const { return m_descriptor >= 0; }

    /// Another handle of the same open file, with the same position.
    HRESULT Duplicate(File& out) const;
    /// The same file opened once more for reading, with a position of its own that starts where this one stands.
    HRESULT Reopen(File& out) const;

    HRESULT GetSize(std::uint64_t& size) const;
    HRESULT SetSize(std::uint64_t size) const;
    HRESULT Tell(std::int64_t& position) const;
    HRESULT Seek(std::int64_t distance, SeekFrom from) const;

    /// Up to `count` bytes; fewer only at the end of the file.
    HRESULT ReadSome(void* to, std::size_t count, std::size_t& got) const;
    /// Exactly `count` bytes, else E_END_OF_FILE.
    HRESULT Read(void* to, std::size_t count) const;
    HRESULT Write(const void* from, std::size_t count) const;
    /// Everything written so far is on the disk when this returns.
    HRESULT Flush() const;

private:
    int m_descriptor = -1;
};

bool FileExists(const Path& path);
bool FolderExists(const Path& path);
/// Nobody may write it. False for a missing file.
bool FileIsReadOnly(const Path& path);
HRESULT DeleteFile(const Path& path);
/// In the same folder; what has the new name already is replaced.
HRESULT RenameFile(const Path& from, const Path& to);
/// Makes the folder and those above it; an existing one is fine.
HRESULT MakeFolder(const Path& path);
HRESULT ReadWholeFile(const Path& path, std::vector<std::byte>& out);
/// At start-up: writing beyond the system's size limit, or into a pipe that nobody reads any more, fails instead of
/// ending the program.
void TurnWriteSignalsIntoErrors();

/// Replaces a file as a whole: whatever happens in between, readers find the old content or the new, never a part.
/// A read-only file is not replaced. What is being written lies beside the file, under its name with ".new" behind it:
/// one writer at a time for each file.
class SafeFileWriter {
public:
    explicit SafeFileWriter(const Path& target);
    ~SafeFileWriter();  ///< Without Commit the old file stays as it was.
    SafeFileWriter(const SafeFileWriter&) = delete;
    SafeFileWriter& operator=(const SafeFileWriter&) = delete;

    /// The file being written, for code that seeks back to fill in a header. Check IsOpen.
    File& Stream() { return m_beside; }
    HRESULT Write(std::span<const std::byte> bytes);
    HRESULT Commit();  ///< Fails with the first error of opening or writing, if there was one.

private:
    std::string m_targetPath;
    std::string m_besidePath;  // in the same folder, since a rename can't cross file systems
    File m_beside;
    HRESULT m_firstError = S_OK;
};
/// The same for content that is ready.
HRESULT ReplaceFile(const Path& path, std::span<const std::byte> content);
