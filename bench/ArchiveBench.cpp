// Opening and reading entries of an archive, against plain reads of the same bytes.
#include "ArchiveBench.h"

#include <chrono>
#include <filesystem>

#include "AppFolders.h"
#include "ArchiveWriter.h"
#include "Bench.h"
#include "DataFile.h"
#include "DataFileWriter.h"
#include "text/Format.h"
#include "text/Text.h"

namespace {

constexpr std::uint32_t EntryCount = 1000;
constexpr std::size_t EntrySize = 0x40000;  // about a background

std::u16string EntryName(std::uint32_t number) {
    return Format(u"picture%04u.wag", number * 7919 % EntryCount);
}

}  // namespace

std::string MeasureArchive() {
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "kestrova-bench";
    std::vector<ArchiveEntry> entries;
    for (std::uint32_t i = 0; i < EntryCount; ++i) {
        entries.push_back({Format(u"picture%04u.wag", i), std::vector<std::byte>(EntrySize, std::byte{1})});
    }
    WriteDataFile(folder / "bench.arc", MakeArchive(entries));
    AppFolders().data = FromUtf8(folder.string() + "/");
    // Makes the folder old, as in play. One that has just changed would be listed anew for each entry, in search of a
    // loose file.
    std::filesystem::last_write_time(folder, std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));

    std::vector<std::byte> bytes(EntrySize);
    const double plain = BestOf(20, [&] {
        for (std::uint32_t i = 0; i < EntryCount; ++i) {
            File file;
            file.Open(AppFolders().data + u"bench.arc", FileMode::Read);
            file.Seek(static_cast<std::int64_t>(i * 7919 % EntryCount * EntrySize), SeekFrom::Start);
            file.Read(bytes.data(), bytes.size());
        }
    });
    const double entry = BestOf(20, [&] {
        for (std::uint32_t i = 0; i < EntryCount; ++i) {
            CPartialFile window;
            OpenDataFile(window, u"bench.arc", EntryName(i));
            window.Read(bytes.data(), bytes.size());
        }
    });
    std::filesystem::remove_all(folder);
    return ToUtf8(Format(u"%.2f (%.1f us an entry)", entry / plain, entry * 1e6 / EntryCount));
}
