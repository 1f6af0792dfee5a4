// Sounds that the scenario has put aside, for scenes that replace them for a while.
#pragma once

#include <vector>

#include "savecontrol/SavePart.h"
#include "soundcontrol/SndManager.h"

namespace AdvSound {

class CSoundStack {
public:
    static constexpr std::size_t MaxCount = 10;

    /// E_FAIL when it is full.
    HRESULT Push(const CSndManager& sounds);
    /// Returns to the state that was pushed last, as SndRestore says; E_NO_MORE_ITEMS without one.
    HRESULT Pop(CSndManager& sounds, std::uint32_t restore, std::uint32_t fade);
    std::size_t GetCount() const { return m_states.size(); }
    void ClearSlots() { m_states.clear(); }
    HRESULT CopyFrom(const CSoundStack& other) {
        *this = other;
        return S_OK;
    }

    HRESULT WriteChunk(File& file) const;
    HRESULT ReadChunk(File& file);

private:
    std::vector<CSndSnapshot> m_states;
};

}  // namespace AdvSound

extern AdvSound::CSoundStack TheSoundStack;

inline constexpr SavePartKey<AdvSound::CSoundStack> SoundStackSavePart{SavePart::SoundStack};
/// At start-up.
void JoinSoundStackSavePart();
