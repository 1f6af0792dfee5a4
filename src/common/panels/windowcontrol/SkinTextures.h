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

    /// Uploads each image into the texture with its index. Both must have the same edge; there may be more textures.
    HRESULT SetSources(const CSTextureArray& images);

    /// E_NO_MORE_ITEMS when there is none with this index. The pointer keeps the texture for others who draw from it
    /// after its window has gone.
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
