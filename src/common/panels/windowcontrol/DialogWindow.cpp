#include "windowcontrol/DialogWindow.h"

#include <algorithm>

#include "MainWindow.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "directgraphics/Scene.h"
#include "directgraphics/ScreenCopy.h"
#include "soundcontrol/StaticSe.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/ModalScreen.h"
#include "tasksystem/TaskPriorities.h"
#include "tasksystem/TaskUtility.h"
#include "window/GameWindow.h"
#include "windowcontrol/DialogCurve.h"

namespace {

constexpr std::uint16_t ItemsId = 120;
constexpr std::int32_t Opaque = 255;
constexpr std::uint32_t GlyphTextureEdge = 512;
constexpr std::int32_t LineSpace = 2;

/// Another dialog, which has taken an id here, may be open below this one.
std::uint16_t GetFreeItemId() {
    std::uint16_t id = ItemsId;
    while (GsUIF::TheUIControl.GetRootItem()->FindChild(id)) {
        ++id;
    }
    return id;
}

class CTWork_DialogInter final : public CModalScreen {
public:
    explicit CTWork_DialogInter(std::unique_ptr<CDialogWindow> dialog) : m_dialog(std::move(dialog)) {}

private:
    HRESULT CreateScreen(CTaskInfo& root, TaskSlot& screen) override {
        return CDialogWindow::Open(std::move(m_dialog), screen, &root,
                                   {.move = MovePriority::Screen, .draw = DrawPriority::Back + 10});
    }

    std::unique_ptr<CDialogWindow> m_dialog;
};

}  // namespace

// Coming and going.

HRESULT CDialogWindow::Open(std::unique_ptr<CDialogWindow> dialog, TaskSlot& slot, CTaskInfo* parent,
                            const SDialogPriority& priority) {
    if (slot.Get()) {
        return LogFail(E_INVALIDARG);
    }
    CTaskInfo* const task = TaskCreate(&slot, u"dialog");
    if (!task) {
        return E_FAIL;
    }
    CDialogWindow& work = *dialog;
    task->SetWork(std::move(dialog));
    task->SetReleaseCallback(TaskReleaseWorkProc);
    const HRESULT hr = work.Create();
    if (Failed(hr)) {
        TaskDestroy(task);
        return LogHr(hr);
    }
    task->SetMovePriority(priority.move);
    task->SetDrawPriority(priority.draw);
    task->SetStep(WorkProc<&CDialogWindow::Step>);
    task->SetDrawProc(WorkProc<&CDialogWindow::Draw>);
    task->SetMessageHandler(WorkProc<&CDialogWindow::OnMessage>);
    task->Show();
    TaskAttach(parent, task);
    return S_OK;
}

HRESULT CDialogWindow::OpenModal(std::unique_ptr<CDialogWindow> dialog) {
    return ModalScreenOpen(std::make_unique<CTWork_DialogInter>(std::move(dialog)), u"dialog");
}

HRESULT CDialogWindow::Create() {
    if (!m_layer.Push(m_behaviour.owner)) {
        return E_FAIL;
    }
    const std::array<SPolyWindowSkin, 2> skins = DialogFrameSkins();
    for (std::size_t layer = 0; layer < m_frames.size(); ++layer) {
        TRY(m_frames[layer].SetSkin(skins[layer]));
    }
    TRY(m_glyphs.Init(TheGraphics, {{GlyphTextureEdge}}));
    TRY(CreateContent());
    if (!m_behaviour.silent) {
        PlaySystemSe(SystemSe::DialogOpens);
    }
    return S_OK;
}

STaskResult CDialogWindow::Step(CTaskInfo& task) {
    switch (m_state) {
        case State::Opening:
            if (Animate()) {
                m_state = State::Waiting;
                m_items->Enable(true);
                Wait();
            }
            break;
        case State::Waiting:
            Wait();
            break;
        case State::Closing:
            if (Animate()) {
                End(task);
            }
            break;
    }
    return TaskResult_Yield;
}

/// True at the end.
bool CDialogWindow::Animate() {
    const std::uint32_t duration = m_behaviour.animationTime;
    const bool atOnce = !TheSystemInf.IsScreenAnimationEnabled() || TheInput.IsButtonDown(Button::FastForward);
    m_time = atOnce ? duration : std::min(m_time + TheFrameTimer.GetElapsed(), duration);
    const SDialogCurve curve =
        m_state == State::Opening ? DialogOpenCurve(m_time, duration) : DialogCloseCurve(m_time, duration);
    m_scaleY = curve.scaleY;
    m_alpha = curve.alpha;
    return m_time == duration;
}

void CDialogWindow::Close() {
    m_state = State::Closing;
    m_time = 0;
    m_items->Enable(false);
    OnClosing();
}

void CDialogWindow::End(CTaskInfo& task) {
    m_layer.Pop();
    if (HasCheckBox()) {
        SystemInfClearConfirm(m_behaviour.confirm, m_isChecked);
    }
    task.Deactivate();
}

/// The parent may end before the dialog does. What follows it pushes its own input layer in the same frame, while this
/// object still exists: ours has to be gone by then.
int CDialogWindow::OnMessage(CTaskInfo& /*task*/, int message, std::intptr_t param) {
    if (message == TaskMsg_ParentChanged && param == 0) {
        m_layer.Pop();
    }
    return 0;
}

// What it consists of.

