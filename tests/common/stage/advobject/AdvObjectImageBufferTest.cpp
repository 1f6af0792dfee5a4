#include "advobject/AdvObjectImageBuffer.h"

#include "TestGraphics.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/GsCopy.h"

using AdvObject::CellHandle;
using AdvObject::CImageBuffer;
using AdvObject::CRectArrangement;
using AdvObjectImageBuffer = GraphicsFixture;

TEST(AdvObjectRectArrangement, APageHoldsOneWidePieceOrTwoNarrowOnes) {
    CRectArrangement cells;
    std::optional<CRectArrangement::Move> move;
    CellHandle a = 0, b = 0, c = 0;
    EXPECT_EQ(cells.Init(101), E_INVALIDARG);
    ASSERT_EQ(cells.Init(1), S_OK);
    ASSERT_EQ(cells.Alloc(1, a, move), S_OK);
    EXPECT_EQ(cells.Alloc(2, b, move), E_NO_MORE_ITEMS);
    EXPECT_EQ(cells.AllocAt(0, 0, 1, b), E_OBJECT_EXISTS);
    EXPECT_EQ(cells.AllocAt(0, 1, 2, b), E_INVALIDARG);
    EXPECT_EQ(cells.AllocAt(0, 1, 1, b), S_OK);
    EXPECT_EQ(cells.Alloc(1, c, move), E_NO_MORE_ITEMS);
    EXPECT_TRUE(cells.Free(a));
    EXPECT_FALSE(cells.Free(a));
    EXPECT_EQ(cells.Alloc(1, c, move), S_OK);
    EXPECT_EQ(cells.Find(c)->column, 0u);
    EXPECT_EQ(c, a);
}

TEST(AdvObjectRectArrangement, OnlyAHundredPiecesHaveHandles) {
    CRectArrangement cells;
    std::optional<CRectArrangement::Move> move;
    CellHandle handle = 0;
    ASSERT_EQ(cells.Init(100), S_OK);
    for (int i = 0; i < 100; ++i) {
        ASSERT_EQ(cells.Alloc(1, handle, move), S_OK);
    }
    EXPECT_EQ(cells.Alloc(1, handle, move), E_NO_MORE_ITEMS);
}

TEST_F(AdvObjectImageBuffer, ANarrowPictureMovesToMakeRoomForAWideOne) {
    CImageBuffer buffer;
    ASSERT_EQ(buffer.Init(TheGraphics, 3), S_OK);
    EXPECT_EQ(CImageBuffer::CellsFor(0), 1u);
    EXPECT_EQ(CImageBuffer::CellsFor(512), 1u);
    EXPECT_EQ(CImageBuffer::CellsFor(513), 2u);
    CellHandle narrow = 0, other = 0, full = 0, moved = 0, wide = 0;
    ASSERT_EQ(buffer.Alloc({300, 200}, narrow), S_OK);
    ASSERT_EQ(buffer.AllocAt({512, 1024}, {1, 0, 0}, full), S_OK);
    ASSERT_EQ(buffer.AllocAt({512, 1024}, {1, 1, 0}, other), S_OK);
    ASSERT_EQ(buffer.AllocAt({512, 1024}, {2, 1, 0}, moved), S_OK);
    EXPECT_EQ(buffer.Alloc({1025, 10}, wide), E_INVALIDARG);

    CImageBuffer::Cell cell;
    ASSERT_EQ(buffer.GetCell(moved, cell), S_OK);
    ASSERT_EQ(GsFillTextureRect(*cell.image, COLORREF::Rgb(255, 0, 0), 255, cell.area), S_OK);
    ASSERT_EQ(buffer.Alloc({600, 200}, wide), S_OK);
    ASSERT_EQ(buffer.GetCell(wide, cell), S_OK);
    EXPECT_EQ(cell.area, (RECT{0, 0, 1024, 1024}));
    EXPECT_EQ(cell.place.page, 2u);
    ASSERT_EQ(buffer.GetCell(moved, cell), S_OK);
    EXPECT_EQ(cell.area, (RECT{512, 0, 1024, 1024}));
    EXPECT_EQ(cell.place.page, 0u);

    BeginOn(Black);  // the page shows it already
    GsDrawTexture(TheGraphics, std::nullopt, 0, 0, cell.texture, cell.area);
    EXPECT_EQ(EndAndRead().At(5, 5), D3DCOLOR{0xFFFF0000});
    EXPECT_EQ(buffer.GetCell(99, cell), E_NOT_FOUND);
}
