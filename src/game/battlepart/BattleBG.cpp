#include "BattleBG.h"

#include <algorithm>
#include <array>

#include "BloomTexture.h"
#include "DataFile.h"
#include "EsoScene.h"
#include "VGSSVScene.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "battlecommon/BattleCharPictures.h"
#include "battlecommon/BattleDraw.h"
#include "battlecommon/BattleParam.h"
#include "direct3d/Direct3DX.h"

namespace {

constexpr D3DVECTOR Eye{0, 0, -750}, At{0, 0, 0}, Shift{0, 128, 0};
constexpr std::uint32_t HalfChange = 250;  // ms

}  // namespace

/// It loads, waits until it is started, and then draws.
class CWork_BattleBGTask final : public CWork_Battle {
public:
    enum class State : std::uint8_t { Loading, Loaded, Running };

    CWork_BattleBGTask() { m_camera.SetShift(Shift), ResetCamera(); }

    STaskResult StepLoad(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);
    void Start(CTaskInfo& task);

    HRESULT Select(std::uint32_t scene);
    void ChangeWithFade(std::uint32_t scene);
    /// The one that is shown, or is about to be.
    std::uint32_t GetScene() const { return m_change == Change::FadeOut ? m_nextScene : m_scene; }
    void AddScroll(std::int32_t delta);
    void ResetCamera() {
        m_camera.SetEye(Eye);
        m_camera.SetAt(At);
        m_camera.SetRoll(0);
    }

    State state = State::Loading;
    std::int32_t scroll = 0;
    CVGSCamera& Camera() { return m_camera; }

private:
    enum class Change : std::uint8_t { None, FadeOut, FadeIn };

    HRESULT Load(std::size_t number, std::u16string_view name);
    STaskResult StepWaitTextures(CTaskInfo& task);
    STaskResult StepRun(CTaskInfo& task);
    HRESULT StepChange();
    HRESULT DrawField();
    HRESULT DrawChange();
    CVGSSVScene& Scene() { return m_scenes.at(m_scene); }

    std::array<CVGSSVScene, 2> m_scenes;
    std::array<bool, 2> m_isThere{};
    CVGSCamera m_camera;
    Change m_change = Change::None;
    std::uint32_t m_scene = 0, m_nextScene = 0;
};

/// A field that doesn't exist is no failure: the background stays empty.
HRESULT CWork_BattleBGTask::Load(std::size_t number, std::u16string_view name) {
    if (Failed(DataFileExists(BattleArchive, name))) {
        DebugErrorBox(Here(), DataFault::Error, u"field", u"there is no battlefield \"%s\"", name);
        return S_OK;
    }
    CVGSSVScene& field = m_scenes.at(number);
    field.SetBloomTarget(&TheBloomTextures[0], &TheBloomTextures[1]);
    const D3DTEXTUREFILTERTYPE filter = TheGraphics.GetMinFilter();
    field.SetTextureFilter({.mag = std::min(filter, D3DTEXF_LINEAR), .min = filter});
    if (const HRESULT hr = field.Load(BattleArchive, name, false); Failed(hr)) {
        return LogPrintHr(hr, Here(), LogType::Error, u"Failed of Load Scene. [%s]", name);
    }
    field.UpdateMeshes();
    field.SetRepeat(2, 1, 1);
    m_isThere.at(number) = true;
    return S_OK;
}

STaskResult CWork_BattleBGTask::StepLoad(CTaskInfo& task) {
    const CBattleParam& param = *GetBattleParam();
    HRESULT hr = Load(0, param.fieldName);
    if (Succeeded(hr) && !param.fieldSubName.empty()) {
        hr = Load(1, param.fieldSubName);
    }
    if (Failed(hr)) {
        return TaskFail(hr);
    }
    if (const CVGSCamera* const camera = m_scenes[0].GetCamera(0)) {
        m_camera.CopyLens(*camera);
    }
    task.SetStep(WorkProc<&CWork_BattleBGTask::StepWaitTextures>);
    return TaskResult_Repeat;
}

STaskResult CWork_BattleBGTask::StepWaitTextures(CTaskInfo& task) {
    for (std::size_t i = 0; i < m_scenes.size(); ++i) {
        HRESULT failure = S_OK;
        if (m_isThere.at(i) && !m_scenes.at(i).IsTextureLoadFinished(failure)) {
            return Failed(failure) ? TaskFail(LogHr(failure)) : TaskResult_Yield;
        }
    }
    if (const HRESULT hr = LogHr(m_scenes[0].CreateTextures()); Failed(hr)) {
        return TaskFail(hr);
    }
    state = State::Loaded;
    task.SetStep(TaskIdleProc);
    return TaskResult_Yield;
}

void CWork_BattleBGTask::Start(CTaskInfo& task) {
    task.Show();
    state = State::Running;
    task.SetStep(WorkProc<&CWork_BattleBGTask::StepRun>);
}

