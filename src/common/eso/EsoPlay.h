// Plays one animation: steps its frames and runs the commands whose time has come. CEsoOnePlay is what owners use.
#pragma once

#include "EsoFileRead.h"
#include "EsoPlayState.h"
#include "app/ThreadWorker.h"

class CTestESOPlay {
public:
    CTestESOPlay(const CTestESOPlay&) = delete;
    CTestESOPlay& operator=(const CTestESOPlay&) = delete;

    /// Back to before the first frame, with nothing on the stage. The file and the scale stay, and
    /// CEsoOnePlay::Restart brings the place back.
    void Reset();
    /// The next update runs to the end, or to an object that doesn't let itself be skipped.
    void SkipToEnd();

    // What the last update came across.
    bool IsMarkerReached() const { return m_state.isMarkerReached; }
    bool HasMarkerObject1() const { return HasEvent(EsoFlag::Marker1); }
    bool HasMarkerObject2() const { return HasEvent(EsoFlag::Marker2); }
    bool HasMarkerObject3() const { return HasEvent(EsoFlag::Marker3); }
    bool HasFlag11Object() const { return HasEvent(EsoFlag::Event11); }
    bool HasFlag18Object() const { return HasEvent(EsoFlag::Event18); }
    bool HasFlag19Object() const { return HasEvent(EsoFlag::Event19); }
    bool HasNoSkipObject() const { return HasEvent(EsoFlag::NoSkip); }
    bool HasFlag22Object() const { return HasEvent(EsoFlag::Event22); }
    bool HasFlag23Object() const { return HasEvent(EsoFlag::Event23); }

    bool HasCenterObject() const { return m_state.center != nullptr; }
    float GetCenterObjectX() const;  ///< 0 without one.
    D3DVECTOR GetOffset() const;
    /// How many markers of the whole animation IsMarkerReached will tell of, in the mode that is set.
    std::int32_t GetMarkerCount() const;
    SIZE GetFileDimensions() const;

    // Pictures. They load when they are first shown, or before that:
    /// All that the animation and its nested layers name, but not what is nested deeper. `shared` ones aren't released
    /// with the player's own.
    HRESULT LoadTextureList(bool shared, bool inBackground);
    /// S_FALSE while the background load runs, then S_OK. Missing pictures don't count as failures.
    HRESULT CheckTextureLoad();
    void ReleaseOwnTextures();
    static void ReleaseAllTextures() { TheEsoTextures.ReleaseAll(); }
    /// Gives back the video memory of all pictures until they are drawn again.
    static void SurrenderTextures() { TheEsoTextures.Surrender(); }
    static void StopAllSounds() { TheEsoSounds.StopAll(); }

protected:
    explicit CTestESOPlay(CEsoScene& scene) : m_state(scene) {}
    virtual ~CTestESOPlay();

    virtual void StepFrame() { StepLayer(Set()); }
    /// After a frame: everything has been shown once.
    virtual bool IsPassOver() const { return Set().hasEnded || Set().frame == 0; }

    /// -1 runs one frame whatever the time.
    void StepFrames(std::int32_t milliseconds, bool mute);
    /// Nothing stays on the stage, not even the root.
    void Clear();
    void StopOwnSounds();
    void ForgetTextureLoad();

    void StepLayer(SEsoLayerSet& set);

    /// The only one, but for CEsoSetPlay.
    SEsoLayerSet& Set() { return m_sets.front(); }
    const SEsoLayerSet& Set() const { return m_sets.front(); }

    SEsoPlayState m_state;
    std::vector<SEsoLayerSet> m_sets = std::vector<SEsoLayerSet>(1);
    EsoObject m_root;
    std::optional<D3DVIEWPORT9> m_viewport;  // for the next root
    D3DVECTOR m_scale{1, 1, 1};
    bool m_isStarted = false;
    bool m_isPaused = false;
    bool m_skipFinished = false;

private:
    bool HasEvent(std::uint32_t flag) const { return (m_state.events & flag) != 0; }
    std::int32_t CountFrames(std::int32_t milliseconds);
    void Skip();
    bool PrepareStages();
    bool PrepareStage(SEsoLayerSet& set);
    void BeginPass(SEsoLayerSet& set);
    void EvaluateLayer(SEsoLayerSet& set);
    void RunNestedLayer(SEsoLayerSet& set, SEsoNestedRun& run);

    std::int32_t m_gathered = 0;  // milliseconds; 0 before the first update
    JobId m_textureJob = 0;
};
