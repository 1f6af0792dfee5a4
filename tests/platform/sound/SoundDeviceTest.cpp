#include "sound/SoundDevice.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "SyncEvent.h"
#include "threads/Clock.h"

namespace {

using Samples = std::vector<std::int16_t>;

class SteppedSound : public testing::Test {
protected:
    SteppedSound() { SoundDevice::OpenStepped(); }
    ~SteppedSound() override { SoundDevice::Close(); }

    static std::unique_ptr<SoundBuffer> Make(const SoundFormat& format, const Samples& samples) {
        const std::span<const std::byte> bytes = std::as_bytes(std::span(samples));
        auto buffer = SoundBuffer::Create(format, bytes.size());
        buffer->Write(0, bytes);
        return buffer;
    }
};

constexpr SoundFormat Mono{.channels = 1};

}  // namespace

TEST_F(SteppedSound, StaticBufferEndsByItselfAtItsStart) {
    const auto buffer = Make(SoundFormat{}, {1, 2, 3, 4, 5, 6});
    EXPECT_EQ(SoundDevice::Step(2), (Samples{0, 0, 0, 0}));
    buffer->Play(false);
    EXPECT_EQ(SoundDevice::Step(2), (Samples{1, 2, 3, 4}));
    EXPECT_EQ(buffer->GetCursor(), 8u);
    buffer->Stop();
    EXPECT_EQ(SoundDevice::Step(1), (Samples{0, 0}));
    buffer->Play(false);
    EXPECT_EQ(SoundDevice::Step(2), (Samples{5, 6, 0, 0}));
    EXPECT_FALSE(buffer->IsPlaying());
    EXPECT_EQ(buffer->GetCursor(), 0u);
}

TEST_F(SteppedSound, VolumePanAndFormatsOfSoundsThatOverlap) {
    const auto loud = Make(Mono, {1000, 1000, 1000});
    loud->SetPan(10000);
    loud->Play(true);
    const auto quiet = loud->Duplicate();
    quiet->SetPan(-10000);
    quiet->SetVolume(-2000);
    quiet->Play(true);
    EXPECT_EQ(SoundDevice::Step(4), (Samples{100, 1000, 100, 1000, 100, 1000, 100, 1000}));
    loud->Stop();
    quiet->SetVolume(SoundBuffer::Silence);
    EXPECT_EQ(SoundDevice::Step(1), (Samples{0, 0}));
    const auto bytes = SoundBuffer::Create({.channels = 1, .bits = 8}, 2);
    bytes->Write(1, std::array{std::byte{255}, std::byte{0}});  // goes on at the start
    bytes->Play(false);
    EXPECT_EQ(SoundDevice::Step(2), (Samples{-32768, -32768, 32512, 32512}));
}

TEST_F(SteppedSound, NothingJumpsWhenVolumesChangeAndSoundsStop) {
    constexpr std::int16_t Level = 10000;
    const auto buffer = Make(Mono, Samples(2000, Level));
    buffer->Play(true);
    Samples heard = SoundDevice::Step(1000);
    const auto hear = [&] {
        const Samples more = SoundDevice::Step(1000);
        heard.insert(heard.end(), more.begin(), more.end());
        return more.back();
    };
    buffer->SetVolume(-2000);
    EXPECT_EQ(hear(), Level / 10);
    buffer->SetVolume(SoundBuffer::FullVolume);
    EXPECT_EQ(hear(), Level);
    buffer->Stop();
    const Samples next(2000, -Level);
    buffer->Write(0, std::as_bytes(std::span(next)));
    EXPECT_EQ(hear(), 0);
    for (std::size_t at = 2; at < heard.size(); ++at) {
        ASSERT_LT(std::abs(heard[at] - heard[at - 2]), 25) << at / 2;
    }
}

TEST_F(SteppedSound, PositionsFireInEveryRound) {
    const auto buffer = Make(Mono, Samples(1000));
    std::vector<std::size_t> passed;
    buffer->SetPositions({1998, 500}, [&] {
        while (const auto index = buffer->TakePassed()) {
            passed.push_back(*index);
        }
    });
    buffer->Play(true);
    SoundDevice::Step(250);
    EXPECT_TRUE(passed.empty());
    SoundDevice::Step(1);
    EXPECT_EQ(passed, (std::vector<std::size_t>{1}));
    SoundDevice::Step(1000);
    EXPECT_EQ(passed, (std::vector<std::size_t>{1, 0, 1}));
    buffer->SetPositions({}, nullptr);
    SoundDevice::Step(2000);
    EXPECT_EQ(passed.size(), 3u);
}

TEST_F(SteppedSound, OtherRatesKeepTheirPitchAndLevel) {
    for (const std::uint32_t rate : {22050u, 48000u}) {
        constexpr double Pitch = 1000, Level = 10000;
        Samples tone(rate / 10);
        for (std::size_t at = 0; at < tone.size(); ++at) {
            tone[at] = static_cast<std::int16_t>(
                std::lrint(Level * std::sin(2 * std::numbers::pi * Pitch * static_cast<double>(at) / rate)));
        }
        SoundDevice::Step(1);  // in which the one before ends
        const auto buffer = Make({.channels = 1, .rate = rate}, tone);
        buffer->Play(true);
        const Samples out = SoundDevice::Step(SoundDevice::Rate);
        double sine = 0, cosine = 0, power = 0;  // how much of what comes out is the tone
        for (std::size_t at = 0; at < SoundDevice::Rate; ++at) {
            const double angle = 2 * std::numbers::pi * Pitch * static_cast<double>(at) / SoundDevice::Rate;
            sine += out[at * 2] * std::sin(angle);
            cosine += out[at * 2] * std::cos(angle);
            power += static_cast<double>(out[at * 2]) * out[at * 2];
        }
        const double level = 2 * std::hypot(sine, cosine) / SoundDevice::Rate;
        EXPECT_NEAR(level, Level, 20) << rate;
        EXPECT_NEAR(power * 2 / SoundDevice::Rate / (level * level), 1, 1e-4) << "distortion at " << rate;
    }
}

TEST_F(SteppedSound, FollowsTheSteppedClock) {
    Clock::StartStepping();
    SoundDevice::OpenStepped();
    const auto buffer = Make(Mono, Samples(SoundDevice::Rate));
    buffer->Play(false);
    Clock::Advance(500);
    SoundDevice::Update();
    EXPECT_EQ(buffer->GetCursor(), SoundDevice::Rate);
    Clock::StopStepping();
}

TEST(SoundDevice, PlaysOnItsOwnThread) {
    ASSERT_TRUE(SoundDevice::Open());
    const auto buffer = SoundBuffer::Create({}, 4000);
    SyncEvent passed(SyncEvent::Reset::Automatic);
    buffer->SetPositions({2000}, [&] {
        while (buffer->TakePassed()) {
            passed.Set();
        }
    });
    buffer->Play(true);
    EXPECT_TRUE(passed.Wait(5000));
    EXPECT_TRUE(passed.Wait(5000));
    SoundDevice::Close();
    EXPECT_EQ(SoundBuffer::Create({}, 4000), nullptr);
}
