#include <algorithm>

#include "MainWindow.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "soundcontrol/StaticSe.h"
#include "tasksystem/TaskUtility.h"
#include "windowcontrol/DialogWindow.h"
#include "windowcontrol/Dialogs.h"

namespace {

constexpr std::uint32_t AnimationTime = 100;  // ms
constexpr std::size_t MaxButtons = std::tuple_size_v<decltype(SQueryDialogParam::labels)>;
constexpr std::array<std::u16string_view, MaxButtons> DefaultLabels{u"是", u"否", u"取消", u"重試"};
constexpr std::uint16_t CheckBoxId = MaxButtons;

constexpr std::int32_t ButtonHeight = 38;  // with one line
constexpr std::int32_t ButtonDistance = 10;
constexpr std::int32_t LabelMargins = 40;  // left and right together
constexpr std::int32_t LabelTop = 8;
constexpr std::int32_t BottomMargin = 8;
constexpr std::int32_t CheckBoxDistance = 4;

constexpr COLORREF PressedLabel{0xFFCBB6};

using GsUIF::ButtonLook;

class CTWork_QueryDialog final : public CDialogWindow {
public:
    CTWork_QueryDialog(const SQueryDialogParam& query, std::int32_t& answer, bool* byMouse);

    bool IsAnswered() const { return m_isAnswered; }

private:
    struct SButton {
        CTextField label;
        RECT ink;
        ButtonLook look = ButtonLook::Normal;
    };

    HRESULT CreateContent() override;
    HRESULT CreateButtons(SIZE size);
    void Wait() override;
    void OnClosing() override;
    void OnButton(const GsUIF::SItemNotify& notify) override;
    void DrawContent(std::uint16_t alpha) override;
    void DrawButton(std::uint16_t id, std::uint16_t alpha);

    std::uint16_t GetCount() const { return static_cast<std::uint16_t>(m_query.buttonCount); }
    void SetLook(SButton& button, ButtonLook look);
    void Answer(std::int32_t answer, bool byMouse);

    SQueryDialogParam m_query;  ///< Its texts were only lent: use the copies below.
    const std::u16string m_message;
    std::array<std::u16string, MaxButtons> m_labels;
    std::int32_t& m_answer;
    bool* const m_byMouse;
    const POINT m_cursorReturn;
    bool m_isMouseUsed;
    bool m_isAnswered = false;

