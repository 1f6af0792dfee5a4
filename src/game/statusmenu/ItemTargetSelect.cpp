#include "ItemTargetSelect.h"

#include <algorithm>

#include "CharDataAccess.h"
#include "InventoryRules.h"
#include "MainWindow.h"
#include "SmButtons.h"
#include "StatusMenuItemListUI.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "charinfo/CharInfo.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Scene.h"
#include "savecontrol/LocalSave.h"
#include "scenariocontrol/ScenarioInput.h"
#include "soundcontrol/StaticSe.h"
#include "tasksystem/TaskUtility.h"
#include "text/Format.h"
#include "userinterface/InputLayer.h"
#include "windowcontrol/ControlGuide.h"
#include "windowcontrol/CursorAnimation.h"
#include "windowcontrol/Dialogs.h"

using GsUIF::ItemEvent;

namespace {

constexpr std::uint32_t UsedSound = 28;

/// One piece.
HRESULT UseOn(CItemInfo& item, CCharInfo& member, CCharSkillData* slot, int& abilityPoints) {
    TRY(UseItemOnChar(item.data, &member, slot, &abilityPoints));
    item.SubCount(1);
    PlaySystemSe(UsedSound);
    LocalSaveKeepChange();
    return S_OK;
}

/// What both kinds of targets have in common.
class CTWork_TargetCharaSelect : public ITaskWork, protected GsUIF::IItemHandler {
public:
    CTWork_TargetCharaSelect(SStatusMenuContext& menu, std::shared_ptr<CItemInfo> item)
        : m_menu(menu), m_item(std::move(item)) {}
    HRESULT Init(CTaskInfo& task);

protected:
    static constexpr std::uint16_t ItemsId = 2011;

    virtual HRESULT CreateItems() = 0;
    virtual HRESULT HandleInput() { return S_OK; }
    /// In each frame, also while the player can't choose.
    virtual HRESULT Update() { return S_OK; }
    virtual HRESULT DrawTargets() = 0;
    /// The player may choose again.
    virtual void Resume() = 0;

    HRESULT Use(std::size_t member, CCharSkillData* slot);

    SStatusMenuContext& m_menu;
    const std::shared_ptr<CItemInfo> m_item;
    CGsSprite m_sprites;
    CCursorAnimation m_light;
    GsUIF::CItemOwner m_items;

private:
    STaskResult Step(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);
    HRESULT DrawAll();
    HRESULT Run();
    void ShowGuide() const;
    void End();

