// Writes archives.
#pragma once

#include <cstddef>
#include <filesystem>
#include <string>
#include <vector>

struct ArchiveEntry {
    std::u16string name;
    std::vector<std::byte> data;
};

/// The entries keep their order: it is that of their numbers. Throws for what an archive can't hold: no entry, too
/// many, a name twice, too long or outside of its code page.
std::vector<std::byte> MakeArchive(const std::vector<ArchiveEntry>& entries);

/// Writes the archive's file, or deletes it when there are no entries.
void WriteArchive(const std::filesystem::path& archive, const std::vector<ArchiveEntry>& entries);
