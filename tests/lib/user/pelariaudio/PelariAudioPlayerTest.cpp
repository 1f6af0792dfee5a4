#include "user/pelariaudio/PelariAudioPlayer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "SoundWriter.h"
#include "TestFiles.h"
#include "threads/Clock.h"

namespace {

using Samples = std::vector<std::int16_t>;
constexpr std::uint32_t Rate = SoundDevice::Rate;

/// A tone whose pitch rises, so that every place sounds different.
SoundSamples RisingTone(std::uint32_t frames) {
    SoundSamples sound{.channels = 1};
    double angle = 0;
    for (std::uint32_t at = 0; at < frames; ++at) {
        angle += 0.02 + 0.1 * at / frames;
        sound.samples.push_back(static_cast<std::int16_t>(std::lrint(12000 * std::sin(angle))));
    }
    return sound;
}

/// The left channel of what comes out.
Samples Listen(std::size_t frames) {
    const Samples both = SoundDevice::Step(frames);
    Samples left(frames);
    for (std::size_t at = 0; at < frames; ++at) {
        left[at] = both[at * 2];
    }
    return left;
}

Samples Part(const Samples& samples, std::size_t from, std::size_t to) {
    return {samples.begin() + static_cast<std::ptrdiff_t>(from), samples.begin() + static_cast<std::ptrdiff_t>(to)};
}

class Pelari : public testing::Test {
protected:
    Pelari() { SoundDevice::OpenStepped(); }
    ~Pelari() override {
        m_player.Close();
        SoundDevice::Close();
    }

    HRESULT Open(std::span<const std::byte> stream, PelariLoad load = PelariLoad::Stream) {
        m_player.Close();
        SoundDevice::Step(1);  // in which the sound before ends
        return m_player.OpenPath(m_folder.Put("sound", stream), load);
    }
    /// What the decoder makes of the sound from its start to its end.
    Samples Decoded(const SoundSamples& sound) {
        EXPECT_EQ(Open(MakePelariStream(sound), PelariLoad::Static), S_OK);
        EXPECT_EQ(m_player.Play(false), S_OK);
        return Listen(sound.FrameCount());
    }

    const TempFolder m_folder;
    CPelariAudioPlayer m_player;
};

}  // namespace

TEST_F(Pelari, StreamSoundsLikeTheWholeAndEndsWhereItsDataEnd) {
    for (const std::uint32_t frames : {Rate / 3, Rate * 2, Rate * 5 + 77}) {
        const SoundSamples sound = RisingTone(frames);
        const Samples whole = Decoded(sound);
        EXPECT_GT(*std::ranges::max_element(whole), 8000);
        ASSERT_EQ(Open(MakePelariStream(sound)), S_OK);
        for (int play = 0; play < 2; ++play) {
            ASSERT_EQ(m_player.Play(false), S_OK);
            EXPECT_EQ(Listen(frames), whole);
            EXPECT_EQ(Listen(2000), Samples(2000));
            EXPECT_FALSE(m_player.IsPlaying());
        }
    }
}

TEST_F(Pelari, StoppedStreamGoesOnWhereItWasAndStillEndsInTime) {
    const SoundSamples sound = RisingTone(Rate * 3);
    const Samples whole = Decoded(sound);
    ASSERT_EQ(Open(MakePelariStream(sound)), S_OK);
    Samples heard;
    for (const std::size_t frames : {Rate / 2u, Rate + 1000u, Rate * 2u - Rate / 2 - 1000}) {
        ASSERT_EQ(m_player.Play(false), S_OK);
        const Samples part = Listen(frames);
        heard.insert(heard.end(), part.begin(), part.end());
        m_player.Stop();
        Listen(100);
    }
    EXPECT_EQ(heard, whole);
    ASSERT_EQ(m_player.Play(false), S_OK) << "all was heard, so it begins anew";
    EXPECT_EQ(Listen(1000), Part(whole, 0, 1000));
}

