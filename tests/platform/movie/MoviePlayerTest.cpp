#include <algorithm>
#include <cmath>

#include "movie/MoviePlayer.h"

#include "MovieWriter.h"
#include "TestDevice.h"
#include "TestFiles.h"
#include "movie/MovieSound.h"
#include "sound/SoundDevice.h"
#include "threads/Clock.h"

namespace {

constexpr std::uint32_t FrameTime = 10;  // ms

/// One second; half-way the picture turns from black to white and the sound from silence to a tone.
MovieSource Clip() {
    MovieSource clip;
    clip.size = {64, 48};
    clip.seconds = 1;
    clip.pictureAt = [](double time) {
        return Picture(64, 48, [time](int, int) { return time < 0.499 ? D3DCOLOR{0xFF000000} : D3DCOLOR{0xFFFFFFFF}; });
    };
    clip.sampleAt = [](double time) {
        return static_cast<std::int16_t>(time < 0.5 ? 0 : 8000 * std::sin(time * 440 * 2 * 3.14159265));
    };
    return clip;
}

class MoviePlayerTest : public DeviceFixture {
protected:
    void SetUp() override {
        DeviceFixture::SetUp();
        Clock::StartStepping();
        SoundDevice::OpenStepped();
        path = folder.Root() + u"mv0001.bin";
        WriteMovie(std::filesystem::path(path), Clip());
    }
    void TearDown() override {
        player.Close();
        SoundDevice::Close();
        Clock::StopStepping();
        DeviceFixture::TearDown();
    }

    struct Seen {
        bool white = false;
        bool loud = false;
    };
    /// Lets a frame pass.
    Seen Step() {
        const std::vector<std::int16_t> samples = SoundDevice::Step(SoundDevice::Rate * FrameTime / 1000);
        Clock::Advance(FrameTime);
        player.Update();
        MovieFrame frame;
        EXPECT_EQ(player.GetFrame(*m_device, frame), S_OK);
        std::shared_ptr<IDirect3DSurface9> surface;
        frame.texture->GetSurfaceLevel(0, surface);
        const auto isLoud = [](std::int16_t sample) { return std::abs(sample) > 1000; };
        return {ReadPixels(surface).At(60, 40).Green() > 128, std::any_of(samples.begin(), samples.end(), isLoud)};
    }
    /// Until the movie ends; when white and sound came, in milliseconds.
    std::pair<std::uint32_t, std::uint32_t> Play() {
        std::uint32_t white = 0, loud = 0;
        for (std::uint32_t time = FrameTime; !player.IsFinished() && time < 3000; time += FrameTime) {
            const Seen seen = Step();
            white = white == 0 && seen.white ? time : white;
            loud = loud == 0 && seen.loud ? time : loud;
        }
        return {white, loud};
    }

    TempFolder folder;
    Path path;
    MoviePlayer player;
};

}  // namespace

TEST_F(MoviePlayerTest, PlaysToTheEndWithPictureAndSoundInStep) {
    ASSERT_EQ(player.Open(path), S_OK);
    EXPECT_TRUE(player.HasSound());
    EXPECT_EQ(player.GetFrameSize(), (SIZE{64, 48}));
    ASSERT_EQ(player.Run(), S_OK);
    const auto [white, loud] = Play();
    EXPECT_NEAR(white, 500, 40);
    EXPECT_NEAR(loud, 500, 20);
    EXPECT_TRUE(player.IsFinished());
    EXPECT_NEAR(player.GetPosition(), 1000, 40);
}

TEST_F(MoviePlayerTest, PicturesOfAnotherSizeAreFittedIn) {
    std::vector<std::byte> movie;
    for (const int scale : {1, 1, 1, 1, 1, 8, 8, 8, 8, 8}) {
        const std::uint32_t side = 64 * static_cast<std::uint32_t>(scale);
        const std::vector<std::byte> picture = EncodeJpeg(
            {side, side, [scale](int x, int) { return D3DCOLOR{x < 48 * scale ? 0xFF000000 : 0xFFFFFFFF}; }});
        movie.insert(movie.end(), picture.begin(), picture.end());
    }
    ASSERT_EQ(player.Open(folder.Put("changing.bin", movie)), S_OK);
    player.Run();
    for (int frame = 0; !player.IsFinished() && frame < 100; ++frame) {
        EXPECT_TRUE(Step().white) << frame;
        EXPECT_EQ(player.GetFrameSize(), (SIZE{64, 64}));
    }
    EXPECT_TRUE(player.IsFinished());
}

TEST_F(MoviePlayerTest, SoundHasNoGaps) {
    MovieSource clip = Clip();
    clip.seconds = 3;
    clip.sampleAt = [](double time) { return static_cast<std::int16_t>(8000 * std::sin(time * 440 * 2 * 3.14159265)); };
    WriteMovie(std::filesystem::path(path), clip);
    ASSERT_EQ(player.Open(path), S_OK);
    player.Run();
    for (std::uint32_t time = 0; time < 2900; time += FrameTime) {
        EXPECT_TRUE(Step().loud) << time;
    }
}

TEST_F(MoviePlayerTest, StandsStillGoesOnAndJumps) {
    ASSERT_EQ(player.Open(path), S_OK);
    player.Run();
    for (int i = 0; i < 30; ++i) {
        Step();
    }
    player.Stop();
    for (int i = 0; i < 50; ++i) {
        EXPECT_FALSE(Step().loud);
    }
    EXPECT_EQ(player.GetPosition(), 300u);
    player.OnLostDevice();
    player.OnResetDevice();
    player.Run();
    EXPECT_NEAR(Play().first, 200, 40);

    ASSERT_EQ(player.SetPosition(400), S_OK);
    EXPECT_FALSE(player.IsFinished());
    const auto [white, loud] = Play();
    EXPECT_NEAR(white, 100, 40);
    EXPECT_NEAR(loud, 100, 20);
}

TEST_F(MoviePlayerTest, RefusesWhatIsNoMovie) {
    EXPECT_EQ(player.Open(folder.Root() + u"none.bin"), E_FILE_NOT_FOUND);
    EXPECT_EQ(player.Open(folder.Put("text.bin", "no movie")), E_FILE_CORRUPT);
    EXPECT_FALSE(player.IsOpen());
    EXPECT_EQ(player.Run(), S_FALSE);
    MovieFrame frame;
    EXPECT_EQ(player.GetFrame(*m_device, frame), E_PENDING);
}

TEST(MovieSound, KeepsNoMoreThanAFewSecondsOfSilence) {
    SoundDevice::OpenStepped();
    {
        const auto sound = MovieSound::Create();
        constexpr std::size_t Minute = std::size_t{60} * 2 * SoundDevice::Rate;
        sound->Push(Minute, {1000, 1000});
        EXPECT_LT(sound->GetWaiting(), 10'000'000);
    }
    SoundDevice::Close();
}
