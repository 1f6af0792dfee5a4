#include "TestFiles.h"

#include <cctype>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "app/Crc.h"

namespace fs = std::filesystem;

TempFolder::TempFolder() {
    std::string pattern = (fs::temp_directory_path() / "kestrova-XXXXXX").string();
    if (mkdtemp(pattern.data()) == nullptr) {
        std::perror("mkdtemp");
        std::abort();
    }
    m_root = pattern;
}

TempFolder::~TempFolder() {
    std::error_code ignored;
    fs::remove_all(m_root, ignored);
}

Path TempFolder::Root() const {
    return fs::path(m_root + "/").u16string();
}

Path TempFolder::Put(std::string_view name, std::string_view content) const {
    return Put(name, std::as_bytes(std::span(content)));
}

Path TempFolder::Put(std::string_view name, std::span<const std::byte> content) const {
    const fs::path path = fs::path(m_root) / name;
    fs::create_directories(path.parent_path());
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char*>(content.data()), static_cast<std::streamsize>(content.size()));
    return path.u16string();
}

std::size_t TempFolder::Count() const {
    return static_cast<std::size_t>(std::distance(fs::directory_iterator(m_root), fs::directory_iterator{}));
}

ScopedVariable::ScopedVariable(const char* name, const std::string& value) : m_name(name) {
    if (const char* old = std::getenv(name)) {
        m_old = old;
    }
    setenv(name, value.c_str(), 1);
}

ScopedVariable::~ScopedVariable() {
    if (m_old) {
        setenv(m_name, m_old->c_str(), 1);
    } else {
        unsetenv(m_name);
    }
}

std::string ReadAll(const Path& path) {
    std::ifstream file(fs::path(path), std::ios::binary);
    std::ostringstream content;
    content << file.rdbuf();
    return content.str();
}

std::vector<std::byte> Bytes(std::string_view text) {
    const auto bytes = std::as_bytes(std::span(text));
    return {bytes.begin(), bytes.end()};
}

std::vector<std::byte> FromHex(std::string_view hex) {
    std::string digits(hex);
    std::erase_if(digits, [](char c) { return std::isspace(static_cast<unsigned char>(c)); });
    std::vector<std::byte> bytes;
    for (std::size_t at = 0; at < digits.size(); at += 2) {
        bytes.push_back(static_cast<std::byte>(std::stoul(digits.substr(at, 2), nullptr, 16)));
    }
    return bytes;
}

std::string ToHex(std::span<const std::byte> bytes) {
    std::string text;
    for (const std::byte byte : bytes) {
        char pair[4];
        std::snprintf(pair, sizeof pair, "%02X ", std::to_integer<unsigned>(byte));
        text += pair;
    }
    if (!text.empty()) {
        text.pop_back();
    }
    return text;
}

void SealBlock(std::vector<std::byte>& file, std::size_t start, std::size_t size, std::uint16_t running) {
    const std::uint16_t crc = Crc16Update(&file[start], size, &running);
    file[start + size] = std::byte(crc >> 8);
    file[start + size + 1] = std::byte(crc & 0xFF);
}
