#include "ShopWork.h"

#include <algorithm>

#include "ShopSaveData.h"
#include "StatusMenuArt.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/Scene.h"
#include "partylist/StdPartyInfo.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/LocalSaveData.h"
#include "skillinfo/ItemData.h"
#include "soundcontrol/StaticSe.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskUtility.h"
#include "window/GameWindow.h"
#include "windowcontrol/ControlGuide.h"

namespace {

constexpr std::array<RECT, 3> Areas{{{0, 0, 172, 491}, {168, 0, 800, 491}, {0, 486, 800, 600}}};
constexpr POINT GuideEnd{785, 590};

/// In the order of the list.
enum class Service : std::uint8_t { Buy, Sell, Appraise, Quests, Abilities, Storage, Skills, Menu, Leave };
struct SServiceText {
    std::u16string_view name, explanation;
    std::u16string_view nothing{};  ///< When its counter has no row.
};
constexpr SServiceText ServiceTexts[] = {
    {u"購買", u"購買商品。背包放不下的會送到倉庫。", u"現在沒有商品。"},
    {u"賣出", u"賣出背包裡的物品，換回一部分的價格。", u"沒有可以賣出的物品。"},
    {u"鑑定", u"查明撿到的物品與技能是什麼。", u"沒有需要鑑定的物品。"},
    {u"任務", u"接受任務，並在完成後領取報酬。", u"現在沒有任務。"},
    {u"重置能力", u"忘記習得的能力，取回能力點數。", u"沒有人可以重置能力。"},
    {u"整理倉庫", u"在背包與倉庫之間搬動物品。"},
    {u"技能", u"更換隊員的技能，整理保管中的技能。重新放入的技能會補滿次數。"},
    {u"選單", u"查看隊伍，或讀取進度。"},
    {u"離開", u"離開商店。"},
};

constexpr std::uint32_t StorageMenu = StatusMenuFlag::StoragePage | StatusMenuFlag::OnePage |
                                      StatusMenuFlag::CheckCapacity | StatusMenuFlag::MayHandleItems;
constexpr std::uint32_t SkillMenu = StatusMenuFlag::NewSkillPage | StatusMenuFlag::OnePage |
                                    StatusMenuFlag::MayHandleItems | StatusMenuFlag::MayChangeSkills;
constexpr std::uint32_t WholeMenu =
    StatusMenuFlag::MayLoad | StatusMenuFlag::MayHandleItems | StatusMenuFlag::MayChangeSkills;

/// Null for a service without one.
std::unique_ptr<IShopCounter> MakeCounter(Service service, std::u16string_view shop) {
    switch (service) {
        case Service::Buy:
            return MakeBuyingCounter(shop);
        case Service::Sell:
            return MakeSellingCounter();
        case Service::Appraise:
            return MakeAppraisalCounter();
        case Service::Quests:
            return MakeQuestCounter();
        case Service::Abilities:
            return MakeAbilityCounter();
        default:
            return nullptr;
    }
}

/// Also after each menu and dialog, which leave their own hints there.
void ShowGuide() {
    TheControlGuide.SetPosition(GuideEnd);
    TheControlGuide.SetAlign(ControlGuideAlign::End);
    TheControlGuide.SetAlpha(255);
    MayFail(TheControlGuide.SetEntries({{GuideSelect, GuideDecide, GuideCancel}}));
}

bool IsElsewhere() {
    return TaskIsQuitDialogActive() || GsUIF::TheUIControl.IsCaptured();
}

}  // namespace

CTWork_Shop::~CTWork_Shop() {
    TaskKill(m_dialog);  // it writes its answer here
}

HRESULT CTWork_Shop::Init(CTaskInfo& task) {
    m_task = &task;
    m_name = CurrentGameState().Find(ShopSavePart)->shopName;
    task.SetStep(WorkProc<&CTWork_Shop::Step>);
    task.SetDrawProc(WorkProc<&CTWork_Shop::Draw>);
    return m_layer.Push() ? m_resource.StartLoad({}) : LogFail(E_FAIL);
}

