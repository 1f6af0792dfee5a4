#include "AbilityWindow.h"

#include <algorithm>

#include "TitleBar.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "charinfo/AbilityLearning.h"
#include "charinfo/CharWeaponNames.h"
#include "directgraphics/Graphics.h"
#include "savecontrol/LocalSave.h"
#include "skillinfo/SkillInfo.h"
#include "soundcontrol/StaticSe.h"
#include "tasksystem/TaskUtility.h"
#include "text/Format.h"
#include "windowcontrol/ControlGuide.h"
#include "windowcontrol/Dialogs.h"

using GsUIF::ItemEvent;

namespace {

namespace Art = StatusMenuArt::Abilities;

constexpr std::uint16_t ItemsId = SStatusMenuContext::PageItemId + 1;  // the skill page may lie below this one
constexpr RECT Area{0, 0, 782, 600};
constexpr POINT Arrows[] = {{187, 19}, {396, 19}};
constexpr POINT Middle{400, 300};

Art::Frame GetLook(const SAbilityNode& node) {
    return !node.isUnlocked ? Art::Locked : node.cost <= 0 ? Art::Full : node.level > 0 ? Art::Raisable : Art::Unlocked;
}

}  // namespace

void CAbilityWindow::SetHighlightSource(const CSkillInfo& skill) {
    m_marked.clear();
    if (skill.mainAbility) {
        m_marked.insert(std::u16string(skill.mainAbility->abilityName));
    }
    for (const SAbility_SubData* const ability : skill.subAbilities) {
        if (ability) {
            m_marked.insert(std::u16string(ability->abilityName));
        }
    }
}

// Coming and going.

HRESULT CAbilityWindow::Open(std::size_t member) {
    TRY(m_sprites.Allocate(CGsSprite::MaxQuads));
    TRY(m_window.Create(m_menu.resource.GetCommon()));
    m_window.SetRect(Area);
    m_window.Open();
    TRY(m_details.Create(m_menu.resource));
    TRY(CreateItems());
    TRY(SelectMember(member));
    TheFrameTimer.Skip();
    return TheControlGuide.SetEntries({{GuideTurnMember, GuideZoom, GuideDecide, GuideCancel}});
}

HRESULT CAbilityWindow::CreateItems() {
    using namespace GsUIF;
    constexpr std::int32_t Edge = 18;
    TRY(TheUIControl.CreateItem(m_items, nullptr, {.id = ItemsId, .flags = ItemFlag::KeepsFocus}, *this));
    for (const Arrow arrow : {Previous, Next}) {
        TRY(TheUIControl.CreateButton(m_items.Get(), {.id = arrow,
                                                      .flags = ItemFlag::Selectable | ItemFlag::SkippedByKeys,
                                                      .x = Arrows[arrow].x,
                                                      .y = Arrows[arrow].y,
                                                      .width = Edge,
                                                      .height = Edge}));
    }
    return S_OK;
}

HRESULT CAbilityWindow::SelectMember(std::size_t member) {
    m_member = member;
    m_isStale = true;
    m_nodes.Build(&GetCharacter(), m_marked);
    std::vector<CAbilityTreeUI::SNode> nodes;
    std::vector<CStatusMenuResource::SNamedPicture> icons;
    for (const SAbilityNode& node : m_nodes.Get()) {
        nodes.push_back({{node.ability->column, node.ability->row}, node.lines, GetLook(node), node.isMarked});
        if (icons.size() < Art::IconCount) {
            icons.push_back({node.ability->text, Art::IconPlace(icons.size())});
        }
    }
    m_menu.resource.PastePictures(u"StatusAbilityIcon.wag", icons);
    m_menu.resource.PastePicture(StatusMenuArt::NameMid, GetCharacter().define->imageIndex);
    TRY(m_tree.Build(m_items.Get(), Tree, m_nodes.GetCells(), std::move(nodes)));
    m_tree.SetZoom(m_isLarge);
    Focus(FindFirst());
    return S_OK;
}

/// The first ability that can rise, or else the one in the middle.
GsUIF::CItem* CAbilityWindow::FindFirst() const {
    const std::vector<SAbilityNode>& nodes = m_nodes.Get();
    const auto found = std::ranges::find_if(nodes, &SAbilityNode::CanRise);
    return found == nodes.end() ? m_tree.FindNearest(Middle)
                                : m_tree.GetItem(static_cast<std::size_t>(found - nodes.begin()));
}

void CAbilityWindow::Focus(GsUIF::CItem* node) {
    if (m_menu.byMouse) {
        GsUIF::TheUIControl.InvalidateHover();
    }
    if (node) {
        node->SetFocus(false);
    }
}

