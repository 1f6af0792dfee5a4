// The strip of buttons at the right of the status menu, with the title of the page beside it.
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "directgraphics/GsSprite.h"
#include "userinterface/ButtonLook.h"
#include "userinterface/UIFControl.h"
#include "windowcontrol/GcWindowMotion.h"

/// In the order of their labels.
enum class SideMenuEntry : std::uint8_t {
    Items,
    Status,
    Skills,
    Abilities,
    Equipment,
    PartyOrder,
    Quests,
    System,  ///< Leads to those below.
    Save,
    Load,
    WindowMode,
    Settings,
    ReturnToTitle,
    Quit
};
enum class SideMenuTitle : std::uint8_t {
    None,
    Entries,
    Status,
    Items,
    PartyOrder,
    Skills,
    Abilities,
    NewSkills,
    Quests
};

class CSideMenu final : public GsUIF::IItemHandler {
public:
    struct SButton {
        SideMenuEntry entry;
        std::int32_t y;
        bool isDisabled = false;  ///< It can have the focus, but can't be chosen.
    };

    /// `byMouse` says whether the player uses the mouse, and receives how he chose. It must outlive the menu.
    HRESULT Create(const CVTexture& common, bool& byMouse);
    /// What there was slides away, and the new buttons come; they wait for Enable.
    void SetItems(SideMenuTitle title, std::vector<SButton> buttons = {});
    bool IsMoving() const { return m_motion.IsMoving(); }
    /// The player can choose. With keys this entry has the focus at first.
    void Enable(SideMenuEntry focus);
    void Disable() { m_root->Enable(false); }
    /// Returns each choice once.
    std::optional<SideMenuEntry> TakeChoice() { return std::exchange(m_choice, std::nullopt); }

    HRESULT Update(std::uint32_t elapsed);
    HRESULT Draw();

    bool OnNotify(GsUIF::CItem& root, const GsUIF::SItemNotify& notify) override;

private:
    struct SShownButton : SButton {
        GsUIF::ButtonLook look = GsUIF::ButtonLook::Normal;
    };

    HRESULT ShowNext();
    HRESULT DrawButtons(std::int32_t left);
    HRESULT DrawPlayTime(std::int32_t left);
    HRESULT DrawMoney(std::int32_t left);
    HRESULT DrawTitle();

    const CVTexture* m_common = nullptr;
    bool* m_byMouse = nullptr;
    CGsSprite m_sprites;
    CGcWindowMotion m_motion;  ///< How far panel and title still are to the right.
    SideMenuTitle m_title = SideMenuTitle::None;
    std::vector<SShownButton> m_buttons;
    SideMenuTitle m_nextTitle = SideMenuTitle::None;
    std::vector<SButton> m_nextButtons;
    bool m_hasNext = false;
    std::optional<SideMenuEntry> m_choice;
    GsUIF::CItemOwner m_root;  ///< Last, so that it is destroyed first: its buttons still call OnNotify then.
};
