// The key-frame animation of a 3D background: colours, camera, fog and glow, each along its own keys on one time line.
//
//     KeyFrame 0 {
//         CamPosition 0 200 -400 spline;
//         FadeColor 0 0 0 255 linear;       # red, green, blue, opacity
//     }
//     KeyFrame 3000 {
//         FadeColor 0 0 0 0 none;
//     }
//
// The word at the end tells how the values go on from there: none, linear or spline.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "animationcontrol/KeyFrameSequencer.h"
#include "files/File.h"

class CObject3DSubAnimation {
public:
    enum Channel : std::uint8_t {
        BgColor,
        CamPosition,
        CamLookAt,
        CamFov,
        CamRange,
        FogColor,
        FogRange,
        BloomBlur,
        BloomPower,
        BloomShade,
        FadeColor,
        ChannelCount
    };
    enum class Curve : std::uint8_t { None, Linear, Spline };

    using Values = std::array<float, 4>;  ///< What a channel doesn't have is 0, but 255 in colours.
    struct Key {
        std::int32_t time = 0;  ///< Milliseconds from the start.
        Curve curve = Curve::None;
        Values values{};
    };
    using Keys = std::array<std::vector<Key>, ChannelCount>;

    CObject3DSubAnimation() = default;
    CObject3DSubAnimation(const CObject3DSubAnimation&) = delete;
    CObject3DSubAnimation& operator=(const CObject3DSubAnimation&) = delete;

    /// Stands at its start then. After a failure there is no animation.
    HRESULT Load(const File& file, std::uint32_t size, bool isBinary);
    void Clear();

    /// Begins anew.
    HRESULT SetLoop(bool loops);
    bool IsLoop() const { return m_loops; }
    void StartAt(std::int32_t milliseconds);
    void Advance(std::uint32_t milliseconds);

    std::int32_t GetLength() const { return m_length; }
    bool IsLoaded() const { return m_length != 0; }
    /// True without an animation, and never for one that loops.
    bool IsFinished() const;

    bool HasChannel(Channel channel) const { return !m_tracks[channel].keys.empty(); }
    /// The animation must have the channel.
    Values GetValues(Channel channel) const;

private:
    struct Track {
        std::vector<Key> keys;
        CKeyFrameSequence sequence;
        CKeyFrameSequencer sequencer;
    };

    HRESULT Restart();

    std::array<Track, ChannelCount> m_tracks;
    std::int32_t m_length = 0;
    bool m_loops = false;
};
