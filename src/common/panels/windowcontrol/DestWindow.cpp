#include "windowcontrol/DestWindow.h"

#include <algorithm>
#include <cmath>
#include <deque>

#include "DataFile.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "app/ThreadWorker.h"
#include "dialogs/MessageBox.h"
#include "directgraphics/Scene.h"
#include "pictures/WagUtility.h"
#include "savecontrol/SaveThumbnail.h"
#include "soundcontrol/StaticSe.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskUtility.h"
#include "textcontrol/TextField.h"
#include "textcontrol/TextFieldCharRender.h"
#include "userinterface/UIFControl.h"
#include "window/GameWindow.h"
#include "windowcontrol/PanelEvent.h"
#include "windowcontrol/PolyWindow.h"
#include "windowcontrol/SystemTray.h"

namespace {

constexpr std::uint16_t ContainerId = 110;
constexpr std::uint32_t GlyphEdge = 512;  ///< Holds six long choices.
constexpr SIZE ButtonSize{480, 44};       // at least: it grows with its text
constexpr std::int32_t WidestButton = 740;
constexpr std::int32_t ButtonGap = 5;
constexpr POINT TextOffset{20, 10};
constexpr std::int32_t CharacterSize = 24;
constexpr std::uint32_t AnimationTime = 200;  // ms
constexpr std::uint32_t AnimationDelay = 50;  // from one button to the next

enum class Look : std::uint32_t { Normal = 0, Focused = 1, Pressed = 2, Disabled = 3 };

// A button is drawn in two layers. The picture holds a left, a middle and a right piece of each, in two looks. When a
// button has several lines, the row of pixels at half its height is stretched.
constexpr PolyWindowParts MakeParts(std::int32_t left, std::int32_t middle, std::int32_t right, std::int32_t top,
                                    std::int32_t half) {
    using PolyPartMode::Stretch;
    return {{{left, top, Stretch},
             {right, top, Stretch},
             {left, half, Stretch},
             {right, half, Stretch},
             {middle, top, Stretch},
             {middle, half, Stretch},
             {left, half, Stretch},
             {right, half, Stretch},
             {middle, half, Stretch}}};
}
constexpr POINT FaceCells[] = {{41, 0}, {0, 0}, {0, 0}, {41, 0}};
constexpr POINT GlowCells[] = {{59, 0}, {0, 0}, {0, 0}, {59, 0}};

SPolyWindowSkin MakeFaceSkin(const CTexture& texture) {
    return {.borders = {2, 22, 11, 22},
            .centre = {10, 1},
            .parts = MakeParts(1, 3, 29, 1, 23),
            .cells = FaceCells,
            .minSize = {0, 0},
            .maxSize = {1600, -1},
            .insets = {},
            .texture = &texture};
}
SPolyWindowSkin MakeGlowSkin(const CTexture& texture) {
    return {.borders = {12, 32, 35, 33},
            .centre = {10, 1},
            .parts = MakeParts(1, 13, 23, 46, 78),
            .cells = GlowCells,
            .minSize = {0, 0},
            .maxSize = {1600, -1},
            .insets = {-6, -6, -21, -15},
            .texture = &texture};
}

COLORREF TextColor(Look look) {
    return look == Look::Pressed ? COLORREF{0xFFCBB6} : look == Look::Disabled ? COLORREF{0x7F7F7F} : White;
}

/// How a button comes or goes.
class CButtonAnimation {
public:
    enum class Kind { Open, Close, FadeOut };

    void Start(Kind kind, std::uint32_t delay) {
        m_kind = kind;
        m_delay = delay;
        m_elapsed = 0;
    }
    /// True once it is over.
    bool Step(std::uint32_t elapsed, bool skip) {
        if (skip) {
            m_delay = 0;
            m_elapsed = AnimationTime;
        } else if (m_delay > 0) {
            m_delay -= std::min(m_delay, elapsed);
        } else {
            m_elapsed = std::min(m_elapsed + elapsed, AnimationTime);
        }
        return m_elapsed == AnimationTime;
    }
    std::uint32_t GetAlpha() const { return static_cast<std::uint32_t>(GetPresence() * 256); }
    float GetScale() const { return m_kind == Kind::FadeOut ? 1 : 0.8f + 0.2f * std::sqrt(GetPresence()); }

private:
    /// From 0, invisible, to 1, fully there.
    float GetPresence() const {
        const float share = static_cast<float>(m_elapsed) / AnimationTime;
        return m_kind == Kind::Open ? share : 1 - share;
    }

