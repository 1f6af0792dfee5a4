// The drawing half of the scheduler.
#include <algorithm>

#include "ExitErrorReport.h"
#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/GsCopy.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskUtility.h"

namespace {

constexpr int NormalPass = 0;

}  // namespace

HRESULT CTaskController::AddCaptureTexture(CTexture* texture) {
    if (!texture) {
        return LogFail(E_INVALIDARG);
    }
    if (std::find(m_captureTextures.begin(), m_captureTextures.end(), texture) == m_captureTextures.end()) {
        m_captureTextures.push_back(texture);
    }
    return S_OK;
}

bool CTaskController::RemoveCaptureTexture(const CTexture* texture) {
    return std::erase(m_captureTextures, texture) > 0;
}

HRESULT CTaskController::AddCaptureTexture2(CSSurface* surface, CEsMosaicArea* area) {
    if (!surface) {
        return LogFail(E_INVALIDARG);
    }
    std::erase_if(m_captures, [surface](const Capture& capture) { return capture.surface == surface; });
    m_captures.push_back({surface, area});
    return S_OK;
}

bool CTaskController::SetDrawPriority(CTaskInfo* task, std::uint32_t priority) {
    if (!task || !task->Has(TaskFlag::Active)) {
        return false;
    }
    if (!IsBelowCurrentRoot(*task)) {
        task->SetDrawPriority(priority);  // for when it is drawn again
        return true;
    }
    if (!task->m_drawNode.IsLinked()) {
        return false;
    }
    task->SetDrawPriority(priority);
    m_root->m_drawNode.InsertByKey(task->m_drawNode);
    // When a modal screen has closed, LinkDrawNodes lists tasks of equal priority in the order of their m_moveNodes. So
    // this one goes behind its equals there, too.
    Node& siblings = task->m_parent ? task->m_parent->m_children : m_root->m_moveNode;
    siblings.InsertByKey(task->m_moveNode);
    return true;
}

bool CTaskController::DrawFrame() {
    const HRESULT hr = DrawPasses();
    if (Failed(hr)) {
        ExitErrorReportHr(Here(), hr);
        return false;
    }
    return true;
}

HRESULT CTaskController::DrawPasses() {
    if (!m_captures.empty()) {
        const std::vector<Capture> captures = std::exchange(m_captures, {});
        TRY(DrawPass(CapturePass));
        for (const Capture& capture : captures) {
            if (const HRESULT hr = m_graphics.CopyBackBufferToSurface(capture.surface->GetSurface().get());
                Failed(hr)) {
                LogHr(hr);
            } else if (capture.area) {
                capture.area->Assign(m_screenArea);
            }
        }
    }
    TRY(DrawPass(NormalPass));
    FillCaptureTextures();
    return m_graphics.IsTemporaryReleasePending() ? m_graphics.ProcessTemporaryReleases() : S_OK;
}

void CTaskController::FillCaptureTextures() {
    for (const CTexture* const texture : std::exchange(m_captureTextures, {})) {
        if (const HRESULT hr = GsCopyFromBackBuffer(*texture, 0, 0, m_graphics); Failed(hr)) {
            LogHr(hr);
        }
    }
}

HRESULT CTaskController::DrawPass(int pass) {
    m_drawPass = pass;
    m_screenArea.Clear();
    const HRESULT hr = DrawChain();
    m_drawPass = NormalPass;
    return hr;
}

/// Each draw function brackets its drawing with BeginScene and EndScene.
HRESULT CTaskController::DrawChain() {
    if (!m_graphics.GetDevice()) {
        return LogFail(E_FAIL);
    }
    m_graphics.SetFullViewport();
    m_graphics.ApplyDefaultStates();
    m_graphics.SetDefaultTransforms();
    MayFail(m_graphics.Clear());

    const Node& head = m_root->m_drawNode;
    for (const Node* node = head.Next(); node != &head;) {
        CTaskInfo& task = *node->GetOwner();
        node = node->Next();
        if (&task == m_quitTask) {  // the question whether to quit, which comes last, is no part of the game's picture
            if (m_drawPass == CapturePass) {
                break;
            }
            FillCaptureTextures();
        }
        const bool drawn = task.Has(TaskFlag::Visible) && !task.Has(TaskFlag::Paused);
        if (drawn && task.RunDraw() != TaskResult_Yield) {
            ExitErrorReportEntry(Here(), ExitMessage::TaskSystem, ExitCodeType::None, 0);
            return LogFail(E_FAIL);
        }
    }
    return S_OK;
}
