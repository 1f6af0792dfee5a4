#include "BackLog.h"

#include <algorithm>
#include <array>
#include <optional>

#include "BackLogArt.h"
#include "MainWindow.h"
#include "Smooth.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "backlogcontrol/TextHistory.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Scene.h"
#include "pictures/ScreenPicture.h"
#include "soundcontrol/CharacterVoice.h"
#include "soundcontrol/SoundControl.h"
#include "soundcontrol/StaticSe.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/ModalScreen.h"
#include "tasksystem/TaskUtility.h"
#include "text/Text.h"
#include "textcontrol/TextField.h"
#include "textcontrol/TextFieldCharRender.h"
#include "userinterface/ButtonLook.h"
#include "userinterface/UIFControl.h"
#include "userinterface/UIFScrollBar.h"

namespace {

namespace Art = BackLogArt;
using GsUIF::ButtonLook;

constexpr std::int32_t RowCount = 14;
constexpr std::int32_t RowHeight = 36;
constexpr POINT FirstRow{140, 65};
constexpr SIZE RowSize{600, 20};
constexpr POINT PageOffset{-10, -10};  // of a page's item, from its first row
constexpr std::int32_t PageWidth = 620;
constexpr POINT VoiceOffset{-40, 5};  // from the page's item

constexpr std::uint16_t ContainerId = 1100, ReturnId = RowCount, BarId = RowCount + 1;
constexpr POINT ReturnPlace{776, 546};
constexpr RECT BarPlace{778, 2, 798, 545};

constexpr std::uint32_t FadeTime = 150;        // ms
constexpr std::uint32_t VoiceFade = 100;       // ms
constexpr std::uint32_t VoiceFrameTime = 100;  // ms
constexpr std::uint32_t SoftSteps = 5;
constexpr COLORREF Ground = COLORREF::Rgb(12, 17, 46);

CScreenPicture art;

void StopVoices() {
    if (SoundIsVoicePlaying(0)) {
        MayFail(SoundControlVoice(SoundAction::Stop, 0, 0, false, VoiceFade));
    }
}

class CTWork_Record : public ITaskWork, public GsUIF::IItemHandler {
public:
    HRESULT Init(bool byMouse);
    STaskResult Step(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);

    bool OnNotify(GsUIF::CItem& item, const GsUIF::SItemNotify& notify) override;
    void OnNavigate(GsUIF::CItem& item, GsUIF::SItemNavigation& navigation) override;
    void OnFocusEntry(GsUIF::CItem& item, GsUIF::SItemFocusEntry& entry) override;

private:
    enum class State { Opening, Open, Closing };

    /// A line on the screen. Scrolling by one line makes one row anew.
    struct SRow {
        CTextFieldCharTextureBuffer glyphs;
        CTextField field;
        const CTextLine* line = nullptr;
    };
    /// The lines of a page that are visible.
    struct SPage {
        GsUIF::CItem* item = nullptr;
        const CTextLine* line = nullptr;  ///< The first; null while the item isn't needed.
    };

    HRESULT CreateItems();
    std::int32_t GetLineCount() const { return static_cast<std::int32_t>(m_history.GetLineCount()); }
    std::int32_t GetLastTop() const { return std::max(GetLineCount() - RowCount, 0); }
    const CTextLine* GetLine(std::int32_t row) const {
        return m_history.GetLine(static_cast<std::size_t>(m_top + row));
    }

    HRESULT ShowFrom(std::int32_t top);
    HRESULT FillRow(SRow& row, const CTextLine* line);
    void PlacePages();
    HRESULT Scroll(std::int32_t lines, bool byMouse);
    GsUIF::CItem* GetEdgePage(bool first) const;
    GsUIF::CItem* FindNeighbour(const GsUIF::CItem& source, bool up);

    void OnPage(const GsUIF::SItemNotify& notify);
    void OnReturn(const GsUIF::SItemNotify& notify);
    void OnBar(const GsUIF::SItemNotify& notify);

