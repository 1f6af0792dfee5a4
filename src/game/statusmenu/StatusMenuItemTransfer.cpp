#include "StatusMenuItemTransfer.h"

#include <algorithm>
#include <string>

#include "DataFile.h"
#include "ItemTransferArt.h"
#include "MainWindow.h"
#include "SmButtons.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/GsCopy.h"
#include "directgraphics/Scene.h"
#include "pictures/WagUtility.h"
#include "soundcontrol/StaticSe.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskUtility.h"
#include "text/Format.h"
#include "textcontrol/TextField.h"
#include "userinterface/InputLayer.h"
#include "windowcontrol/ControlGuide.h"

using GsUIF::ItemEvent;

namespace {

namespace Art = ItemTransferArt;
using Purpose = SItemTransfer::Purpose;

constexpr std::uint32_t FadeTime = 100;  // ms
constexpr RECT RestGround{20, 83, 511, 108};
constexpr std::int32_t Page = 10;
constexpr std::int32_t NameX = 38, CountEnd = 300, CountWidth = 34;  // the name goes up to two digits
constexpr COLORREF ShadowColor = Black;

class CTWork_ItemTransfer final : public ITaskWork, private GsUIF::IItemHandler {
public:
    CTWork_ItemTransfer(const SItemTransfer& transfer, std::int32_t& result, bool& byMouse)
        : m_transfer(transfer), m_name(transfer.name), m_result(result), m_byMouse(byMouse) {
        m_transfer.name = m_name;
        m_transfer.maximum = std::min(transfer.maximum, SItemTransfer::Most);
        m_count = std::clamp(transfer.count, m_transfer.minimum, m_transfer.maximum);
    }

    HRESULT Init(CTaskInfo& task);

private:
    enum class State : std::uint8_t { Opening, Open, Closing };
    enum Id : std::uint16_t { Cancel, Confirm, Increase, Decrease };

    bool IsTrade() const { return m_transfer.purpose != Purpose::Move; }
    HRESULT LoadArt();
    HRESULT CreateItems();
    HRESULT CreateTexts();

    STaskResult Step(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);
    HRESULT DrawAll();
    HRESULT DrawNumber(POINT at, std::int64_t value);
    HRESULT DrawArrow(Id id, const RECT& piece, std::uint64_t keys);

    void HandleInput();
    bool OnNotify(GsUIF::CItem& items, const GsUIF::SItemNotify& notify) override;
    void ChangeCount(std::int32_t by);
    HRESULT ShowRest();
    void Close(std::int32_t result);

    SItemTransfer m_transfer;
    const std::u16string m_name;
    std::int32_t& m_result;
    bool& m_byMouse;

    State m_state = State::Opening;
    std::uint32_t m_time = 0;  ///< ms since it began to open or to close.
    std::int32_t m_count = 0;
    POINT m_corner{219, 230};
    std::uint16_t m_alpha = 0;

