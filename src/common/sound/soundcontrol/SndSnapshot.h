// A copy of the sounds, to return to: for saves, and while a scene has sounds of its own.
#pragma once

#include <vector>

#include "base/Result.h"
#include "files/File.h"
#include "savecontrol/SavePart.h"
#include "soundcontrol/SndObject.h"

namespace AdvSound {

/// Only looping sounds that are not on their way out.
class CSndSnapshot {
public:
    std::vector<SndParams> sounds;
    std::vector<SndParams> presets;  ///< Named sets of effects that old saves may hold. They never sound.

    void Reset() { *this = {}; }
    HRESULT CopyFrom(const CSndSnapshot& other) {
        *this = other;
        return S_OK;
    }

    HRESULT WriteChunk(File& file) const;
    /// E_FILE_CORRUPT for a damaged chunk; the snapshot then stays as it was.
    HRESULT ReadChunk(File& file);
};

}  // namespace AdvSound

inline constexpr SavePartKey<AdvSound::CSndSnapshot> SoundsSavePart{SavePart::Sounds};
/// At start-up.
void JoinSoundsSavePart();