bool CDialogWindow::HasCheckBox() const {
    return m_behaviour.confirm < Confirm::Count;
}

HRESULT CDialogWindow::SetText(CTextField& field, std::u16string_view text, std::uint32_t placement, RECT& ink,
                               std::int32_t width) {
    STextCharStyle style;
    style.flags = TheSystemInf.IsTextDecorationEnabled() ? TextStyleFlag::Shadow : 0;
    style.quality = TheSystemInf.GetTextQuality();
    TRY(field.Init(TheGraphics));
    TRY(m_glyphs.Attach(field));
    field.SetLineSpace(LineSpace);
    TRY(field.SetSize(width, GameWindow::ClientHeight));
    TRY(field.SetText({.text = text, .size = LineHeight - LineSpace, .style = style, .placement = placement}));
    return field.GetTextRect(ink, false);
}

void CDialogWindow::SetHeight(std::int32_t height) {
    const std::int32_t top = GameWindow::ClientHeight / 2 - height / 2;
    m_rect = {0, top, GameWindow::ClientWidth, top + height};
}

HRESULT CDialogWindow::CreateItems(const GsUIF::SItemLinks& links, std::uint16_t checkBoxId, std::int32_t checkBoxY,
                                   const GsUIF::SItemLinks& checkBoxLinks) {
    using namespace GsUIF;
    // While the story fades in or out, all items are disabled. A dialog with an owner hears the player even then.
    const std::uint32_t ignoresRoot = m_behaviour.owner != 0 ? ItemFlag::IgnoresParent : 0;
    TRY(TheUIControl.CreateItem(m_items, nullptr,
                                {.id = GetFreeItemId(),
                                 .flags = ItemFlag::Disabled |  // until it is open
                                          (m_behaviour.keepsFocus ? ItemFlag::KeepsFocus : 0) | ignoresRoot,
                                 .x = m_rect.left,
                                 .y = m_rect.top,
                                 .links = links,
                                 .ownerLayer = m_behaviour.owner != 0},
                                *this));
    m_checkBoxId = checkBoxId;
    const std::uint32_t unusable = HasCheckBox() ? 0 : ItemFlag::Disabled;
    return TheUIControl.CreateButton(m_items.Get(),
                                     {.id = checkBoxId,
                                      .flags = ItemFlag::Selectable | ItemFlag::WalkStopIfFirst | unusable,
                                      .x = (m_rect.Width() + 1) / 2 - DialogCheckBoxSize.cx / 2,
                                      .y = checkBoxY,
                                      .width = DialogCheckBoxSize.cx,
                                      .height = DialogCheckBoxSize.cy,
                                      .links = checkBoxLinks,
                                      .ownerLayer = m_behaviour.owner != 0});
}

bool CDialogWindow::OnNotify(GsUIF::CItem& /*items*/, const GsUIF::SItemNotify& notify) {
    using GsUIF::ItemEvent;
    if (notify.event == ItemEvent::FocusByMouse || notify.event == ItemEvent::FocusByKeys) {
        PlayFocusSe();
    }
    if (notify.item->GetId() == m_checkBoxId) {
        OnCheckBox(notify);
    } else {
        OnButton(notify);
    }
    return false;
}

void CDialogWindow::OnCheckBox(const GsUIF::SItemNotify& notify) {
    m_checkBoxLook = GsUIF::ButtonLookAfter(notify.event).value_or(m_checkBoxLook);
    if (notify.event == GsUIF::ItemEvent::Clicked || notify.event == GsUIF::ItemEvent::Decided) {
        m_isChecked = !m_isChecked;
        PlaySystemSe(SystemSe::Decide);
    }
}

// Drawing.

STaskResult CDialogWindow::Draw(CTaskInfo& /*task*/) {
    if (const CScene scene; scene && !IsReplaced()) {
        const auto alpha = static_cast<std::uint16_t>(m_alpha);
        DrawFrames();
        DrawContent(alpha);
        if (HasCheckBox()) {
            DialogDrawCheckBox(GetItem(m_checkBoxId)->GetScreenPosition(), m_isChecked, m_checkBoxLook, alpha);
        }
    }
    return TaskResult_Yield;
}

void CDialogWindow::DrawFrames() {
    RECT copied;
    const bool isCopied = Succeeded(GsCaptureBackBufferHalf(*TheScreenCopyTexture, &copied));
    MayFail(m_frames[0].SetMask(isCopied ? TheScreenCopyTexture.get() : nullptr, copied,
                                static_cast<std::uint8_t>(m_alpha)));
    const auto opacity = static_cast<std::int32_t>(TheSystemInf.GetWindowOpacity());
    m_frames[0].SetAlpha(static_cast<std::uint8_t>(opacity * m_alpha / Opaque));
    m_frames[1].SetAlpha(static_cast<std::uint8_t>(m_alpha));
    const SIZE size{m_rect.Width(), m_rect.Height()};
    for (CPolyWindow& frame : m_frames) {
        frame.SetSize(size);
        frame.SetScale(1, m_scaleY);
        frame.SetPosition({m_rect.left + size.cx / 2, m_rect.top + size.cy / 2});
        frame.SetOrigin(static_cast<float>(size.cx) / 2, static_cast<float>(size.cy) / 2);
        MayFail(frame.Draw(TheGraphics));
    }
    TheGraphics.ApplyDefaultStates();
}
