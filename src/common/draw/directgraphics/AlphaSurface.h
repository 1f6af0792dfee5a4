#pragma once

#include <cstdint>
#include <vector>

/// A picture in memory with one byte for each pixel: the coverage of a glyph.
class CAlphaSurface {
public:
    /// Rows are rounded up to the alignment, a power of two (0: no rounding). A bottom-up plane has its row 0 last in
    /// memory and a negative pitch.
    bool Create(std::uint32_t width, std::uint32_t height, std::uint32_t alignment = 0, bool bottomUp = false);
    void Free();

    /// Sets the pixels, but not the padding behind each row.
    bool Fill(std::uint8_t value);
    /// Zeroes everything, the padding included.
    bool Clear();

    std::uint32_t GetWidth() const { return m_width; }
    std::uint32_t GetHeight() const { return m_height; }
    std::int32_t GetPitch() const { return m_pitch; }
    /// Row r starts at GetRow0() + r * GetPitch(). Null when empty.
    std::uint8_t* GetRow0();
    const std::uint8_t* GetRow0() const { return const_cast<CAlphaSurface*>(this)->GetRow0(); }

private:
    std::vector<std::uint8_t> m_buffer;
    std::uint32_t m_width = 0;
    std::uint32_t m_height = 0;
    std::int32_t m_pitch = 0;
};
