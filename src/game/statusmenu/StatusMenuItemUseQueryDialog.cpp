#include "StatusMenuItemUseQueryDialog.h"

#include <algorithm>

#include "DataChar.h"
#include "ItemTargetSelect.h"
#include "SmButtons.h"
#include "StatusMenuItemTransfer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "scenariocontrol/ScenarioInput.h"
#include "soundcontrol/StaticSe.h"
#include "tasksystem/TaskUtility.h"
#include "text/Format.h"
#include "windowcontrol/ControlGuide.h"
#include "windowcontrol/DialogWindow.h"
#include "windowcontrol/Dialogs.h"

namespace {

constexpr std::uint32_t AnimationTime = 100;  // ms

class CTWork_ItemUseQueryDialog final : public CDialogWindow {
public:
    CTWork_ItemUseQueryDialog(SStatusMenuContext& menu, std::shared_ptr<CItemInfo> item, const SItemCommands& commands,
                              std::int32_t destination, SItemUseAnswer& answer)
        : CDialogWindow(
              {.animationTime = AnimationTime, .confirm = Confirm::Always, .silent = true, .keepsFocus = true}),
          m_menu(menu),
          m_item(std::move(item)),
          m_commands(commands),
          m_destination(destination),
          m_answer(answer) {}
    ~CTWork_ItemUseQueryDialog() override { TaskKill(m_child); }  // it writes its answer here

private:
    /// In the order of their captions.
    enum Id : std::uint16_t { Leave, Use, Move, Discard, CheckBox };
    /// Whose end the dialog waits for.
    enum class Asked : std::uint8_t { Nothing, Target, Discard, Count, UsedUp };
    using Command = SItemUseAnswer::Command;

    HRESULT CreateContent() override;
    HRESULT CreateButtons();
    HRESULT ShowName();
    void UpdateUse();

    void Wait() override;
    HRESULT Run();
    HRESULT TakeChild();
    HRESULT Begin(Id command);
    HRESULT UseForAll();
    HRESULT AskDiscard();
    HRESULT AskCount();
    void Resume(Id focus);
    void End(Command command, std::int32_t count = 0);

    bool IsReplaced() const override { return m_isReplaced; }
    void OnButton(const GsUIF::SItemNotify& notify) override;
    void DrawContent(std::uint16_t alpha) override;

    SStatusMenuContext& m_menu;
    const std::shared_ptr<CItemInfo> m_item;
    const SItemCommands m_commands;
    const std::int32_t m_destination;
    SItemUseAnswer& m_answer;