    CTaskInfo* m_task = nullptr;
    TaskSlot m_message;
    bool m_hasUsed = false;  ///< In this frame, or before the message.
    GsUIF::CInputLayer m_layer;
};

HRESULT CTWork_TargetCharaSelect::Init(CTaskInfo& task) {
    m_task = &task;
    if (!m_layer.Push()) {
        return E_FAIL;
    }
    TRY(m_sprites.Allocate(CGsSprite::MaxQuads));
    TRY(m_light.SetState(CCursorAnimation::State::SmallPulse));
    task.SetStep(WorkProc<&CTWork_TargetCharaSelect::Step>);
    task.SetDrawProc(WorkProc<&CTWork_TargetCharaSelect::Draw>);
    ShowGuide();
    return CreateItems();
}

void CTWork_TargetCharaSelect::ShowGuide() const {
    MayFail(TheControlGuide.SetEntries({{GuideSelect, GuideDecide, GuideCancel}}));
}

STaskResult CTWork_TargetCharaSelect::Step(CTaskInfo& /*task*/) {
    m_light.Update(TheFrameTimer.GetElapsed());
    HRESULT hr = Run();
    hr = Failed(hr) ? hr : Update();
    return Failed(hr) ? TaskFail(LogHr(hr)) : TaskResult_Yield;
}

HRESULT CTWork_TargetCharaSelect::Run() {
    if (TaskIsActive(m_message) || TaskIsQuitDialogActive() || GsUIF::TheUIControl.IsCaptured()) {
        return S_OK;
    }
    if (std::exchange(m_hasUsed, false)) {
        if (m_item->count > 0) {
            Resume();
        }
        return S_OK;
    }
    if (m_item->count <= 0) {  // the player has time to see what the last piece did
        if (ScenarioIsAnyInput()) {
            End();
        }
        return S_OK;
    }
    if (TheInput.IsButtonPushed(Button::Cancel | Button::MouseRight)) {
        m_menu.byMouse = TheInput.IsButtonPushed(Button::MouseRight);
        PlaySystemSe(SystemSe::Cancel);
        End();
        return S_OK;
    }
    return HandleInput();
}

void CTWork_TargetCharaSelect::End() {
    m_items.Reset();
    m_layer.Pop();
    m_task->Deactivate();
}

HRESULT CTWork_TargetCharaSelect::Use(std::size_t member, CCharSkillData* slot) {
    CCharInfo& character = *m_menu.members[member].character;
    int points = 0;
    TRY(UseOn(*m_item, character, slot, points));
    if (points > 0) {
        constexpr std::uint32_t Above = 10;
        TRY(MessageDialogEsCreate(m_message, m_task,
                                  {.text = Format(u"「%s」的能力點數增加了%d點！", CharDataGetName(character), points),
                                   .drawPriority = m_task->GetDrawPriority() + Above,
                                   .silent = true},
                                  &m_menu.byMouse));
    }
    m_hasUsed = true;
    if (m_item->count <= 0) {
        m_items->Enable(false);
        MayFail(TheControlGuide.SetEntries({{GuideCancel}}));
    }
    return S_OK;
}

STaskResult CTWork_TargetCharaSelect::Draw(CTaskInfo& /*task*/) {
    const CScene scene;
    const HRESULT hr = scene && m_items ? DrawAll() : S_OK;
    return Failed(hr) ? TaskFail(LogHr(hr)) : TaskResult_Yield;
}

HRESULT CTWork_TargetCharaSelect::DrawAll() {
    constexpr std::uint16_t ShadeAlpha = 150;
    TRY(GsFillRect(TheGraphics, {}, {}, Black, ShadeAlpha));
    MayFail(TheControlGuide.Draw());
    return DrawTargets();
}

constexpr std::int32_t PanelX = 90;  // beside the control guide

/// The members, below each other.
class CTWork_TargetMember final : public CTWork_TargetCharaSelect {
public:
    using CTWork_TargetCharaSelect::CTWork_TargetCharaSelect;

private:
    HRESULT CreateItems() override;
    HRESULT DrawTargets() override;
    void Resume() override { FocusMember(m_focus); }
    bool OnNotify(GsUIF::CItem& items, const GsUIF::SItemNotify& notify) override;

    bool IsValid(std::size_t place) const {
        const CCharInfo* const character = m_menu.members[place].character;
        return character && IsItemUsableOnChar(*character, m_item->data);
    }
    void FocusMember(std::size_t place);

