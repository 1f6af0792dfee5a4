// A container of small pictures in "gd.arc", from which the status menu's sheets are completed.
#pragma once

#include <string>
#include <string_view>

#include "app/File.h"
#include "directgraphics/Texture.h"
#include "user/wag/4agContentsInfo.h"

class CPictureContainer {
public:
    HRESULT Open(std::u16string_view name);
    /// Negative when no picture has that name.
    std::int32_t Find(std::u16string_view picture) const { return m_contents.FindByName(picture, false); }
    /// Only a picture that fits the place. `size`, if given, receives its own.
    HRESULT Paste(CSTexture& sheet, const RECT& place, std::int32_t picture, SIZE* size = nullptr);

private:
    std::u16string m_name;
    CPartialFile m_file;
    CGaf004Loader m_reader;
    C4agContentsInfo m_contents;
};