    CTextField m_name, m_text;
    CGsSprite m_sprites;
    CSmButtons m_buttons;
    std::optional<Id> m_chosen;
    Asked m_asked = Asked::Nothing;
    std::int32_t m_childAnswer = 0;
    TaskSlot m_child;
    bool m_isReplaced = false;
    bool m_isGuideDue = true;
};

// What stands in it.

HRESULT CTWork_ItemUseQueryDialog::CreateContent() {
    constexpr std::int32_t Height = 150, TextLines = 2;  // longer texts make it higher
    RECT ink;
    TRY(SetText(m_text, GetItemText(*m_item), TextPlacement::Default, ink));
    SetHeight(Height + std::max(m_text.GetLineCount() - TextLines, 0) * LineHeight);
    m_text.SetPosition(60, GetRect().top + 60);
    TRY(CreateItems({}, CheckBox, 0, {}));
    TRY(CreateButtons());
    TRY(ShowName());
    return m_sprites.Allocate(CGsSprite::MaxQuads);
}

HRESULT CTWork_ItemUseQueryDialog::ShowName() {
    const std::u16string name = CanChooseItemCount(*m_item, m_item->count)
                                    ? Format(u"%s  ×%d", m_item->GetShownName(), std::int32_t{m_item->count})
                                    : std::u16string(m_item->GetShownName());
    RECT ink;
    TRY(SetText(m_name, name, TextPlacement::Default, ink));
    TRY(m_name.KeepToOneLine());
    m_name.SetPosition(60, GetRect().top + 30);
    return S_OK;
}

/// In a row around the middle.
HRESULT CTWork_ItemUseQueryDialog::CreateButtons() {
    constexpr std::int32_t Width = 148, Height = 24, Distance = 161, BottomMargin = 10;
    const struct {
        Id id;
        bool exists;
    } buttons[] = {
        {Use, m_commands.canUse}, {Move, m_commands.canMove}, {Leave, true}, {Discard, m_commands.canDiscard}};
    std::vector<Id> shown;
    for (const auto& button : buttons) {
        if (button.exists) {
            shown.push_back(button.id);
        }
    }
    const auto count = static_cast<std::int32_t>(shown.size());
    const std::int32_t y = GetRect().Height() - Height - BottomMargin;
    std::int32_t x = GetRect().Width() / 2 - (Width + Distance * (count - 1)) / 2;
    for (std::size_t n = 0; n < shown.size(); ++n, x += Distance) {
        using namespace GsUIF;
        const Id id = shown[n];
        const bool isDim = m_commands.areDim && id != Leave;
        TRY(m_buttons.Add(GetItems(), {.id = id,
                                       .place = StatusMenuArt::Piece(x, y, Width, Height),
                                       .caption = StatusMenuArt::Items::Commands[id],
                                       .flags = ItemFlag::Selectable | ItemFlag::WalkStopIfFirst,
                                       .links = {.up = ItemLink::Stay,
                                                 .down = ItemLink::Stay,
                                                 .left = shown[(n + shown.size() - 1) % shown.size()],
                                                 .right = shown[(n + 1) % shown.size()]}}));
        m_buttons.SetUsable(id, !isDim);
    }
    UpdateUse();
    return S_OK;
}

/// What would help nobody can't be used.
void CTWork_ItemUseQueryDialog::UpdateUse() {
    if (m_commands.canUse && !m_commands.areDim && !m_commands.isOpenerAsked) {
        m_buttons.SetUsable(Use, m_item->count > 0 && HelpsAnybody(m_menu, *m_item));
    }
}

// The course.

void CTWork_ItemUseQueryDialog::Wait() {
    if (std::exchange(m_isGuideDue, false)) {
        Resume(m_commands.canMove ? Move : Use);
    }
    MayFail(LogHr(Run()));
}

HRESULT CTWork_ItemUseQueryDialog::Run() {
    if (TaskIsActive(m_child) || TaskIsQuitDialogActive()) {
        return S_OK;
    }
    if (m_asked != Asked::Nothing) {
        return TakeChild();
    }
    if (const std::optional<Id> chosen = std::exchange(m_chosen, std::nullopt)) {
        return Begin(*chosen);
    }
    if (!GsUIF::TheUIControl.IsCaptured() && TheInput.IsButtonPushed(Button::Cancel | Button::MouseRight)) {
        m_menu.byMouse = TheInput.IsButtonPushed(Button::MouseRight);
        PlaySystemSe(SystemSe::Cancel);
        End(Command::None);
    }
    return S_OK;
}

HRESULT CTWork_ItemUseQueryDialog::Begin(Id command) {
    GetItems()->Enable(false);
    m_isReplaced = command == Move || command == Discard;
    switch (command) {
        case Use:
            if (m_commands.isOpenerAsked) {
                End(Command::HandOver);
                return S_OK;
            }
            if (m_item->data.kind == ItemKind::ForAll) {
                return UseForAll();
            }
            m_asked = Asked::Target;
            return OpenTargetCharaSelect(m_child, m_menu.task, m_menu, m_item, m_menu.task->GetDrawPriority() + 2);
        case Move:
            return AskCount();
        case Discard:
            return AskDiscard();
        default:
            End(Command::None);
            return S_OK;
    }
}

/// What was asked has been answered.
HRESULT CTWork_ItemUseQueryDialog::TakeChild() {
    const Asked asked = std::exchange(m_asked, Asked::Nothing);
    switch (asked) {
        case Asked::Target:
            if (m_item->count <= 0) {
                End(Command::None);
                return S_OK;
            }
            UpdateUse();
            Resume(Use);
            return ShowName();
        case Asked::Discard:
            m_childAnswer == AnswerYes ? End(Command::Discard) : Resume(Discard);
            return S_OK;
        case Asked::Count:
            m_childAnswer > 0 ? End(Command::Move, m_childAnswer) : Resume(Move);
            return S_OK;
        case Asked::UsedUp:
            if (!ScenarioIsAnyInput()) {
                m_asked = Asked::UsedUp;
                return S_OK;
            }
            End(Command::None);
            return S_OK;
        default:
            return S_OK;
    }
}

HRESULT CTWork_ItemUseQueryDialog::UseForAll() {
    TRY(UseItemOnMembers(m_menu, *m_item));
    if (m_item->count > 0) {
        UpdateUse();
        Resume(Use);
    } else {
        m_asked = Asked::UsedUp;  // the player has time to see it
        MayFail(TheControlGuide.SetEntries({{GuideCancel}}));
    }
    return ShowName();
}

HRESULT CTWork_ItemUseQueryDialog::AskDiscard() {
    m_asked = Asked::Discard;
    m_childAnswer = 0;
    const HRESULT hr =
        QueryDialogEsCreate(m_child, m_menu.task,
                            YesOrCancel({.text = Format(u"是否確定要將「%s」捨棄？", m_item->GetShownName()),
                                         .confirm = Confirm::DiscardItem,
                                         .drawPriority = m_menu.task->GetDrawPriority() + 2}),
                            m_childAnswer, &m_menu.byMouse);
    m_childAnswer = hr == S_FALSE ? AnswerYes : m_childAnswer;
    return hr;
}

HRESULT CTWork_ItemUseQueryDialog::AskCount() {
    const std::uint32_t priority = m_menu.task->GetDrawPriority() + 2;
    const std::int32_t room =
        std::min<std::int32_t>(GetItemInfoCtrl().GetFreeRoom(*m_item, m_destination), m_item->count);
    m_asked = Asked::Count;
    m_childAnswer = room;
    if (room < 1) {
        return MessageDialogEsCreate(m_child, m_menu.task,
                                     {.text = Format(u"無法再將更多的「%s」移動到%s。", m_item->GetShownName(),
                                                     m_destination == BagContainer ? u"背包" : u"倉庫"),
                                      .drawPriority = priority},
                                     &m_menu.byMouse);
    }
    if (!IsCountSelectable(*m_item)) {
        return S_OK;
    }
    const RECT icon = GetItemIcon(*m_item);
    return OpenItemTransfer(m_child, m_menu.task,
                            {.maximum = room,
                             .count = room,
                             .name = m_item->GetShownName(),
                             .icons = &m_menu.resource.GetCommonSheet(),
                             .icon = {icon.left, icon.top},
                             .drawPriority = priority},
                            m_childAnswer, m_menu.byMouse);
}

/// The player can choose again.
void CTWork_ItemUseQueryDialog::Resume(Id focus) {
    m_isReplaced = false;
    GetItems()->Enable(true);
    MayFail(TheControlGuide.SetEntries({{GuideDecide, GuideCancel}}));
    m_buttons.Focus(m_buttons.IsUsable(focus) ? focus : Leave);
    if (m_menu.byMouse) {
        GsUIF::TheUIControl.InvalidateHover();
    }
}

void CTWork_ItemUseQueryDialog::End(Command command, std::int32_t count) {
    m_answer = {command, count};
    Close();
}

void CTWork_ItemUseQueryDialog::OnButton(const GsUIF::SItemNotify& notify) {
    if (m_buttons.OnNotify(notify)) {
        m_menu.byMouse = notify.event == GsUIF::ItemEvent::Clicked;
        PlaySystemSe(SystemSe::Decide);
        m_chosen = static_cast<Id>(notify.item->GetId());
    }
}

void CTWork_ItemUseQueryDialog::DrawContent(std::uint16_t alpha) {
    m_sprites.SetTexture(&m_menu.resource.GetCommon());
    MayFail(m_buttons.Draw(m_sprites, alpha));
    MayFail(m_sprites.FlushTo(TheGraphics));
    MayFail(m_name.Draw(alpha));
    MayFail(m_text.Draw(alpha));
    MayFail(TheControlGuide.Draw());
}

}  // namespace

HRESULT OpenItemUseQueryDialog(TaskSlot& slot, SStatusMenuContext& menu, std::shared_ptr<CItemInfo> item,
                               const SItemCommands& commands, std::int32_t destination, SItemUseAnswer& answer) {
    answer = {};
    return CDialogWindow::Open(
        std::make_unique<CTWork_ItemUseQueryDialog>(menu, std::move(item), commands, destination, answer), slot,
        menu.task, {.draw = menu.task->GetDrawPriority() + 1});
}
