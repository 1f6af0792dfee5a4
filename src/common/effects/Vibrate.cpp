#include "Vibrate.h"

#include "EffectBlock.h"

namespace {

constexpr SaveTag BlockTag = MakeSaveTag("VIBB");

}  // namespace

HRESULT VibrateSave(File& file, const SVibrateParam& param) {
    return WriteEffectBlock(file, BlockTag, param);
}

HRESULT VibrateLoad(File& file, SVibrateParam& param) {
    return ReadEffectBlock(file, BlockTag, param);
}
