#include "Shake.h"

#include "EffectBlock.h"

namespace {

constexpr SaveTag BlockTag = MakeSaveTag("SHAK");

}  // namespace

HRESULT ShakeSave(File& file, const SShakeParam& param) {
    return WriteEffectBlock(file, BlockTag, param);
}

HRESULT ShakeLoad(File& file, SShakeParam& param) {
    return ReadEffectBlock(file, BlockTag, param);
}