void CAbilityWindow::Close() {
    TaskKill(m_dialog);
    m_items.Reset();
    m_details.Hide();
    m_window.Close();
    m_isClosing = true;
    for (const SStatusMenuMember& member : m_menu.members) {
        if (member.character) {
            ClearAbilityNewFlags(*member.character);
        }
    }
}

// The player.

HRESULT CAbilityWindow::HandleInput(StatusMenuPageEnd& end) {
    bool isBusy = false;
    TRY(RunDialogs(isBusy));
    if (isBusy || m_window.IsMoving()) {
        return S_OK;
    }
    if (const std::optional<std::size_t> node = m_tree.TakeChoice()) {
        m_menu.byMouse = m_tree.IsMouseUsed();
        return Decide(*node);
    }
    return HandleKeys(end);
}

HRESULT CAbilityWindow::HandleKeys(StatusMenuPageEnd& end) {
    if (TheInput.IsButtonPushed(Button::Cancel | Button::MouseRight)) {
        m_menu.byMouse = TheInput.IsButtonPushed(Button::MouseRight);
        end = StatusMenuPageEnd::Left;
        return S_OK;
    }
    if (m_tree.IsMoving()) {
        return S_OK;
    }
    if (TheInput.IsButtonPushed(Button::Menu)) {
        m_menu.byMouse = false;
        PlaySystemSe(SystemSe::Decide);
        m_isLarge = !m_isLarge;
        m_tree.SetZoom(m_isLarge);
    } else if (TheInput.IsButtonPushed(Button::PreviousPage | Button::NextPage)) {
        m_menu.byMouse = false;
        PlaySystemSe(SystemSe::Decide);
        return Turn(TheInput.IsButtonPushed(Button::PreviousPage) ? Previous : Next);
    }
    return S_OK;
}

/// To the next one who has a tree.
HRESULT CAbilityWindow::Turn(Arrow arrow) {
    const std::size_t count = m_menu.members.size(), step = arrow == Next ? 1 : count - 1;
    std::size_t next = m_member;
    do {
        next = (next + step) % count;
    } while (next != m_member && !HasAbilityTree(m_menu.members[next].character));
    return next == m_member ? S_OK : SelectMember(next);
}

bool CAbilityWindow::OnNotify(GsUIF::CItem& /*items*/, const GsUIF::SItemNotify& notify) {
    const std::uint16_t id = notify.item->GetId();
    if (id >= m_arrows.size()) {
        return false;
    }
    m_arrows[id] = ButtonLookAfter(notify.event).value_or(m_arrows[id]);
    switch (notify.event) {
        case ItemEvent::FocusByMouse:
        case ItemEvent::FocusByKeys:
            PlayFocusSe();
            break;
        case ItemEvent::Clicked:
        case ItemEvent::Decided:
            m_menu.byMouse = notify.event == ItemEvent::Clicked;
            PlaySystemSe(SystemSe::Decide);
            MayFail(Turn(static_cast<Arrow>(id)));
            break;
        default:
            break;
    }
    return false;
}

/// From an arrow the keys lead back into the tree.
void CAbilityWindow::OnNavigate(GsUIF::CItem& /*items*/, GsUIF::SItemNavigation& navigation) {
    navigation.target = m_tree.FindNearest(Middle);
}

void CAbilityWindow::OnFocusEntry(GsUIF::CItem& /*items*/, GsUIF::SItemFocusEntry& entry) {
    entry.target = m_tree.FindNearest(Middle);
}

// Learning.

HRESULT CAbilityWindow::Decide(std::size_t node) {
    const SAbilityNode& ability = m_nodes.Get()[node];
    if (!ability.CanRise() || (m_menu.flags & StatusMenuFlag::ViewOnly) != 0) {
        return S_OK;
    }
    PlaySystemSe(SystemSe::Decide);
    m_return = node;
    m_items->Enable(false);  // between two dialogs an arrow would lead to another heroine
    if (!m_nodes.CanPay(node)) {
        m_messages.push_back({.text = u"能力點數不足。"});
        return S_OK;
    }
    m_asked = node;
    m_answer = 0;
    return QueryDialogEsCreate(m_dialog, m_menu.task,
                               YesOrCancel({.text = Format(u"是否要將「%s」升級？", ability.name),
                                            .drawPriority = m_menu.task->GetDrawPriority() + 1}),
                               m_answer, &m_menu.byMouse);
}

