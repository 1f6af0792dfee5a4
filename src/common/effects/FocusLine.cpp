#include "FocusLine.h"

#include "EffectBlock.h"

namespace {

constexpr SaveTag BlockTag = MakeSaveTag("FCSL");

}  // namespace

HRESULT FocusLineSave(File& file, const SFocusLineParam& param) {
    return WriteEffectBlock(file, BlockTag, param);
}

HRESULT FocusLineLoad(File& file, SFocusLineParam& param) {
    return ReadEffectBlock(file, BlockTag, param);
}