    std::array<CCharaInfoWindow, 4> m_panels;
    std::size_t m_focus = 0;
    bool m_hasFocus = false;
};

HRESULT CTWork_TargetMember::CreateItems() {
    using namespace GsUIF;
    constexpr std::int32_t Top = 12, Distance = 145;
    constexpr SIZE Size = CCharaInfoWindow::CompactSize;
    TRY(TheUIControl.CreateItem(m_items, nullptr, {.id = ItemsId, .flags = ItemFlag::KeepsFocus}, *this));
    for (std::size_t place = 0; place < m_panels.size(); ++place) {
        const POINT corner{PanelX, Top + static_cast<std::int32_t>(place) * Distance};
        TRY(m_panels[place].CreateCompact(m_menu.resource, corner));
        TRY(TheUIControl.CreateButton(
            m_items.Get(), {.id = static_cast<std::uint16_t>(place),
                            .flags = ItemFlag::Selectable | (m_menu.members[place].character ? 0 : ItemFlag::Disabled),
                            .x = corner.x,
                            .y = corner.y,
                            .width = Size.cx,
                            .height = Size.cy,
                            .links = {ItemLink::Previous, ItemLink::Next, ItemLink::Stay, ItemLink::Stay}}));
    }
    while (m_focus + 1 < m_panels.size() && !IsValid(m_focus)) {
        ++m_focus;
    }
    FocusMember(IsValid(m_focus) ? m_focus : 0);
    return S_OK;
}

void CTWork_TargetMember::FocusMember(std::size_t place) {
    if (m_menu.byMouse) {
        GsUIF::TheUIControl.InvalidateHover();
    }
    if (GsUIF::CItem* const button = m_items->GetChildAt(place)) {
        button->SetFocus(false);
    }
}

bool CTWork_TargetMember::OnNotify(GsUIF::CItem& /*items*/, const GsUIF::SItemNotify& notify) {
    const std::size_t place = notify.item->GetId();
    switch (notify.event) {
        case ItemEvent::FocusByMouse:
        case ItemEvent::FocusByKeys:
            m_focus = place;
            m_hasFocus = true;
            PlayFocusSe();
            break;
        case ItemEvent::FocusLost:
            m_hasFocus = false;
            break;
        case ItemEvent::Clicked:
        case ItemEvent::Decided:
            m_menu.byMouse = notify.event == ItemEvent::Clicked;
            if (IsValid(place)) {
                MayFail(LogHr(Use(place, nullptr)));
            }
            break;
        default:
            break;
    }
    return false;
}

HRESULT CTWork_TargetMember::DrawTargets() {
    constexpr std::uint16_t ShadeAlpha = 120;
    for (std::size_t place = 0; place < m_panels.size(); ++place) {
        const bool isPointed = m_hasFocus && m_focus == place;
        TRY(m_panels[place].Draw(m_sprites, m_menu.members[place], isPointed ? m_light.GetValue() : 0));
        if (m_menu.members[place].character && !IsValid(place)) {
            TRY(GsFillRect(TheGraphics, m_items->GetChildAt(place)->GetScreenRect(), {}, Black, ShadeAlpha));
        }
    }
    return S_OK;
}

/// The skills of one member; the player can go on to the next member.
class CTWork_TargetSkill final : public CTWork_TargetCharaSelect, private ISmListOwner {
public:
    using CTWork_TargetCharaSelect::CTWork_TargetCharaSelect;

private:
    enum Id : std::uint16_t { Back, Forward, List };

    HRESULT CreateItems() override;
    HRESULT HandleInput() override;
    HRESULT Update() override { return m_list.Update(); }
    HRESULT DrawTargets() override;
    void Resume() override { m_list.Resume(); }
    bool OnNotify(GsUIF::CItem& items, const GsUIF::SItemNotify& notify) override;

    std::u16string GetRowName(std::size_t row) const override;
    COLORREF GetRowColor(std::size_t row, SmRowLook look) const override;
    void OnRowFocused(std::optional<std::size_t> /*row*/) override {}
    void OnRowDecided(std::size_t row) override;
    HRESULT DrawRow(CGsSprite& sprites, std::size_t row, POINT at) override;

    CCharInfo& GetMember() const { return *m_menu.members[m_member].character; }
    CCharSkillData& GetSlot(std::size_t row) const { return GetMember().Slots()[row]; }
    void Turn(std::size_t step);
    void ShowMember();

