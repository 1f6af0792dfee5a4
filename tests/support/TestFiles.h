// Folders and bytes for tests.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "files/File.h"

/// A folder of its own that goes with the object.
class TempFolder {
public:
    TempFolder();
    ~TempFolder();
    TempFolder(const TempFolder&) = delete;
    TempFolder& operator=(const TempFolder&) = delete;

    Path Root() const;  ///< With a separator at its end.
    /// Writes a file; folders in the name are made.
    Path Put(std::string_view name, std::string_view content) const;
    Path Put(std::string_view name, std::span<const std::byte> content) const;
    std::size_t Count() const;  ///< Files and folders directly inside.

private:
    std::string m_root;
};

/// An environment variable that gets its old value back.
class ScopedVariable {
public:
    ScopedVariable(const char* name, const std::string& value);
    ~ScopedVariable();
    ScopedVariable(const ScopedVariable&) = delete;
    ScopedVariable& operator=(const ScopedVariable&) = delete;

private:
    const char* m_name;
    std::optional<std::string> m_old;
};

std::string ReadAll(const Path& path);
std::vector<std::byte> Bytes(std::string_view text);
/// "4C 4F 47 20" and so on, for golden bytes.
std::vector<std::byte> FromHex(std::string_view hex);
std::string ToHex(std::span<const std::byte> bytes);

/// Stores the CRC behind a changed block anew, so that whoever reads the block judges the change itself. The CRC goes
/// on from the running value.
void SealBlock(std::vector<std::byte>& file, std::size_t start, std::size_t size, std::uint16_t running = 0);
