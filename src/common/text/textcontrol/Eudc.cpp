#include "textcontrol/Eudc.h"

#include "DataFile.h"
#include "ExitErrorReport.h"
#include "app/Log.h"
#include "textcontrol/FontTable.h"
#include "user/compiler/EudcDatabase.h"

CEudcDatabase TheEudcDatabase;

HRESULT EudcLoad(const Path& dataFolder) {
    Path path;
    bool isBinary = false;
    if (const HRESULT hr = ResolveDataExt(path, dataFolder + u"eudd", isBinary); Failed(hr)) {
        return LogHr(ExitErrorNameFile(hr, dataFolder + u"eudd"));
    }
    const HRESULT hr = TheEudcDatabase.Load(path, isBinary);
    return Failed(hr) ? LogHr(ExitErrorNameFile(hr, path)) : hr;
}

void EudcRelease() {
    TheEudcDatabase.Clear();
}

std::optional<SEudcPlace> EudcLookup(char16_t placeholder) {
    const SEudcChar* const found = TheEudcDatabase.FindChar({&placeholder, 1});
    if (found == nullptr) {
        return {};
    }
    const bool isSingleByte = found->kind == EudcFontKind::SingleByte;
    return SEudcPlace{(isSingleByte ? PrivateSingleByteFace : PrivateDoubleByteFace) + found->fontId, found->code};
}
