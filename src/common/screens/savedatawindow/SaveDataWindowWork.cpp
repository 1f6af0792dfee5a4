#include "savedatawindow/SaveDataWindowWork.h"

#include <algorithm>

#include "DataFile.h"
#include "MainWindow.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "savecontrol/LocalSaveDeque.h"
#include "scenariocontrol/ScenarioInput.h"
#include "soundcontrol/StaticSe.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskUtility.h"
#include "windowcontrol/ControlGuide.h"
#include "windowcontrol/Dialogs.h"

namespace {

constexpr std::uint16_t ItemsId = 1100;
constexpr std::uint32_t MaxQuads = 100;

constexpr std::array AllModes{SaveWindowMode::Save, SaveWindowMode::Load, SaveWindowMode::Delete};

constexpr SIZE HelpSize{800, 72};
constexpr POINT HelpCorner{0, 522};
constexpr std::uint16_t HelpCharacterSize = 16;
constexpr std::uint32_t HelpGlyphTextureEdge = 512;
constexpr POINT GuideCorner{8, 590};

SPolyWindowSkin FrameSkin(std::int32_t frame, const CTexture& texture) {
    const RECT cell = SaveArt::FrameCell(frame);
    return PolyWindowCutFrame({cell.left, cell.top}, {SaveArt::FrameBorder, SaveArt::FrameBorder},
                              {SaveArt::FrameCentre, SaveArt::FrameCentre}, &texture);
}

}  // namespace

// Setting up.

CTWork_SaveDataWindow::~CTWork_SaveDataWindow() {
    TaskKill(m_dialog);
    CancelJobs();
}

HRESULT CTWork_SaveDataWindow::Create(CTaskInfo& task) {
    TRY(CheckParam());
    m_task = &task;
    m_mode = m_param.mode;
    m_byMouse = m_param.openedByMouse;
    TRY(LoadArt());
    TRY(InitSlotInfos());
    BuildModeList();
    ChooseFirstSlot();
    TRY(CreateItems());
    SetLinks();
    TheControlGuide.SetAlign(ControlGuideAlign::Start);
    TheControlGuide.SetPosition(GuideCorner);
    TRY(TheControlGuide.SetEntries({{GuideTurnPage, GuideDecide, GuideCancel}}));
    return RefreshPage();
}

/// The page that was shown last; where only some saves will do, the newest of them.
void CTWork_SaveDataWindow::ChooseFirstSlot() {
    if (!m_param.isUsable) {
        const auto page = static_cast<std::int32_t>(TheSystemInf.GetLastSavePage());
        m_page = page >= 0 && page < GetPageCount() ? page : 0;
        return;
    }
    const auto getTime = [this](const CSaveDataInfo2& record) {
        SLocalSaveHeader header;
        return LocalSaveReadSlotHeader(record.info.slot, header) && m_param.isUsable(&header) ? header.saveTime : 0;
    };
    std::array<std::uint64_t, std::tuple_size_v<decltype(m_records)>> times{};
    std::ranges::transform(m_records, times.begin(), getTime);
    const auto newest = static_cast<std::int32_t>(std::ranges::max_element(times) - times.begin());
    m_page = newest / SlotsOnPage;
    m_focused = static_cast<std::uint16_t>(FirstSlot + newest % SlotsOnPage);
}

HRESULT CTWork_SaveDataWindow::CheckParam() const {
    const bool isRefused = (m_param.mode == SaveWindowMode::Save && m_param.noSave) ||
                           (m_param.mode == SaveWindowMode::Load && m_param.noLoad) ||
                           m_param.mode > SaveWindowMode::Delete;
    return isRefused ? LogFail(E_INVALIDARG) : S_OK;
}

