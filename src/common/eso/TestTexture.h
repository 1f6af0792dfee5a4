// The pictures of all animations. One picture is one texture: every object that shows it holds the same CTestTexture,
// which lives until the last of them lets go, whatever is released meanwhile.
#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "directgraphics/Texture.h"
#include "user/wag/ImageCodec.h"

class CTestTexture {
public:
    /// Of a picture that belongs to no player.
    static constexpr std::int32_t Shared = -1;

    CTestTexture(std::u16string_view archive, std::u16string_view name, std::int32_t owner);

    bool Is(std::u16string_view archive, std::u16string_view name) const {
        return m_name == name && m_archive == archive;
    }
    std::int32_t GetOwner() const { return m_owner; }

    /// On any thread; whoever comes second waits for the first one and gets what he got. Only E_CANCELLED leaves the
    /// picture for another try.
    HRESULT Load(const CancelPoll& cancelled = {});

    // Of a picture that was loaded; main thread. One that is missing has no size and no texture.
    SIZE GetSize() const { return m_size; }
    std::uint32_t GetEdge() const { return m_image.GetEdge(); }
    const std::shared_ptr<IDirect3DTexture9>& GetTexture();
    /// Gives the video memory back until the picture is drawn again.
    void Surrender() { m_video.reset(); }

private:
    HRESULT LoadFile(const CancelPoll& cancelled);

    const std::u16string m_archive, m_name;
    const std::int32_t m_owner;
    std::mutex m_loading;
    std::atomic<bool> m_loaded = false;
    HRESULT m_result = S_OK;
    CSTexture m_image;
    SIZE m_size{};
    std::unique_ptr<CVTexture> m_video;
};

/// Finds pictures by their names, so that each is loaded once. Main thread only.
class CEsoTextures {
public:
    static constexpr std::size_t Limit = 2048;

    /// The picture of that name, still to be loaded when it is new. Null when there are too many.
    std::shared_ptr<CTestTexture> Get(std::u16string_view archive, std::u16string_view name, std::int32_t owner);
    void ReleaseTexturesOf(std::int32_t owner);
    void ReleaseAll();
    void Surrender();
    std::size_t Count() const { return m_textures.size(); }

private:
    std::vector<std::shared_ptr<CTestTexture>> m_textures;
    bool m_fullWasLogged = false;
};

extern CEsoTextures TheEsoTextures;