HRESULT CAbilityWindow::Raise() {
    constexpr std::uint32_t RiseSound = 17;
    const std::size_t node = *std::exchange(m_asked, std::nullopt);
    const std::vector<std::size_t> unlocked = m_nodes.Raise(node);
    const std::vector<SAbilityNode>& nodes = m_nodes.Get();
    PlaySystemSe(RiseSound);
    m_messages.push_back(
        {.text = Format(u"「%s」的等級提升為 %u ！", nodes[node].name, nodes[node].level), .silent = true});
    if (TakeNewWeaponName(GetCharacter())) {
        const auto [byLevel, byAbility] = GetWeaponNameEntries(GetCharacter());
        m_messages.push_back({.text = Format(u"心奏武具變化成「%s　%s」！", byLevel ? byLevel->name.View() : u"",
                                             byAbility ? byAbility->name.View() : u""),
                              .silent = true});
    }
    std::for_each(unlocked.rbegin(), unlocked.rend(), [&](std::size_t other) {
        m_messages.push_back({.text = Format(u"能力「%s」解放，可以進行升級。", nodes[other].name)});
    });
    for (std::size_t n = 0; n < nodes.size(); ++n) {
        m_tree.SetLook(n, GetLook(nodes[n]));
    }
    m_isStale = true;
    LocalSaveKeepChange();
    return S_OK;
}

/// The answer to the question, then one message after the other.
HRESULT CAbilityWindow::RunDialogs(bool& isBusy) {
    isBusy = true;
    if (m_dialog) {
        return S_OK;
    }
    if (m_asked && m_answer == AnswerYes) {
        TRY(Raise());
    }
    m_asked.reset();
    if (m_messages.empty()) {
        isBusy = m_return.has_value();
        if (m_return) {
            m_items->Enable(true);
            Focus(m_tree.GetItem(*std::exchange(m_return, std::nullopt)));
        }
        return S_OK;
    }
    const SMessage message = std::move(m_messages.front());
    m_messages.pop_front();
    return MessageDialogEsCreate(m_dialog, m_menu.task,
                                 {.text = message.text,
                                  .lines = MessageLines::Centred,
                                  .drawPriority = m_menu.task->GetDrawPriority() + 1,
                                  .silent = message.silent},
                                 &m_menu.byMouse);
}

// The picture.

HRESULT CAbilityWindow::Update(std::uint32_t elapsed) {
    m_window.Update(elapsed);
    if (!m_isClosing) {
        m_tree.Update(elapsed);
        TRY(ShowFocus());
    }
    m_details.Update();
    return S_OK;
}

/// During dialogs the details stay with the ability that these are about.
HRESULT CAbilityWindow::ShowFocus() {
    const std::optional<std::size_t> focus = m_return ? m_return : m_tree.GetFocus();
    if (m_shown == focus && !m_isStale) {
        return S_OK;
    }
    m_shown = focus;
    m_isStale = false;
    if (focus) {
        return m_details.Show(m_nodes, *focus, m_tree.GetRect(*focus).top);
    }
    m_details.Hide();
    return S_OK;
}

HRESULT CAbilityWindow::Draw() {
    if (!m_window.IsVisible()) {
        return S_OK;
    }
    TRY(m_menu.background.Draw(m_window.GetRect()));
    const bool isOpen = !m_isClosing && !m_window.IsMoving();
    if (isOpen) {
        TRY(m_tree.Draw(m_sprites, m_menu.resource.GetCommon()));
        TRY(DrawHeader());
        TRY(m_details.DrawContents(m_sprites));
    }
    TRY(m_window.Draw());
    return isOpen ? m_details.DrawFrames(m_sprites) : S_OK;
}

HRESULT CAbilityWindow::DrawHeader() {
    m_sprites.SetTexture(&m_menu.resource.GetCommon());
    DrawTitleLine(m_sprites, {211, 31}, 176);
    DrawTitleLine(m_sprites, {431, 31}, 337);
    DrawTitleGlow(m_sprites, {222, 13}, 160);
    DrawTitleGlow(m_sprites, {442, 13}, 321);
    TRY(m_sprites.AddSimple(233, 12, StatusMenuArt::NameMid.place));
    TRY(m_sprites.AddSimple(449, 18, Art::Points));
    TRY(GsSpriteDrawNumber(m_sprites, 720, 16, White, 255, StatusMenuArt::Common::SmallDigits, GsNumberRight,
                           GetCharacter().abilityPoints));
    for (const Arrow arrow : {Previous, Next}) {
        TRY(m_sprites.AddSimple(Arrows[arrow].x, Arrows[arrow].y,
                                Art::Arrow(arrow, static_cast<std::int32_t>(m_arrows[arrow]))));
    }
    return m_sprites.FlushTo(TheGraphics);
}