HRESULT CTWork_SaveDataWindow::LoadArt() {
    CPartialFile file;
    TRY(OpenDataFile(file, SaveArt::Archive, SaveArt::File));
    TRY(m_images.LoadFromOpenFile(file, SaveArt::File));
    if (m_images.GetCount() == 0) {
        return NameDataFile(E_FAIL, SaveArt::Archive, SaveArt::File);
    }
    TRY(TheGraphics.CreateVTextureFromImage(m_texture, *m_images.GetTexture(0), 1, false, SaveArt::File));
    for (std::int32_t frame = 0; frame < SaveArt::FrameCount; ++frame) {
        TRY(m_frames[static_cast<std::size_t>(frame)].SetSkin(FrameSkin(frame, *m_texture)));
    }
    TRY(m_sprite.Allocate(MaxQuads));
    TRY(m_helpGlyphs.Init(TheGraphics, {{HelpGlyphTextureEdge}}));
    TRY(m_help.Init(TheGraphics));
    TRY(m_help.SetSize(HelpSize.cx, HelpSize.cy));
    m_help.SetPosition(HelpCorner.x, HelpCorner.y);
    m_help.SetFlags(TextFieldFlag::RoomForOutline);
    return m_helpGlyphs.Attach(m_help);
}

/// Automatic and quick saves are known already, the newest first.
HRESULT CTWork_SaveDataWindow::InitSlotInfos() {
    LocalSaveFinishKeeping();
    for (std::uint32_t index = 0; index < m_records.size(); ++index) {
        const bool isManual = index < ManualSlotCount;
        TRY(m_records[index].Setup(isManual ? index + 1 : 0, m_param.isUsable));
        if (isManual) {
            m_records[index].Invalidate();
        }
    }
    std::size_t first = ManualSlotCount;
    for (const CLocalSaveDeque* const rotation : {&TheAutoSaves, &TheQuickSaves}) {
        for (std::size_t index = 0; index < rotation->GetSaveCount(); ++index) {
            TRY(m_records[first + index].CopyFrom(*rotation->GetEntry(index)));
        }
        first += SlotsOnPage;
    }
    for (CSaveDataContent& content : m_contents) {
        TRY(content.Init());
    }
    return S_OK;
}

void CTWork_SaveDataWindow::BuildModeList() {
    m_modes.clear();
    std::ranges::copy_if(AllModes, std::back_inserter(m_modes), [this](SaveWindowMode mode) {
        const bool isAllowed =
            mode == SaveWindowMode::Save ? !m_param.noSave : mode != SaveWindowMode::Load || !m_param.noLoad;
        return isAllowed && mode != m_mode;
    });
}

HRESULT CTWork_SaveDataWindow::CreateItems() {
    using namespace GsUIF;
    TRY(TheUIControl.CreateItem(m_items, nullptr, {.id = ItemsId, .flags = ItemFlag::Disabled | ItemFlag::KeepsFocus},
                                *this));
    for (std::uint16_t id = 0; id < ItemCount; ++id) {
        const RECT rect = GetItemRect(id);
        if (HasItem(id)) {
            TRY(TheUIControl.CreateButton(m_items.Get(), {.id = id,
                                                          .flags = ItemFlag::Selectable | ItemFlag::WalkStopIfFirst,
                                                          .x = rect.left,
                                                          .y = rect.top,
                                                          .width = rect.Width(),
                                                          .height = rect.Height()}));
        }
    }
    return S_OK;
}

RECT CTWork_SaveDataWindow::GetItemRect(std::uint16_t id) const {
    using namespace SaveArt;
    constexpr std::int32_t TabsY = 553, CommandsY = 576, ArrowsY = 388;
    constexpr std::array CommandsX{513, 604, 695};
    if (IsSlot(id)) {
        const std::int32_t position = id - FirstSlot;
        return Cell(43 + 357 * (position / SlotRows), 26 + 97 * (position % SlotRows), {355, 96});
    }
    if (IsTab(id)) {
        const std::int32_t page = id - FirstTab;
        return Cell(321 + TabX(page), TabsY, {TabWidth(page), TabHeight});
    }
    if (id < FirstSlot) {
        return Cell(146 + ModeSize.cx * id, TabsY, ModeSize);
    }
    if (id < PreviousItem) {
        const auto command = static_cast<std::size_t>(id - QuitItem);
        return Cell(CommandsX.at(command), CommandsY, CommandSizes.at(command));
    }
    return Cell(id == PreviousItem ? 7 : 778, ArrowsY, ArrowSize);
}

