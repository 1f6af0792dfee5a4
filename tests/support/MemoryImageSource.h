#pragma once

#include <algorithm>
#include <vector>

#include "user/wag/ImageCodec.h"

/// A picture file in memory, as a source for codecs.
class MemoryImageSource final : public IImageSource {
public:
    explicit MemoryImageSource(std::vector<std::byte> bytes) : m_bytes(std::move(bytes)) {}

    ImageResult Read(void* to, std::size_t count, std::size_t& got) override {
        got = std::min(count, m_bytes.size() - m_at);
        std::copy_n(m_bytes.begin() + static_cast<std::ptrdiff_t>(m_at), got, static_cast<std::byte*>(to));
        m_at += got;
        return ImageResult::Ok;
    }
    ImageResult Rewind() override {
        m_at = 0;
        return ImageResult::Ok;
    }

private:
    std::vector<std::byte> m_bytes;
    std::size_t m_at = 0;
};