STaskResult CTWork_Shop::Step(CTaskInfo& /*task*/) {
    HRESULT hr = RunState();
    if (Succeeded(hr) && m_state != State::Load) {
        hr = Update(TheFrameTimer.GetElapsed());
    }
    return Failed(hr) ? TaskFail(LogHr(hr)) : TaskResult_Yield;
}

HRESULT CTWork_Shop::RunState() {
    switch (m_state) {
        case State::Load:
            return Load();
        case State::Services:
            return ChooseService();
        case State::Counter:
            return RunCounter();
        case State::Dialog:
            return m_dialog.Get() ? S_OK : GoOnAfterDialog();
        case State::Menu:
            return LeaveMenu();
        case State::Over:
            return S_OK;
    }
    return S_OK;
}

HRESULT CTWork_Shop::Load() {
    const HRESULT hr = m_resource.PollLoad();
    return hr == S_OK ? Begin() : hr;
}

HRESULT CTWork_Shop::Begin() {
    const CVTexture& common = m_resource.GetCommon();
    TRY(m_sprites.Allocate(CGsSprite::MaxQuads));
    for (std::size_t i = 0; i < m_frames.size(); ++i) {
        TRY(m_frames[i].Create(common));
        m_frames[i].SetRect(Areas[i]);
        m_frames[i].Open();
    }
    TRY(CreateTexts());
    constexpr std::uint16_t RootId = 2200;  // the status menu over the shop and the map behind it have their own
    constexpr std::int32_t Rows = 15;
    TRY(GsUIF::TheUIControl.CreateItem(m_items, nullptr, {.id = RootId}, *this));
    TRY(m_services.Create(common, m_items.Get(),
                          {.rows = static_cast<std::int32_t>(std::size(ServiceTexts)),
                           .at = {12, 56},
                           .size = {144, 40},
                           .barX = -100,
                           .barHeight = 40,
                           .nameAt = {18, 10},
                           .id = 1},
                          m_byMouse));
    TRY(m_goods.Create(
        common, m_items.Get(),
        {.rows = Rows, .at = {182, 66}, .size = {580, 27}, .barX = 770, .barY = 60, .barHeight = 425, .id = 2},
        m_byMouse));
    m_goods.UI().Pause();
    std::vector<SShopRow> services;
    for (const SServiceText& service : ServiceTexts) {
        services.push_back({.name = std::u16string(service.name)});
    }
    m_services.SetRows(std::move(services));
    ShowGuide();
    TheFrameTimer.Skip();
    m_task->Show();
    m_services.UI().Focus(0);
    m_state = State::Services;
    return S_OK;
}

HRESULT CTWork_Shop::CreateTexts() {
    constexpr std::uint32_t GlyphEdge = 512;
    constexpr std::uint16_t TitleSize = 24;
    constexpr std::uint16_t HeadSize = 14;
    const std::tuple<CTextField&, POINT, SIZE> fields[] = {
        {m_title, {190, 14}, {360, 30}}, {m_heads, {604, 48}, {160, 20}}, {m_explanation, {14, 496}, {772, 84}}};
    TRY(m_glyphs.Init(TheGraphics, {{GlyphEdge}}));
    for (const auto& [field, at, size] : fields) {
        TRY(field.Init(TheGraphics));
        TRY(m_glyphs.Attach(field));
        TRY(field.SetSize(size.cx, size.cy));
        field.SetPosition(at.x, at.y);
    }
    constexpr std::int32_t LineSpace = 4;
    m_explanation.SetLineSpace(LineSpace);
    // Above the numbers of the goods, whose ends are apart by this much.
    TRY(m_heads.SetText(
        {.text = u"持有　　　　　　價格", .size = HeadSize, .style = {.quality = TheSystemInf.GetTextQuality()}}));
    TRY(m_title.SetText({.text = m_name, .size = TitleSize, .style = {.quality = TheSystemInf.GetTextQuality()}}));
    return m_title.KeepToOneLine();
}

