// The page on which heroines learn: their ability tree, and what each ability brings.
#pragma once

#include <deque>

#include "AbilityDetails.h"
#include "AbilityTreeUI.h"
#include "StatusMenuPage.h"
#include "userinterface/ButtonLook.h"

class CSkillInfo;

class CAbilityWindow final : public IStatusMenuPage, public GsUIF::IItemHandler {
public:
    explicit CAbilityWindow(SStatusMenuContext& menu) : m_menu(menu) {}

    /// Marks the abilities that a random skill is made of. Before the page opens.
    void SetHighlightSource(const CSkillInfo& skill);

    /// For a member with a tree.
    HRESULT Open(std::size_t member) override;
    void Close() override;
    HRESULT HandleInput(StatusMenuPageEnd& end) override;
    HRESULT Update(std::uint32_t elapsed) override;
    HRESULT Draw() override;

    bool OnNotify(GsUIF::CItem& items, const GsUIF::SItemNotify& notify) override;
    void OnNavigate(GsUIF::CItem& items, GsUIF::SItemNavigation& navigation) override;
    void OnFocusEntry(GsUIF::CItem& items, GsUIF::SItemFocusEntry& entry) override;

private:
    enum Arrow : std::uint16_t { Previous, Next, Tree };

    HRESULT CreateItems();
    HRESULT SelectMember(std::size_t member);
    HRESULT Turn(Arrow arrow);
    HRESULT ShowFocus();
    GsUIF::CItem* FindFirst() const;
    /// With the mouse the focus then goes to what lies below the pointer.
    void Focus(GsUIF::CItem* node);

    // One dialog after the other.
    HRESULT Decide(std::size_t node);
    HRESULT Raise();
    HRESULT RunDialogs(bool& isBusy);
    HRESULT HandleKeys(StatusMenuPageEnd& end);

    HRESULT DrawHeader();
    CCharInfo& GetCharacter() const { return *m_menu.members[m_member].character; }

    SStatusMenuContext& m_menu;
    std::size_t m_member = 0;
    std::set<std::u16string> m_marked;
    CAbilityNodes m_nodes;
    bool m_isLarge = true;
    bool m_isClosing = false;
    std::array<GsUIF::ButtonLook, 2> m_arrows{};

    std::optional<std::size_t> m_asked;   ///< The node that may rise.
    std::optional<std::size_t> m_return;  ///< The node that gets the focus back after all dialogs.
    std::int32_t m_answer = 0;
    struct SMessage {
        std::u16string text;
        bool silent = false;  ///< Something else is heard.
    };
    std::deque<SMessage> m_messages;
    TaskSlot m_dialog;

    CGsSprite m_sprites;
    CSmBaseWindow m_window;
    CAbilityDetails m_details;
    std::optional<std::size_t> m_shown;  ///< The node that the details are about.
    bool m_isStale = false;              ///< The details are out of date.
    GsUIF::CItemOwner m_items;
    CAbilityTreeUI m_tree;
};
