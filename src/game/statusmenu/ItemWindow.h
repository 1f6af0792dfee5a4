// The page with the party's items: those of the bag, or of the storage, in tabs. The player reads about them, uses,
// moves and discards them.
#pragma once

#include <array>
#include <set>

#include "ItemRows.h"
#include "SmButtons.h"
#include "StatusMenuItemListUI.h"
#include "StatusMenuItemUseQueryDialog.h"
#include "StatusMenuPage.h"
#include "StatusMenuWindow.h"
#include "animationcontrol/CircularBlinkMotion.h"
#include "textcontrol/TextField.h"
#include "windowcontrol/ControlGuide.h"

class CItemWindow final : public IStatusMenuPage, private GsUIF::IItemHandler, private ISmListOwner {
public:
    explicit CItemWindow(SStatusMenuContext& menu);
    ~CItemWindow() override;

    HRESULT Open(std::size_t member) override;
    void Close() override;
    HRESULT HandleInput(StatusMenuPageEnd& end) override;
    HRESULT Update(std::uint32_t elapsed) override;
    HRESULT Draw() override;

private:
    static constexpr RECT BottomArea{0, 486, 782, 600};

    /// What the page waits for. Everything but Player is a dialog, or an animation.
    enum class Step : std::uint8_t { Opening, Player, Message, Details, Command, DiscardChecked, Leaving };
    struct SBadge {
        std::int32_t heroine = -1;  ///< -1: this place has no badge.
        bool canWear = false;
        std::int32_t worn = 0;
    };

    // Setting it up.
    HRESULT CreateButtons();
    HRESULT CreateText();
    void BuildList();
    void UpdateCount();
    std::int32_t GetContainer() const { return m_isStorage ? StorageContainer : BagContainer; }
    std::int32_t GetOtherContainer() const { return m_isStorage ? BagContainer : StorageContainer; }
    bool IsStorageMode() const { return (m_menu.flags & StatusMenuFlag::StoragePage) != 0; }

    // The player.
    HRESULT HandlePlayer(StatusMenuPageEnd& end);
    HRESULT GoBack(StatusMenuPageEnd& end);
    HRESULT TakeRow(std::size_t row);
    HRESULT TakeButton(std::uint16_t id);
    void TakeTab(ItemTab tab);
    void SwitchContainer();
    void UpdateDetailsIcon();
    bool HasDetails(std::optional<std::size_t> row) const;
    void FocusFirst();
    /// While a dialog is open the focus waits.
    void Pause(Step step);
    void Resume();
    void ShowGuide();

    // Stacks.
    bool IsUselessInBattle(const CItemInfo& item) const;
    HRESULT OpenCommands(std::size_t row);
    HRESULT TakeCommand(StatusMenuPageEnd& end);
    HRESULT OpenDetails(std::size_t row);
    /// Deletes empty stacks, after it has taken them out of the list and of whatever else points at them.
    void CleanUp();

    // Discarding many.
    void SetDiscardMode(bool on);
    void CheckAll(bool check);
    HRESULT AskDiscard();
    void DiscardChecked();

    bool IsOverflowing() const;
    std::u16string GetCapacityText() const;
    HRESULT ShowMessage(std::u16string_view text);

    bool OnNotify(GsUIF::CItem& items, const GsUIF::SItemNotify& notify) override;
    std::u16string GetRowName(std::size_t row) const override;
    COLORREF GetRowColor(std::size_t row, SmRowLook look) const override;
    /// For the sign that leads to the details, and the count.
    std::int32_t GetRoomBehindName(std::size_t /*row*/) const override { return 66; }
    void OnRowFocused(std::optional<std::size_t> row) override;
    void OnRowDecided(std::size_t row) override { m_decided = row; }
    HRESULT DrawRow(CGsSprite& sprites, std::size_t row, POINT at) override;

    HRESULT DrawContent();
    HRESULT DrawChecked();
    HRESULT DrawCounter();
    HRESULT DrawBadges();
    HRESULT DrawLines();

    SStatusMenuContext& m_menu;
    Step m_step = Step::Opening;
    bool m_isVisible = false;
    bool m_isStorage = false;  ///< Which container it shows.
    ItemTab m_tab = ItemTab::All;
    bool m_isDiscarding = false;
    std::vector<SItemRow> m_rows;
    std::set<std::shared_ptr<CItemInfo>> m_checked;
    int m_used = 0, m_capacity = 0;  ///< Stacks of the container.

    TaskSlot m_dialog;
    std::int32_t m_answer = 0;
    SItemUseAnswer m_command;
    std::shared_ptr<CItemInfo> m_commanded;
    bool m_isUsedByOpener = false;

    std::optional<std::size_t> m_decided;  ///< The row that the player has just chosen.
    std::optional<std::uint16_t> m_decidedButton;
    bool m_isDetailsLit = false;
    const SControlGuideEntry* m_guide = nullptr;  ///< The hints that are shown.
    std::array<SBadge, 4> m_badges;
    CCircularBlinkMotion m_newMark;

    CSmBaseWindow m_mainFrame, m_bottomFrame;
    CGsSprite m_sprites;
    CTextFieldCharTextureBuffer m_glyphs;
    CTextField m_explanation;
    CSmButtons m_buttons;
    CSmItemListUI m_list{*this};
    GsUIF::CItemOwner m_items;  ///< Last, so that it is destroyed first: list and buttons still hear of it.
};
