// A scene that is played on a 3D stage: the stage, its actors, and the script that directs them. The story waits for it
// at anchors: it asks for one, and the script runs until it comes to that.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string_view>

#include "VGSSVScene.h"
#include "theater/AdvTheaterEso.h"
#include "theater/AdvTheaterScript.h"

class CAdvTheaterPlayer {
public:
    static constexpr std::uint32_t AnyAnchor = 0;

    CAdvTheaterPlayer() = default;
    ~CAdvTheaterPlayer();
    CAdvTheaterPlayer(const CAdvTheaterPlayer&) = delete;
    CAdvTheaterPlayer& operator=(const CAdvTheaterPlayer&) = delete;

    /// The stage is cleared for it.
    HRESULT Start(std::u16string_view script);
    void Unload();

    void Update(std::uint32_t milliseconds);
    /// Inside a CScene.
    HRESULT Draw();

    void RequestAnchor(std::uint32_t anchor) { m_anchor = anchor; }
    bool IsAnchorRequested(std::uint32_t anchor) const {
        return m_anchor && (*m_anchor == AnyAnchor || *m_anchor == anchor);
    }
    std::uint32_t GetAnchor() const { return m_anchor.value_or(AnyAnchor); }
    void ClearAnchor() { m_anchor.reset(); }
    /// A request that no script will answer counts as answered.
    bool IsWaitingForAnchor() const { return m_anchor && m_script.IsRunning(); }

    /// Pauses, motions and animations for which the script waits end at once.
    void SetSkip(bool skips) { m_skips = skips; }
    bool IsSkipping() const { return m_skips; }

    // What the script directs.

    HRESULT AddActor(std::uint32_t id, const CAdvTheaterEso::Param& param);
    void RemoveActor(std::uint32_t id) { m_actors.erase(id); }
    CAdvTheaterEso* FindActor(std::uint32_t id) const;

    /// NAME.vgs in "btf.arc"; it appears once it is ready and visible.
    HRESULT LoadStage(std::u16string_view name);
    void ReleaseStage();
    /// S_FALSE while its pictures load.
    HRESULT CheckStageReady();
    void SetStageVisible(bool visible) { m_isStageVisible = visible; }

    const D3DVECTOR& GetCameraEye() const { return m_scene.camera.GetEye(); }

private:
    enum class Stage { None, Loading, Ready };

    HRESULT DrawStage();
    void SortActors();

    CEsoScene m_scene;
    std::map<std::uint32_t, std::unique_ptr<CAdvTheaterEso>> m_actors;
    CVGSSVScene m_stage;
    Stage m_stageState = Stage::None;
    bool m_isStageVisible = false;
    CAdvTheaterScript m_script;
    std::optional<std::uint32_t> m_anchor;
    bool m_skips = false;
};