    std::size_t m_member = 0;
    CCharaInfoWindow m_panel;
    CSmBaseWindow m_frame;
    CSmButtons m_arrows;
    CSmItemListUI m_list{*this};
};

HRESULT CTWork_TargetSkill::CreateItems() {
    using namespace GsUIF;
    constexpr std::int32_t Top = 20, RowHeight = 27, ListTop = Top + CCharaInfoWindow::CompactSize.cy + 12;
    constexpr std::int32_t Width = CCharaInfoWindow::CompactSize.cx;
    constexpr auto Rows = static_cast<std::int32_t>(CCharInfo::SlotCount);
    TRY(TheUIControl.CreateItem(m_items, nullptr, {.id = ItemsId}, *this));
    TRY(m_panel.CreateCompact(m_menu.resource, {PanelX, Top}));
    TRY(m_frame.Create(m_menu.resource.GetCommon()));
    m_frame.SetRect({PanelX, ListTop - 6, PanelX + Width, ListTop + Rows * RowHeight + 6});
    m_frame.Open();
    constexpr std::int32_t ArrowY = Top + CCharaInfoWindow::CompactSize.cy / 2 - 16;
    TRY(m_arrows.Add(m_items.Get(), {.id = Back,
                                     .place = StatusMenuArt::Piece(PanelX - 44, ArrowY, 32, 32),
                                     .caption = StatusMenuArt::Items::TurnBack,
                                     .flags = ItemFlag::Selectable | ItemFlag::SkippedByKeys}));
    TRY(m_arrows.Add(m_items.Get(), {.id = Forward,
                                     .place = StatusMenuArt::Piece(PanelX + Width + 12, ArrowY, 32, 32),
                                     .caption = StatusMenuArt::Items::TurnForward,
                                     .flags = ItemFlag::Selectable | ItemFlag::SkippedByKeys}));
    TRY(m_list.Create(
        m_menu.resource.GetCommon(), m_items.Get(),
        {.rows = Rows, .at = {PanelX + 6, ListTop}, .size = {Width - 12, RowHeight}, .nameAt = {12, 4}, .id = List},
        m_menu.byMouse));
    MayFail(TheControlGuide.SetEntries({{GuideTurnMember, GuideSelect, GuideDecide, GuideCancel}}));
    const auto& members = m_menu.members;
    while (m_member + 1 < members.size() &&
           !(members[m_member].character && IsItemUsableOnChar(GetMember(), m_item->data))) {
        ++m_member;
    }
    if (!members[m_member].character) {
        Turn(1);
    } else {
        ShowMember();
    }
    return S_OK;
}

/// To the next place where somebody stands.
void CTWork_TargetSkill::Turn(std::size_t step) {
    const std::size_t before = m_member;
    do {
        m_member = (m_member + step) % m_menu.members.size();
    } while (!m_menu.members[m_member].character);
    if (m_member != before) {
        PlaySystemSe(SystemSe::FocusMoved);
        ShowMember();
    }
}

void CTWork_TargetSkill::ShowMember() {
    const bool hadFocus = m_list.HasFocus() || !m_menu.byMouse;
    m_list.SetCount(CCharInfo::SlotCount);
    std::size_t row = 0;
    while (row + 1 < CCharInfo::SlotCount && !IsItemUsableOnSkill(GetSlot(row), m_item->data)) {
        ++row;
    }
    if (hadFocus) {
        m_list.Focus(IsItemUsableOnSkill(GetSlot(row), m_item->data) ? row : 0);
    }
}

HRESULT CTWork_TargetSkill::HandleInput() {
    const std::int32_t notches = GetMouseWheelNotches();
    if (notches < 0 || TheInput.IsButtonPushed(Button::NextPage)) {
        Turn(1);
    } else if (notches > 0 || TheInput.IsButtonPushed(Button::PreviousPage)) {
        Turn(m_menu.members.size() - 1);
    }
    return S_OK;
}

bool CTWork_TargetSkill::OnNotify(GsUIF::CItem& /*items*/, const GsUIF::SItemNotify& notify) {
    if (m_arrows.OnNotify(notify)) {
        m_menu.byMouse = true;
        Turn(notify.item->GetId() == Forward ? 1 : m_menu.members.size() - 1);
    }
    return false;
}

std::u16string CTWork_TargetSkill::GetRowName(std::size_t row) const {
    const CCharSkillData& slot = GetSlot(row);
    return slot.IsEmpty() ? u"－" : std::u16string(slot.skill.GetShownName());
}

COLORREF CTWork_TargetSkill::GetRowColor(std::size_t row, SmRowLook look) const {
    constexpr COLORREF Invalid{0x909090};
    return IsItemUsableOnSkill(GetSlot(row), m_item->data) ? ISmListOwner::GetRowColor(row, look) : Invalid;
}

void CTWork_TargetSkill::OnRowDecided(std::size_t row) {
    if (IsItemUsableOnSkill(GetSlot(row), m_item->data)) {
        MayFail(LogHr(Use(m_member, &GetSlot(row))));
        m_list.RefreshRow(row);
    }
}

HRESULT CTWork_TargetSkill::DrawRow(CGsSprite& sprites, std::size_t row, POINT at) {
    namespace Art = StatusMenuArt::Items;
    constexpr std::int32_t ChargesEnd = 375, SlashX = 378, MostX = 390, NumberY = 5;
    const CCharSkillData& slot = GetSlot(row);
    if (slot.IsEmpty()) {
        return S_OK;
    }
    const COLORREF color = GetRowColor(row, SmRowLook::Calm);
    TRY(sprites.AddSimple(at.x + SlashX, at.y + NumberY, Art::Slash));
    TRY(GsSpriteDrawNumber(sprites, at.x + ChargesEnd, at.y + NumberY, color, 255, Art::CountDigits, GsNumberRight,
                           slot.charges));
    return GsSpriteDrawNumber(sprites, at.x + MostX, at.y + NumberY, color, 255, Art::CountDigits, GsNumberLeft,
                              slot.GetMaxCharges());
}

HRESULT CTWork_TargetSkill::DrawTargets() {
    constexpr std::uint32_t Long = 1000;
    m_frame.Update(Long);
    TRY(m_panel.Draw(m_sprites, m_menu.members[m_member], 0));
    TRY(m_menu.background.Draw(m_frame.GetRect()));
    TRY(m_frame.Draw());
    TRY(m_list.Draw(m_sprites));
    m_sprites.SetTexture(&m_menu.resource.GetCommon());
    TRY(m_arrows.Draw(m_sprites));
    return m_sprites.FlushTo(TheGraphics);
}

}  // namespace

