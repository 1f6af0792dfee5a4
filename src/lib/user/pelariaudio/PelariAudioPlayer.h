// Plays one sound of the game: music, effects and voices as streams that loop between their loop points, the short
// sounds of menus from memory. A player opens one sound after another.
#pragma once

#include <array>

#include "dx/DsBaseBuffer.h"
#include "user/pelariaudio/PelariFormat.h"

/// How a sound is held. One with loop points is always streamed.
enum class PelariLoad {
    Stream,
    Static,      ///< In memory, unless it has loop points.
    StaticOnly,  ///< In memory; one with loop points is refused.
};

class CPelariAudioPlayer final : public CDsBaseBuffer {
public:
    ~CPelariAudioPlayer() override { Close(); }

    HRESULT OpenPath(const Path& path, PelariLoad load);
    /// The window's whole content.
    HRESULT OpenFile(CPartialFile& file, PelariLoad load);
    /// `size` bytes from the file's position on.
    HRESULT OpenHandle(const File& file, std::uint32_t size, PelariLoad load);
    void Close();

private:
    static constexpr std::size_t DecodeSize = 4096;

    HRESULT OpenStream(PelariLoad load);

    HRESULT FillBuffer(std::span<std::byte> to, bool loop) override;
    HRESULT SeekSample(std::uint32_t sample) override;
    std::uint32_t TellSample() const override;

    HRESULT Decode(bool loop);
    bool SeekLoopStart();

    CPartialFile m_file;
    PelariStreamInfo m_info;
    VorbisReader m_stream;
    std::size_t m_blockSize = 0;
    std::array<std::byte, DecodeSize> m_decoded{};
    std::span<const std::byte> m_pending;  ///< Decoded and not yet handed out.
    std::uint64_t m_position = 0;          ///< Bytes of samples up to the end of what is decoded.
    bool m_atLoopEnd = false;              ///< The next samples come from the loop's start.
};

/// Opens an entry of a pack on the disk. A failure leaves the player empty.
HRESULT PelariLoadPackEntry(CPelariAudioPlayer& player, const Path& pack, std::uint32_t entry, PelariLoad load);
