// The page with the quests that the party has accepted.
#pragma once

#include "StatusMenuItemListUI.h"
#include "StatusMenuPage.h"
#include "StatusMenuQuests.h"
#include "StatusMenuWindow.h"

class CQuestOrderWindow final : public IStatusMenuPage, public GsUIF::IItemHandler, private ISmListOwner {
public:
    explicit CQuestOrderWindow(SStatusMenuContext& menu) : m_menu(menu) {}

    HRESULT Open(std::size_t member) override;
    void Close() override;
    HRESULT HandleInput(StatusMenuPageEnd& end) override;
    HRESULT Update(std::uint32_t elapsed) override;
    HRESULT Draw() override;

private:
    std::u16string GetRowName(std::size_t row) const override { return m_quests[row].title; }
    void OnRowFocused(std::optional<std::size_t> row) override;
    void OnRowDecided(std::size_t /*row*/) override {}
    HRESULT DrawRow(CGsSprite& /*sprites*/, std::size_t /*row*/, POINT /*at*/) override { return S_OK; }
    HRESULT ShowText();

    SStatusMenuContext& m_menu;
    std::vector<SStatusMenuQuest> m_quests;
    std::size_t m_shown = 0;  ///< It stays when the mouse goes away.
    bool m_isShown = false;

    CGsSprite m_sprites;
    CSmBaseWindow m_window;
    CTextFieldCharTextureBuffer m_glyphs;
    CTextField m_text;
    CSmItemListUI m_list{*this};
    GsUIF::CItemOwner m_items;  ///< Last, so that it is destroyed first: the list still hears of it.
};
