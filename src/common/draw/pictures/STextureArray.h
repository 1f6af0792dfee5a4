// All pictures of a container as textures.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "user/wag/Gaf004Utility.h"

class CSTexture;
class IRFile;

class CSTextureArray {
public:
    CSTextureArray();
    ~CSTextureArray();

    HRESULT Create(std::uint32_t count);  ///< That many empty textures.
    void Clear();
    std::uint32_t GetCount() const { return m_count; }
    CSTexture* GetTexture(std::uint32_t index) const;  ///< Null when out of range.

    /// The container starts where the file stands. A failure leaves the array empty.
    HRESULT LoadAll(File& file, std::u16string_view fileName, const CancelPoll& cancelled = {});
    HRESULT LoadFromOpenFile(IRFile& file, std::u16string_view fileName, const CancelPoll& cancelled = {});

private:
    std::unique_ptr<CSTexture[]> m_textures;
    std::uint32_t m_count = 0;
};