STaskResult CWork_BattleBGTask::StepRun(CTaskInfo& /*task*/) {
    const std::int32_t speed = TheInput.IsButtonDown(Button::FastForward) ? 8 : 1;
    Scene().UpdateAnimation(std::int64_t{TheFrameTimer.GetElapsed()} * speed);
    const HRESULT hr = StepChange();
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

HRESULT CWork_BattleBGTask::Select(std::uint32_t scene) {
    m_nextScene = scene;
    if (scene >= m_scenes.size() || !m_isThere.at(scene) || scene == m_scene) {
        return S_OK;  // there may be only one
    }
    MayFail(Scene().SurrenderTextures());
    m_scene = scene;
    return LogHr(Scene().CreateTextures());
}

void CWork_BattleBGTask::ChangeWithFade(std::uint32_t scene) {
    m_nextScene = scene;
    m_change = Change::FadeOut;
    SetFade(HalfChange, 0, 255);
}

HRESULT CWork_BattleBGTask::StepChange() {
    if (m_change == Change::None) {
        return S_OK;
    }
    if (BattleIsSkipPressed(false)) {
        fade.Finish();
    }
    if (fade.StepMs(TheFrameTimer.GetElapsed())) {
        return S_OK;
    }
    if (m_change == Change::FadeOut) {
        m_change = Change::FadeIn;
        SetFade(HalfChange, 255, 0);
        return Select(m_nextScene);
    }
    m_change = Change::None;
    return S_OK;
}

/// The field repeats: whoever leaves it on one side comes back on the other.
void CWork_BattleBGTask::AddScroll(std::int32_t delta) {
    scroll += delta;
    if (!m_isThere.at(m_scene)) {
        return;
    }
    float from = 0, to = 0;
    Scene().GetBoundsX(from, to);
    const auto min = static_cast<std::int32_t>(from), max = static_cast<std::int32_t>(to);
    if (min == max) {
        return;
    }
    if (scroll < min) {
        scroll = static_cast<std::int32_t>(to + static_cast<float>(scroll - min));
    }
    if (scroll > max) {
        scroll = static_cast<std::int32_t>(from + static_cast<float>(scroll - max));
    }
}

HRESULT CWork_BattleBGTask::DrawField() {
    TheGraphics.SetDefaultTransforms();
    m_camera.Apply(*TheGraphics.GetDevice());
    TheGraphics.EnableMultiSampleAntialias(true);
    const D3DMATRIX place = D3DXMatrixTranslation(static_cast<float>(scroll), 0, 0);
    const HRESULT hr = Scene().Render(true, &place);
    TheGraphics.SetDefaultTransforms();
    return LogHr(hr);
}

HRESULT CWork_BattleBGTask::DrawChange() {
    const SBattleSprite cover[] = {{0, 0, 800, 600, {0, 0, 800, 600}, 0, static_cast<std::uint8_t>(fade.Value())}};
    return m_change == Change::None ? S_OK : BattleDrawSprites(nullptr, cover);
}

STaskResult CWork_BattleBGTask::Draw(CTaskInfo& /*task*/) {
    HRESULT hr = S_OK;
    if (const CScene field; field) {
        hr = DrawField();
    }
    if (const CBattleScene cover; cover && Succeeded(hr)) {
        hr = DrawChange();
    }
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

namespace {

CWork_BattleBGTask* FindStage() {
    return FindWork<CWork_BattleBGTask>(BattleGetTaskSlot(BattleSlot::Stage));
}

}  // namespace

HRESULT TMake_BattleBGTask(CTaskInfo& parent) {
    if (BattleTaskCreate<CWork_BattleBGTask>(BattleSlot::Stage)) {
        CTaskInfo* const task = BattleGetTaskSlot(BattleSlot::Stage);
        task->SetStep(WorkProc<&CWork_BattleBGTask::StepLoad>);
        task->SetDrawProc(WorkProc<&CWork_BattleBGTask::Draw>);
        TaskAttach(&parent, task);
    }
    return S_OK;
}

bool TCtrlChild_BattleBG_IsReady() {
    const CWork_BattleBGTask* const stage = FindStage();
    return stage && stage->state != CWork_BattleBGTask::State::Loading;
}

HRESULT TCtrlChild_BattleBG_Start() {
    if (!TCtrlChild_BattleBG_IsReady()) {
        return LogFail(E_FAIL);
    }
    FindStage()->Start(*BattleGetTaskSlot(BattleSlot::Stage));
    return S_OK;
}

bool TCtrlChild_BattleBG_IsDrawing() {
    const CWork_BattleBGTask* const stage = FindStage();
    return stage && stage->state == CWork_BattleBGTask::State::Running;
}

HRESULT TCtrlChild_BattleBG_ChangeScene(std::uint32_t scene, bool animate) {
    CWork_BattleBGTask* const stage = FindStage();
    constexpr std::uint32_t sceneCount = 3;
    if (!stage || scene >= sceneCount) {
        return LogFail(E_INVALIDARG);
    }
    if (animate) {
        stage->ChangeWithFade(scene);
        return S_OK;
    }
    return stage->Select(scene);
}

std::uint32_t TCtrlChild_BattleBG_GetScene() {
    const CWork_BattleBGTask* const stage = FindStage();
    return stage ? stage->GetScene() : 0;
}

void TCtrlChild_BattleBG_SetCamera(const D3DVECTOR& eye, const D3DVECTOR& at) {
    if (CWork_BattleBGTask* const stage = FindStage()) {
        stage->Camera().SetEye(eye);
        stage->Camera().SetAt(at);
    }
}

void TCtrlChild_BattleBG_SetCameraAngle(float degrees) {
    if (CWork_BattleBGTask* const stage = FindStage()) {
        stage->Camera().SetRoll(degrees);
    }
}

void TCtrlChild_BattleBG_AddScroll(std::int32_t delta) {
    if (CWork_BattleBGTask* const stage = FindStage()) {
        stage->AddScroll(delta);
    }
}

void TCtrlChild_BattleBG_ResetScroll() {
    if (CWork_BattleBGTask* const stage = FindStage()) {
        stage->scroll = 0;
    }
}

void TCtrlChild_BattleBG_ResetCamera() {
    TheEsoScene.camera.Reset();
    if (CWork_BattleBGTask* const stage = FindStage()) {
        stage->ResetCamera();
    }
}

void TCtrlChild_BattleBG_End() {
    BattleTaskEnd(BattleGetTaskSlot(BattleSlot::Stage));
}