void CTWork_SaveDataWindow::SetLinks() {
    for (std::uint16_t id = 0; id < ItemCount; ++id) {
        if (GsUIF::CItem* const item = m_items->FindChild(id)) {
            item->SetLinks(GetLinks(id));
        }
    }
}

/// Slots on top, below them a row of modes and pages, below that the commands; each row goes round.
GsUIF::SItemLinks CTWork_SaveDataWindow::GetLinks(std::uint16_t id) const {
    constexpr std::uint32_t TopRight = FirstSlot + SlotRows, BottomLeft = TopRight - 1, BottomRight = FirstTab - 1;
    constexpr std::uint32_t LastTab = QuitItem - 1;
    constexpr std::uint32_t MiddleLeft = FirstSlot + SlotRows / 2, MiddleRight = TopRight + SlotRows / 2;
    const auto tab = static_cast<std::uint32_t>(FirstTab + m_page);
    const std::uint32_t firstInRow = m_modes.empty() ? FirstTab : FirstMode;
    const auto lastMode = static_cast<std::uint32_t>(m_modes.size()) - 1;
    if (IsSlot(id)) {
        const std::int32_t row = (id - FirstSlot) % SlotRows;
        const bool isLeft = id < TopRight;
        const std::uint32_t below = isLeft ? firstInRow : tab;
        const std::uint32_t beside = isLeft ? id + SlotRows : id - SlotRows;
        return {row == 0 ? std::uint32_t{MenuItem} : id - 1u, row == SlotRows - 1 ? below : id + 1u, beside, beside};
    }
    if (IsTab(id)) {
        const std::uint32_t before = m_modes.empty() ? LastTab : lastMode;
        return {BottomRight, MenuItem, id == FirstTab ? before : id - 1u, id == LastTab ? firstInRow : id + 1u};
    }
    switch (id) {
        case QuitItem:
            return {tab, TopRight, CloseItem, MenuItem};
        case MenuItem:
            return {tab, TopRight, QuitItem, CloseItem};
        case CloseItem:
            return {tab, TopRight, MenuItem, QuitItem};
        case PreviousItem:
            return {MiddleLeft, MiddleLeft, MiddleLeft, MiddleLeft};
        case NextItem:
            return {MiddleRight, MiddleRight, MiddleRight, MiddleRight};
        default:
            return {BottomLeft, MenuItem, id == FirstMode ? LastTab : id - 1u,
                    id == lastMode ? std::uint32_t{FirstTab} : id + 1u};
    }
}

// From opening to closing.

STaskResult CTWork_SaveDataWindow::Step(CTaskInfo& task) {
    if (const HRESULT hr = PollJobs(); Failed(hr)) {
        return TaskFail(hr);
    }
    m_blink.Advance(TheFrameTimer.GetElapsed());
    switch (m_state) {
        case State::Opening:
            if (Animate()) {
                m_state = State::Greeting;
                if (!m_param.message.empty()) {
                    LogHr(MessageDialogEsCreate(m_dialog, m_task, {.text = m_param.message, .drawPriority = 1001},
                                                &m_byMouse));
                }
            }
            break;
        case State::Greeting:
            if (!TaskIsActive(m_dialog)) {
                m_state = State::Input;
                m_items->Enable(true);
                m_items->FindChild(m_focused)->SetFocusQuietly();
            }
            break;
        case State::Input:
            OnInput();
            break;
        case State::Asking:
            if (!TaskIsActive(m_dialog)) {
                m_answer == AnswerYes ? (this->*m_operation)() : ReturnToInput();
            }
            break;
        case State::Closing:
        case State::Darkening:
            if (Animate()) {
                if (m_state == State::Darkening) {
                    m_onBlack();
                }
                task.Deactivate();
            }
            break;
    }
    return TaskResult_Yield;
}

