// The map's buttons: a row of the list for each place, and a face at its marker for each event.
#include <algorithm>

#include "FieldMapWork.h"
#include "soundcontrol/StaticSe.h"

using GsUIF::ItemEvent;

namespace {

bool IsFocused(ItemEvent event) {
    return event == ItemEvent::FocusByMouse || event == ItemEvent::FocusByKeys;
}
bool IsDecided(ItemEvent event) {
    return event == ItemEvent::Clicked || event == ItemEvent::Decided;
}

/// How a button looks after what happened to it.
FieldMapLook GetLook(ItemEvent event, FieldMapLook look) {
    if (IsFocused(event) || IsDecided(event)) {
        return FieldMapLook::Focused;
    }
    const bool isLeft = event == ItemEvent::FocusLost || event == ItemEvent::DraggedOff;
    return event == ItemEvent::Pressed ? FieldMapLook::Pressed : isLeft ? FieldMapLook::Calm : look;
}

void SetColor(CTextField& label, FieldMapLook look) {
    constexpr COLORREF Pressed{0xFFCBB6};
    MayFail(label.ChangeStyle(
        {.style = {.color = look == FieldMapLook::Pressed ? Pressed : White}, .mask = TextChange::Color}));
}

}  // namespace

void CTWork_FieldMap::SetInputEnable(bool enable) {
    m_isInputEnabled = enable;
    EnableItems(m_areItemsEnabled);
}

void CTWork_FieldMap::EnableItems(bool enable) {
    m_areItemsEnabled = enable;
    m_root->Enable(enable && m_isInputEnabled);
}

void CTWork_FieldMap::ShowMarkers(std::size_t place, Mode mode, Mode others) {
    for (std::size_t n = 0; n < m_places.size(); ++n) {
        MayFail(m_places[n].marker.SetMode(n == place ? mode : others));
    }
}

/// Marks a place on the map, unless one is open. Focus that moves without the player (IsQuiet) marks nothing.
void CTWork_FieldMap::Highlight(std::optional<std::size_t> place) {
    if (!m_isPlaceOpen && !GsUIF::TheUIControl.IsQuiet()) {
        ShowMarkers(place.value_or(m_places.size()), Mode::Focused, Mode::Normal);
    }
}

/// Where the player was, unless the mouse lies on another place.
void CTWork_FieldMap::FocusList() {
    if (m_byMouse) {
        GsUIF::TheUIControl.InvalidateHover();
    }
    if (!m_places.empty() && !GsUIF::TheUIControl.GetFocusItem()) {
        m_places[m_place].button->SetFocus(false);
    }
}

void CTWork_FieldMap::OnFocusEntry(GsUIF::CItem& /*root*/, GsUIF::SItemFocusEntry& entry) {
    if (!m_isPlaceOpen && !m_places.empty()) {
        entry.target = (entry.backward ? m_places.back() : m_places.front()).button;
    }
}

bool CTWork_FieldMap::OnNotify(GsUIF::CItem& /*root*/, const GsUIF::SItemNotify& notify) {
    const std::uint16_t id = notify.item->GetId();
    for (std::size_t n = 0; n < m_places.size(); ++n) {
        if (CFieldMapPlaceInfoDraw::SIcon* const icon = m_places[n].marker.FindIcon(id)) {
            OnEventButton(n, *icon, notify);
            return false;
        }
    }
    OnPlaceButton(id < FirstPlateButton ? id : id - FirstPlateButton, notify);
    return false;
}

void CTWork_FieldMap::OnPlaceButton(std::size_t number, const GsUIF::SItemNotify& notify) {
    SPlace& place = m_places[number];
    const FieldMapLook look = GetLook(notify.event, place.look);
    if (look != std::exchange(place.look, look)) {
        SetColor(place.largeLabel, look);
    }
    if (IsFocused(notify.event)) {
        PlayFocusSe();
        Highlight(number);
    } else if (notify.event == ItemEvent::FocusLost) {
        Highlight(std::nullopt);
    } else if (IsDecided(notify.event)) {
        m_byMouse = notify.event == ItemEvent::Clicked;
        OpenPlace(number);
    }
}

/// A face can also be chosen on the map, without opening its place.
void CTWork_FieldMap::OnEventButton(std::size_t number, CFieldMapPlaceInfoDraw::SIcon& icon,
                                    const GsUIF::SItemNotify& notify) {
    icon.look = GetLook(notify.event, icon.look);
    if (IsFocused(notify.event)) {
        constexpr float Bright = 0.5f;
        PlayFocusSe();
        Highlight(number);
        m_iconBlink.SetPhase(Bright);
    } else if (notify.event == ItemEvent::FocusLost) {
        Highlight(std::nullopt);
    } else if (IsDecided(notify.event)) {
        m_byMouse = notify.event == ItemEvent::Clicked;
        PlaySystemSe(SystemSe::Decide);
        m_place = number;
        m_event = &icon.event;
        EnableItems(false);
        SetState(State::FadeOut);
    }
}

void CTWork_FieldMap::OpenPlace(std::size_t number) {
    PlaySystemSe(SystemSe::Decide);
    m_place = number;
    m_isPlaceOpen = true;
    EnableItems(false);
    ShowMarkers(number, Mode::Expanded, Mode::Hidden);
    for (SPlace& place : m_places) {
        place.marker.EnableIcons(&place == &m_places[number]);
        place.button->Enable(false);
        place.plate->Enable(false);
    }
    SetState(State::SlideListOut);
}

void CTWork_FieldMap::ClosePlace() {
    PlaySystemSe(SystemSe::Cancel);
    m_isPlaceOpen = false;
    EnableItems(false);
    ShowMarkers(m_place, Mode::Focused, Mode::Normal);
    for (SPlace& place : m_places) {
        place.marker.EnableIcons(true);
        place.button->Enable(true);
        place.plate->Enable(true);
    }
    m_places[m_place].button->SetFocus(false);
    SetState(State::SlideListIn);
}
