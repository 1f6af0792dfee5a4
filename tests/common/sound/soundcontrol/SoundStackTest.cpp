#include <cstring>

#include "soundcontrol/SoundStack.h"

#include "SoundTest.h"
#include "app/Crc.h"

namespace {

using namespace AdvSound;

class SavedSounds : public SoundTest {
protected:
    SavedSounds() {
        PutPack("bgm0000.bin", {Hum(8000, 3), Hum(4000, 3)});
        PutPack("se0000.bin", {Hum(2000, 1)});
    }

    template <typename State>
    std::vector<std::byte> Write(const State& state) const {
        const Path path = folder.Put("state", "");
        File file;
        EXPECT_EQ(file.Open(path, FileMode::Create), S_OK);
        EXPECT_EQ(state.WriteChunk(file), S_OK);
        return Bytes(ReadAll(path));
    }
    template <typename State>
    HRESULT Read(State& state, std::span<const std::byte> bytes) const {
        File file;
        EXPECT_EQ(file.Open(folder.Put("state", bytes), FileMode::Read), S_OK);
        return state.ReadChunk(file);
    }
};

}  // namespace

TEST_F(SavedSounds, EmptyStateHasTheseBytes) {
    EXPECT_EQ(ToHex(Write(CSndSnapshot())),
              "41 64 76 4D 14 00 00 00 EA E6 41 64 50 72 00 00 00 00 EA 4E "
              "41 64 76 4F 00 00 00 00 7F 33 1B 5A");
}

TEST_F(SavedSounds, ComeBackInPlaceOfWhatPlays) {
    SoundControlBgm(SoundAction::Play, 2, true, 5000, 256);  // still fading in
    SoundControlSe(SoundAction::Play, 1, false, 0, 256);     // doesn't loop: not saved
    Hear(100);
    const std::vector<std::byte> saved = Write(TheSndManager.SaveState());
    SoundControlBgm(SoundAction::Play, 1, true, 0, 256);
    SoundControlSe(SoundAction::Play, 1, true, 0, 256);

    CSndSnapshot state;
    ASSERT_EQ(Read(state, saved), S_OK);
    ASSERT_EQ(state.sounds.size(), 1u);
    EXPECT_EQ(state.sounds[0].name, u"BGM-1");
    ASSERT_EQ(TheSndManager.LoadState(state), S_OK);
    EXPECT_EQ(Hear(100), 0) << "silent until all is ready";
    TheSndManager.ResumeAll();
    EXPECT_EQ(TheSndManager.GetObjects().size(), 1u);
    EXPECT_NEAR(Hear(6000), 4000, 100);
    state.sounds.push_back(state.sounds[0]);
    EXPECT_EQ(TheSndManager.LoadState(state), E_INVALID_DATA) << "the same sound twice";
}

TEST_F(SavedSounds, PopReturnsToMusicAndDropsTheRest) {
    for (const std::uint32_t fade : {0u, 500u}) {
        SoundControlBgm(SoundAction::Play, 2, true, 0, 128);
        ASSERT_EQ(TheSoundStack.Push(TheSndManager), S_OK);
        SoundControlBgm(SoundAction::Stop, 2, false, 0, 0);
        Hear(50);
        SoundControlBgm(SoundAction::Play, 1, true, 0, 256);
        SoundControlSe(SoundAction::Play, 1, true, 0, 256);
        EXPECT_NEAR(Hear(100), 10000, 200);
        ASSERT_EQ(TheSoundStack.Pop(TheSndManager, RestoreBgm, fade), S_OK);
        EXPECT_NEAR(Hear(fade + 100), 4000, 100) << "at full volume, whatever it was";
        EXPECT_EQ(TheSndManager.GetObjects().size(), 1u);
    }
    for (const std::uint32_t fade : {0u, 500u}) {
        TheSoundStack.Push(TheSndManager);
        SoundControlBgm(SoundAction::Stop, 2, false, 2000, 0);
        Hear(500);
        TheSoundStack.Pop(TheSndManager, RestoreBgm, fade);
        EXPECT_NEAR(Hear(3000), 4000, 100) << "it was about to end";
    }
    EXPECT_EQ(TheSoundStack.Pop(TheSndManager, RestoreBgm, 0), E_NO_MORE_ITEMS);
    for (std::size_t count = 0; count < CSoundStack::MaxCount; ++count) {
        EXPECT_EQ(TheSoundStack.Push(TheSndManager), S_OK);
    }
    EXPECT_EQ(TheSoundStack.Push(TheSndManager), E_FAIL);
}

TEST_F(SavedSounds, AShorterStackReplacesALongerOne) {
    SoundControlBgm(SoundAction::Play, 1, true, 0, 256);
    CSoundStack shorter, longer;
    shorter.Push(TheSndManager);
    longer.Push(TheSndManager);
    longer.Push(TheSndManager);
    ASSERT_EQ(Read(longer, Write(shorter)), S_OK);
    EXPECT_EQ(longer.GetCount(), 1u);
    EXPECT_EQ(Write(CSoundStack()).size(), 10u);
    ASSERT_EQ(Read(longer, Write(CSoundStack())), S_OK);
    EXPECT_EQ(longer.GetCount(), 0u);
}

TEST_F(SavedSounds, DamagedStatesAreRefused) {
    SoundControlBgm(SoundAction::Play, 1, true, 1000, 256);
    const std::vector<std::byte> good = Write(TheSndManager.SaveState());
    constexpr std::size_t State = 10, Sounds = State + 10, Sound = Sounds + 10, Module = Sound + 98;
    ASSERT_EQ(good.size(), Module + 7 + 30 + 2);
    const struct {
        const char* what;
        std::size_t offset;
        std::uint32_t value;
        std::size_t blockStart, blockSize;
    } cases[]{
        {"chunk tag", 0, 0, 0, 8},
        {"length beyond the file", 4, 0x7FFFFFFF, 0, 8},
        {"negative length", 4, 0xFFFFFFFF, 0, 8},
        {"presets", State + 4, 1, State, 8},
        {"more sounds than fit", Sounds + 4, 0x10000000, Sounds, 8},
        {"a sound too many", Sounds + 4, 2, Sounds, 8},
        {"sound tag", Sound, 0, Sound, 96},
        {"module count", Sound + 92, 0xFFFFFFFF, Sound, 96},
    };
    for (const auto& row : cases) {
        std::vector<std::byte> bad = good;
        std::memcpy(&bad[row.offset], &row.value, sizeof(row.value));
        SealBlock(bad, row.blockStart, row.blockSize);
        SealBlock(bad, State, bad.size() - State - 2, Crc16Update("AdvM", 4));
        CSndSnapshot state;
        EXPECT_EQ(Read(state, bad), E_FILE_CORRUPT) << row.what;
    }
    std::vector<std::byte> bad = good;
    bad[Module + 20] ^= std::byte{1};
    CSndSnapshot state;
    EXPECT_EQ(Read(state, bad), E_FILE_CORRUPT) << "no CRC put right";
}
