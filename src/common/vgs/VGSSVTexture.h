#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "VGSTexture.h"
#include "app/ThreadWorker.h"
#include "directgraphics/Texture.h"

class CVGSPictureFile;

/// A picture out of a container: first an image in memory, then a texture to draw with. Main thread only.
class CVGSSVTexture final : public CVGSTexture {
public:
    CVGSSVTexture() = default;
    ~CVGSSVTexture() override { Release(); }
    CVGSSVTexture(const CVGSSVTexture&) = delete;
    CVGSSVTexture& operator=(const CVGSSVTexture&) = delete;

    /// At once; without an archive the container's name is a path. Fails only without the container: CheckLoad tells
    /// whether the picture was there. Does nothing for a texture that has its image.
    HRESULT Load(std::u16string_view archive, std::u16string_view container, std::u16string_view picture);
    HRESULT Load(CVGSPictureFile& container, std::u16string_view picture);
    /// On the job thread.
    HRESULT LoadAsync(CVGSPictureFile& container, std::u16string_view picture);
    /// True once the image is there. `failure` says whether it will never be.
    bool CheckLoad(HRESULT& failure);
    /// Load didn't get its picture. Whoever waits for a list of textures passes it over.
    bool IsMissing() const { return m_state == State::Missing; }

    /// Makes the texture from the image, or anew after it was surrendered. S_FALSE while there is no image.
    HRESULT UpdateTexture();
    /// Gives the video memory back until the next update.
    HRESULT SurrenderTexture();
    /// The same once the frame is drawn.
    HRESULT RequestSurrenderTexture();
    void Release();

    std::shared_ptr<IDirect3DTexture9> GetTexture() const override {
        return m_texture ? m_texture->GetTexture() : nullptr;
    }
    /// For sprites. Null before the first update.
    const CVTexture* GetVTexture() const { return m_texture.get(); }
    /// To change it; the next update shows that.
    CSTexture& GetImage() { return m_image; }

private:
    enum class State { Empty, Loading, Loaded, Missing, Failed };

    bool HasBegun() const { return m_state == State::Loading || m_state == State::Loaded; }
    HRESULT LoadNow(CVGSPictureFile& container, std::u16string_view picture);
    HRESULT Queue(CVGSPictureFile& container, std::u16string_view picture);
    HRESULT PollJob();
    HRESULT CreateTexture();

    std::u16string m_name;
    State m_state = State::Empty;
    HRESULT m_failure = S_OK;
    JobId m_job = 0;
    CSTexture m_image;
    std::unique_ptr<CVTexture> m_texture;
};
