#pragma once

#include <cstddef>
#include <cstdint>

#include "direct3d/Direct3DTypes.h"

/// Holds the pixels of a CSTexture, a CSurface or an IDirect3DSurface9 locked for as long as it lives.
template <typename Picture>
class LockedPixels {
public:
    explicit LockedPixels(Picture& picture, const RECT* rect = nullptr, std::uint32_t flags = 0)
        : m_picture(picture), m_result(picture.LockRect(m_locked, rect, flags)) {}
    ~LockedPixels() {
        if (Succeeded(m_result)) {
            MayFail(m_picture.UnlockRect());
        }
    }
    LockedPixels(const LockedPixels&) = delete;
    LockedPixels& operator=(const LockedPixels&) = delete;

    HRESULT Result() const { return m_result; }
    std::int32_t Pitch() const { return m_locked.Pitch; }
    std::byte* Bits() const { return static_cast<std::byte*>(m_locked.pBits); }
    std::byte* Row(std::int32_t y) const { return Bits() + std::ptrdiff_t{y} * m_locked.Pitch; }

private:
    Picture& m_picture;
    D3DLOCKED_RECT m_locked;
    HRESULT m_result;
};
