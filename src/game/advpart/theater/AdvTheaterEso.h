// An actor of the theater: an animation that stands and moves in the stage's space. Its object 1 is what shows him.
// Positions count from the middle of the stage's floor, rotations in degrees, opacities from 0 to 255.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "EsoOnePlay.h"
#include "theater/AdvTheaterMotion.h"

class CAdvTheaterEso {
public:
    struct Param {
        std::u16string file;   ///< In the folder "atcp" or its archive.
        std::u16string layer;  ///< Which of the file's layers is played.
        std::u16string image;  ///< In "atsg.arc": what he looks like instead. Its origin is where he stands.
        bool loops = false;
    };

    CAdvTheaterEso(std::uint32_t id, CEsoScene& scene) : m_id(id), m_player(scene) {}

    std::uint32_t GetId() const { return m_id; }

    /// He stands still above the middle of the floor and isn't seen yet.
    HRESULT Load(const Param& param);
    void Update(std::uint32_t milliseconds);
    /// Drawn above all others of the scene.
    void BringToFront() { m_player.RelinkRoot(true); }

    void Play();
    void Stop() { m_isPlaying = false; }
    /// As if the animation had run to its end.
    void ForceEnd();
    bool IsPlaying() const { return m_isPlaying; }
    bool IsLoop() const { return m_loops; }
    bool HasEnded() const { return m_hasEnded; }
    /// The last update came across the place in the animation where he speaks.
    bool IsSpeaking() const { return m_isSpeaking; }

    void SetPosition(const D3DVECTOR& position);
    D3DVECTOR GetPosition() const;
    void SetScale(const D3DVECTOR& scale) { Root().matrix.SetScale(scale); }
    D3DVECTOR GetScale() const { return Root().matrix.GetScale(); }
    void SetRotation(const D3DVECTOR& degrees) { Root().matrix.SetRotation(degrees); }
    D3DVECTOR GetRotation() const { return Root().matrix.GetRotation(); }
    /// A direction as it lies once he has turned.
    D3DVECTOR Turn(const D3DVECTOR& way) const;
    void SetOpacity(float opacity);
    float GetOpacity() const { return Root().GetColor().Alpha(); }
    void SetVisible(bool visible) { Root().SetAlpha(visible ? 1 : 0); }

    /// It replaces the one that he has; null ends that where it stands.
    void SetMotion(std::unique_ptr<IAdvTheaterEsoMotion> motion) { m_motion = std::move(motion); }
    /// He is at once where it leads to.
    void FinishMotion();
    bool IsMotionDone() const { return !m_motion || !m_motion->IsRunning(); }

    // The cameras of his animation. The scene's camera follows the selected one.
    std::int32_t GetCameraCount() const { return m_player.GetCameraCount(); }
    std::int32_t GetCameraIndex() const { return m_player.GetCameraIndex(); }
    void SelectCamera(std::int32_t number) { m_player.SelectCamera(number); }
    SAdvTheaterView GetCameraState();
    void SetCameraState(const SAdvTheaterView& view);

private:
    HRESULT ShowImage(const std::u16string& image);
    /// Every loaded animation has one.
    CTest3DObject& Root() const { return *m_player.GetRoot(); }

    const std::uint32_t m_id;
    CEsoOnePlay m_player;
    std::unique_ptr<IAdvTheaterEsoMotion> m_motion;
    bool m_loops = false;
    bool m_isPlaying = false;
    bool m_hasPlayed = false;
    bool m_hasEnded = false;
    bool m_isSpeaking = false;
};
