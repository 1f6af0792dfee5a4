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
    const Path base = dataFolder + u"eudd";
    TRY(LogHr(ExitErrorNameFile(ResolveDataExt(path, base, isBinary), base)));
    return LogHr(ExitErrorNameFile(TheEudcDatabase.Load(path, isBinary), path));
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
