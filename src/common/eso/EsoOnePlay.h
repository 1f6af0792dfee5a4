// The player to use for showing an animation:
//
//     CEsoOnePlay player;
//     player.Initialize();
//     CEsoOnePlay::SetArchive(u"dgsg.arc", u"dgcp");   // for this load
//     TRY(player.Load(u"shine.eso", u"出力"));
//     ...
//     if (player.Update(elapsed, false)) { ... }       // true once it has ended
//     ...
//     player.Draw();                                   // inside a CScene
//
// Players share a scene: one Draw shows them all, as it does the objects that others hang under TheEsoScene.root. An
// owner who wants to draw alone makes a scene of his own.
#pragma once

#include "EsoPlay.h"

class CEsoOnePlay : public CTestESOPlay {
public:
    /// The scene must live longer.
    explicit CEsoOnePlay(CEsoScene& scene = TheEsoScene);
    ~CEsoOnePlay();

    /// Empty, in the scene's middle and in its natural size.
    void Initialize();
    /// Where later loads find pictures and files. Players that have loaded keep theirs.
    static void SetArchive(std::u16string_view archive, std::u16string_view folder);
    /// Drops pictures and sounds. Nothing happens while anybody has a player or holds an object.
    static void StaticRelease();

    /// Resets the player and starts the animation. `change` replaces words in the names of its pictures and sounds;
    /// without one, the last that was given still holds.
    HRESULT Load(std::u16string_view file, std::u16string_view layer, const SEsoNameChange* change = nullptr);
    /// From the first frame on again. With `insertFirst` it is drawn above all others of the scene, else below them.
    void Restart(bool insertFirst);
    /// True once the animation has ended.
    bool Update(std::int32_t milliseconds, bool mute);
    void Draw();
    void DrawPass2() { m_state.scene.DrawPass2(); }
    /// Resets the player, which counts as ended.
    void StopAndEnd();
    /// Lets go of the file as well.
    void Release();
    bool IsStarted() const { return m_isStarted; }

    void SetPosition(const D3DVECTOR& position);
    void SetScale(const D3DVECTOR& scale);
    void SetVisible(bool visible);
    /// For the next reset or restart.
    void SetViewport(const D3DVIEWPORT9& viewport) { m_viewport = viewport; }
    void SetLayerParam(bool mirror) { Set().mirror = mirror; }
    void SetLayerVisible(bool visible) { Set().SetVisible(visible); }
    /// With `insertFirst` it is drawn above all others of the scene, else below them.
    void RelinkRoot(bool insertFirst);

    // Every reset, load and restart takes these back.
    void SetLoop(bool loop) { Set().loops = loop; }
    void SetPause(bool pause) { m_isPaused = pause; }
    bool TogglePause() { return m_isPaused = !m_isPaused; }
    void SetKeepShownAtEnd(bool keep) { Set().keepsShown = keep; }
    void SetMode(std::int32_t mode) { m_state.mode = mode; }
    void SetVariants(std::int32_t variants) { m_state.variants = variants; }

    void SetTextureOwner(std::int32_t owner) { m_state.textureOwner = owner; }
    bool TakeSkipFinished() { return std::exchange(m_skipFinished, false); }
    void ClearSkipFinished() { m_skipFinished = false; }

    // Objects by their number in the played layer. Nothing happens for an unknown one.
    CTest3DObject* GetObject(std::int32_t id) const;
    void ReplaceObjectTexture(std::u16string_view name, std::int32_t id);
    /// Shows the picture in its own size, its left edge `offset` to the left of the object's position, and sets the
    /// pivot. The animation itself moves no pivots from then on.
    void SetObjectRect(float offset, float pivotY, float pivotZ, std::int32_t id);
    std::int32_t GetObjectTextureSize(std::int32_t id) const;

    // For those who hang something on the animation; valid until the next reset. Null when there is no room.
    CTest3DObject* GetRoot() const { return m_root.get(); }
    CTest3DObject* GetLastShownObject() const { return m_state.lastShown; }
    /// The parent of the animation's shadows. Also null before the first update.
    CTest3DObject* GetSubObject() const { return Set().shadows.get(); }
    void SetSubObjectPosition(const D3DVECTOR& position);
    void HideSubObject();

    // The animation's cameras, and the scene's one that follows them.
    std::int32_t GetCameraCount() const { return m_state.cameras.GetCount(); }
    std::int32_t GetCameraIndex() const { return m_state.cameras.GetSelected(); }
    void SelectCamera(std::int32_t number) { m_state.cameras.Select(number, m_state.scene.camera); }
    CEsoCamera& GetCamera() { return m_state.scene.camera; }
    void UpdateCamera() { m_state.scene.camera.Update(); }
    // The camera then follows nothing, until a command of the animation moves it again.
    void SetCameraEye(const D3DVECTOR& eye);
    void SetCameraAt(const D3DVECTOR& at);
    /// How a camera of the file stands when the animation begins. False for one that it doesn't have.
    bool GetFileCamera(std::int32_t number, D3DVECTOR& eye, D3DVECTOR& at, float& zoom) const;

private:
    EsoFileCode FileRead(std::u16string_view file, std::u16string_view layer);

    SEsoNameChange m_change;
    D3DVECTOR m_position;
};

/// At the end of the program, and whenever no animation is needed for a while.
void EsoStaticRelease();
