#include "pictures/DsmvUtil.h"

#include "MovieWriter.h"
#include "TestFiles.h"
#include "TestGraphics.h"

using DsmvUtil = GraphicsFixture;

TEST_F(DsmvUtil, DrawsTheFrameWhereItIsAsked) {
    const TempFolder folder;
    const Path path = folder.Root() + u"movie.bin";
    MovieSource source;
    source.size = {48, 32};
    source.seconds = 0.2;
    source.pictureAt = [](double) { return Picture(48, 32, [](int, int) { return D3DCOLOR{0xFFFFFFFF}; }); };
    WriteMovie(std::filesystem::path(path), source);
    MoviePlayer movie;
    ASSERT_EQ(movie.Open(path), S_OK);
    movie.Run();

    BeginOn(Black);
    EXPECT_EQ(DsmvDrawFrame(movie, 10, 20), S_OK);
    const Pixels screen = EndAndRead();
    EXPECT_GT(screen.At(10, 20).Red(), 250);
    EXPECT_GT(screen.At(57, 51).Red(), 250);
    EXPECT_EQ(screen.At(58, 51), D3DCOLOR{0xFF000000});
    EXPECT_EQ(screen.At(9, 20), D3DCOLOR{0xFF000000});
}
