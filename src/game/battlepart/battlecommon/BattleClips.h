// The animations of one character: clips are queued on two layers and played one after the other. A clip that was
// loaded once is used again.
#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "app/Tween.h"
#include "base/Result.h"
#include "direct3d/Direct3D.h"

class CBattleChar;

enum class BattleLayer : std::uint8_t { Main, Sub };

struct SBattleClip {
    std::u16string file;
    std::u16string layer;  ///< Of the file.
    bool loops = false;
    bool stops = false;    ///< The queue waits behind it.
    bool reverse = false;  ///< Mirrored: it looks the other way.
};

/// What the clip that is shown does in this frame. In the sources of animations (AnimationWriter.h) these are marker,
/// marker1, marker2, result, conclude, cover, hidehud and showhud.
enum class BattleClipEvent : std::uint8_t { Damage, Hit, SecondHit, Offset, Stop, Flash, HideHud, ShowHud };

class CBattleClips {
public:
    explicit CBattleClips(CBattleChar& owner);
    ~CBattleClips();
    CBattleClips(const CBattleClips&) = delete;
    CBattleClips& operator=(const CBattleClips&) = delete;

    /// `attached`, which may be null, is played together with the clip.
    HRESULT QueueClip(BattleLayer layer, const SBattleClip& clip, const SBattleClip* attached = nullptr);
    HRESULT PreloadLayer(BattleLayer layer);
    /// Of both layers, as many as are loaded ahead (SetQueueWindow).
    bool AreClipsLoaded(HRESULT& failure);
    bool IsLayerHeadLoaded(BattleLayer layer);

    /// True once the clip has ended. `stepped`: it wasn't frozen.
    bool StepEso(std::uint32_t milliseconds, bool& stepped, BattleLayer layer);
    // S_FALSE when the layer is empty then, or the clip is its last.
    /// Also when the clip stops the queue: then it stays.
    HRESULT NextClip(BattleLayer layer);
    /// On to what follows the next clip that stops the queue. `restartLast`: when nothing does, that clip starts again.
    HRESULT RestartNextClip(bool restartLast, BattleLayer layer);
    /// S_FALSE when there was none: the layer is empty then.
    HRESULT SkipToStopClip(BattleLayer layer);
    void TrimLayer(BattleLayer layer);  ///< Only the clip that is shown stays.
    void StopMainLayer();
    /// The sub layer's clip takes the place of the one that the main layer shows.
    HRESULT PromoteSubClip();
    void SwapLayers();
    void RestartLayerClip(BattleLayer layer);
    void RewindMainClip();  ///< It shows nothing until it starts again, and no longer hangs together with another's.
    void RelinkMainClip();  ///< It hangs on the scene itself again.
    /// This layer's clip hangs on the other one's main clip from now on, and moves with it.
    HRESULT AttachLayerTo(BattleLayer layer, CBattleChar& other);
    void StopLastClip();  ///< Makes the last clip of each layer one that stops the queue.
    void ReleaseClips();
    /// Of all characters. What is shown keeps its own.
    static void ReleasePictures();

    void SetEsoPosition(std::int32_t x, std::int32_t y, std::int32_t z);
    void SetEsoAlpha(float alpha);
    void FadeIn(std::uint32_t milliseconds);
    /// Which of the animation's objects take part: how the action works on its target.
    void SetMode(std::int32_t mode);
    /// How many clips are loaded ahead: 2 to 10. The extra ones come on top.
    void SetQueueWindow(std::int32_t count);
    void SetExtraWindow(std::int32_t count);
    void SetHidesShadows(bool on);  ///< Clips queued from now on hide their shadows.
    void ShowAsCutin();             ///< In a band across the picture.

    bool HasClip(BattleLayer layer) const;
    bool HasNextClip(BattleLayer layer) const;
    bool IsLastClip(BattleLayer layer) const;
    bool IsLayerStopping(BattleLayer layer) const;
    bool IsLooping(BattleLayer layer) const;
    bool HasEnded(BattleLayer layer) const;

    // Of the main layer.
    bool HasEvent(BattleClipEvent event) const;
    bool GetEsoEventData(D3DVECTOR& offset) const;
    bool HasEsoCamera() const;
    bool GetEsoCamera(D3DVECTOR& eye, D3DVECTOR& at, float& angle) const;
    bool HasCentreObject() const;
    /// The x of the animation's centre object, and what it was before: the stage scrolls by the difference.
    std::int32_t UpdateCentreX();
    std::int32_t GetCentreX() const { return m_centreX; }
    std::int32_t GetPreviousCentreX() const { return m_previousCentreX; }
    std::int32_t GetDamageEventCount(std::int32_t& total) const;
    std::int32_t GetHitEventCount() const;

    // For the log. Null for an empty layer.
    const SBattleClip* GetClip(BattleLayer layer) const;

private:
    struct SLoaded;
    struct SQueued;
    using Queue = std::deque<SQueued>;

    Queue& Layer(BattleLayer layer) { return m_layers.at(static_cast<std::size_t>(layer)); }
    const Queue& Layer(BattleLayer layer) const { return m_layers.at(static_cast<std::size_t>(layer)); }
    SQueued* Current(BattleLayer layer);
    const SQueued* Current(BattleLayer layer) const;

    HRESULT MakeQueued(const SBattleClip& clip, SQueued& queued);
    SLoaded* FindOrLoad(const SBattleClip& clip);
    void Begin(BattleLayer layer);
    bool Update(SQueued& queued, std::uint32_t milliseconds);
    void Restart(SQueued& queued);
    void ApplyView(SLoaded& loaded) const;
    std::size_t Window(BattleLayer layer) const;
    bool IsWindowLoaded(BattleLayer layer, HRESULT& failure);
    void Carry();
    void LetGo();

    CBattleChar& m_owner;
    std::vector<std::unique_ptr<SLoaded>> m_loaded;
    std::array<Queue, 2> m_layers;
    std::int32_t m_window = 2, m_extraWindow = 0;
    D3DVECTOR m_position;
    bool m_hidesShadows = false;
    float m_alpha = 1;
    CFloatTween m_fade;
    std::int32_t m_centreX = 0, m_previousCentreX = 0;
    std::int32_t m_damageEvents = 0, m_hitEvents = 0;
    std::int32_t m_mode = 0;
    // Another character's animation can hang on this one's main clip. Each knows the other.
    CBattleClips* m_carried = nullptr;
    BattleLayer m_carriedLayer = BattleLayer::Main;
    CBattleClips* m_carrier = nullptr;
};
