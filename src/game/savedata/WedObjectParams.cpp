#include "WedObjectParams.h"

#include "EffectBlock.h"

namespace {

constexpr SaveTag BlockTag = MakeTag("AdWO");

}  // namespace

HRESULT AdvWedObjectWriteRecord(File& file, const SWedObjectParams& params) {
    return WriteEffectBlock(file, BlockTag, params);
}

HRESULT AdvWedObjectReadRecord(File& file, SWedObjectParams& params) {
    return ReadEffectBlock(file, BlockTag, params);
}
