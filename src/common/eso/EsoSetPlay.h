// Plays several animations on one line of frames. Events switch them on in sections, let them loop or end, and add
// sounds, shakes and fades.
#pragma once

#include "EsoPlay.h"

enum class EsoEventKind : std::int32_t {
    Layer = 4,  ///< The n-th of these belongs to the n-th layer, which plays during the section.
    Sound = 5,
    ColorFade = 8,
    CameraShake = 9,
    Loop = 10,
    KeepShown = 11,
    End = 12,
    Section = 14,  ///< The next one begins; what played before it ends.
};

struct SEsoEventRecord {
    EsoEventKind kind{};
    std::int32_t startFrame = 0, length = 0;
    std::int32_t target = 0;  ///< A layer, or the spare object that a fade changes.
    std::u16string sound{};
    D3DCOLOR color{};
    SEsoShake shake{};
};

struct SEsoEventLayer {
    SEsoFileData file{};
    D3DVECTOR position{};
    std::int32_t startFrame = 0;
    bool mirror = false;
};

struct SEsoEventSet {
    std::vector<SEsoEventRecord> events;
    std::vector<SEsoEventLayer> layers;  ///< At most ten, each drawn above the one before.
};

class CEsoSetPlay final : public CTestESOPlay {
public:
    static constexpr std::size_t LayerLimit = 10;

    explicit CEsoSetPlay(CEsoScene& scene = TheEsoScene) : CTestESOPlay(scene) {}

    /// With pictures from that archive.
    void Play(SEsoEventSet events, std::u16string_view archive);
    /// True once each layer has ended or has played once, or nothing more will happen.
    bool Update(std::int32_t milliseconds, bool mute);

    static constexpr std::size_t SpareObjects = 2;
    /// For the fades; their owner gives them a place.
    CTest3DObject& GetSpareObject(std::size_t number) { return m_spares[number].object; }

private:
    struct Spare {
        CTest3DObject object;
        D3DCOLOR fadesFrom;
    };

    void StepFrame() override;
    bool IsPassOver() const override;
    void WalkEvents();
    void RunEvent(std::size_t index);
    void Fade(const SEsoEventRecord& event);
    SEsoLayerSet* FindLayer(std::int32_t number);

    std::vector<SEsoEventRecord> m_events;
    std::vector<std::shared_ptr<CEsoSound>> m_sounds;  // one for each event
    std::vector<bool> m_isActive;                      // each layer, in this frame
    std::array<Spare, SpareObjects> m_spares;
    std::int32_t m_frame = 0, m_lastFrame = 0;
    std::int32_t m_section = 0;
};
