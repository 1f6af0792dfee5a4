// One sound of the running game: a piece of music, an effect or a voice.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "base/Result.h"
#include "soundcontrol/SndKinds.h"
#include "user/pelariaudio/PelariAudioPlayer.h"

namespace AdvSound {

/// A change of volume over time, in milliseconds.
struct SndFade {
    std::int32_t begin = 0;
    std::int32_t end = 0;
    std::uint32_t duration = 0;
    bool stopsSound = false;  ///< At its end. Such a sound is on its way out and is not saved.
    std::uint32_t progress = 0;

    std::int32_t GetVolume() const;
    bool IsOver() const { return progress >= duration; }
};

/// What saves keep of a sound.
struct SndParams {
    static constexpr std::size_t NameLength = 32;

    SoundKey key = 0;
    bool loop = false;
    bool playing = false;  ///< The game wants to hear it; its kind may be muted.
    SoundKey file = NoSound;
    std::int32_t kindParam = 0;
    std::int32_t volume = 0;  ///< 0 to 256, on top of the kind's volume.
    std::int32_t pan = 0;     ///< -10000 to 10000.
    std::u16string name;
    std::optional<SndFade> fade;
};

class CSndObject {
public:
    explicit CSndObject(SndParams params) : m_params(std::move(params)) {}
    ~CSndObject() { m_player.Close(); }
    CSndObject(const CSndObject&) = delete;
    CSndObject& operator=(const CSndObject&) = delete;

    const SndParams& GetParams() const { return m_params; }
    SoundKey GetKey() const { return m_params.key; }
    bool IsPlaying() const { return m_params.playing; }
    bool IsLooping() const { return m_params.loop; }
    bool IsFading() const { return m_params.fade.has_value(); }
    bool IsFadingOut() const { return m_params.fade && m_params.fade->stopsSound; }

    // Changing what is played stops it.
    void SetFile(SoundKey file);
    void SetKindParam(std::int32_t kindParam);
    void SetLoop(bool loop);
    void SetVolume(std::int32_t volume);
    void SetPan(std::int32_t pan);
    void ApplyVolume();  ///< After the kind's volume has changed.

    /// Fades from the current volume.
    void StartFade(std::uint32_t duration, std::int32_t volume, bool stopsSound);
    void EndFade() { m_params.fade.reset(); }
    /// Without a duration the volume changes at once. A fade that was going on ends.
    void GoToVolume(std::uint32_t duration, std::int32_t volume);

    /// S_FALSE when the sound can't be played: the player was told, and the kind is muted from now on. E_NOT_FOUND when
    /// its file has no sound of that number.
    HRESULT Play();
    void Stop();
    /// A restored sound waits silently until it is resumed.
    void Pause() { m_paused = true; }
    void Resume();
    /// False when the sound is over.
    bool Update(std::uint32_t elapsed);

private:
    HRESULT OpenAndPlay(std::u16string& failure);

    SndParams m_params;
    CPelariAudioPlayer m_player;
    bool m_paused = false;
};

}  // namespace AdvSound
