#pragma once

#include <string>
#include <string_view>

#include "app/File.h"
#include "pictures/WagUtility.h"
#include "user/wag/4agContentsInfo.h"

/// An opened picture container and what it holds.
class CVGSPictureFile {
public:
    /// Without an archive the name is a path.
    HRESULT Open(std::u16string_view archive, std::u16string_view fileName);
    /// Returns what the loaders of pictures take: the picture's place, and the container, rewound to its start. Case
    /// and folders in the name don't count. E_NOT_FOUND without such a picture.
    HRESULT Find(std::u16string_view picture, WagFrame& frame, File*& file);
    const std::u16string& GetName() const { return m_name; }

private:
    CPartialFile m_file;
    std::u16string m_name;
    C4agContentsInfo m_contents;
};