    CSTexture m_image;
    std::unique_ptr<CVTexture> m_texture;
    CGsSprite m_sprites;
    CTextFieldCharTextureBuffer m_nameGlyphs, m_restGlyphs;
    CTextField m_nameText, m_rest;
    std::uint16_t m_lit = Cancel;  ///< The arrow under the mouse.
    GsUIF::CInputLayer m_layer;
    CSmButtons m_buttons{Art::Button};
    GsUIF::CItemOwner m_items;
};

HRESULT CTWork_ItemTransfer::Init(CTaskInfo& task) {
    constexpr std::uint32_t Quads = 100;
    constexpr std::int32_t TradeLeft = 134;
    m_corner.x = IsTrade() ? TradeLeft : m_corner.x;
    m_result = SItemTransfer::Cancelled;
    if (!m_layer.Push()) {
        return E_FAIL;
    }
    TRY(m_sprites.Allocate(Quads));
    TRY(LoadArt());
    TRY(CreateItems());
    TRY(CreateTexts());
    task.SetStep(WorkProc<&CTWork_ItemTransfer::Step>);
    task.SetDrawProc(WorkProc<&CTWork_ItemTransfer::Draw>);
    return S_OK;
}

HRESULT CTWork_ItemTransfer::LoadArt() {
    constexpr std::u16string_view Archive = u"gd.arc";
    constexpr std::int32_t IconEdge = 18;
    WagFrame frame;
    frame.fileName = u"ItemTransfer.wag";
    CPartialFile file;
    TRY(OpenDataFile(file, Archive, frame.fileName));
    TRY(LogHr(WagLoadFrameToTexture(m_image, nullptr, file.GetHandle(), frame)));
    if (m_transfer.icons) {
        const POINT at = m_transfer.icon;
        MayFail(LogHr(GsCopyFromTextureLevel(m_image, Art::Icon.x, Art::Icon.y, *m_transfer.icons,
                                             RECT{at.x, at.y, at.x + IconEdge, at.y + IconEdge})));
    }
    return TheGraphics.CreateVTextureFromImage(m_texture, m_image, 1, false, frame.fileName);
}

HRESULT CTWork_ItemTransfer::CreateItems() {
    using namespace GsUIF;
    constexpr std::uint16_t RootId = 2010;
    const std::int32_t cancelX = IsTrade() ? 349 : 217, confirmX = IsTrade() ? 174 : 74;
    constexpr std::int32_t Top = 46, Width = 130, Height = 24;
    TRY(TheUIControl.CreateItem(
        m_items, nullptr, {.id = RootId, .flags = ItemFlag::KeepsFocus, .x = m_corner.x, .y = m_corner.y}, *this));
    const SItemLinks around{ItemLink::Stay, ItemLink::Stay, Confirm, Confirm};
    TRY(m_buttons.Add(m_items.Get(), {.id = Cancel,
                                      .place = StatusMenuArt::Piece(cancelX, Top, Width, Height),
                                      .caption = Art::Captions.back(),
                                      .links = around}));
    TRY(m_buttons.Add(m_items.Get(), {.id = Confirm,
                                      .place = StatusMenuArt::Piece(confirmX, Top, Width, Height),
                                      .caption = Art::Captions[static_cast<std::size_t>(m_transfer.purpose)],
                                      .links = {ItemLink::Stay, ItemLink::Stay, Cancel, Cancel}}));
    m_buttons.SetUsable(Confirm, m_transfer.minimum >= 1);
    const struct {
        Id id;
        std::int32_t y;
    } arrows[] = {{Increase, 6}, {Decrease, 25}};
    for (const auto& arrow : arrows) {
        TRY(TheUIControl.CreateButton(m_items.Get(), {.id = arrow.id,
                                                      .flags = ItemFlag::Selectable | ItemFlag::SkippedByKeys,
                                                      .x = 315,
                                                      .y = arrow.y,
                                                      .width = Art::Up.Width(),
                                                      .height = Art::Up.Height()}));
    }
    m_items->Enable(false);
    return S_OK;
}

HRESULT CTWork_ItemTransfer::CreateTexts() {
    constexpr std::uint32_t NameEdge = 256, RestEdge = 256;
    constexpr std::uint16_t TextSize = 18;
    TRY(m_nameGlyphs.Init(TheGraphics, {{NameEdge}}));
    TRY(m_restGlyphs.Init(TheGraphics, {{RestEdge}}));
    TRY(m_nameText.Init(TheGraphics));
    TRY(m_rest.Init(TheGraphics));
    TRY(m_nameGlyphs.Attach(m_nameText));
    TRY(m_restGlyphs.Attach(m_rest));
    m_nameText.SetPosition(m_corner.x + NameX, m_corner.y + 15);
    m_rest.SetPosition(m_corner.x + RestGround.left + 4, m_corner.y + RestGround.top + 4);
    TRY(m_rest.SetSize(RestGround.Width() - 8, TextSize));
    TRY(m_nameText.SetSize(CountEnd - CountWidth - NameX, TextSize));
    TRY(m_nameText.SetText({.text = m_name, .size = TextSize, .style = {.quality = TheSystemInf.GetTextQuality()}}));
    TRY(m_nameText.KeepToOneLine());
    return ShowRest();
}

/// What doesn't fit into the bag.
HRESULT CTWork_ItemTransfer::ShowRest() {
    constexpr std::uint16_t TextSize = 18;
    const std::int32_t rest = m_count - m_transfer.fitting;
    if (m_transfer.purpose != Purpose::Buy || m_transfer.fitting < 0 || rest < 1) {
        m_rest.Clear();
        return S_OK;
    }
    TRY(m_rest.SetText({.text = Format(u"將%d個「%s」移到倉庫。", rest, m_name),
                        .size = TextSize,
                        .style = {.quality = TheSystemInf.GetTextQuality()}}));
    return m_rest.KeepToOneLine();
}

// The course.

STaskResult CTWork_ItemTransfer::Step(CTaskInfo& task) {
    if (m_state == State::Open) {
        HandleInput();
        return TaskResult_Yield;
    }
    m_time = std::min(m_time + TheFrameTimer.GetElapsed(), FadeTime);
    const std::uint32_t share = m_state == State::Opening ? m_time : FadeTime - m_time;
    m_alpha = static_cast<std::uint16_t>(share * 255 / FadeTime);
    if (m_time < FadeTime) {
        return TaskResult_Yield;
    }
    if (m_state == State::Closing) {
        m_layer.Pop();
        task.Deactivate();
        return TaskResult_Yield;
    }
    m_state = State::Open;
    m_items->Enable(true);
    if (m_byMouse) {
        GsUIF::TheUIControl.InvalidateHover();
    }
    m_buttons.Focus(Confirm);
    MayFail(TheControlGuide.SetEntries({{GuideByOne, GuideByTen, GuideDecide, GuideCancel}}));
    return TaskResult_Yield;
}

void CTWork_ItemTransfer::Close(std::int32_t result) {
    m_result = result;
    m_state = State::Closing;
    m_time = 0;
    m_items->Enable(false);
}

void CTWork_ItemTransfer::ChangeCount(std::int32_t by) {
    const std::int32_t count = std::clamp(m_count + by, m_transfer.minimum, m_transfer.maximum);
    if (count == m_count) {
        return;
    }
    m_count = count;
    PlaySystemSe(SystemSe::FocusMoved);
    MayFail(LogHr(ShowRest()));
}

void CTWork_ItemTransfer::HandleInput() {
    if (TaskIsQuitDialogActive() || GsUIF::TheUIControl.IsCaptured()) {
        return;
    }
    if (TheInput.IsButtonPushed(Button::Cancel | Button::MouseRight)) {
        m_byMouse = TheInput.IsButtonPushed(Button::MouseRight);
        PlaySystemSe(SystemSe::Cancel);
        Close(SItemTransfer::Cancelled);
        return;
    }
    constexpr struct {
        std::uint64_t key;
        std::int32_t by;
    } steps[] = {{Button::Up, 1}, {Button::Down, -1}, {Button::PreviousPage, Page}, {Button::NextPage, -Page}};
    for (const auto& step : steps) {
        if (TheInput.IsButtonRepeat(step.key)) {
            m_byMouse = false;
            ChangeCount(step.by);
            return;
        }
    }
    if (const std::int32_t notches = GetMouseWheelNotches(); notches != 0) {
        m_byMouse = true;
        ChangeCount(notches * static_cast<std::int32_t>(GetWheelScrollLines()));
    }
}

bool CTWork_ItemTransfer::OnNotify(GsUIF::CItem& /*items*/, const GsUIF::SItemNotify& notify) {
    const std::uint16_t id = notify.item->GetId();
    const bool isFocused = notify.event == ItemEvent::FocusByMouse || notify.event == ItemEvent::FocusByKeys;
    if (isFocused) {
        PlayFocusSe();
    }
    if (id == Increase || id == Decrease) {
        m_lit = isFocused ? id : notify.event == ItemEvent::FocusLost ? std::uint16_t{Cancel} : m_lit;
        if (notify.event == ItemEvent::Pressed || notify.event == ItemEvent::Repeated) {
            m_byMouse = true;
            ChangeCount(id == Increase ? 1 : -1);
        }
    } else if (m_buttons.OnNotify(notify)) {
        m_byMouse = notify.event == ItemEvent::Clicked;
        PlaySystemSe(id == Confirm ? SystemSe::Decide : SystemSe::Cancel);
        Close(id == Confirm ? m_count : SItemTransfer::Cancelled);
    }
    return false;
}

// The picture.

STaskResult CTWork_ItemTransfer::Draw(CTaskInfo& /*task*/) {
    const CScene scene;
    const HRESULT hr = scene ? DrawAll() : S_OK;
    return Failed(hr) ? TaskFail(LogHr(hr)) : TaskResult_Yield;
}

HRESULT CTWork_ItemTransfer::DrawAll() {
    const std::int32_t width = IsTrade() ? 520 : 351, height = 68;
    const auto [x, y] = m_corner;
    m_sprites.SetTexture(m_texture.get());
    TRY(m_sprites.SetBlend(GsBlendNormal));
    TRY(m_sprites.AddQuad(x + 6, y + 6, width, height, Art::Ground, White, m_alpha));
    TRY(AddFramedQuad(m_sprites, {x - 1, y - 1, x + width + 13, y + height + 13}, Art::Frame, Art::FrameBorder, White,
                      m_alpha));
    if (m_transfer.icons) {
        TRY(m_sprites.AddSimple(x + 18, y + 15, StatusMenuArt::Piece(Art::Icon.x, Art::Icon.y, 18, 18), m_alpha));
    }
    TRY(DrawNumber({x + CountEnd, y + 13}, m_count));
    TRY(m_buttons.Draw(m_sprites, m_alpha));
    TRY(DrawArrow(Increase, Art::Up, Button::Up | Button::PreviousPage));
    TRY(DrawArrow(Decrease, Art::Down, Button::Down | Button::NextPage));
    if (IsTrade()) {
        TRY(DrawNumber({x + 470, y + 13}, std::int64_t{m_count} * m_transfer.unitValue));
        TRY(m_sprites.AddSimple(x + 483, y + 14, Art::Money, m_alpha));
    }
    const bool hasRest = m_rest.GetCharCount() > 0;
    if (hasRest) {
        TRY(m_sprites.AddQuad(x + RestGround.left, y + RestGround.top, RestGround.Width(), RestGround.Height(),
                              Art::Ground, White, m_alpha));
    }
    TRY(m_sprites.FlushTo(TheGraphics));
    TRY(m_nameText.Draw(m_alpha));
    return hasRest ? m_rest.Draw(m_alpha) : S_OK;
}

/// With a shadow. It ends at `at`.
HRESULT CTWork_ItemTransfer::DrawNumber(POINT at, std::int64_t value) {
    constexpr std::uint32_t ShadowAlpha = 200;
    TRY(GsSpriteDrawNumber(m_sprites, at.x + 2, at.y + 2, ShadowColor,
                           static_cast<std::uint16_t>(m_alpha * ShadowAlpha / 255), Art::Digits, GsNumberRight, value));
    return GsSpriteDrawNumber(m_sprites, at.x, at.y, White, m_alpha, Art::Digits, GsNumberRight, value);
}

HRESULT CTWork_ItemTransfer::DrawArrow(Id id, const RECT& piece, std::uint64_t keys) {
    constexpr COLORREF Calm = COLORREF::Rgb(0xB0, 0xB8, 0xE0);
    constexpr std::uint32_t DimAlpha = 70;
    const bool isDim = m_count == (id == Increase ? m_transfer.maximum : m_transfer.minimum);
    const bool isLit = !isDim && (m_lit == id || TheInput.IsButtonDown(keys));
    const RECT place = m_items->FindChild(id)->GetScreenRect();
    return m_sprites.AddQuad(place.left, place.top, piece.Width(), piece.Height(), piece, isLit ? White : Calm,
                             isDim ? static_cast<std::uint16_t>(m_alpha * DimAlpha / 255) : m_alpha);
}

}  // namespace

HRESULT OpenItemTransfer(TaskSlot& slot, CTaskInfo* parent, const SItemTransfer& transfer, std::int32_t& count,
                         bool& byMouse) {
    if (slot.Get() || transfer.minimum < 0 || transfer.maximum < transfer.minimum) {
        return LogFail(E_INVALIDARG);
    }
    CTaskInfo* const task = TaskCreate(&slot, u"quantity");
    auto* const work = TaskAttachWork<CTWork_ItemTransfer>(task, TaskReleaseWorkProc, transfer, count, byMouse);
    task->SetDrawPriority(transfer.drawPriority);
    task->Show();
    return TaskStart(parent, task, work ? work->Init(*task) : E_FAIL);
}