bool CTWork_SaveDataWindow::Animate() {
    const bool atOnce = !TheSystemInf.IsScreenAnimationEnabled() || TheInput.IsButtonDown(Button::FastForward) ||
                        ScenarioIsAdvanceInput();
    m_time = atOnce ? AnimationTime : std::min(m_time + TheFrameTimer.GetElapsed(), AnimationTime);
    return m_time == AnimationTime;
}

void CTWork_SaveDataWindow::Leave(bool mayBeBlack) {
    TheSystemInf.SetLastSavePage(static_cast<std::uint32_t>(m_page));
    m_items->Enable(false);
    m_time = 0;
    m_state = mayBeBlack && m_param.leaveInBlack ? State::Darkening : State::Closing;
}

void CTWork_SaveDataWindow::ReturnToInput() {
    m_state = State::Input;
    m_items->Enable(true);
}

// Pages and modes.

std::int32_t CTWork_SaveDataWindow::GetPageCount() const {
    return m_mode == SaveWindowMode::Load ? SaveArt::PageCount : SaveArt::ManualPageCount;
}

std::int32_t CTWork_SaveDataWindow::GetPageAfter(std::int32_t steps) const {
    const std::int32_t count = GetPageCount();
    return ((m_page + steps) % count + count) % count;
}

HRESULT CTWork_SaveDataWindow::RefreshPage() {
    for (std::int32_t position = 0; position < SlotsOnPage; ++position) {
        m_contents[static_cast<std::size_t>(position)].ClearTexts();
        if (GetRecord(position).IsKnown()) {
            TRY(RefreshSlot(position));
        }
    }
    return StartJobs();
}

HRESULT CTWork_SaveDataWindow::RefreshSlot(std::int32_t position) {
    const CSaveDataInfo2& record = GetRecord(position);
    std::u16string label = GetLabel(m_page, position);
    if (!record.HasHeader()) {
        label += m_mode == SaveWindowMode::Load && record.isUsable ? u" - 開始" : u" - 空";
    }
    return LogHr(m_contents[static_cast<std::size_t>(position)].Show(record, label, IsManualPage()));
}

/// Jobs run in the order in which they come: those of the page that is shown come first.
HRESULT CTWork_SaveDataWindow::StartJobs() {
    for (std::int32_t position = 0; position < SlotsOnPage; ++position) {
        TRY(GetRecord(position).StartLoad());
    }
    for (CSaveDataInfo2& record : m_records) {
        TRY(record.StartLoad());
    }
    return S_OK;
}

HRESULT CTWork_SaveDataWindow::PollJobs() {
    for (std::int32_t index = 0; index < static_cast<std::int32_t>(ManualSlotCount); ++index) {
        const HRESULT hr = m_records[static_cast<std::size_t>(index)].PollLoad();
        TRY(hr);
        if (hr == S_FALSE && index / SlotsOnPage == m_page) {
            TRY(RefreshSlot(index % SlotsOnPage));
            RefreshHelpText();  // it may speak of this slot
        }
    }
    return S_OK;
}

void CTWork_SaveDataWindow::RefreshHelpText() {
    if (m_items->FindChild(m_focused)->HasFocus()) {
        SetHelpText(m_focused);
    }
}

void CTWork_SaveDataWindow::CancelJobs() {
    const JobPause pause;  // else the next one starts as soon as one is gone
    for (CSaveDataInfo2& record : m_records) {
        record.CancelLoad();
    }
}

void CTWork_SaveDataWindow::ChangePage(std::int32_t page) {
    CancelJobs();
    m_page = page;
    LogHr(RefreshPage());
    SetLinks();
    RefreshHelpText();
}

void CTWork_SaveDataWindow::ChangeMode(SaveWindowMode mode) {
    PlaySystemSe(SystemSe::Decide);
    m_mode = mode;
    m_param.mode = mode;
    BuildModeList();
    ChangePage(m_page < GetPageCount() ? m_page : 0);
}

// What the player does.

