// The list of the menu's pages: where the focus goes, and what happens to rows that go.
#include <algorithm>

#include "PanelTest.h"
#include "StatusMenuArt.h"
#include "StatusMenuItemListUI.h"
#include "directgraphics/Scene.h"

namespace {

constexpr std::size_t Nobody = static_cast<std::size_t>(-1);

class ItemList : public PanelTest, protected ISmListOwner {
protected:
    static constexpr std::int32_t Rows = 4, Columns = 2, Room = 60;

    void SetUp() override {
        PanelTest::SetUp();
        ASSERT_EQ(m_image.CreateSystemMemory(TheGraphics, StatusMenuArt::Edge), S_OK);
        ASSERT_EQ(TheGraphics.CreateVTextureFromImage(m_common, m_image, 1, false, u"common"), S_OK);
        ASSERT_EQ(m_sprites.Allocate(CGsSprite::MaxQuads), S_OK);
        ASSERT_EQ(m_list.Create(*m_common, nullptr,
                                {.rows = Rows, .columns = Columns, .size = {200, 24}, .barX = 420, .barHeight = 96},
                                m_byMouse),
                  S_OK);
    }

    void Fill(std::size_t count) {
        m_rows.clear();
        for (std::size_t n = 0; n < count; ++n) {
            m_rows.push_back(FromUtf8("Potion " + std::to_string(n)));
        }
        m_list.SetCount(count);
    }
    void Remove(std::size_t row) {
        m_rows.erase(m_rows.begin() + static_cast<std::ptrdiff_t>(row));
        m_list.RemoveRow(row);
    }
    void Push(std::uint64_t button) {
        Press(button);
        ReadInput();
        GsUIF::TheUIControl.Update(TheInput, 0, true);
        m_list.HandleScrolling();
        ReadInput();
    }
    /// The row at the top left.
    std::size_t GetFirst() const {
        std::size_t row = 0;
        while (row < m_rows.size() && !m_list.GetRowPlace(row)) {
            ++row;
        }
        return row;
    }
    void DrawList() {
        ASSERT_EQ(m_list.Update(), S_OK);
        ASSERT_TRUE(CScene());
        m_drawn = 0;
        ASSERT_EQ(m_list.Draw(m_sprites), S_OK);
    }

    std::u16string GetRowName(std::size_t row) const override { return m_rows.at(row); }
    COLORREF GetRowColor(std::size_t row, SmRowLook look) const override {
        EXPECT_LT(row, m_rows.size()) << "a row that has gone";
        return ISmListOwner::GetRowColor(row, look);
    }
    std::int32_t GetRoomBehindName(std::size_t row) const override { return row == 0 ? Room : 0; }
    void OnRowFocused(std::optional<std::size_t> row) override { m_focused = row.value_or(Nobody); }
    void OnRowDecided(std::size_t row) override { m_decided = row; }
    HRESULT DrawRow(CGsSprite& /*sprites*/, std::size_t row, POINT /*at*/) override {
        EXPECT_LT(row, m_rows.size());
        ++m_drawn;
        return S_OK;
    }

    std::vector<std::u16string> m_rows;
    std::size_t m_focused = Nobody, m_decided = Nobody, m_drawn = 0;
    bool m_byMouse = false;
    CSTexture m_image;
    std::unique_ptr<CVTexture> m_common;
    CGsSprite m_sprites;
    CSmItemListUI m_list{*this};
};

}  // namespace

TEST_F(ItemList, KeysGoRoundAndScroll) {
    using namespace Button;
    const struct {
        std::size_t count, from;
        std::uint64_t key;
        std::size_t to, first;
    } cases[] = {
        {20, 0, Right, 1, 0},      {20, 0, Left, 19, 12},       {20, 19, Right, 0, 0},
        {20, 1, Up, 19, 12},       {20, 19, Down, 1, 0},        {20, 6, Down, 8, 2},
        {20, 12, Up, 10, 6},       {20, 3, NextPage, 11, 8},    {20, 19, PreviousPage, 11, 4},
        {19, 0, Left, Nobody, 12}, {19, 18, Right, Nobody, 12}, {19, 18, Down, 0, 0},
        {3, 1, Down, Nobody, 0},   {3, 0, Down, 2, 0},          {3, 2, Up, 0, 0},
        {3, 0, NextPage, 0, 0},    {1, 0, Down, 0, 0},
    };
    for (const auto& test : cases) {
        const std::string name = std::to_string(test.count) + " rows, from " + std::to_string(test.from) + ", key " +
                                 std::to_string(test.key);
        Fill(test.count);
        ASSERT_TRUE(m_list.Focus(test.from)) << name;
        Push(test.key);
        EXPECT_EQ(m_focused, test.to) << name;
        EXPECT_EQ(GetFirst(), test.first) << name;
    }
    Fill(0);
    EXPECT_FALSE(m_list.Focus(0));
    Push(Down);
    EXPECT_EQ(m_focused, Nobody);
    DrawList();
    EXPECT_EQ(m_drawn, 0u);
}