TEST_F(Pelari, LoopsAreSeamless) {
    const std::uint32_t frames = Rate * 2;
    const SoundSamples sound = RisingTone(frames);
    const Samples whole = Decoded(sound);
    for (const LoopPoints loop : {LoopPoints{5000, 60001}, LoopPoints{70000, 0}, LoopPoints{0, 3000}}) {
        const std::uint32_t end = loop.end != 0 ? loop.end : frames;
        ASSERT_EQ(Open(MakePelariStream(sound, loop), PelariLoad::Static), S_OK) << "streamed all the same";
        ASSERT_EQ(m_player.Play(true), S_OK);
        EXPECT_EQ(Listen(end), Part(whole, 0, end));
        for (int round = 0; round < 5; ++round) {
            EXPECT_EQ(Listen(end - loop.start), Part(whole, loop.start, end)) << loop.start << " round " << round;
        }
        EXPECT_EQ(Open(MakePelariStream(sound, loop), PelariLoad::StaticOnly), MakeResult(0x80070307));
    }
}

TEST_F(Pelari, LoopsWithoutDataEnd) {
    const std::uint32_t frames = Rate;
    const SoundSamples sound = RisingTone(frames);
    const Samples whole = Decoded(sound);
    for (const LoopPoints loop :
         {LoopPoints{5000, 5000}, LoopPoints{9000, 5000}, LoopPoints{frames, 0}, LoopPoints{0xFFFFFFFF, 0xFFFFFFFF}}) {
        const std::uint32_t end = std::min(loop.end != 0 ? loop.end : frames, frames);
        ASSERT_EQ(Open(MakePelariStream(sound, loop)), S_OK);
        ASSERT_EQ(m_player.Play(true), S_OK);
        EXPECT_EQ(Listen(end), Part(whole, 0, end));
        const Samples rest = Listen(Rate * 2);
        EXPECT_EQ(rest, Samples(rest.size())) << loop.start;
        EXPECT_FALSE(m_player.IsPlaying());
    }
}

TEST_F(Pelari, PacksGiveTheirEntriesOrSayWhatIsWrong) {
    const std::vector<std::vector<std::byte>> entries{
        MakePelariStream(RisingTone(1000)), MakePelariStream(RisingTone(2000)), {}};
    const std::vector<std::byte> good = MakePelariPack(entries);
    const auto load = [&](std::span<const std::byte> pack, std::uint32_t entry) {
        return PelariLoadPackEntry(m_player, m_folder.Put("pack", pack), entry, PelariLoad::StaticOnly);
    };
    const auto damaged = [&](std::size_t offset, std::uint32_t value, std::size_t start, std::size_t size) {
        std::vector<std::byte> bad = good;
        std::memcpy(&bad[offset], &value, sizeof(value));
        SealBlock(bad, start, size);
        return bad;
    };
    EXPECT_EQ(load(good, 1), S_OK);
    EXPECT_EQ(load(good, 2), E_NOT_FOUND) << "a number that is left free";
    EXPECT_EQ(load(good, 3), E_NOT_FOUND);
    const struct {
        const char* what;
        std::vector<std::byte> pack;
        std::uint32_t entry;
        HRESULT result;
    } cases[]{
        {"magic", damaged(0, 0, 0, 14), 0, E_FILE_CORRUPT},
        {"version", damaged(10, 1, 0, 14), 0, E_FILE_CORRUPT},
        {"offset 0", damaged(24, 0, 24, 4), 0, E_FILE_CORRUPT},
        {"offset behind the next", damaged(24, static_cast<std::uint32_t>(good.size()), 24, 4), 0, E_FILE_CORRUPT},
        {"offset outside", damaged(30, 0x7FFFFFFF, 30, 4), 1, E_FILE_CORRUPT},
        {"next offset outside", damaged(30, 0x7FFFFFFF, 30, 4), 0, E_FILE_CORRUPT},
        {"an entry within another", damaged(30, 40, 30, 4), 1, E_FILE_CORRUPT},
    };
    for (const auto& row : cases) {
        EXPECT_EQ(load(row.pack, row.entry), row.result) << row.what;
        EXPECT_EQ(m_player.Play(false), E_PENDING) << row.what;
    }
}