void CTWork_SaveDataWindow::OnInput() {
    if (TaskIsQuitDialogActive()) {
        return;
    }
    const std::int32_t notches = GetMouseWheelNotches();
    const auto isPressed = [](std::uint64_t button) {
        return TheInput.IsButtonPushed(button) || TheInput.IsButtonRepeat(button);
    };
    std::int32_t steps = -notches;
    if (notches == 0) {
        steps = isPressed(Button::NextPage) ? 1 : isPressed(Button::PreviousPage) ? -1 : 0;
    }
    const auto has = [this](SaveWindowMode mode) { return std::ranges::find(m_modes, mode) != m_modes.end(); };
    if (steps != 0) {
        m_byMouse = notches != 0;
        PlaySystemSe(SystemSe::Decide);
        ChangePage(GetPageAfter(steps));
    } else if (TheInput.IsButtonPushed(Button::Cancel | Button::MouseRight)) {
        m_byMouse = TheInput.IsButtonPushed(Button::MouseRight);
        m_param.resultSlot = SSaveDataWindowParam::Closed;
        PlaySystemSe(SystemSe::ScreenCloses);
        Leave(false);
    } else if (TheInput.IsButtonPushed(Button::Save) && has(SaveWindowMode::Save)) {
        ChangeMode(SaveWindowMode::Save);
    } else if (TheInput.IsButtonPushed(Button::Load) && has(SaveWindowMode::Load)) {
        ChangeMode(SaveWindowMode::Load);
    }
}

bool CTWork_SaveDataWindow::OnNotify(GsUIF::CItem& /*items*/, const GsUIF::SItemNotify& notify) {
    using GsUIF::ItemEvent;
    const std::uint16_t id = notify.item->GetId();
    switch (notify.event) {
        case ItemEvent::FocusByMouse:
        case ItemEvent::FocusByKeys:
            m_focused = id;
            SetHelpText(id);
            PlayFocusSe();
            break;
        case ItemEvent::FocusLost:
            m_isPressed[id] = false;
            m_help.Clear();
            break;
        case ItemEvent::Pressed:
        case ItemEvent::DraggedOff:
            m_isPressed[id] = notify.event == ItemEvent::Pressed;
            break;
        case ItemEvent::Clicked:
        case ItemEvent::Decided:
            m_isPressed[id] = false;
            m_byMouse = notify.event == ItemEvent::Clicked;
            if (m_state == State::Input && !IsDimmed(id)) {
                OnDecide(id);
            }
            break;
        default:
            break;
    }
    return false;
}

/// To the left of the left column lies the page before, to the right of the right one the page after. The focus then
/// goes to the other column.
void CTWork_SaveDataWindow::OnNavigate(GsUIF::CItem& /*items*/, GsUIF::SItemNavigation& navigation) {
    const std::uint16_t from = navigation.source ? navigation.source->GetId() : std::uint16_t{ItemCount};
    if (!navigation.target || !IsSlot(from)) {
        return;
    }
    const bool isLeftColumn = from < FirstSlot + SlotRows;
    if (isLeftColumn && navigation.direction == GsUIF::Direction::Left) {
        ChangePage(GetPageAfter(-1));
    } else if (!isLeftColumn && navigation.direction == GsUIF::Direction::Right) {
        ChangePage(GetPageAfter(1));
    }
}

void CTWork_SaveDataWindow::OnFocusEntry(GsUIF::CItem& /*items*/, GsUIF::SItemFocusEntry& entry) {
    entry.target = m_items->FindChild(m_focused);
}

bool CTWork_SaveDataWindow::IsDimmed(std::uint16_t id) const {
    return (IsTab(id) && id - FirstTab >= GetPageCount()) || (id == QuitItem && m_param.noQuit) ||
           (id == MenuItem && m_param.noMenu);
}