HRESULT CTWork_Shop::Update(std::uint32_t elapsed) {
    for (CSmBaseWindow& frame : m_frames) {
        frame.Update(elapsed);
    }
    TRY(m_services.UI().Update());
    TRY(m_goods.UI().Update());
    const bool hasServiceChanged = m_services.TakeFocusChange();
    if (hasServiceChanged && m_state == State::Services) {
        ShowGoods();
    }
    return m_goods.TakeFocusChange() || hasServiceChanged ? UpdateTexts() : S_OK;
}

HRESULT CTWork_Shop::UpdateTexts() {
    const std::optional<std::size_t> row = (m_counter ? m_goods : m_services).UI().GetFocused();
    if (!row) {
        m_explanation.Clear();
        return S_OK;
    }
    return Explain(m_counter ? m_counter->GetText(*row) : std::u16string(ServiceTexts[*row].explanation));
}

/// What is too long for its place loses its end, but not its last line: that is a quest's reward.
HRESULT CTWork_Shop::Explain(std::u16string text) {
    constexpr std::uint16_t TextSize = 18;
    for (;;) {
        TRY(m_explanation.SetText(
            {.text = text, .size = TextSize, .style = {.quality = TheSystemInf.GetTextQuality()}}));
        TRY(m_explanation.KeepToBox());
        const std::size_t missing = text.size() - m_explanation.GetCharCount();
        const std::size_t cut = missing + 2;  // a "…" took one place, and another is to come
        const std::size_t lastLine = text.rfind(u'\n');
        if (missing == 0 || lastLine == text.npos || lastLine < cut) {
            return S_OK;
        }
        text.replace(lastLine - cut, cut, u"…");
    }
}

// What one can do.

/// What the marked service has is seen at once, and stays while the mouse goes there.
void CTWork_Shop::ShowGoods() {
    const std::optional<std::size_t> service = m_services.UI().GetFocused();
    if (!service) {
        return;
    }
    const std::unique_ptr<IShopCounter> counter = MakeCounter(static_cast<Service>(*service), m_name);
    std::vector<SShopRow> rows = counter ? counter->List() : std::vector<SShopRow>();
    m_shown = rows.empty() ? std::nullopt : service;
    m_goods.Clear();
    m_goods.SetRows(std::move(rows));
}

void CTWork_Shop::EnterServices() {
    m_state = State::Services;
    m_leaveMarkedFrom.reset();
    m_services.UI().Resume();
}

/// The first Escape only marks the way out, so that nobody leaves who presses it once too often. A right click on a
/// service does the same, though that service has the focus again as soon as it notices the mouse.
HRESULT CTWork_Shop::ChooseService() {
    constexpr auto Leave = static_cast<std::size_t>(Service::Leave);
    if (const std::optional<std::size_t> service = m_services.TakeDecided()) {
        return TakeService(*service);
    }
    if (m_shown && !IsElsewhere() && TheInput.IsButtonPushed(Button::MouseLeft) &&
        Areas[1].Contains(TheInput.GetMousePos())) {
        m_services.UI().Focus(*m_shown);
        GsUIF::TheUIControl.InvalidateHover();  // a short click is over before the rows notice the mouse
        return TakeService(*m_shown);
    }
    const std::optional<std::size_t> focused = m_services.UI().GetFocused();
    if (focused != Leave && focused != m_leaveMarkedFrom) {
        m_leaveMarkedFrom.reset();
    }
    if (!IsElsewhere() && TheInput.IsButtonPushed(Button::Cancel | Button::MouseRight)) {
        PlaySystemSe(SystemSe::Cancel);
        if (focused == Leave || m_leaveMarkedFrom) {
            return TakeService(Leave);
        }
        if (TheInput.IsButtonPushed(Button::MouseRight)) {
            m_leaveMarkedFrom = focused;
        }
        m_byMouse = false;
        m_services.UI().Focus(Leave);
    }
    return S_OK;
}

