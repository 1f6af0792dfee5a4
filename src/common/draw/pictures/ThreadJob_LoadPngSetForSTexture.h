// Loads a set of PNG files into textures in the background.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/ThreadWorker.h"
#include "base/Geometry.h"

class CSTexture;

class CThreadJob_LoadPngSetForSTexture final : public IThreadJob {
public:
    /// To be called before the job is added. Texture and size, which may be null, must outlive the job. With `create`
    /// the texture is made to fit.
    HRESULT AddEntry(std::u16string_view archiveName, std::u16string_view fileName, CSTexture& texture, SIZE* size,
                     bool create);

    /// Goes on after a file that is missing or damaged, and then ends with E_FILE_CORRUPT.
    HRESULT Run(IThreadJobHandlerInterface& handler) override;
    std::u16string GetInfo() const override;

private:
    struct Entry {
        std::u16string archiveName;
        std::u16string fileName;
        CSTexture* texture;
        SIZE* size;
        bool create;
    };

    std::vector<Entry> m_entries;
};