    Kind m_kind = Kind::Open;
    std::uint32_t m_delay = 0;
    std::uint32_t m_elapsed = 0;
};

struct SDestButton {
    std::u16string text;
    bool isSelectable = true;
    Look look = Look::Normal;
    CTextField field;
    std::int32_t height = 0;
    CButtonAnimation animation;
    GsUIF::CItem* item = nullptr;
};

class CTWork_Dest : public ITaskWork, public GsUIF::IItemHandler {
public:
    ~CTWork_Dest() override {
        MayFail(JobRemove(m_job));
        LeaveTray();
    }

    HRESULT Setup(CTaskInfo& task, const SDestCreateParams& params);
    void JoinTray(const TaskSlot* tray);

    STaskResult Step(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);
    int OnMessage(CTaskInfo& task, int message, std::intptr_t param);
    bool OnNotify(GsUIF::CItem& item, const GsUIF::SItemNotify& notify) override;
    void OnNavigate(GsUIF::CItem& item, GsUIF::SItemNavigation& navigation) override;

    bool IsWaiting() const { return m_state == State::Wait; }
    void AllowInput(bool allow) {
        m_isInputAllowed = allow;
        UpdateInput();
    }
    GsUIF::CItem* GetEdgeButton(bool first) const;

private:
    enum class State { LoadArt, MakeTexts, MakeButtons, Open, Show, Wait, Chosen, Close, End };

    HRESULT Advance(CTaskInfo& task);
    HRESULT StartLoading();
    HRESULT PollArt();
    HRESULT MakeText(SDestButton& button);
    HRESULT MeasureButton(SDestButton& button);
    HRESULT MakeButtons();
    void StartClosing();
    bool StepAnimations();
    void UpdateInput();
    void AllowTray(std::uint32_t buttons);
    void LeaveTray();

    void DrawButton(SDestButton& button, Look look);

    CTaskInfo* m_task = nullptr;
    State m_state = State::LoadArt;
    CTextFieldCharTextureBuffer m_glyphs;
    std::shared_ptr<SChoiceOutcome> m_outcome;
    bool m_makesThumbnail = false;
    const TaskSlot* m_tray = nullptr;
    bool m_isInputActive = false;
    bool m_isInputAllowed = true;
    bool m_skip = false;  ///< The running animations end at once.

    CSTexture m_image;
    std::unique_ptr<CVTexture> m_texture;
    JobId m_job = 0;
    CPolyWindow m_face, m_glow;

