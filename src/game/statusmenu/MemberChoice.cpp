#include "MemberChoice.h"

#include <algorithm>

#include "soundcontrol/StaticSe.h"

using GsUIF::ItemEvent;

HRESULT CMemberChoice::Open(const StatusMenuMembers& members, std::size_t focus, bool& byMouse, MemberTest canChoose) {
    using namespace GsUIF;
    constexpr std::uint16_t RootId = 2001;
    constexpr SIZE Size = CCharaInfoWindow::Size;
    m_byMouse = &byMouse;
    TRY(TheUIControl.CreateItem(m_root, nullptr, {.id = RootId, .flags = ItemFlag::KeepsFocus, .width = 2 * Size.cx},
                                *this));
    for (std::uint16_t place = 0; place < members.size(); ++place) {
        const POINT corner = CCharaInfoWindow::GetCorner(place);
        const std::uint32_t other = place ^ 2u;  // of the same column
        TRY(TheUIControl.CreateButton(
            m_root.Get(),
            {.id = place,
             .flags = ItemFlag::Selectable | ItemFlag::WalkStopIfFirst |
                      (canChoose(members[place].character) ? 0 : ItemFlag::Disabled),
             .x = corner.x,
             .y = corner.y,
             .width = Size.cx,
             .height = Size.cy,
             .links = {.up = other, .down = other, .left = ItemLink::Previous, .right = ItemLink::Next}}));
    }
    if (byMouse) {
        TheUIControl.InvalidateHover();
    }
    if (!canChoose(members[focus].character)) {
        focus = static_cast<std::size_t>(std::ranges::find_if(members, canChoose, &SStatusMenuMember::character) -
                                         members.begin());
    }
    if (CItem* const button = m_root->GetChildAt(focus)) {
        button->SetFocus(false);
    }
    return S_OK;
}

void CMemberChoice::Close() {
    m_root.Reset();
    m_pointed.reset();
    m_choice.reset();
}

bool CMemberChoice::OnNotify(GsUIF::CItem& /*root*/, const GsUIF::SItemNotify& notify) {
    switch (notify.event) {
        case ItemEvent::FocusByMouse:
        case ItemEvent::FocusByKeys:
            m_pointed = notify.item->GetId();
            PlayFocusSe();
            break;
        case ItemEvent::FocusLost:
            m_pointed.reset();
            break;
        case ItemEvent::Clicked:
        case ItemEvent::Decided:
            *m_byMouse = notify.event == ItemEvent::Clicked;
            m_choice = notify.item->GetId();
            PlaySystemSe(SystemSe::Decide);
            break;
        default:
            break;
    }
    return false;
}
