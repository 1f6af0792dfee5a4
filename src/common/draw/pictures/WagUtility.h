// Pictures of containers into textures, and what containers say about them.
//
// Names are relative to the data folder. `size` may be null and receives the picture's size.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/Geometry.h"
#include "direct3d/Direct3DTypes.h"
#include "user/wag/Gaf004Utility.h"

class CSTexture;
class IRFile;

/// Which entry of which container, and where in the texture it goes.
struct WagFrame {
    std::u16string fileName;  ///< Of the container; also a full path where the file is open already.
    std::uint32_t entry = 0;
    bool create = true;                    ///< Makes the texture anew, with an edge that fits.
    std::uint32_t maxEdge = MaxImageEdge;  ///< With `create`: E_FILE_CORRUPT for a larger picture.
    POINT at;                              ///< In an existing texture; never negative.
    D3DFORMAT format = D3DFMT_UNKNOWN;     ///< Unknown: the usual one for textures.
    WagKey key;                            ///< Empty: made from the file name.
};

/// The container starts where the file stands.
HRESULT WagLoadFrameToTexture(CSTexture& texture, SIZE* size, File& file, const WagFrame& frame);
HRESULT WagLoadFrameFromFile(CSTexture& texture, SIZE* size, const WagFrame& frame);

/// Long background loads get the job thread's normal priority after this many milliseconds.
inline constexpr std::uint32_t WagJobBudget = 1000;

/// On the job thread: poll the job with JobPoll, and leave texture and size alone until it has finished. Main thread
/// only.
HRESULT WagLoadFrameAsync(CSTexture& texture, SIZE* size, const WagFrame& frame, std::uint32_t& jobId,
                          std::uint32_t budget = WagJobBudget);
/// The same from an open file; the caller may close it at once.
HRESULT WagLoad4agAsync(CSTexture& texture, SIZE* size, File& file, const WagFrame& frame, std::uint32_t& jobId,
                        std::uint32_t budget = WagJobBudget);

// Backgrounds, bust-ups and faces have packed ids that name container and entry in one number.

inline constexpr std::uint32_t BackgroundsPerFile = 1024, FiguresPerFile = 512;  // also of their faces

void WagMakeBustupName(std::uint32_t id, std::u16string& name, std::uint32_t& entry);
/// With `jobId` in the background. `mosaic` may be null and receives the entry's mosaic areas. `maxEdge` is that of
/// WagFrame.
HRESULT WagLoadBackground(CSTexture& texture, std::uint32_t id, bool create, SIZE* size,
                          CEsMosaicArea* mosaic = nullptr, std::uint32_t* jobId = nullptr,
                          std::uint32_t maxEdge = MaxImageEdge);
HRESULT WagLoadBustup(CSTexture& texture, std::uint32_t id, bool create, SIZE* size, CEsMosaicArea* mosaic = nullptr,
                      std::uint32_t* jobId = nullptr, std::uint32_t maxEdge = MaxImageEdge);
HRESULT WagLoadFace(CSTexture& texture, std::uint32_t id, bool create, SIZE* size, std::uint32_t* jobId = nullptr);
/// These two count ids from 1, as WagLoadFace does. The other loads count them from 0.
bool WagGetBackgroundFrameSize(std::uint32_t id, SIZE* size);
bool WagGetBustupFrameSize(std::uint32_t id, bool requireOrigin, SIZE* size);

/// Leaves the file where it stood.
HRESULT WagGetFrameSize(File& file, std::u16string_view name, std::uint32_t entry, SIZE& size);
HRESULT WagGetFrameSizeFromFile(std::u16string_view name, std::uint32_t entry, SIZE& size);

/// The first entry whose name begins with `entryName`, case included; E_NOT_FOUND without one. Unless `fullPath`, the
/// folders in the entries' names don't count.
HRESULT WagFindEntryByName(std::uint32_t& entry, File& file, std::u16string_view fileName,
                           std::u16string_view entryName, bool fullPath, const WagKey& key = {});

/// The point of a picture that lies at the place where it is shown. It is stored behind an entry's picture, or at the
/// end of a plain picture file.
HRESULT WagReadEntryOrigin(POINT& origin, File& file, std::u16string_view fileName, std::uint32_t entry,
                           const WagKey& key = {});
HRESULT WagReadEntryOriginFromFile(POINT& origin, std::u16string_view name, std::uint32_t entry,
                                   const WagKey& key = {});
HRESULT WagReadOrigin(POINT& origin, IRFile& file);
