#include "WagWriter.h"

#include "MosaicWriter.h"
#include "ScenarioWriter.h"
#include "app/ByteWriter.h"
#include "app/DataKeys.h"
#include "text/Text.h"
#include "user/wag/Gaf004Utility.h"
#include "user/wag/WagScrambling.h"

namespace {

class ContainerWriter {
public:
    explicit ContainerWriter(std::u16string_view fileName)
        : m_headerKey(WagKeyFromFileName(fileName)), m_bodyKey(WagKeyFromName(DataKeys::PictureOwner)) {}

    std::vector<std::byte> Write(std::span<const WagEntry> entries) {
        const auto count = static_cast<std::uint32_t>(entries.size());
        const WagPadding padding = WagPaddingOf(m_headerKey);
        const std::size_t table = WagFormat::HeaderSize + padding.before;
        const std::size_t headerSize = table + entries.size() * 4 + padding.after;
        m_position = headerSize + WagFormat::CrcSize;

        std::vector<std::uint32_t> offsets;
        for (const WagEntry& entry : entries) {
            offsets.push_back(static_cast<std::uint32_t>(m_position));
            WriteEntry(entry);
        }

        ByteWriter file;
        file.Write(WagFormat::Container);
        file.Write(WagFormat::Version);
        file.WriteText(DataKeys::PictureOwner);
        file.Fill(WagFormat::OwnerBlockSize - DataKeys::PictureOwner.size());
        file.Write(count);
        file.Fill(padding.before, std::byte{0x20});
        if (count > 0) {
            const std::span<std::byte> bytes = std::as_writable_bytes(std::span(offsets));
            WagScramble(bytes, table, WagOffsetKey(m_headerKey, count));
            file.WriteBytes(bytes);
        }
        file.Fill(padding.after, std::byte{0x20});
        file.WriteCrc();
        file.WriteBytes(m_body.Data());
        return file.Take();
    }

private:
    void WriteEntry(const WagEntry& entry) {
        const std::vector<std::byte> mosaic =
            entry.mosaic.empty() ? std::vector<std::byte>() : MakeMosaicBlock(entry.mosaic);
        const std::size_t blocks = entry.names.size() + !entry.picture.empty() + !entry.alpha.empty() +
                                   !entry.comment.empty() + !mosaic.empty();
        WriteWords(WagFormat::Entry, static_cast<std::uint32_t>(blocks));
        if (!entry.picture.empty()) {
            WritePicture(WagFormat::Picture, entry.picture);
        }
        if (!entry.alpha.empty()) {
            WritePicture(WagFormat::Alpha, entry.alpha);
        }
        for (const std::u16string& name : entry.names) {
            WriteText(WagFormat::Name, EncodeGameText(name, CodePage::Japanese));
        }
        if (!entry.comment.empty()) {
            WriteText(WagFormat::Comment, entry.comment);
        }
        if (!mosaic.empty()) {
            WriteWords(WagFormat::Mosaic, static_cast<std::uint32_t>(mosaic.size()));
            WriteScrambled(mosaic);
        }
    }

    void WritePicture(std::uint32_t tag, std::span<const std::byte> picture) {
        constexpr std::byte JpegStart{0xFF};
        const std::uint32_t codec = picture.front() == JpegStart ? WagFormat::CodecJpeg : WagFormat::CodecPng;
        WriteWords(tag, static_cast<std::uint32_t>(picture.size()) + WagFormat::CodecWordSize);
        WriteWithCrc(std::uint32_t{codec << WagFormat::CodecShift});
        WriteScrambled(picture);
    }

    void WriteText(std::uint32_t tag, std::string_view text) {
        WriteWords(tag, static_cast<std::uint32_t>(text.size() + WagFormat::CrcSize));
        const std::size_t start = m_body.Size();
        WriteScrambled(std::as_bytes(std::span(text)));
        WriteCrc(start);
    }

    void WriteWords(std::uint32_t first, std::uint32_t second) { WriteWithCrc(std::array{first, second}); }

    template <typename T>
    void WriteWithCrc(const T& value) {
        const std::size_t start = m_body.Size();
        WriteScrambled(std::as_bytes(std::span(&value, 1)));
        WriteCrc(start);
    }
    void WriteScrambled(std::span<const std::byte> bytes) {
        std::vector<std::byte> scrambled(bytes.begin(), bytes.end());
        WagScramble(scrambled, m_position, m_bodyKey);
        m_body.WriteBytes(scrambled);
        m_position += scrambled.size();
    }
    /// Over the stored bytes.
    void WriteCrc(std::size_t start) {
        m_body.WriteCrc(start);
        m_position += WagFormat::CrcSize;
    }

    WagKey m_headerKey;
    WagKey m_bodyKey;
    ByteWriter m_body;
    std::uint64_t m_position = 0;  // from the container's start
};

}  // namespace

std::vector<std::byte> MakeWag(std::u16string_view fileName, std::span<const WagEntry> entries) {
    return ContainerWriter(fileName).Write(entries);
}
