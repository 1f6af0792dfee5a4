// What everyone needs who opens a picture container: its keys, its owner, its result codes, its mosaic areas.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "files/File.h"
#include "user/wag/Gaf004Loader.h"

class CEsMosaicArea;

/// Opens the header of a container, or its entries.
using WagKey = std::vector<std::uint8_t>;

HRESULT WagErrorToHr(ImageResult code);

/// Whether the container was made for this game: its info block begins with an accepted owner name and a zero.
bool WagCheckOwner(const SGaf004Info& info);

WagKey WagKeyFromName(std::string_view name);
/// The key of a container's header. It follows from the file's name without folders and case, so a container can't be
/// renamed after it was made.
WagKey WagKeyFromFileName(std::u16string_view path);

/// Opens the container that starts where the file stands, checks its owner and unlocks its entries. An empty key is
/// made from the file name. E_FAIL for a container of another product, which stays open.
HRESULT WagOpen(CGaf004Loader& reader, File& file, std::u16string_view fileName, const WagKey& key = {});

/// The name of an entry's picture; empty when it has none.
HRESULT WagReadName(CGaf004Loader& reader, const SGaf004EntryInfo& info, std::u16string& name);

/// The mosaic areas stored with an entry, in the place of what `areas` held. S_FALSE when it has none.
HRESULT WagReadMosaicInfo(CGaf004Loader& reader, std::uint32_t entry, CEsMosaicArea& areas);
HRESULT WagReadMosaicInfoFromHandle(File& file, std::uint32_t entry, const WagKey& key, CEsMosaicArea& areas);
HRESULT WagReadMosaicInfoFromFile(const Path& path, std::uint32_t entry, const WagKey& key, CEsMosaicArea& areas);