    CTextField m_text;
    std::array<SButton, MaxButtons> m_buttons;
    CPolyWindow m_buttonFrame;
};

CTWork_QueryDialog::CTWork_QueryDialog(const SQueryDialogParam& query, std::int32_t& answer, bool* byMouse)
    : CDialogWindow({.animationTime = AnimationTime,
                     .confirm = query.confirm,
                     .silent = query.silent,
                     .keepsFocus = true,
                     .owner = query.owner}),
      m_query(query),
      m_message(query.text),
      m_answer(answer),
      m_byMouse(byMouse),
      m_cursorReturn(query.cursorReturn.value_or(TheInput.GetMousePos())),
      m_isMouseUsed(byMouse && *byMouse) {
    for (std::size_t n = 0; n < MaxButtons; ++n) {
        m_labels[n] = query.labels[n].empty() ? DefaultLabels[n] : query.labels[n];
    }
    m_query.defaultButton = query.defaultButton <= query.buttonCount ? query.defaultButton : 0;
}

// Building it.

HRESULT CTWork_QueryDialog::CreateContent() {
    constexpr std::int32_t HeightWithoutMessage = 106;
    RECT ink;
    TRY(SetText(m_text, m_message, TextPlacement::Centre | TextPlacement::Bottom, ink));
    const std::int32_t labelRoom = TextWidth / GetCount() - ButtonDistance - LabelMargins;
    SIZE size{0, ButtonHeight};
    for (std::size_t n = 0; n < m_query.buttonCount; ++n) {
        SButton& button = m_buttons[n];
        TRY(SetText(button.label, m_labels[n], TextPlacement::Default, button.ink, labelRoom));
        size.cx = std::max(size.cx, button.ink.Width() + LabelMargins);
        size.cy = std::max(size.cy, ButtonHeight + (button.label.GetLineCount() - 1) * LineHeight);
    }
    const std::int32_t checkBox = HasCheckBox() ? DialogCheckBoxSize.cy + CheckBoxDistance : 0;
    SetHeight(ink.bottom + HeightWithoutMessage + size.cy - ButtonHeight + checkBox);
    m_text.SetPosition(TextLeft, GetRect().top + TextTop);
    return CreateButtons(size);
}

/// Left and right go round the buttons; up and down lead to the check box above them.
HRESULT CTWork_QueryDialog::CreateButtons(SIZE size) {
    using namespace GsUIF;
    const std::uint32_t last = m_query.buttonCount - 1;
    const std::uint32_t standard = m_query.defaultButton > 0 ? m_query.defaultButton - 1 : last;
    const std::int32_t y = GetRect().Height() - size.cy - BottomMargin;
    TRY(CreateItems({ItemLink::Previous, ItemLink::Next, ItemLink::Previous, ItemLink::Next}, CheckBoxId,
                    y - DialogCheckBoxSize.cy - CheckBoxDistance, {standard, standard, 0, last}));

    TRY(m_buttonFrame.SetSkin(DialogButtonSkin()));
    m_buttonFrame.SetSize(size);
    std::int32_t x = (GetRect().Width() + 1) / 2 - GetCount() * (size.cx + ButtonDistance) / 2;
    for (std::uint16_t id = 0; id < GetCount(); ++id) {
        TRY(TheUIControl.CreateButton(GetItems(), {.id = id,
                                                   .flags = ItemFlag::Selectable | ItemFlag::WalkStopIfFirst,
                                                   .x = x,
                                                   .y = y,
                                                   .width = size.cx,
                                                   .height = size.cy,
                                                   .links = {.up = CheckBoxId,
                                                             .down = CheckBoxId,
                                                             .left = (id + last) % m_query.buttonCount,
                                                             .right = (id + 1) % m_query.buttonCount},
                                                   .ownerLayer = m_query.owner != 0}));
        x += size.cx + ButtonDistance;
    }
    if (m_query.defaultButton > 0) {
        GsUIF::CItem* const button = GetItem(static_cast<std::uint16_t>(standard));
        CursorGlideToRect(button);
        button->SetFocus(false);
    } else {
        CursorGlideStart(GetRect().left + GetRect().Width() / 2, GetRect().top + GetRect().Height() / 2);
    }
    return S_OK;
}

// The player's answer.

void CTWork_QueryDialog::Wait() {
    const bool isDeaf = TaskIsQuitDialogActive() && !m_query.owner;
    if (isDeaf || !m_query.canCancel || GsUIF::TheUIControl.IsCaptured() ||
        !TheInput.IsButtonPushed(Button::Cancel | Button::MouseRight)) {
        return;
    }
    PlaySystemSe(SystemSe::Cancel);
    Answer(0, TheInput.IsButtonPushed(Button::MouseRight));
}

void CTWork_QueryDialog::OnButton(const GsUIF::SItemNotify& notify) {
    SButton& button = m_buttons.at(notify.item->GetId());
    const bool isClick = notify.event == GsUIF::ItemEvent::Clicked;
    if (isClick || notify.event == GsUIF::ItemEvent::Decided) {
        PlaySystemSe(SystemSe::Decide);
        Answer(notify.item->GetId() + 1, isClick);
        SetLook(button, ButtonLook::Pressed);  // until the dialog has gone
    } else if (const std::optional<ButtonLook> look = GsUIF::ButtonLookAfter(notify.event); look && !m_isAnswered) {
        SetLook(button, *look);
    }
}

void CTWork_QueryDialog::SetLook(SButton& button, ButtonLook look) {
    button.look = look;
    MayFail(button.label.ChangeStyle(
        {.style = {.color = look == ButtonLook::Pressed ? PressedLabel : White}, .mask = TextChange::Color}));
}

void CTWork_QueryDialog::Answer(std::int32_t answer, bool byMouse) {
    m_answer = answer;
    m_isMouseUsed = byMouse;
    if (m_byMouse) {
        *m_byMouse = byMouse;
    }
    m_isAnswered = true;
    Close();
}

void CTWork_QueryDialog::OnClosing() {
    if (m_isMouseUsed) {
        CursorGlideStart(m_cursorReturn.x, m_cursorReturn.y);
    }
}

// Drawing.

void CTWork_QueryDialog::DrawContent(std::uint16_t alpha) {
    MayFail(m_text.Draw(alpha));
    for (std::uint16_t id = 0; id < GetCount(); ++id) {
        DrawButton(id, alpha);
    }
}

void CTWork_QueryDialog::DrawButton(std::uint16_t id, std::uint16_t alpha) {
    SButton& button = m_buttons.at(id);
    const RECT rect = GetItem(id)->GetScreenRect();
    m_buttonFrame.SetAlpha(static_cast<std::uint8_t>(alpha));
    m_buttonFrame.SetPosition({rect.left, rect.top});
    MayFail(m_buttonFrame.SetCell(static_cast<std::uint32_t>(button.look)));
    MayFail(m_buttonFrame.Draw(TheGraphics));
    button.label.SetPosition(rect.left + (rect.Width() - button.ink.Width()) / 2, rect.top + LabelTop);
    MayFail(button.label.Draw(alpha));
}

/// S_OK when the dialog is to be shown.
HRESULT Check(const SQueryDialogParam& query) {
    if (query.buttonCount < 1 || query.buttonCount > MaxButtons) {
        return LogFail(E_INVALIDARG);
    }
    return TheSystemInf.IsConfirmEnabled(query.confirm) ? S_OK : S_FALSE;
}

}  // namespace

SQueryDialogParam YesOrCancel(SQueryDialogParam query) {
    if (query.labels[1].empty()) {
        query.labels[1] = u"取消";
    }
    if (query.defaultButton == 0) {
        query.defaultButton = CancelButton;
    }
    query.canCancel = true;
    return query;
}

HRESULT QueryDialogEsCreate(TaskSlot& slot, CTaskInfo* parent, const SQueryDialogParam& query, std::int32_t& answer,
                            bool* byMouse) {
    const HRESULT hr = Check(query);
    return hr != S_OK ? hr
                      : CDialogWindow::Open(std::make_unique<CTWork_QueryDialog>(query, answer, byMouse), slot, parent,
                                            {query.movePriority, query.drawPriority});
}

HRESULT QueryDialogInterCreate(const SQueryDialogParam& query, std::int32_t& answer, bool* byMouse) {
    if (const HRESULT hr = Check(query); hr != S_OK) {
        return hr;
    }
    LogPrint(Here(), LogType::Information, u"question : %s", query.text);
    return CDialogWindow::OpenModal(std::make_unique<CTWork_QueryDialog>(query, answer, byMouse));
}

bool QueryDialogIsAnswered(const CTaskInfo* dialog) {
    CTWork_QueryDialog* work = nullptr;
    return dialog && Succeeded(GetWork(dialog, work)) && work->IsAnswered();
}