TEST_F(Pelari, DamagedStreamsAreRefused) {
    const std::vector<std::byte> good = MakePelariStream(RisingTone(1000));
    const auto damaged = [&](std::size_t offset, std::uint32_t value) {
        std::vector<std::byte> bad = good;
        std::memcpy(&bad[offset], &value, sizeof(value));
        SealBlock(bad, 16, 32);
        return bad;
    };
    EXPECT_EQ(Open(damaged(0, 0)), E_FILE_CORRUPT) << "magic";
    EXPECT_EQ(Open(damaged(16, 0)), E_FILE_CORRUPT) << "tag";
    EXPECT_EQ(Open(damaged(20, 0xFFFFFFFF), PelariLoad::Static), S_OK) << "the stream's own length counts";
    EXPECT_EQ(m_player.Play(false), S_OK);
    Listen(1000);
    EXPECT_FALSE(m_player.IsPlaying());
    EXPECT_EQ(Open(damaged(32, 0)), E_FILE_CORRUPT) << "key";
    EXPECT_EQ(Open(std::span(good).first(40)), E_END_OF_FILE);
    EXPECT_EQ(Open(std::span(good).first(50)), E_FILE_CORRUPT) << "no stream";
    EXPECT_EQ(Open({}), E_INVALIDARG);
}

TEST_F(Pelari, LengthsAndRatesThatNoSoundHasAreRefused) {
    // Both stand in pages of the stream, under a CRC of their own. A sound of one page takes its length from its data.
    const std::vector<std::byte> good = EncodeVorbis(RisingTone(400'000));
    const auto changed = [&good](std::size_t page, std::size_t field, std::uint64_t value, std::size_t size) {
        std::vector<std::byte> bad = good;
        std::memcpy(&bad[page + field], &value, size);
        SealOggPages(bad);
        return MakePelariStream(bad, 1000);
    };
    constexpr std::size_t FrameCount = 6, Rate = 40;
    const std::size_t last = std::string_view(reinterpret_cast<const char*>(good.data()), good.size()).rfind("OggS");
    for (const PelariLoad load : {PelariLoad::Static, PelariLoad::Stream}) {
        EXPECT_EQ(Open(changed(last, FrameCount, 0x7FFFFFFFFFFF, 8), load), E_FILE_CORRUPT);
        EXPECT_EQ(Open(changed(0, Rate, 0x7FFFFFFF, 4), load), E_FILE_CORRUPT);
    }
    EXPECT_EQ(Open(changed(last, FrameCount, 0x7FFFFFF0, 8), PelariLoad::Static), E_OUTOFMEMORY);
}

TEST(PelariThreads, StreamsAreFedWhileTheGameUsesThem) {
    const TempFolder folder;
    const Path path = folder.Put("sound", MakePelariStream(RisingTone(Rate * 7 / 10), {1000, 30000}));
    ASSERT_TRUE(SoundDevice::Open());
    std::array<CPelariAudioPlayer, 4> players;
    for (CPelariAudioPlayer& player : players) {
        ASSERT_EQ(player.OpenPath(path, PelariLoad::Stream), S_OK);
        ASSERT_EQ(player.Play(&player != &players[0]), S_OK);
    }
    for (int round = 0; players[0].IsPlaying() && round < 5000; ++round) {
        players[1].SetVolume(-round);
        players[1].GetPosition();
        if (round % 100 == 0) {
            players[2].Stop();
            players[2].Play(round % 200 == 0);
            players[3].OpenPath(path, PelariLoad::Stream);
            players[3].Play(true);
        }
        Clock::Sleep(1);
    }
    EXPECT_FALSE(players[0].IsPlaying());
    EXPECT_TRUE(players[1].IsPlaying());
    players[1].Close();
    SoundDevice::Close();
}
