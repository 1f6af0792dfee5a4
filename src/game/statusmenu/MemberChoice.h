// The choice of a member: the panels are its buttons.
#pragma once

#include <optional>

#include "CharaInfoWindow.h"
#include "userinterface/UIFControl.h"

/// Whether a member can be chosen. `character` is null for an empty place.
using MemberTest = bool (*)(const CCharInfo* character);
inline bool IsSomebody(const CCharInfo* character) {
    return character != nullptr;
}

class CMemberChoice final : public GsUIF::IItemHandler {
public:
    /// With keys, `focus` has the focus at first if it can be chosen.
    HRESULT Open(const StatusMenuMembers& members, std::size_t focus, bool& byMouse, MemberTest canChoose = IsSomebody);
    void Close();
    /// The place that has the focus.
    std::optional<std::size_t> GetPointed() const { return m_pointed; }
    /// Returns each choice once.
    std::optional<std::size_t> TakeChoice() { return std::exchange(m_choice, std::nullopt); }

    bool OnNotify(GsUIF::CItem& root, const GsUIF::SItemNotify& notify) override;

private:
    bool* m_byMouse = nullptr;
    std::optional<std::size_t> m_pointed, m_choice;
    GsUIF::CItemOwner m_root;
};