    std::deque<SDestButton> m_buttons;
    std::size_t m_textCount = 0;  ///< Texts that are ready.
    std::int32_t m_width = ButtonSize.cx;
    std::optional<std::size_t> m_chosen;
    GsUIF::CItemOwner m_items;
};

HRESULT CTWork_Dest::Setup(CTaskInfo& task, const SDestCreateParams& params) {
    m_task = &task;
    m_outcome = params.outcome;
    m_makesThumbnail = params.makesThumbnail;
    for (const SChoice& choice : params.choices) {
        if (choice.usage > ChoiceUsage::Hidden) {
            return LogFail(E_INVALIDARG);
        }
        if (choice.usage != ChoiceUsage::Hidden) {
            SDestButton& button = m_buttons.emplace_back();
            button.text = choice.text;
            button.isSelectable = choice.usage == ChoiceUsage::Selectable;
            button.look = button.isSelectable ? Look::Normal : Look::Disabled;
        }
    }
    if (std::ranges::none_of(m_buttons, &SDestButton::isSelectable)) {
        LogPrintDebug(Here(), u"選択可能な選択肢が１つもありません。\n");
        return LogFail(E_FAIL);
    }
    TRY(m_glyphs.Init(TheGraphics, {{GlyphEdge}}));
    TRY(GsUIF::TheUIControl.CreateItem(
        m_items, nullptr, {.id = ContainerId, .flags = GsUIF::ItemFlag::Disabled | GsUIF::ItemFlag::KeepsFocus},
        *this));
    return StartLoading();
}

HRESULT CTWork_Dest::StartLoading() {
    CPartialFile file;
    TRY(LogHr(OpenDataFile(file, u"wnd.arc", u"Dest.wag")));
    WagFrame frame;
    frame.fileName = u"Dest.wag";
    return WagLoad4agAsync(m_image, nullptr, file.GetHandle(), frame, m_job);
}

HRESULT CTWork_Dest::PollArt() {
    const HRESULT hr = JobPoll(m_job);
    if (hr != S_OK) {
        return Failed(hr) ? NameDataFile(hr, u"wnd.arc", u"Dest.wag") : hr;
    }
    m_job = 0;
    m_state = State::MakeTexts;
    return TheGraphics.CreateVTextureFromImage(m_texture, m_image, 1, false, u"Dest");
}

HRESULT CTWork_Dest::MakeText(SDestButton& button) {
    TRY(button.field.Init(TheGraphics));
    TRY(button.field.SetSize(WidestButton - 2 * TextOffset.x, GameWindow::ClientHeight));
    TRY(m_glyphs.Attach(button.field));
    return button.field.SetText({.text = button.text,
                                 .size = CharacterSize,
                                 .weight = 400,
                                 .style = {.flags = TextStyleFlag::Shadow,
                                           .quality = TheSystemInf.GetTextQuality(),
                                           .shadowX = 2,
                                           .shadowY = 2,
                                           .shadowAlpha = 200}});
}

/// All are as wide as the longest text needs.
HRESULT CTWork_Dest::MeasureButton(SDestButton& button) {
    RECT cells;
    TRY(button.field.GetLayoutRect(cells, false));
    m_width = std::max(m_width, cells.right + 2 * TextOffset.x);
    button.height = ButtonSize.cy + (button.field.GetLineCount() - 1) * CharacterSize;
    return S_OK;
}

HRESULT CTWork_Dest::MakeButtons() {
    using namespace GsUIF;
    TRY(m_face.SetSkin(MakeFaceSkin(*m_texture)));
    TRY(m_glow.SetSkin(MakeGlowSkin(*m_texture)));
    std::int32_t height = -ButtonGap;
    for (SDestButton& button : m_buttons) {
        TRY(MeasureButton(button));
        height += button.height + ButtonGap;
    }
    POINT corner{(GameWindow::ClientWidth - m_width) / 2, GameWindow::ClientHeight / 2 - height / 2};
    std::uint16_t id = 0;
    for (SDestButton& button : m_buttons) {
        const std::uint32_t disabled = button.isSelectable ? 0 : ItemFlag::Disabled;
        TRY(TheUIControl.CreateButton(m_items.Get(),
                                      {.id = id++,
                                       .flags = ItemFlag::Selectable | ItemFlag::WalkStopIfFirst | disabled,
                                       .x = corner.x,
                                       .y = corner.y,
                                       .width = m_width,
                                       .height = button.height,
                                       .links = {.up = ItemLink::Previous, .down = ItemLink::Next}},
                                      {}, &button.item));
        button.field.SetPosition(corner.x + TextOffset.x, corner.y + TextOffset.y);
        corner.y += button.height + ButtonGap;
    }
    return S_OK;
}

bool CTWork_Dest::StepAnimations() {
    m_skip = m_skip || !TheSystemInf.IsScreenAnimationEnabled() || TheInput.IsButtonDown(Button::FastForward);
    bool over = true;
    for (SDestButton& button : m_buttons) {
        over = button.animation.Step(TheFrameTimer.GetElapsed(), m_skip) && over;
    }
    return over;
}

/// The others go one after the other, and then the chosen one.
void CTWork_Dest::StartClosing() {
    std::uint32_t delay = 0;
    for (std::size_t i = 0; i < m_buttons.size(); ++i) {
        if (i != m_chosen) {
            m_buttons[i].animation.Start(CButtonAnimation::Kind::Close, delay);
            delay += AnimationDelay;
        }
    }
    const auto count = static_cast<std::uint32_t>(m_buttons.size());
    m_buttons[*m_chosen].animation.Start(CButtonAnimation::Kind::FadeOut, AnimationDelay * count + AnimationTime);
}

HRESULT CTWork_Dest::Advance(CTaskInfo& task) {
    switch (m_state) {
        case State::LoadArt:
            return PollArt();
        case State::MakeTexts:  // one a frame: glyphs take their time
            TRY(MakeText(m_buttons[m_textCount]));
            m_state = ++m_textCount < m_buttons.size() ? State::MakeTexts : State::MakeButtons;
            break;
        case State::MakeButtons: {
            TRY(MakeButtons());
            std::uint32_t delay = 0;
            for (SDestButton& button : m_buttons) {
                button.animation.Start(CButtonAnimation::Kind::Open, delay);
                delay += AnimationDelay;
            }
            task.Show();
            m_state = State::Open;
            break;
        }
        case State::Open:
            if (StepAnimations()) {
                m_state = State::Show;  // when the frame that is drawn now has been captured
                return m_makesThumbnail ? SaveDataCaptureScreen() : S_OK;
            }
            break;
        case State::Show:
            if (m_makesThumbnail) {
                TRY(SaveDataMakeThumbnail(&m_outcome->thumbnail));
            }
            m_isInputActive = true;
            UpdateInput();
            // Setup has refused a window without any. While a dialog has the input, the focus waits.
            std::ranges::find_if(m_buttons, &SDestButton::isSelectable)->item->SetFocus(false);
            AllowTray(TrayButtons::All);
            m_skip = false;
            m_state = State::Wait;
            break;
        case State::Wait:
            break;
        case State::Chosen:
            m_isInputActive = false;
            UpdateInput();
            m_outcome->result = static_cast<std::int32_t>(*m_chosen);
            AllowTray(TrayButtons::Modes);
            StartClosing();
            m_state = State::Close;
            break;
        case State::Close:
            m_state = StepAnimations() ? State::End : State::Close;
            break;
        case State::End:
            task.Deactivate();
            break;
    }
    return S_OK;
}

STaskResult CTWork_Dest::Step(CTaskInfo& task) {
    const HRESULT hr = Advance(task);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

/// Not in the pass that captures the screen: the pictures of saves show the scene without the choices.
STaskResult CTWork_Dest::Draw(CTaskInfo& /*task*/) {
    if (TaskGetDrawPass() == CapturePass || m_state < State::Open) {
        return TaskResult_Yield;
    }
    if (const CScene scene; scene) {
        SDestButton* top = m_chosen ? &m_buttons[*m_chosen] : nullptr;
        for (SDestButton& button : m_buttons) {
            if (button.item->HasFocus()) {
                top = &button;
            }
        }
        for (SDestButton& button : m_buttons) {
            if (&button != top) {
                DrawButton(button, button.look);
            }
        }
        if (top) {
            DrawButton(*top, m_chosen ? Look::Focused : top->look);
        }
    }
    return TaskResult_Yield;
}

/// Only the frames zoom; the text keeps its place.
void CTWork_Dest::DrawButton(SDestButton& button, Look look) {
    const std::uint32_t alpha = button.animation.GetAlpha();
    if (alpha == 0) {
        return;
    }
    const SIZE size{m_width, button.height};
    const POINT middle{size.cx / 2, size.cy / 2};
    const POINT corner = button.item->GetScreenPosition();
    const std::uint32_t opacity = std::min<std::uint32_t>(TheSystemInf.GetWindowOpacity(), 255);
    for (CPolyWindow* const frame : {&m_face, &m_glow}) {
        const std::uint32_t full = frame == &m_face ? opacity : 255;
        frame->SetPosition({corner.x + middle.x, corner.y + middle.y});
        frame->SetOrigin(static_cast<float>(middle.x), static_cast<float>(middle.y));
        frame->SetScale(button.animation.GetScale(), button.animation.GetScale());
        frame->SetSize(size);
        frame->SetAlpha(static_cast<std::uint8_t>(full * alpha / 256));
        MayFail(frame->SetCell(static_cast<std::uint32_t>(look)));
        MayFail(frame->Draw(TheGraphics));
    }
    MayFail(button.field.ChangeStyle({.style = {.color = TextColor(look)}, .mask = TextChange::Color}));
    MayFail(LogHr(button.field.Draw(alpha)));
}

GsUIF::CItem* CTWork_Dest::GetEdgeButton(bool first) const {
    GsUIF::CItem* found = nullptr;
    for (const SDestButton& button : m_buttons) {
        if (button.item && button.item->IsUsable() && (!first || !found)) {
            found = button.item;
        }
    }
    return found;
}

void CTWork_Dest::UpdateInput() {
    if (m_items) {
        m_items->Enable(m_isInputActive && m_isInputAllowed && m_task->Has(TaskFlag::Active) &&
                        m_task->Has(TaskFlag::Visible));
    }
}

int CTWork_Dest::OnMessage(CTaskInfo& /*task*/, int message, std::intptr_t param) {
    if (message == TaskMsg_ActiveChanged || message == TaskMsg_VisibleChanged) {
        UpdateInput();
    } else if (message == TaskMsg_ParentChanged && param == 0) {
        LeaveTray();
    }
    return 0;
}

bool CTWork_Dest::OnNotify(GsUIF::CItem& /*container*/, const GsUIF::SItemNotify& notify) {
    using GsUIF::ItemEvent;
    SDestButton& button = m_buttons.at(notify.item->GetId());
    switch (notify.event) {
        case ItemEvent::FocusByMouse:
        case ItemEvent::FocusByKeys:
            button.look = Look::Focused;
            PlayFocusSe();
            break;
        case ItemEvent::Pressed:
            button.look = Look::Pressed;
            break;
        case ItemEvent::DraggedOff:
        case ItemEvent::FocusLost:
            button.look = Look::Normal;
            break;
        case ItemEvent::Clicked:
        case ItemEvent::Decided:
            button.look = Look::Pressed;
            m_chosen = notify.item->GetId();
            m_state = State::Chosen;
            PlaySystemSe(SystemSe::Decide);
            break;
        case ItemEvent::Cancelled:
            PlaySystemSe(SystemSe::Cancel);
            break;
        default:
            break;
    }
    return false;
}

void CTWork_Dest::OnNavigate(GsUIF::CItem& /*container*/, GsUIF::SItemNavigation& navigation) {
    if (!navigation.target) {
        GsUIF::CItem* const beside = PanelAskWhereTo(*m_task, navigation.direction);
        navigation.target = beside ? beside : navigation.source;
    }
}

void CTWork_Dest::JoinTray(const TaskSlot* tray) {
    if (tray && TaskIsActive(*tray) && Succeeded(SystemTrayAddBlocker(*tray, m_task))) {
        m_tray = tray;
    }
}

void CTWork_Dest::AllowTray(std::uint32_t buttons) {
    if (m_tray && TaskIsActive(*m_tray)) {
        MayFail(SystemTraySetBlockerHidden(*m_tray, m_task, buttons));
    }
}

void CTWork_Dest::LeaveTray() {
    if (m_tray && TaskIsActive(*m_tray)) {
        MayFail(SystemTrayRemoveBlocker(*m_tray, m_task));
    }
    m_tray = nullptr;
}

}  // namespace

HRESULT DestCreate(TaskSlot& slot, CTaskInfo* parent, const SDestCreateParams& params) {
    if (params.choices.size() > SDestCreateParams::MaxChoices || !params.outcome) {
        return LogFail(E_INVALIDARG);
    }
    CTaskInfo* const task = TaskCreate(&slot);
    CTWork_Dest* const work = TaskAttachWork<CTWork_Dest>(task);
    const HRESULT hr = work ? work->Setup(*task, params) : E_FAIL;
    if (Failed(hr)) {
        TaskDestroy(task);
        return LogHr(hr);
    }
    task->SetStep(WorkProc<&CTWork_Dest::Step>);
    task->SetDrawProc(WorkProc<&CTWork_Dest::Draw>);
    task->SetMessageHandler(WorkProc<&CTWork_Dest::OnMessage>);
    task->SetMovePriority(params.movePriority);
    task->SetDrawPriority(params.drawPriority);
    if (!TaskAttach(parent, task)) {
        return LogFail(E_FAIL);
    }
    work->JoinTray(params.tray);
    return S_OK;
}

bool DestIsRunning(const CTaskInfo* window) {
    const CTWork_Dest* const work = FindWork<CTWork_Dest>(window);
    return work && !work->IsWaiting();
}

HRESULT DestEnableInput(CTaskInfo* window, bool enable) {
    CTWork_Dest* work = nullptr;
    TRY(LogHr(GetWork(window, work)));
    work->AllowInput(enable);
    return S_OK;
}

GsUIF::CItem* DestGetEdgeButton(const CTaskInfo* window, bool first) {
    const CTWork_Dest* const work = FindWork<CTWork_Dest>(window);
    return work ? work->GetEdgeButton(first) : nullptr;
}