HRESULT CTWork_Shop::TakeService(std::size_t service) {
    m_services.UI().Pause();
    switch (static_cast<Service>(service)) {
        case Service::Buy:
        case Service::Sell:
        case Service::Appraise:
        case Service::Quests:
        case Service::Abilities:
            return OpenCounter(MakeCounter(static_cast<Service>(service), m_name), ServiceTexts[service].nothing);
        case Service::Storage:
            return OpenMenu(StorageMenu);
        case Service::Skills:
            return OpenMenu(SkillMenu);
        case Service::Menu:
            return OpenMenu(WholeMenu);
        case Service::Leave:
            m_state = State::Over;
            m_task->Deactivate();
            return S_OK;
    }
    return S_OK;
}

HRESULT CTWork_Shop::OpenCounter(std::unique_ptr<IShopCounter> counter, std::u16string_view nothing) {
    std::vector<SShopRow> rows = counter ? counter->List() : std::vector<SShopRow>();
    if (rows.empty()) {
        return Tell(nothing);
    }
    m_counter = std::move(counter);
    m_goods.Clear();
    m_goods.SetRows(std::move(rows));
    m_goods.UI().Resume();
    m_goods.UI().Focus(0);
    m_state = State::Counter;
    return S_OK;
}

HRESULT CTWork_Shop::RunCounter() {
    if (const std::optional<std::size_t> row = m_goods.TakeDecided()) {
        return m_counter->Take(*row, *this);
    }
    if (!IsElsewhere() && TheInput.IsButtonPushed(Button::MouseLeft)) {
        if (const std::optional<std::size_t> service = m_services.UI().FindRow(TheInput.GetMousePos())) {
            LeaveCounter();
            m_services.UI().Focus(*service);
            return TakeService(*service);
        }
    }
    if (!IsElsewhere() && TheInput.IsButtonPushed(Button::Cancel | Button::MouseRight)) {
        m_byMouse = TheInput.IsButtonPushed(Button::MouseRight);
        PlaySystemSe(SystemSe::Cancel);
        LeaveCounter();
    } else {
        m_goods.UI().HandleScrolling();
    }
    return S_OK;
}

void CTWork_Shop::LeaveCounter() {
    m_shown.reset();
    m_goods.Clear();
    m_goods.UI().Pause();
    m_counter.reset();
    EnterServices();
}

// Dialogs.

void CTWork_Shop::BeginDialog(std::function<HRESULT()> then) {
    m_state = State::Dialog;
    m_then = std::move(then);
    m_goods.UI().Pause();
}

HRESULT CTWork_Shop::Tell(std::u16string_view text) {
    BeginDialog({});
    return MessageDialogEsCreate(m_dialog, m_task, {.text = text, .drawPriority = m_task->GetDrawPriority() + 1},
                                 &m_byMouse);
}

HRESULT CTWork_Shop::Ask(std::u16string_view text, std::uint32_t defaultButton, std::function<HRESULT()> whenYes) {
    BeginDialog([this, whenYes = std::move(whenYes)] { return m_answer == AnswerYes ? whenYes() : S_OK; });
    m_answer = 0;
    return QueryDialogEsCreate(
        m_dialog, m_task,
        YesOrCancel({.text = text, .defaultButton = defaultButton, .drawPriority = m_task->GetDrawPriority() + 1}),
        m_answer, &m_byMouse);
}

HRESULT CTWork_Shop::AskCount(const SItemTransfer& transfer, std::function<HRESULT(int count)> then) {
    BeginDialog([this, then = std::move(then)] { return m_answer > 0 ? then(m_answer) : S_OK; });
    SItemTransfer above = transfer;
    above.icons = &m_resource.GetCommonSheet();
    above.drawPriority = m_task->GetDrawPriority() + 1;
    return OpenItemTransfer(m_dialog, m_task, above, m_answer, m_byMouse);
}

void CTWork_Shop::MakeRoomFor(CNewAcquisitionItemList items, CNewAcquisitionSkillList skills) {
    m_newItems = std::move(items);
    m_newSkills = std::move(skills);
}

