#include "advobject/AdvObjectSnapshot.h"

#include "savecontrol/StateBlock.h"

namespace AdvObject {

CObjectSnapshot::CObjectSnapshot() {
    ByteWriter state;
    WriteStateListHead(state, StatePresetsTag, 0);
    WriteStateListHead(state, StateObjectsTag, 0);
    m_state = state.Take();
}

HRESULT CObjectSnapshot::WriteChunk(File& file) const {
    return WriteStateChunk(file, m_state);
}

HRESULT CObjectSnapshot::ReadChunk(File& file) {
    return ReadStateChunk(file, m_state);
}

}  // namespace AdvObject

void JoinObjectsSavePart() {
    SavePartJoin(ObjectsSavePart, {.write = &AdvObject::CObjectSnapshot::WriteChunk,
                                   .read = &AdvObject::CObjectSnapshot::ReadChunk,
                                   .clear = &AdvObject::CObjectSnapshot::Reset,
                                   .copy = &AdvObject::CObjectSnapshot::CopyFrom,
                                   .startStory = &AdvObject::CObjectSnapshot::Reset});
}
