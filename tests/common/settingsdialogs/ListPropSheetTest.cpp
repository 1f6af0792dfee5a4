#include "ListPropSheet.h"

#include <gtest/gtest.h>

namespace {

constexpr std::int32_t Tree = 10, Area = 11;

const DialogTemplate Owner{
    1,
    {},
    DialogParts::Row({DialogParts::Control(PartKind::Tree, Tree), DialogParts::Control(PartKind::PageArea, Area)})};
const DialogTemplate Blank{2, {}, DialogParts::Column({})};
const DialogTemplate Page{3, {}, DialogParts::Column({})};

class ListPropSheet : public testing::Test, protected DialogHandler, protected IListPropOwner {
protected:
    ListPropSheet() : m_dialog(Owner, *this) {
        m_dialog.Open();
        EXPECT_TRUE(m_sheet.Create(m_dialog, Tree, Area, Blank, *this));
    }
    bool Add(std::int32_t id, std::int32_t parent = -1, std::u16string_view title = {}) {
        return m_sheet.AddPage(
            {id, parent, title, &Page, [this] { return ++m_made, std::make_unique<DialogHandler>(); }});
    }
    bool OnSelecting(DialogControl& tree, std::int32_t item) override { return m_sheet.OnMessage(tree, item); }
    bool OnPageChanging(std::int32_t /*newId*/, std::int32_t /*oldId*/) override { return m_mayChange; }
    void OnPageChanged(std::int32_t newId, std::int32_t oldId) override { m_changes.emplace_back(oldId, newId); }

    Dialog m_dialog;
    CListPropSheet m_sheet;
    bool m_mayChange = true;
    int m_made = 0;
    std::vector<std::pair<std::int32_t, std::int32_t>> m_changes;
};

}  // namespace

TEST_F(ListPropSheet, PagesHangBelowOthersThatAreThere) {
    EXPECT_TRUE(Add(7));
    EXPECT_TRUE(Add(3, 7, std::u16string(70, u'長')));
    EXPECT_FALSE(Add(7)) << "taken";
    EXPECT_FALSE(Add(4, 5)) << "no such parent";
    EXPECT_FALSE(Add(-1));
    EXPECT_FALSE(Add(0x10000));
    const std::vector<DialogTreeEntry>& tree = m_dialog.Control(Tree).GetTree();
    ASSERT_EQ(tree.size(), 2u);
    EXPECT_EQ(tree[0].text, u"item 7");
    EXPECT_EQ(tree[1].text, std::u16string(64, u'長'));
    EXPECT_EQ(tree[1].parent, 0);
}

TEST_F(ListPropSheet, OnlyThePageThatTheTreeSelectsIsThere) {
    EXPECT_FALSE(m_sheet.SelectPage(-1)) << "there is none";
    Add(7);
    Add(3);
    EXPECT_TRUE(m_sheet.SelectPage(-1));
    EXPECT_EQ(m_sheet.GetCurrent(), 3) << "the lowest id";
    EXPECT_EQ(m_dialog.GetPage()->GetId(), Page.id);

    // The owner may keep the page, and with it the tree's item.
    m_mayChange = false;
    EXPECT_FALSE(m_dialog.Choose(Tree, 0));
    EXPECT_TRUE(m_sheet.ChangePage(7, false));
    EXPECT_EQ(m_sheet.GetCurrent(), 3);
    EXPECT_EQ(m_dialog.Control(Tree).GetSelected(), 1);
    m_mayChange = true;

    EXPECT_TRUE(m_sheet.ChangePage(3, false));
    EXPECT_EQ(m_made, 1);
    EXPECT_TRUE(m_sheet.ReloadPage());
    EXPECT_EQ(m_made, 2);
    EXPECT_TRUE(m_sheet.ChangePage(CListPropSheet::BlankPage, false));
    EXPECT_EQ(m_dialog.GetPage()->GetId(), Blank.id);
    EXPECT_FALSE(m_sheet.ChangePage(5, false));
    EXPECT_EQ(m_changes, (std::vector<std::pair<std::int32_t, std::int32_t>>{{-1, 3}, {3, 3}, {3, -1}}));
}
