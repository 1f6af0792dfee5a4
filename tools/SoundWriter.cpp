#include "SoundWriter.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <numeric>
#include <stdexcept>

#include "app/ByteWriter.h"
#include "app/Md5.h"
#include "user/pelariaudio/PelariFormat.h"

namespace {

constexpr int StreamNumber = 1;  ///< The same for every file, so that the same sound gives the same bytes.

/// The encoder's parts, in the order in which they need each other.
class Encoder {
public:
    Encoder(const SoundSamples& sound, float quality) {
        vorbis_info_init(&m_info);
        const auto channels = static_cast<long>(sound.channels);
        if (vorbis_encode_init_vbr(&m_info, channels, static_cast<long>(sound.rate), quality) != 0) {
            vorbis_info_clear(&m_info);
            throw std::runtime_error("the encoder refuses this kind of sound");
        }
        vorbis_comment_init(&m_comment);
        vorbis_analysis_init(&m_analysis, &m_info);
        vorbis_block_init(&m_analysis, &m_block);
        ogg_stream_init(&m_stream, StreamNumber);
    }
    ~Encoder() {
        ogg_stream_clear(&m_stream);
        vorbis_block_clear(&m_block);
        vorbis_dsp_clear(&m_analysis);
        vorbis_comment_clear(&m_comment);
        vorbis_info_clear(&m_info);
    }
    Encoder(const Encoder&) = delete;
    Encoder& operator=(const Encoder&) = delete;

    void WriteHeaders() {
        ogg_packet first, comment, books;
        vorbis_analysis_headerout(&m_analysis, &m_comment, &first, &comment, &books);
        for (ogg_packet* packet : {&first, &comment, &books}) {
            ogg_stream_packetin(&m_stream, packet);
        }
        ogg_page page;
        while (ogg_stream_flush(&m_stream, &page) != 0) {
            Append(page);
        }
    }

    /// An empty span ends the stream.
    void Write(std::span<const std::int16_t> samples, std::size_t channels) {
        const std::size_t frames = samples.size() / channels;
        float** planes = vorbis_analysis_buffer(&m_analysis, static_cast<int>(frames));
        for (std::size_t at = 0; at < samples.size(); ++at) {
            planes[at % channels][at / channels] = static_cast<float>(samples[at]) / 32768.0f;
        }
        vorbis_analysis_wrote(&m_analysis, static_cast<int>(frames));
        while (vorbis_analysis_blockout(&m_analysis, &m_block) == 1) {
            vorbis_analysis(&m_block, nullptr);
            vorbis_bitrate_addblock(&m_block);
            WritePackets();
        }
    }

    std::vector<std::byte> Take() { return std::move(m_bytes); }

private:
    void WritePackets() {
        ogg_packet packet;
        while (vorbis_bitrate_flushpacket(&m_analysis, &packet) != 0) {
            ogg_stream_packetin(&m_stream, &packet);
            ogg_page page;
            while (ogg_stream_pageout(&m_stream, &page) != 0) {
                Append(page);
            }
        }
    }

    void Append(const ogg_page& page) {
        for (const auto& [data, size] :
             {std::pair(page.header, page.header_len), std::pair(page.body, page.body_len)}) {
            const auto* bytes = reinterpret_cast<const std::byte*>(data);
            m_bytes.insert(m_bytes.end(), bytes, bytes + size);
        }
    }

    vorbis_info m_info;
    vorbis_comment m_comment;
    vorbis_dsp_state m_analysis;
    vorbis_block m_block;
    ogg_stream_state m_stream;
    std::vector<std::byte> m_bytes;
};

void WriteMagic(ByteWriter& out, std::string_view magic) {
    out.WriteText(magic);
    out.Write(PelariFormat::MagicTag);
    out.Write(PelariFormat::Version);
    out.WriteCrc();
}

}  // namespace

std::vector<std::byte> EncodeVorbis(const SoundSamples& sound, float quality) {
    constexpr std::size_t PartFrames = 1024;
    Encoder encoder(sound, quality);
    encoder.WriteHeaders();
    for (std::span<const std::int16_t> rest = sound.samples; !rest.empty();) {
        const std::size_t count = std::min(rest.size(), PartFrames * sound.channels);
        encoder.Write(rest.first(count), sound.channels);
        rest = rest.subspan(count);
    }
    encoder.Write({}, sound.channels);
    return encoder.Take();
}

void SealOggPages(std::span<std::byte> stream) {
    constexpr std::string_view Start = "OggS";
    constexpr std::size_t HeadSize = 27;  // then the sizes of the segments, whose number is the head's last byte
    auto* const bytes = reinterpret_cast<unsigned char*>(stream.data());
    const std::string_view text(reinterpret_cast<const char*>(bytes), stream.size());
    const std::size_t end = text.size() - std::min(text.size(), HeadSize);
    for (std::size_t at = text.find(Start); at < end; at = text.find(Start, at + HeadSize)) {
        const std::size_t sizes = at + HeadSize;
        const std::size_t body = sizes + bytes[sizes - 1];
        const std::size_t bodySize =
            body < text.size() ? std::accumulate(bytes + sizes, bytes + body, std::size_t{0}) : 0;
        if (body + bodySize <= text.size()) {
            ogg_page page{bytes + at, static_cast<long>(body - at), bytes + body, static_cast<long>(bodySize)};
            ogg_page_checksum_set(&page);
        }
    }
}

std::vector<std::byte> MakePelariStream(std::span<const std::byte> ogg, std::uint32_t total, LoopPoints loop) {
    CMD5 digest;
    digest.Update(ogg.data(), ogg.size());
    const auto key = std::bit_cast<VorbisReader::Key>(digest.GetDigest());

    ByteWriter out;
    WriteMagic(out, PelariFormat::StreamMagic);
    const std::size_t start = out.Size();
    out.Write(PelariFormat::HeaderTag);
    out.Write(total);
    out.Write(loop.start);
    out.Write(loop.end);
    out.Write(key);
    out.WriteCrc(start);
    for (std::size_t place = 0; place < ogg.size(); ++place) {
        out.Write(ogg[place] ^ key[place % key.size()]);
    }
    return out.Take();
}

std::vector<std::byte> MakePelariStream(const SoundSamples& sound, LoopPoints loop) {
    return MakePelariStream(EncodeVorbis(sound), sound.FrameCount(), loop);
}

std::vector<std::byte> MakePelariPack(std::span<const std::vector<std::byte>> entries) {
    if (entries.size() > 0xFFFF) {
        throw std::runtime_error("a sound pack holds 65535 sounds at most");
    }
    ByteWriter out;
    WriteMagic(out, PelariFormat::PackMagic);
    const std::size_t start = out.Size();
    out.Write(PelariFormat::HeaderTag);
    out.Write(static_cast<std::uint16_t>(entries.size()));
    out.WriteCrc(start);
    std::size_t offset =
        PelariFormat::PackTableStart + entries.size() * (PelariFormat::EntrySize + PelariFormat::CrcSize);
    for (const std::vector<std::byte>& entry : entries) {
        const std::size_t place = out.Size();
        out.Write(static_cast<std::uint32_t>(offset));
        out.WriteCrc(place);
        offset += entry.size();
    }
    for (const std::vector<std::byte>& entry : entries) {
        out.WriteBytes(entry);
    }
    return out.Take();
}
