// Ogg Vorbis streams, plain or scrambled, inside a window of a file.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>

#include "app/File.h"
#include "base/Result.h"

class VorbisReader {
public:
    /// The bytes with which a scrambled stream was XORed, over and over; all 0 for a plain one.
    using Key = std::array<std::byte, 16>;

    VorbisReader();
    ~VorbisReader();
    VorbisReader(const VorbisReader&) = delete;
    VorbisReader& operator=(const VorbisReader&) = delete;

    /// The stream begins at the offset in the window, which stays the caller's and must outlive the reader.
    /// E_FILE_CORRUPT also for a rate or length that no sound has.
    HRESULT Open(IRFile& file, std::int64_t offset, const Key& key = {});
    void Close();
    bool IsOpen() const;

    std::uint32_t GetChannels() const;
    std::uint32_t GetRate() const;
    std::uint32_t GetTotal() const;  ///< Sample frames.

    /// Samples of 16 bits; `got` is 0 at the end of the stream.
    HRESULT Read(std::span<std::byte> to, std::size_t& got);
    HRESULT Seek(std::uint64_t sample);

private:
    struct State;
    std::unique_ptr<State> m_state;
};

/// A result of the decoder's library.
HRESULT ResultFromVorbis(long result);
