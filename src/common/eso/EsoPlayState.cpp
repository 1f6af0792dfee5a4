#include "EsoPlayState.h"

#include <algorithm>

void SEsoLayerSet::Reset() {
    slots.reset();
    runs.clear();
    shadows.reset();
    root.reset();
    frame = 0;
    loops = hasLooped = keepsShown = hasEnded = wasHidden = limitWasLogged = false;
}

void SEsoLayerSet::SetVisible(bool visible) {
    ForEachSlot([visible](const SEsoSlot& slot) {
        if (!slot.object) {
            return;
        }
        slot.object->isVisible = visible && !slot.object->isNestedRoot;
        if (CTest3DObject* const shadow = slot.object->GetShadow()) {
            shadow->isVisible = visible;
        }
    });
}

float SEsoContext::Fraction() const {
    const auto length = static_cast<float>(command.endFrame - command.startFrame);
    return length > 0 ? std::clamp(static_cast<float>(frame - command.startFrame) / length, 0.0f, 1.0f) : 0;
}

CTest3DObject* EsoFillSlot(SEsoSlot& slot) {
    if (!slot.object) {
        slot.object = EsoGetNewObject();
    }
    return slot.object.get();
}