    HRESULT Handle();
    void Replay();
    void Close();
    void Fade(CTaskInfo& task);

    void DrawBar(std::uint16_t alpha) const;
    void DrawPages(std::uint16_t alpha) const;
    void DrawRows(std::uint16_t alpha);

    const CTextRecord& m_history = TextHistory();
    std::int32_t m_top = 0;  ///< The history's line in the first row.
    std::array<SRow, RowCount> m_rows;
    std::array<SPage, RowCount> m_pages;
    GsUIF::CItemOwner m_items;
    GsUIF::CItem* m_return = nullptr;
    GsUIF::CScrollBarForm* m_bar = nullptr;
    bool m_byMouse = false;

    ButtonLook m_pageLook = ButtonLook::Normal, m_returnLook = ButtonLook::Normal;
    GsUIF::ScrollPart m_barPart = GsUIF::ScrollPart::None;
    std::uint16_t m_replayedPage = 0;     ///< 0 for none.
    const CTextLine* m_replay = nullptr;  ///< Speaks as soon as it is quiet.

    State m_state = State::Opening;
    std::uint32_t m_fadeTime = 0;
    std::uint32_t m_time = 0;
    CSmooth m_smooth;
};

HRESULT CTWork_Record::Init(bool byMouse) {
    m_byMouse = byMouse;
    TRY(m_smooth.Init(SoftSteps));
    POINT place = FirstRow;
    for (SRow& row : m_rows) {
        TRY(row.glyphs.Init(TheGraphics, {{256}}));
        TRY(row.field.Init(TheGraphics));
        TRY(row.field.SetSize(RowSize.cx, RowSize.cy));
        row.field.SetPosition(place.x, place.y);
        TRY(row.glyphs.Attach(row.field));
        place.y += RowHeight;
    }
    TRY(CreateItems());
    return ShowFrom(GetLastTop());
}

HRESULT CTWork_Record::CreateItems() {
    using namespace GsUIF;
    const SItemLinks stay{
        .up = ItemLink::Stay, .down = ItemLink::Stay, .left = ItemLink::Stay, .right = ItemLink::Stay};
    TRY(TheUIControl.CreateItem(m_items, nullptr, {.id = ContainerId, .flags = ItemFlag::Disabled}, *this));
    for (std::uint16_t id = 0; id < RowCount; ++id) {
        TRY(TheUIControl.CreateButton(
            m_items.Get(), {.id = id, .flags = ItemFlag::Selectable | ItemFlag::WalkStopIfFirst, .links = stay}, {},
            &m_pages[id].item));
    }
    TRY(TheUIControl.CreateButton(m_items.Get(),
                                  {.id = ReturnId,
                                   .flags = ItemFlag::Selectable | ItemFlag::WalkStopIfFirst,
                                   .x = ReturnPlace.x,
                                   .y = ReturnPlace.y,
                                   .width = Art::ReturnSize.cx,
                                   .height = Art::ReturnSize.cy,
                                   .links = stay},
                                  {}, &m_return));
    const std::uint32_t disabled = GetLineCount() > RowCount ? 0 : ItemFlag::Disabled;
    TRY(TheUIControl.CreateScrollBar(
        m_items.Get(),
        {.id = BarId,
         .flags = ItemFlag::Selectable | ItemFlag::SkippedByKeys | disabled,
         .x = BarPlace.left,
         .y = BarPlace.top,
         .width = BarPlace.Width(),
         .height = BarPlace.Height(),
         .links = stay},
        {.arrowSize = Art::BarPiece.cy, .thumbLength = Art::BarPiece.cy, .stopsAtLastPage = true}, m_bar));
    m_bar->SetRange({.max = GetLineCount(), .page = RowCount});
    return S_OK;
}

// The lines on the screen.

HRESULT CTWork_Record::ShowFrom(std::int32_t top) {
    m_top = top;
    // What stays visible keeps its glyphs: the row that has them moves.
    for (std::int32_t i = 0; i < RowCount; ++i) {
        const CTextLine* const line = GetLine(i);
        SRow& row = m_rows[static_cast<std::size_t>((top + i) % RowCount)];
        TRY(LogHr(FillRow(row, line)));
        row.field.SetPosition(FirstRow.x, FirstRow.y + i * RowHeight);
    }
    PlacePages();
    m_bar->SetValue(top);
    return S_OK;
}

HRESULT CTWork_Record::FillRow(SRow& row, const CTextLine* line) {
    constexpr std::uint16_t TextSize = 20, RubySize = 8, Weight = 400;
    const STextCharStyle style{
        .flags = TextStyleFlag::Shadow, .quality = TheSystemInf.GetTextQuality(), .shadowX = 2, .shadowY = 2};
    if (row.line == line) {
        return S_OK;
    }
    row.line = line;
    row.field.Clear();
    if (!line || line->kind == TextLineKind::Separator) {
        return S_OK;
    }
    const std::uint32_t face = line->font < 0 ? DefaultTextFace : static_cast<std::uint32_t>(line->font);
    const std::u16string text = MbToWide(line->text.Get());
    TRY(row.field.SetText({.text = text, .face = face, .size = TextSize, .weight = Weight, .style = style}));
    return line->ruby.Apply(row.field, 0, 0, face, RubySize, Weight, style);
}

/// Each page that is visible gets one item over all its lines.
void CTWork_Record::PlacePages() {
    const GsUIF::CItem* const focus = GsUIF::TheUIControl.GetFocusItem();
    const auto focused =
        std::ranges::find_if(m_pages, [focus](const SPage& page) { return focus && page.item == focus; });
    const std::uint16_t focusedPage = focused != m_pages.end() && focused->line ? focused->line->pageNumber : 0;
    std::size_t used = 0;
    for (std::int32_t row = 0; row < RowCount;) {
        const CTextLine* const first = GetLine(row);
        std::int32_t end = row + 1;
        if (first && first->kind != TextLineKind::Separator) {
            while (end < RowCount && GetLine(end) && GetLine(end)->kind != TextLineKind::Separator &&
                   GetLine(end)->pageNumber == first->pageNumber) {
                ++end;
            }
            SPage& page = m_pages[used++];
            page.line = first;
            page.item->SetPosition(FirstRow.x + PageOffset.x, FirstRow.y + PageOffset.y + row * RowHeight);
            page.item->SetSize(PageWidth, 40 + RowHeight * (end - row - 1));
            page.item->Enable(true);
        }
        row = end;
    }
    for (SPage& page : std::span(m_pages).subspan(used)) {
        page.line = nullptr;
        page.item->Enable(false);
    }
    if (focusedPage != 0) {
        for (const SPage& page : m_pages) {
            if (page.line && page.line->pageNumber == focusedPage && !page.item->HasFocus()) {
                page.item->SetFocus(false);
            }
        }
    }
}

GsUIF::CItem* CTWork_Record::GetEdgePage(bool first) const {
    GsUIF::CItem* found = nullptr;
    for (const SPage& page : m_pages) {
        if (page.line && (!first || !found)) {
            found = page.item;
        }
    }
    return found ? found : m_return;
}

HRESULT CTWork_Record::Scroll(std::int32_t lines, bool byMouse) {
    const std::int32_t top = std::clamp(m_top + lines, 0, GetLastTop());
    if (top == m_top) {
        return S_OK;
    }
    if (byMouse && !m_return->HasFocus()) {
        GsUIF::TheUIControl.SetFocusItem(nullptr, true);
    }
    TRY(ShowFrom(top));
    if (!byMouse && !m_return->HasFocus()) {
        GetEdgePage(lines < 0)->SetFocus(false);
    }
    PlaySystemSe(SystemSe::FocusMoved);
    return S_OK;
}

// What the player does.

/// At the edge of the screen the lines move on by one.
GsUIF::CItem* CTWork_Record::FindNeighbour(const GsUIF::CItem& source, bool up) {
    if (&source == m_return) {
        return up ? GetEdgePage(false) : m_return;
    }
    const std::int32_t next = source.GetId() + (up ? -1 : 1);
    if (next >= 0 && next < RowCount && m_pages[static_cast<std::size_t>(next)].line) {
        return m_pages[static_cast<std::size_t>(next)].item;
    }
    if (up ? m_top == 0 : m_top == GetLastTop()) {
        return up ? m_pages[source.GetId()].item : m_return;
    }
    MayFail(LogHr(ShowFrom(m_top + (up ? -1 : 1))));
    return GetEdgePage(up);
}

void CTWork_Record::OnNavigate(GsUIF::CItem& /*item*/, GsUIF::SItemNavigation& navigation) {
    using GsUIF::Direction;
    const bool isVertical = navigation.direction == Direction::Up || navigation.direction == Direction::Down;
    if (isVertical && navigation.source && navigation.source->GetId() <= ReturnId) {
        navigation.target = FindNeighbour(*navigation.source, navigation.direction == Direction::Up);
    }
}

void CTWork_Record::OnFocusEntry(GsUIF::CItem& /*item*/, GsUIF::SItemFocusEntry& entry) {
    entry.target = GetEdgePage(!entry.backward);
}

bool CTWork_Record::OnNotify(GsUIF::CItem& /*container*/, const GsUIF::SItemNotify& notify) {
    const std::uint16_t id = notify.item->GetId();
    id == BarId ? OnBar(notify) : id == ReturnId ? OnReturn(notify) : OnPage(notify);
    return false;
}

void CTWork_Record::OnPage(const GsUIF::SItemNotify& notify) {
    using GsUIF::ItemEvent;
    const CTextLine* const line = m_pages.at(notify.item->GetId()).line;
    m_pageLook = ButtonLookAfter(notify.event).value_or(m_pageLook);
    switch (notify.event) {
        case ItemEvent::FocusByMouse:
        case ItemEvent::FocusByKeys:
            PlayFocusSe();
            break;
        case ItemEvent::Clicked:
        case ItemEvent::Decided:
            m_replay = line;
            m_replayedPage = line ? line->pageNumber : 0;
            StopVoices();
            break;
        default:
            break;
    }
}

void CTWork_Record::OnReturn(const GsUIF::SItemNotify& notify) {
    using GsUIF::ItemEvent;
    if (notify.event == ItemEvent::Clicked || notify.event == ItemEvent::Decided) {
        Close();
        return;
    }
    m_returnLook = ButtonLookAfter(notify.event).value_or(m_returnLook);
    if (notify.event == ItemEvent::FocusByMouse || notify.event == ItemEvent::FocusByKeys) {
        PlayFocusSe();
    }
}

void CTWork_Record::OnBar(const GsUIF::SItemNotify& notify) {
    using GsUIF::ItemEvent;
    const auto part = static_cast<GsUIF::ScrollPart>(notify.value);  // of the scroll bar, for events about one
    switch (notify.event) {
        case ItemEvent::PartEntered:
            if (part != m_barPart && part <= GsUIF::ScrollPart::Thumb) {
                PlaySystemSe(SystemSe::FocusMoved);
            }
            m_barPart = part;
            break;
        case ItemEvent::PartPressed:
            m_barPart = part;
            break;
        case ItemEvent::PartDraggedOff:
        case ItemEvent::PartLeft:
        case ItemEvent::FocusLost:
            m_barPart = GsUIF::ScrollPart::None;
            break;
        case ItemEvent::ValueChanged:
            MayFail(LogHr(ShowFrom(std::clamp(notify.value, 0, GetLastTop()))));
            PlaySystemSe(SystemSe::FocusMoved);
            break;
        default:
            break;
    }
}

void CTWork_Record::Replay() {
    if (!m_replay || SoundIsVoicePlaying(0)) {
        return;
    }
    for (const std::uint32_t voice : std::exchange(m_replay, nullptr)->voices) {
        MayFail(PlayCharacterVoice(voice));
    }
}

HRESULT CTWork_Record::Handle() {
    constexpr std::uint64_t Closing = Button::Cancel | Button::Backlog | Button::MouseRight;
    Replay();
    if (TaskIsQuitDialogActive()) {
        return S_OK;
    }
    const std::int32_t notches = GetMouseWheelNotches();
    const GsUIF::CItem* const focus = GsUIF::TheUIControl.GetFocusItem();
    if (notches != 0 && !(focus && focus->GetId() == BarId && focus->GetParent() == m_items.Get())) {
        if (notches < 0 && m_top == GetLastTop() && TheSystemInf.IsWheelClosesBacklog()) {
            Close();
            return S_OK;
        }
        return Scroll(-notches * static_cast<std::int32_t>(GetWheelScrollLines()), true);
    }
    if (TheInput.IsButtonRepeat(Button::PreviousPage)) {
        return Scroll(-RowCount, false);
    }
    if (TheInput.IsButtonRepeat(Button::NextPage)) {
        return Scroll(RowCount, false);
    }
    if (TheInput.IsButtonPushed(Closing)) {
        Close();
    }
    return S_OK;
}

void CTWork_Record::Close() {
    m_state = State::Closing;
    m_fadeTime = FadeTime;
    m_items->Enable(false);
    StopVoices();
    PlaySystemSe(SystemSe::ScreenCloses);
}

/// Fades the screen in while it opens, and out while it closes.
void CTWork_Record::Fade(CTaskInfo& task) {
    const bool isOpening = m_state == State::Opening;
    const std::uint32_t elapsed = TheFrameTimer.GetElapsed();
    if (!TheSystemInf.IsScreenAnimationEnabled() || TheInput.IsButtonDown(Button::FastForward)) {
        m_fadeTime = isOpening ? FadeTime : 0;
    } else {
        m_fadeTime = isOpening ? std::min(m_fadeTime + elapsed, FadeTime) : m_fadeTime - std::min(m_fadeTime, elapsed);
    }
    if (m_fadeTime == 0) {
        task.Deactivate();
    } else if (isOpening && m_fadeTime == FadeTime) {
        m_state = State::Open;
        m_items->Enable(true);
        if (!m_byMouse) {
            GetEdgePage(false)->SetFocus(false);
        }
    }
}

STaskResult CTWork_Record::Step(CTaskInfo& task) {
    m_time += TheFrameTimer.GetElapsed();
    HRESULT hr = S_OK;
    if (m_state == State::Open) {
        hr = Handle();
    } else {
        Fade(task);
    }
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

// The picture.

STaskResult CTWork_Record::Draw(CTaskInfo& /*task*/) {
    const auto alpha = static_cast<std::uint16_t>(m_fadeTime * 255 / FadeTime);
    if (const CScene scene; scene) {
        MayFail(m_smooth.Draw(1, alpha));
        const std::uint32_t opacity = std::min<std::uint32_t>(TheSystemInf.GetWindowOpacity(), 255);
        MayFail(GsFillRect(TheGraphics, {}, {}, Ground, static_cast<std::uint16_t>(alpha * opacity / 255)));
        art.Draw({}, Art::Frame, alpha);
        art.Draw(ReturnPlace,
                 RectAt(m_returnLook == ButtonLook::Pressed ? Art::ReturnPressed : Art::Return, Art::ReturnSize),
                 alpha);
        if (m_returnLook != ButtonLook::Normal) {
            art.Draw(ReturnPlace, RectAt(Art::ReturnGlow, Art::ReturnSize), alpha, GsBlendAdd);
        }
        DrawBar(alpha);
        DrawPages(alpha);
        DrawRows(alpha);
    }
    return TaskResult_Yield;
}

void CTWork_Record::DrawBar(std::uint16_t alpha) const {
    using enum GsUIF::ScrollPart;
    const bool isUsable = GetLineCount() > RowCount;
    for (const GsUIF::ScrollPart part : {Back, Forward, Thumb}) {
        const bool isLit = isUsable && part == m_barPart;
        const POINT source = part == Thumb ? (isLit ? Art::ThumbLit : Art::Thumb) : isLit ? Art::ArrowLit : Art::Arrow;
        if (part != Thumb || isUsable) {
            const RECT place = m_bar->GetPartRect(part);
            art.Draw({place.left, place.top}, RectAt(source, Art::BarPiece), alpha);
        }
    }
}

void CTWork_Record::DrawPages(std::uint16_t alpha) const {
    constexpr SIZE Icon{Art::VoiceSize, Art::VoiceSize};
    const std::int32_t frame = static_cast<std::int32_t>(m_time / VoiceFrameTime) % Art::VoiceFrames;
    for (const SPage& page : m_pages) {
        if (!page.line) {
            continue;
        }
        if (page.item->HasFocus()) {
            const COLORREF light =
                m_pageLook == ButtonLook::Pressed ? COLORREF::Rgb(80, 30, 30) : COLORREF::Rgb(40, 20, 20);
            MayFail(GsFillRect(TheGraphics, page.item->GetScreenRect(), {}, light, alpha, GsBlendAdd));
        }
        if (page.line->kind != TextLineKind::First || page.line->voices.empty()) {
            continue;
        }
        POINT icon = Art::Voice;
        if (!TheSystemInf.IsVoiceEnabled() || !SoundIsAvailable()) {
            icon = Art::VoiceOff;
        } else if (page.line->pageNumber == m_replayedPage && SoundIsVoicePlaying(0)) {
            icon = {Art::VoicePlaying.x, Art::VoicePlaying.y + frame * Art::VoiceSize};
        }
        const POINT corner = page.item->GetScreenPosition();
        art.Draw({corner.x + VoiceOffset.x, corner.y + VoiceOffset.y}, RectAt(icon, Icon), alpha);
    }
}

void CTWork_Record::DrawRows(std::uint16_t alpha) {
    for (std::int32_t i = 0; i < RowCount; ++i) {
        SRow& row = m_rows[static_cast<std::size_t>((m_top + i) % RowCount)];
        if (!row.line) {
            continue;
        }
        if (row.line->kind == TextLineKind::Separator) {
            art.Draw({0, FirstRow.y + 10 + i * RowHeight}, Art::Separator, alpha);
        } else {
            MayFail(LogHr(row.field.Draw(alpha)));
        }
    }
}

class CTWork_RecordInter final : public CModalScreen {
public:
    explicit CTWork_RecordInter(bool byMouse) : m_byMouse(byMouse) {}

protected:
    HRESULT CreateScreen(CTaskInfo& root, TaskSlot& screen) override {
        constexpr std::uint32_t Priority = 10;
        if (!art.GetTexture()) {
            TRY(art.LoadFromContainer(u"wnd.arc", u"Log.wag"));
        }
        StopVoices();
        CTaskInfo* const task = TaskCreate(&screen);
        CTWork_Record* const work = TaskAttachWork<CTWork_Record>(task);
        task->SetStep(WorkProc<&CTWork_Record::Step>);
        task->SetDrawProc(WorkProc<&CTWork_Record::Draw>);
        task->SetMovePriority(Priority);
        task->SetDrawPriority(Priority);
        task->Show();
        return TaskStart(&root, task, work ? work->Init(m_byMouse) : E_FAIL);
    }

private:
    bool m_byMouse;
};

}  // namespace

HRESULT BackLogOpen(bool byMouse) {
    const HRESULT hr = ModalScreenOpen(std::make_unique<CTWork_RecordInter>(byMouse), u"backlog");
    return hr == E_ROOT_PENDING ? S_FALSE : hr;
}

void BackLogReleaseTexture() {
    art.Release();
}