TEST_F(ItemList, RowsThatGoLeaveNothingBehind) {
    Fill(20);
    Remove(2);  // its name still waits to be drawn
    m_list.Focus(18);
    DrawList();
    EXPECT_EQ(m_drawn, 7u) << "the last line is short";
    m_list.Pause();
    while (m_rows.size() > 9) {
        Remove(m_rows.size() - 1);
    }
    DrawList();
    m_list.Resume();
    EXPECT_EQ(m_focused, 8u) << "the last one that is left";
    EXPECT_EQ(GetFirst(), 2u);
    Remove(0);
    EXPECT_EQ(m_focused, Nobody);
    DrawList();
    EXPECT_EQ(m_drawn, 8u);
    Push(Button::Confirm);
    EXPECT_EQ(m_decided, Nobody);
    m_list.Focus(3);
    Push(Button::Confirm);
    EXPECT_EQ(m_decided, 3u);
    Fill(0);
    DrawList();
    EXPECT_EQ(m_drawn, 0u);
}

TEST_F(ItemList, APausedListKeepsItsFocus) {
    Fill(20);
    m_list.Focus(9);
    m_list.Pause();
    EXPECT_EQ(m_list.GetFocused(), 9u);
    EXPECT_EQ(GsUIF::TheUIControl.GetFocusItem(), nullptr);
    m_list.Resume();
    EXPECT_EQ(m_focused, 9u);
    m_list.Pause();
    m_byMouse = true;
    m_list.Resume();
    EXPECT_EQ(m_focused, 9u) << "until the mouse goes somewhere else";
    m_list.Pause();
    Fill(0);
    EXPECT_FALSE(m_list.HasFocus());
    EXPECT_EQ(m_focused, Nobody);
}

TEST_F(ItemList, KeysGoOnWorkingWhileTheMouseRestsOnTheScrollBar) {
    Fill(20);
    m_list.Focus(2);
    GsUIF::TheUIControl.SetFocusItem(GsUIF::TheUIControl.HitTest({425, 50}), true);
    EXPECT_EQ(m_focused, Nobody);
    EXPECT_TRUE(m_list.HasFocus());
    Push(Button::NextPage);
    EXPECT_EQ(GetFirst(), 8u);
    Push(Button::PreviousPage);
    Push(Button::Down);
    EXPECT_EQ(m_focused, 2u);
    EXPECT_EQ(GetFirst(), 0u);
    Push(Button::Confirm);
    EXPECT_EQ(m_decided, 2u);
}

TEST_F(ItemList, ALongNameLeavesTheRoomThatItsRowNeeds) {
    constexpr std::int32_t Width = 200, Height = 24;
    m_rows.assign(2, std::u16string(30, u'國'));
    m_list.SetCount(m_rows.size());
    ASSERT_EQ(m_list.Update(), S_OK);
    ASSERT_EQ(m_list.Update(), S_OK);
    ASSERT_EQ(TheGraphics.Clear(), S_OK);
    DrawList();
    const Pixels seen = ReadScreen(*TheGraphics.GetDevice());
    const auto findEnd = [&](std::int32_t left) {
        std::int32_t end = 0;
        for (std::int32_t at = 0; at < Width * Height; ++at) {
            const std::int32_t x = at % Width;
            end = seen.At(left + x, at / Width).Red() > 128 ? std::max(end, x) : end;
        }
        return end;
    };
    EXPECT_LT(findEnd(0), Width - Room);
    EXPECT_GT(findEnd(Width), Width - Room) << "the other has none";
}
