#include "dialogs/Dialog.h"

#include <algorithm>
#include <utility>

#include "dialogs/MessageBox.h"

DialogControl::DialogControl(Dialog& owner, const DialogPart& part)
    : m_owner(owner), m_part(part), m_text(part.text), m_visible(!part.hidden), m_enabled(!part.disabled) {}

void DialogControl::Notify(DialogChange change) {
    if (DialogFace* const face = m_owner.Top().m_face.get()) {
        face->Refresh(*this, change);
    }
}

void DialogControl::SetText(std::u16string_view text) {
    m_text = text;
    Notify(DialogChange::Value);
    if (GetKind() == PartKind::Edit || GetKind() == PartKind::KeyField) {
        m_owner.m_handler.OnText(*this);
    }
}

void DialogControl::SetTextLimit(std::int32_t characters) {
    m_textLimit = characters;
    Notify(DialogChange::Look);
}

void DialogControl::Show(bool visible) {
    m_visible = visible;
    Notify(DialogChange::Look);
}

void DialogControl::Enable(bool enabled) {
    m_enabled = enabled;
    Notify(DialogChange::Look);
}

void DialogControl::SetFocus() {
    m_owner.m_focus = this;
    Notify(DialogChange::Focus);
}

bool DialogControl::HasFocus() const {
    return m_owner.m_focus == this && m_owner.IsActive();
}

void DialogControl::Check(bool checked) {
    if (checked && GetKind() == PartKind::Radio) {
        m_owner.CheckOnly(*this);
        return;
    }
    m_checked = checked;
    Notify(DialogChange::Value);
}

void DialogControl::SetRange(std::int32_t end, std::int32_t pageStep) {
    m_end = end;
    m_pageStep = pageStep;
    Notify(DialogChange::Look);
    SetPosition(m_position);
}

void DialogControl::SetPosition(std::int32_t position) {
    m_position = std::clamp(position, 0, m_end);
    Notify(DialogChange::Value);
}

void DialogControl::SetLiveRange(std::int32_t from, std::int32_t to) {
    if (from != m_liveFrom || to != m_liveTo) {
        m_liveFrom = from;
        m_liveTo = to;
        Notify(DialogChange::Value);
    }
}

void DialogControl::SetEntries(std::vector<std::u16string> entries) {
    m_entries = std::move(entries);
    m_selected = -1;
    Notify(DialogChange::Entries);
}

void DialogControl::SetRows(Rows rows) {
    m_rows = std::move(rows);
    m_selected = m_selected < Count() ? m_selected : -1;
    Notify(DialogChange::Entries);
}

void DialogControl::SetTree(std::vector<DialogTreeEntry> tree) {
    m_tree = std::move(tree);
    m_selected = -1;
    Notify(DialogChange::Entries);
}

std::int32_t DialogControl::Count() const {
    const std::size_t count = GetKind() == PartKind::Tree   ? m_tree.size()
                              : GetKind() == PartKind::List ? m_rows.size()
                                                            : m_entries.size();
    return static_cast<std::int32_t>(count);
}

bool DialogControl::Select(std::int32_t index) {
    index = index >= 0 && index < Count() ? index : -1;
    if (GetKind() == PartKind::Tree && index != m_selected && !m_owner.m_handler.OnSelecting(*this, index)) {
        Notify(DialogChange::Value);  // puts back what the player's click already shows
        return false;
    }
    m_selected = index;
    Notify(DialogChange::Value);
    if (GetKind() != PartKind::Combo) {
        m_owner.m_handler.OnSelect(*this);
    }
    return true;
}

void DialogControl::ShowPage(Dialog* page) {
    if (m_page != nullptr) {
        Notify(DialogChange::PageLeaves);
        m_page->m_area = nullptr;
    }
    m_page = page;
    if (m_page != nullptr) {
        m_page->m_area = this;
        Notify(DialogChange::PageComes);
    }
}

void DialogControl::SetColor(COLORREF color) {
    m_color = color;
    Notify(DialogChange::Value);
}

void DialogControl::SetPicture(DialogPicture picture) {
    m_picture = std::move(picture);
    Notify(DialogChange::Value);
}

Dialog::Dialog(const DialogTemplate& source, DialogHandler& handler)
    : m_template(source), m_handler(handler), m_title(source.title) {
    AddControls(source.content);
}

Dialog::~Dialog() {
    Close();
}

void Dialog::AddControls(const DialogPart& part) {
    if (part.id != 0) {
        m_controls.try_emplace(part.id, *this, part);
    }
    for (const DialogPart& inner : part.parts) {
        AddControls(inner);
    }
}

Dialog& Dialog::Top() {
    return m_area != nullptr ? m_area->GetOwner().Top() : *this;
}

Dialog* Dialog::GetPage() const {
    const auto found =
        std::ranges::find_if(m_controls, [](const auto& entry) { return entry.second.m_page != nullptr; });
    return found != m_controls.end() ? found->second.m_page : nullptr;
}

void Dialog::SetTitle(std::u16string_view title) {
    m_title = title;
    if (m_face) {
        m_face->SetTitle(m_title);
    }
}

bool Dialog::IsActive() const {
    return m_area != nullptr ? m_area->GetOwner().IsActive() : m_open && (!m_face || m_face->IsActive());
}

