#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "VGSNameList.h"
#include "VGSSVTexture.h"

/// Pictures of one container by their names. Folders in front of a name don't count.
class CVGSTextureList {
public:
    CVGSTextureList() = default;
    ~CVGSTextureList() { ReleaseAll(); }
    CVGSTextureList(const CVGSTextureList&) = delete;
    CVGSTextureList& operator=(const CVGSTextureList&) = delete;

    /// Empty textures in place of those that were there.
    void CreateFromNames(std::span<const std::u16string> names);

    /// Without an archive the container's name is a path. At once: missing pictures are passed over.
    HRESULT LoadAll(std::u16string_view archive, std::u16string_view container);
    /// On the job thread. Ends at the first picture that is missing.
    HRESULT LoadAllAsync(std::u16string_view archive, std::u16string_view container);
    /// Whoever waits must look at `failure` too: after a failed load this stays false.
    bool IsLoadFinished(HRESULT& failure);

    HRESULT UpdateAll();
    HRESULT SurrenderAll();
    HRESULT RequestSurrenderAll();
    /// Also for whoever still holds a texture.
    void ReleaseAll();

    /// Null when there is none.
    std::shared_ptr<CVGSSVTexture> Find(std::u16string_view name) const { return m_textures.Find(name); }

private:
    TVGSNameList<std::shared_ptr<CVGSSVTexture>> m_textures;
};
