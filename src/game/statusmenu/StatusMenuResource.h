// The picture sheets of the status menu. They load in the background, together with the members' pictures, so that the
// menu appears complete.
#pragma once

#include <array>
#include <memory>

#include "app/ThreadWorker.h"
#include "directgraphics/Texture.h"

class CCharInfo;

class CStatusMenuResource {
public:
    /// Places of the party, null where nobody stands.
    using Members = std::array<CCharInfo*, 4>;
    /// What the job writes.
    struct SSheets {
        CSTexture common, members;
        std::array<SIZE, 4> nameSizes{};  ///< Nothing without a name picture.
    };

    CStatusMenuResource() = default;
    ~CStatusMenuResource();
    CStatusMenuResource(const CStatusMenuResource&) = delete;
    CStatusMenuResource& operator=(const CStatusMenuResource&) = delete;

    HRESULT StartLoad(const Members& members);
    /// S_FALSE while it loads. There are no textures before it has answered S_OK.
    HRESULT PollLoad();

    const CVTexture& GetCommon() const { return *m_common; }
    const CVTexture& GetMembers() const { return *m_members; }
    /// By the place that the member had when the menu opened.
    SIZE GetNameSize(std::size_t place) const { return m_sheets.nameSizes[place]; }

private:
    SSheets m_sheets;
    std::unique_ptr<CVTexture> m_common, m_members;
    JobId m_job = 0;
};
