#include "directgraphics/AlphaSurface.h"

#include <algorithm>
#include <bit>
#include <cstdlib>

#include "app/Log.h"

bool CAlphaSurface::Create(std::uint32_t width, std::uint32_t height, std::uint32_t alignment, bool bottomUp) {
    constexpr std::uint64_t maxBytes = 0x7FFFFFFF;  // The pitch is signed.

    const std::uint64_t round = alignment != 0 ? alignment - 1 : 0;
    const std::uint64_t stride = (width + round) & ~round;
    if (width == 0 || height == 0 || (alignment != 0 && !std::has_single_bit(alignment)) ||
        stride > maxBytes / height) {
        LogFail(E_INVALIDARG);
        return false;
    }
    m_buffer.assign(stride * height, 0);
    m_width = width;
    m_height = height;
    m_pitch = static_cast<std::int32_t>(stride) * (bottomUp ? -1 : 1);
    return true;
}

void CAlphaSurface::Free() {
    *this = {};
}

bool CAlphaSurface::Fill(std::uint8_t value) {
    if (m_buffer.empty()) {
        return false;
    }
    const std::size_t stride = static_cast<std::size_t>(std::abs(m_pitch));
    for (std::size_t start = 0; start < m_buffer.size(); start += stride) {
        std::fill_n(m_buffer.begin() + static_cast<std::ptrdiff_t>(start), m_width, value);
    }
    return true;
}

bool CAlphaSurface::Clear() {
    std::fill(m_buffer.begin(), m_buffer.end(), std::uint8_t{0});
    return !m_buffer.empty();
}

std::uint8_t* CAlphaSurface::GetRow0() {
    if (m_buffer.empty()) {
        return nullptr;
    }
    return m_pitch >= 0 ? m_buffer.data() : m_buffer.data() + std::ptrdiff_t{-m_pitch} * (m_height - 1);
}
