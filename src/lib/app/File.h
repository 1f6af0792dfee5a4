// The files that readers and writers of data are given. A transfer of fewer bytes than asked for is a failure.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "app/Md5.h"
#include "base/Result.h"
#include "files/File.h"

/// A file that can be read. A closed one answers E_INVALID_HANDLE.
class IRFile {
public:
    virtual ~IRFile() = default;

    virtual void Close() = 0;
    virtual HRESULT GetSize64(std::uint64_t& size) const = 0;
    virtual HRESULT Tell64(std::int64_t& position) const = 0;
    virtual HRESULT Seek64(std::int64_t distance, SeekFrom from) = 0;
    /// Exactly `count` bytes, else E_END_OF_FILE.
    virtual HRESULT Read(void* to, std::size_t count) = 0;
    /// The open file below. It shares the position, but knows nothing of the bounds of a CPartialFile.
    virtual File& GetHandle() = 0;

    /// E_OUTOFMEMORY for what 31 bits can't count.
    HRESULT GetSize32(std::uint32_t& size) const;
    HRESULT Tell32(std::uint32_t& position) const;
    /// Also updates the running CRC with the bytes.
    HRESULT ReadCrc(void* to, std::size_t count, std::uint16_t& crc);
    HRESULT ReadMd5(void* to, std::size_t count, CMD5& digest);

    /// Everything from the start, for readers that work in memory.
    HRESULT ReadAll(std::vector<std::byte>& content);
    /// The fingerprint of everything from the start.
    HRESULT CalcMd5(Md5Digest& digest);
};

class IRWFile : public IRFile {
public:
    virtual HRESULT Write(const void* from, std::size_t count) = 0;
    HRESULT WriteCrc(const void* from, std::size_t count, std::uint16_t& crc);
    HRESULT WriteMd5(const void* from, std::size_t count, CMD5& digest);
};

/// A whole file.
class CRWFile : public IRWFile {
public:
    CRWFile() = default;
    explicit CRWFile(const File& source) { MayFail(Attach(source)); }

    HRESULT Open(const Path& path, FileMode mode);
    /// Takes a duplicate, which shares the position with the source.
    HRESULT Attach(const File& source);

    void Close() override { m_file.Close(); }
    HRESULT GetSize64(std::uint64_t& size) const override;
    HRESULT Tell64(std::int64_t& position) const override;
    HRESULT Seek64(std::int64_t distance, SeekFrom from) override;
    HRESULT Read(void* to, std::size_t count) override;
    HRESULT Write(const void* from, std::size_t count) override;
    File& GetHandle() override { return m_file; }

private:
    File m_file;
};

/// A window of a file, for reading only. Positions count from its start.
class CPartialFile : public IRFile {
public:
    /// From the source's position on. Takes a duplicate, which shares the position with the source; E_INVALIDARG when
    /// fewer bytes remain.
    HRESULT Open(const File& source, std::uint32_t size);
    /// The same, but takes the source over.
    HRESULT Open(File&& source, std::uint32_t size);

    void Close() override;
    HRESULT GetSize64(std::uint64_t& size) const override;
    HRESULT Tell64(std::int64_t& position) const override;
    HRESULT Seek64(std::int64_t distance, SeekFrom from) override;
    HRESULT Read(void* to, std::size_t count) override;
    File& GetHandle() override { return m_file; }

private:
    File m_file;
    std::int64_t m_start = 0;
    std::uint32_t m_size = 0;
};

/// Exact reads and writes of a plain file that also update a running CRC.
HRESULT ReadFileCrc(const File& file, void* to, std::size_t count, std::uint16_t& crc);
HRESULT WriteFileCrc(const File& file, const void* from, std::size_t count, std::uint16_t& crc);
