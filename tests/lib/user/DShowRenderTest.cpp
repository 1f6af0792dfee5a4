#include "user/DShowRender.h"

#include <gtest/gtest.h>

#include "MovieWriter.h"
#include "TestFiles.h"
#include "threads/Clock.h"

TEST(DShowRender, GoesOnWhereItWasSuspended) {
    CDShowRender movie;
    EXPECT_EQ(movie.Run(), S_FALSE);
    EXPECT_EQ(movie.SetVolume(0), S_FALSE);
    EXPECT_EQ(movie.Resume(), S_OK);
    EXPECT_EQ(movie.Open(u"/none.bin", true), E_FILE_NOT_FOUND);

    const TempFolder folder;
    const Path path = folder.Root() + u"movie.bin";
    MovieSource source;
    source.size = {32, 32};
    source.seconds = 1;
    source.pictureAt = [](double) { return Picture(32, 32, [](int, int) { return D3DCOLOR{0xFFFFFFFF}; }); };
    WriteMovie(std::filesystem::path(path), source);
    Clock::StartStepping();
    ASSERT_EQ(movie.Open(path, true), S_OK);
    movie.Run();
    Clock::Advance(400);
    movie.Suspend();
    EXPECT_FALSE(movie.IsRunning());
    Clock::Advance(5000);
    EXPECT_EQ(movie.Resume(), S_OK);
    Clock::Advance(100);
    EXPECT_TRUE(movie.IsRunning());
    EXPECT_EQ(movie.GetPlayer().GetPosition(), 500u);
    Clock::StopStepping();
}