std::optional<POINT> Dialog::GetCentre() const {
    return m_face ? std::optional(m_face->GetCentre()) : std::nullopt;
}

void Dialog::Show(bool visible) {
    if (m_face) {
        m_face->Show(visible);
    }
}

void Dialog::StartTimer(std::int32_t timer, std::uint32_t milliseconds) {
    const std::uint32_t interval = std::max(milliseconds, 1u);
    m_timers.insert_or_assign(timer, Timer{interval, interval});
}

void Dialog::Open() {
    m_result.reset();
    m_open = true;
    m_handler.OnInit(*this);
}

void Dialog::End(std::int32_t result) {
    if (m_open && !m_result) {
        m_result = result;
        if (m_face) {
            m_face->OnEnd();
        }
    }
}

void Dialog::Close() {
    if (!std::exchange(m_open, false)) {
        return;
    }
    m_handler.OnDestroy(*this);
    m_timers.clear();
    m_face.reset();
}

void Dialog::CloseIfNobodyWaits() {
    if (m_closesItself && m_result) {
        Close();
    }
}

/// After something that the player did. A dialog on the screen is closed by its face, which still needs it here.
void Dialog::Settle() {
    if (Dialog& top = Top(); !top.m_face) {
        top.CloseIfNobodyWaits();
    }
}

DialogControl* Dialog::Usable(std::int32_t id) {
    const auto found = m_controls.find(id);
    const bool usable = found != m_controls.end() && found->second.m_visible && found->second.m_enabled;
    return usable ? &found->second : nullptr;
}

void Dialog::CheckOnly(DialogControl& radio) {
    for (auto& [id, control] : m_controls) {
        if (control.GetKind() == PartKind::Radio && control.m_part.group == radio.m_part.group) {
            control.m_checked = &control == &radio;
        }
    }
    radio.Notify(DialogChange::Value);
}

bool Dialog::Click(std::int32_t id) {
    DialogControl* const control = Usable(id);
    if (control == nullptr) {
        return false;
    }
    if (control->GetKind() == PartKind::Check) {
        control->Check(!control->m_checked);
    } else if (control->GetKind() == PartKind::Radio) {
        control->Check(true);
    }
    if (id == IDOK || id == IDCANCEL) {
        m_handler.OnCommand(*this, id);
    } else {
        m_handler.OnClick(*control);
    }
    Settle();
    return true;
}

bool Dialog::Command(std::int32_t id) {
    if (id == IDOK && Has(id) && Usable(id) == nullptr) {
        return false;
    }
    m_handler.OnCommand(*this, id);
    Settle();
    return true;
}

bool Dialog::Scroll(std::int32_t id, std::int32_t position) {
    DialogControl* const control = Usable(id);
    if (control != nullptr) {
        control->SetPosition(position);
        m_handler.OnScroll(*control);
        Settle();
    }
    return control != nullptr;
}

bool Dialog::Choose(std::int32_t id, std::int32_t index) {
    DialogControl* const control = Usable(id);
    if (control == nullptr || !control->Select(index)) {
        return false;
    }
    if (control->GetKind() == PartKind::Combo) {
        m_handler.OnSelect(*control);
    }
    Settle();
    return true;
}

bool Dialog::Type(std::int32_t id, std::u16string_view text) {
    DialogControl* const control = Usable(id);
    if (control != nullptr) {
        control->m_text = text;
        m_handler.OnText(*control);
    }
    return control != nullptr;
}

bool Dialog::Press(std::int32_t id, const DialogKey& key) {
    DialogControl* const control = Usable(id);
    if (control != nullptr) {
        m_handler.OnKey(*control, key);
    }
    return control != nullptr;
}

bool Dialog::ClickCell(std::int32_t id, const DialogListClick& click) {
    DialogControl* const control = Usable(id);
    if (control != nullptr) {
        m_handler.OnListClick(*control, click);
    }
    return control != nullptr;
}

bool Dialog::DoubleClick(std::int32_t id, std::int32_t row) {
    DialogControl* const control = Usable(id);
    if (control != nullptr) {
        m_handler.OnListDoubleClick(*control, row);
    }
    return control != nullptr;
}

void Dialog::Hover(std::int32_t id, bool inside) {
    if (const auto found = m_controls.find(id); found != m_controls.end()) {
        m_handler.OnHover(found->second, inside);
    }
}

void Dialog::MoveFocus(DialogControl* control) {
    m_focus = control != nullptr && &control->m_owner == this ? control : nullptr;
    if (Dialog* const page = GetPage()) {
        page->MoveFocus(control);
    }
}

void Dialog::Advance(std::uint32_t milliseconds) {
    std::vector<std::int32_t> due;
    for (auto& [id, timer] : m_timers) {
        std::uint32_t rest = milliseconds;
        for (; timer.left <= rest; timer.left = timer.interval) {
            rest -= timer.left;
            due.push_back(id);
        }
        timer.left -= rest;
    }
    for (const std::int32_t timer : due) {
        if (m_timers.contains(timer)) {
            m_handler.OnTimer(*this, timer);
        }
    }
    if (Dialog* const page = GetPage()) {
        page->Advance(milliseconds);
    }
    Settle();
}
