#include "savecontrol/LocalSaveInfo.h"

#include "app/Log.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/LocalSaveFile.h"
#include "savecontrol/SaveThumbnail.h"

HRESULT CLocalSaveInfo::Reset() {
    slot = 0;
    header = {};
    return SaveDataCreateThumbSurface(thumbnail);
}

HRESULT CLocalSaveInfo::Load() {
    File file;
    TRY(LocalSaveOpenSlotFile(file, slot));
    return Read(file);
}

HRESULT CLocalSaveInfo::Read(File& file) {
    SLocalSaveHeader loaded;
    TRY(LocalSaveReadHeader(file, loaded));
    TRY(LocalSaveReadThumbnail(file, &thumbnail));
    header = std::move(loaded);
    return S_OK;
}
