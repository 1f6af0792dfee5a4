#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "base/Result.h"

class CSTextureArray;
class CVTexture;

namespace AdvWindow {

/// The pictures of a window's skin in video memory. The textures stay when the window changes its skin; only what they
/// show changes.
class CSkinVTextureList {
public:
    /// One texture for each edge.
    HRESULT Create(std::span<const std::uint32_t> edges);
    void Release() { m_textures.clear(); }

    /// Links and uploads. The edges must be equal; textures beyond the images stay without one.
    HRESULT SetSources(const CSTextureArray& images);

    /// E_NO_MORE_ITEMS when there is none with this index. Who draws from the texture later than its window keeps it.
    HRESULT GetTexture(std::int32_t index, std::shared_ptr<const CVTexture>& texture) const;
    std::size_t GetCount() const { return m_textures.size(); }

    // The video memory can be given up while the window isn't shown.
    HRESULT RequestTemporaryReleaseAll();
    HRESULT RestoreTemporaryReleaseAll();

private:
    void DetachSources();

    std::vector<std::shared_ptr<CVTexture>> m_textures;
};

}  // namespace AdvWindow
