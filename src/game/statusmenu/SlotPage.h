// What the pages for skills and equipment have in common: a member's places at the left, at the right the store from
// which the player fills them, and below what is known about the row that has the focus.
#pragma once

#include <functional>
#include <vector>

#include "StatusMenuItemListUI.h"
#include "StatusMenuPage.h"
#include "StatusMenuWindow.h"
#include "tasksystem/TaskUtility.h"
#include "windowcontrol/Dialogs.h"

class CSlotPage : public IStatusMenuPage, public GsUIF::IItemHandler {
public:
    ~CSlotPage() override { TaskKill(m_dialog); }

    HRESULT Open(std::size_t member) override;
    void Close() override;
    HRESULT HandleInput(StatusMenuPageEnd& end) override;
    HRESULT Update(std::uint32_t elapsed) override;
    HRESULT Draw() override;

protected:
    enum class Side : std::uint8_t { Places, Store };
    struct SRow {
        Side side = Side::Places;
        std::size_t row = 0;
        bool operator==(const SRow&) const = default;
    };

    CSlotPage(SStatusMenuContext& menu, std::int32_t placeCount) : m_menu(menu), m_placeCount(placeCount) {}

    virtual std::u16string GetName(SRow row) const = 0;
    virtual COLORREF GetColor(SRow row) const = 0;
    virtual std::int32_t GetRoomBehindName(SRow /*row*/) const { return 0; }
    virtual std::u16string GetExplanation(SRow row) const = 0;
    /// Draws icon and marks. `sprites` have the common sheet as their texture.
    virtual HRESULT DrawMarks(CGsSprite& sprites, SRow row, POINT at) = 0;
    /// Fills the store's list, and returns its number of rows.
    virtual std::size_t FillStore() = 0;
    /// The store's first row that can go into the chosen place; 0 without one.
    virtual std::size_t FindFitting() const = 0;
    virtual HRESULT Decide(SRow row) = 0;
    virtual HRESULT ShowDetails(SRow row) = 0;
    /// `mayLeave` becomes false while the player has to stay; he is told why.
    virtual HRESULT TryToLeave(bool& mayLeave) = 0;
    virtual HRESULT OnFocused(std::optional<SRow> /*row*/) { return S_OK; }
    virtual HRESULT DrawMore(CGsSprite& /*sprites*/) { return S_OK; }
    /// At the right of the title.
    virtual std::u16string GetRemark() const { return {}; }

    CCharInfo& GetCharacter() const { return *m_menu.members[m_member].character; }
    bool IsViewOnly() const { return (m_menu.flags & StatusMenuFlag::ViewOnly) != 0; }
    std::size_t GetPlace() const { return m_place; }
    /// The player chooses what goes into this place: the focus moves to the store. A click on the place that is
    /// chosen already shows the details of what is in it instead.
    HRESULT ChoosePlace(std::size_t place);
    /// Shows everything anew after a change. With keys that row has the focus then.
    HRESULT Refresh(SRow focus);
    /// The page goes on with the answer: 0 for cancel, else the button's number.
    HRESULT Ask(SQueryDialogParam query, std::function<HRESULT(std::int32_t)> then);
    HRESULT Tell(std::u16string_view text);
    /// Asks before the chosen place is emptied: when nothing else fits there, that is what the next Enter would do.
    HRESULT AskToTakeOff(std::u16string_view name, std::function<HRESULT()> whenYes);
    /// For dialogs of other kinds: the page goes on when the slot is empty again.
    TaskSlot& BeginDialog();
    // Called before and after something covers the page, so that the focus is where it was.
    void Suspend();
    HRESULT Resume();
    void Focus(SRow row);

    SStatusMenuContext& m_menu;

private:
    /// One of the two lists.
    class CSide final : public ISmListOwner {
    public:
        CSide(CSlotPage& page, Side side) : list(*this), m_page(page), m_side(side) {}
        CSmItemListUI list;

    private:
        std::u16string GetRowName(std::size_t row) const override { return m_page.GetName({m_side, row}); }
        COLORREF GetRowColor(std::size_t row, SmRowLook look) const override;
        std::int32_t GetRoomBehindName(std::size_t row) const override {
            return m_page.GetRoomBehindName({m_side, row});
        }
        void OnRowFocused(std::optional<std::size_t> /*row*/) override {}  // the texts follow with the next update
        void OnRowDecided(std::size_t row) override { m_page.m_decided = {m_side, row}; }
        HRESULT DrawRow(CGsSprite& sprites, std::size_t row, POINT at) override {
            return m_page.DrawMarks(sprites, {m_side, row}, at);
        }

        CSlotPage& m_page;
        const Side m_side;
    };

    HRESULT CreateTexts();
    CSmItemListUI& ListOf(Side side) { return (side == Side::Places ? m_places : m_store).list; }
    std::optional<SRow> GetFocused() const;
    HRESULT Explain(std::optional<SRow> row);
    HRESULT ShowTitle();
    HRESULT ShowGuide() const;
    HRESULT HandleKeys(StatusMenuPageEnd& end);
    HRESULT Leave(StatusMenuPageEnd& end);

    const std::int32_t m_placeCount;
    std::size_t m_member = 0, m_place = 0;
    bool m_isOpen = false;
    std::optional<SRow> m_decided, m_explained;

    TaskSlot m_dialog;
    bool m_hasDialog = false;
    std::int32_t m_answer = 0;
    std::function<HRESULT(std::int32_t)> m_then;
    CSmItemListUI* m_paused = nullptr;

    CGsSprite m_sprites;
    CSmBaseWindow m_window, m_textWindow;
    CTextFieldCharTextureBuffer m_glyphs;
    CTextField m_title, m_remark, m_text;
    CSide m_places{*this, Side::Places}, m_store{*this, Side::Store};
    GsUIF::CItemOwner m_items;  ///< Last, so that it is destroyed first: both lists still hear of it.
};