HRESULT CTWork_Shop::GoOnAfterDialog() {
    ShowGuide();
    if (const std::function<HRESULT()> then = std::exchange(m_then, {})) {
        TRY(then());
    }
    LocalSaveKeepChange();
    if (m_dialog.Get()) {
        return S_OK;
    }
    if (!m_newItems.empty() || !m_newSkills.empty()) {
        return OpenMenuForNewThings();
    }
    if (!m_counter) {
        EnterServices();
        return S_OK;
    }
    std::vector<SShopRow> rows = m_counter->List();
    if (rows.empty()) {
        LeaveCounter();
        return S_OK;
    }
    m_goods.SetRows(std::move(rows));
    m_goods.UI().Resume();
    m_state = State::Counter;
    return UpdateTexts();
}

// The status menu holds the game: the next step finds it closed.

HRESULT CTWork_Shop::OpenMenu(std::uint32_t flags) {
    m_state = State::Menu;
    if (TaskIsRootPending()) {
        m_menuFlags = flags;
        return S_OK;
    }
    m_menuFlags.reset();
    m_menuResult = {};
    TheFrameTimer.Skip();
    return OpenStatusMenu(nullptr, m_task,
                          {.result = &m_menuResult,
                           .members = TheStdParty.Members(),
                           .flags = flags,
                           .mode = UsePlace::Story,
                           .byMouse = &m_byMouse});
}

/// Items first; the next step does the same for skills.
HRESULT CTWork_Shop::OpenMenuForNewThings() {
    if (TaskIsRootPending()) {
        return S_OK;
    }
    TheFrameTimer.Skip();
    if (!m_newItems.empty()) {
        return OpenStatusMenuForNewItems(nullptr, m_task, std::exchange(m_newItems, {}));
    }
    return OpenStatusMenuForNewSkills(nullptr, m_task, std::exchange(m_newSkills, {}));
}

HRESULT CTWork_Shop::LeaveMenu() {
    if (m_menuFlags) {
        return OpenMenu(*m_menuFlags);
    }
    TheFrameTimer.Skip();
    if (m_menuResult.code == SStatusMenuResult::Closed) {
        ShowGuide();
        EnterServices();
        return S_OK;
    }
    m_state = State::Over;
    ShopParentRequest request;
    const bool loads = m_menuResult.code == SStatusMenuResult::LoadSlot;
    request.code = loads ? ShopParentRequest::EndPlayWith : ShopParentRequest::EndPlay;
    request.slot = m_menuResult.value;
    m_task->NotifyParent(request);
    return S_OK;
}

// The picture.

STaskResult CTWork_Shop::Draw(CTaskInfo& /*task*/) {
    const CScene scene;
    const HRESULT hr = scene ? DrawAll() : S_OK;
    return Failed(hr) ? TaskFail(LogHr(hr)) : TaskResult_Yield;
}

/// The story's picture stays visible behind it, and says where the shop is.
HRESULT CTWork_Shop::DrawAll() {
    constexpr COLORREF Dusk = COLORREF::Rgb(12, 16, 48);
    constexpr std::uint16_t Darkness = 176;
    TRY(GsFillRect(TheGraphics, {}, {}, Dusk, Darkness));
    for (CSmBaseWindow& frame : m_frames) {
        TRY(frame.Draw());
    }
    TRY(m_services.UI().Draw(m_sprites));
    TRY(m_goods.UI().Draw(m_sprites));
    TRY(DrawPurse());
    TRY(m_title.Draw());
    TRY(m_goods.HasPrices() ? m_heads.Draw() : S_OK);
    TRY(m_explanation.Draw());
    MayFail(TheControlGuide.Draw());
    return S_OK;
}

HRESULT CTWork_Shop::DrawPurse() {
    namespace Art = StatusMenuArt::Common;
    constexpr POINT End{740, 18};
    m_sprites.SetTexture(&m_resource.GetCommon());
    TRY(m_sprites.SetBlend(GsBlendNormal));
    TRY(GsSpriteDrawNumber(m_sprites, End.x, End.y, White, 255, Art::LargeDigits, GsNumberRight,
                           CurrentGameState().Find(ShopSavePart)->money));
    TRY(m_sprites.AddSimple(End.x + 4, End.y, Art::Money));
    return m_sprites.FlushTo(TheGraphics);
}