void CTWork_SaveDataWindow::OnDecide(std::uint16_t id) {
    const auto turnTo = [this](std::int32_t page) {
        if (page != m_page) {
            PlaySystemSe(SystemSe::Decide);
            ChangePage(page);
        }
    };
    if (IsSlot(id)) {
        DecideSlot(id - FirstSlot);
    } else if (IsTab(id)) {
        turnTo(id - FirstTab);
    } else if (id == QuitItem) {
        TheTaskController->RequestQuitDialog();
    } else if (id == MenuItem) {
        PlaySystemSe(SystemSe::Decide);
        Ask(u"是否決定要返回遊戲選單？", Confirm::ReturnToTitle, &CTWork_SaveDataWindow::ReturnToMenu);
    } else if (id == CloseItem) {
        PlaySystemSe(SystemSe::Decide);
        m_param.resultSlot = SSaveDataWindowParam::Closed;
        Leave(false);
    } else if (id == PreviousItem || id == NextItem) {
        turnTo(GetPageAfter(id == NextItem ? 1 : -1));
    } else {
        ChangeMode(m_modes.at(id));
    }
}

bool CTWork_SaveDataWindow::CanChoose(const CSaveDataInfo2& record) const {
    return m_mode == SaveWindowMode::Delete ? record.exists : record.isUsable;
}

void CTWork_SaveDataWindow::DecideSlot(std::int32_t position) {
    const CSaveDataInfo2& record = GetRecord(position);
    if (!record.IsKnown() || !CanChoose(record)) {
        return;
    }
    m_position = position;
    PlaySystemSe(SystemSe::Decide);
    switch (m_mode) {
        case SaveWindowMode::Save:
            return AskSave();
        case SaveWindowMode::Load:
            return AskLoad();
        default:
            return AskDelete();
    }
}

std::u16string CTWork_SaveDataWindow::GetLabel(std::int32_t page, std::int32_t position) {
    if (page < AutoPage) {
        return Format(u"no.%02u", page * SlotsOnPage + position + 1);
    }
    return Format(u"%s.%02u", page == AutoPage ? u"auto" : u"quick", position + 1);
}

std::u16string CTWork_SaveDataWindow::GetPageRange(std::int32_t page) const {
    return Format(u"%s ～ %s", GetLabel(page, 0), GetLabel(page, SlotsOnPage - 1));
}

std::u16string CTWork_SaveDataWindow::GetHelpText(std::uint16_t id) {
    if (IsSlot(id)) {
        const std::int32_t position = id - FirstSlot;
        const std::u16string label = GetLabel(m_page, position);
        const CSaveDataInfo2& record = GetRecord(position);
        const bool isLoading = m_mode == SaveWindowMode::Load;
        if (isLoading && record.IsKnown() && !record.isUsable) {
            return std::u16string(m_param.wanted);
        }
        if (m_mode == SaveWindowMode::Save) {
            const bool isThere = record.IsKnown() && record.exists;
            return Format(u"將遊戲記錄儲存於記錄檔 %s%s。", label, isThere ? u"，並且覆蓋原有檔案" : u"");
        }
        if (record.IsKnown() && !record.exists) {
            return isLoading ? u"從頭開始遊戲。" : Format(u"%s 的記錄檔並不存在。", label);
        }
        return Format(isLoading ? u"由記錄檔 %s 繼續進行遊戲。" : u"刪除記錄檔 %s。", label);
    }
    if (IsTab(id)) {
        return Format(u"顯示包含記錄檔 %s 的頁面。", GetPageRange(id - FirstTab));
    }
    switch (id) {
        case QuitItem:
            return u"結束遊戲。";
        case MenuItem:
            return u"返回遊戲選單。";
        case CloseItem:
            return u"關閉儲存畫面。";
        case PreviousItem:
            return Format(u"切換到上一頁（ %s ）。", GetPageRange(GetPageAfter(-1)));
        case NextItem:
            return Format(u"切換到下一頁（ %s ）。", GetPageRange(GetPageAfter(1)));
        default: {
            constexpr std::array<std::u16string_view, AllModes.size()> Texts{u"切換到儲存模式。", u"切換到讀取模式。",
                                                                             u"切換到刪除模式。"};
            return std::u16string(Texts.at(static_cast<std::size_t>(m_modes.at(id))));
        }
    }
}

void CTWork_SaveDataWindow::SetHelpText(std::uint16_t id) {
    m_help.Clear();
    LogHr(m_help.SetText(SaveWindowText(GetHelpText(id), HelpCharacterSize, TextPlacement::Centre)));
}