HRESULT OpenTargetCharaSelect(TaskSlot& slot, CTaskInfo* parent, SStatusMenuContext& menu,
                              std::shared_ptr<CItemInfo> item, std::uint32_t drawPriority) {
    CTaskInfo* const task = TaskCreate(&slot, u"target");
    CTWork_TargetCharaSelect* work = nullptr;
    if (item->data.kind == ItemKind::ForSkill) {
        work = TaskAttachWork<CTWork_TargetSkill>(task, TaskReleaseWorkProc, menu, std::move(item));
    } else {
        work = TaskAttachWork<CTWork_TargetMember>(task, TaskReleaseWorkProc, menu, std::move(item));
    }
    task->SetDrawPriority(drawPriority);
    task->Show();
    return TaskStart(parent, task, work ? work->Init(*task) : E_FAIL);
}

bool HelpsAnybody(const SStatusMenuContext& menu, const CItemInfo& item) {
    return std::ranges::any_of(menu.members, [&item](const SStatusMenuMember& member) {
        return member.character && IsItemUsableOnChar(*member.character, item.data);
    });
}

HRESULT UseItemOnMembers(const SStatusMenuContext& menu, CItemInfo& item) {
    std::array<CCharInfo*, std::tuple_size_v<StatusMenuMembers>> characters{};
    std::ranges::transform(menu.members, characters.begin(), &SStatusMenuMember::character);
    TRY(UseItemOnParty(item.data, characters));
    item.SubCount(1);
    PlaySystemSe(UsedSound);
    LocalSaveKeepChange();
    return S_OK;
}
