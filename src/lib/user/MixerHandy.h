// The volume of everything that the game plays. The settings only put it back when they are cancelled.
#pragma once

#include <cstdint>

enum class MixerLine : std::uint32_t {
    None = 0,  ///< Init then only says whether there is a mixer.
    Speakers = 4,
    WaveOut = 0x1008,
};

/// Holds one line of the mixer. What is heard is the product of all lines.
class CMixerHandy {
public:
    static constexpr std::uint32_t MaxVolume = 0xFFFF;
    static constexpr std::uint32_t MixerCount = 1;
    static std::uint32_t CountLines(MixerLine type);

    CMixerHandy() = default;
    ~CMixerHandy() { Uninit(); }
    CMixerHandy(const CMixerHandy&) = delete;
    CMixerHandy& operator=(const CMixerHandy&) = delete;

    /// False when there is no such mixer, or when its lines of the type are all held by others.
    bool Init(MixerLine type, std::uint32_t mixer = 0);
    void Uninit();  ///< The volume stays.
    bool GetVolume(std::uint32_t& volume) const;
    bool SetVolume(std::uint32_t volume);

private:
    struct Line;
    static Line Lines[2];

    bool m_initialised = false;
    Line* m_line = nullptr;
};
