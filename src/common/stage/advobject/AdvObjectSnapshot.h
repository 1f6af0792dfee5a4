// A copy of the whole stage, to return to: for saves, and while another part of the game has the screen.
#pragma once

#include <cstddef>
#include <vector>

#include "base/Result.h"
#include "files/File.h"
#include "savecontrol/SavePart.h"

namespace AdvObject {

class CObjectSnapshot {
public:
    CObjectSnapshot();  ///< An empty stage.
    explicit CObjectSnapshot(std::vector<std::byte> state) : m_state(std::move(state)) {}

    const std::vector<std::byte>& GetState() const { return m_state; }

    void Reset() { *this = {}; }
    HRESULT CopyFrom(const CObjectSnapshot& other) {
        *this = other;
        return S_OK;
    }

    HRESULT WriteChunk(File& file) const;
    /// E_FILE_CORRUPT for a damaged chunk; the snapshot then stays as it was.
    HRESULT ReadChunk(File& file);

private:
    std::vector<std::byte> m_state;
};

}  // namespace AdvObject

inline constexpr SavePartKey<AdvObject::CObjectSnapshot> ObjectsSavePart{SavePart::Objects};
/// At start-up.
void JoinObjectsSavePart();
