// Loads one picture of a container into a texture in the background.
#pragma once

#include "app/ThreadWorker.h"
#include "pictures/WagUtility.h"

class CThreadJob_Load4agForSTexture final : public IThreadJob {
public:
    /// Texture and size must outlive the job. The container starts where the file stands.
    CThreadJob_Load4agForSTexture(CSTexture& texture, SIZE* size, File file, WagFrame frame)
        : m_texture(texture), m_size(size), m_file(std::move(file)), m_frame(std::move(frame)) {}

    HRESULT Run(IThreadJobHandlerInterface& handler) override;
    std::u16string GetInfo() const override;

private:
    CSTexture& m_texture;
    SIZE* m_size;
    File m_file;
    WagFrame m_frame;
};
