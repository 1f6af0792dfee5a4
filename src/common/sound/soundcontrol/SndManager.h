// All sounds of the running game. Main thread only.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "base/Result.h"
#include "soundcontrol/SndObject.h"
#include "soundcontrol/SndSnapshot.h"

namespace AdvSound {

/// Which sounds ReturnTo brings back. Those of the other kinds end, as voices always do.
enum SndRestore : std::uint32_t {
    RestoreBgm = 0x1,
    RestoreSe = 0x2,
    RestoreBoth = 0x4,
    KeepBgm = 0x10,  ///< With RestoreBgm: music that has begun since goes on, too.
    KeepSe = 0x20,
    KeepBoth = 0x40,
};

class CSndManager {
public:
    using Objects = std::map<SoundKey, std::unique_ptr<CSndObject>>;

    CSndObject* FindObject(SoundKey key) const;
    const Objects& GetObjects() const { return m_objects; }

    /// An object that plays already only takes the new volume, unless another file, speaker or loop is asked for.
    HRESULT Play(SoundKey key, std::int32_t kindParam, std::uint32_t fade, std::int32_t volume, bool loop);
    void Stop(SoundKey key, std::uint32_t fade);
    /// All but the one to keep; number 0 keeps none.
    void StopKind(SoundKind kind, std::uint32_t fade, std::int32_t keep = 0);

    void ApplyVolumes();   ///< After a volume has changed in the settings.
    void ReplayPlaying();  ///< After a kind was muted or unmuted.
    void DeleteAllObjects();
    /// Every frame.
    void Update(std::uint32_t elapsed);

    CSndSnapshot SaveState() const;
    /// Replaces all sounds. They keep silent until ResumeAll.
    HRESULT LoadState(const CSndSnapshot& state);
    void ResumeAll();
    /// Goes back to the state, as SndRestore says. Within so many milliseconds its sounds reach their full volume, and
    /// others of the same kinds fade out.
    void ReturnTo(const CSndSnapshot& state, std::uint32_t restore, std::uint32_t fade);

private:
    CSndObject& Add(SndParams params);

    Objects m_objects;
    std::vector<SndParams> m_presets;
};

}  // namespace AdvSound

extern AdvSound::CSndManager TheSndManager;
