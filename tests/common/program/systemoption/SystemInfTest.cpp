#include "systemoption/SystemInf.h"

#include <gtest/gtest.h>

#include "AppFolders.h"
#include "AppStrings.h"
#include "DiskFull.h"
#include "TestFiles.h"
#include "dx/360Controller.h"
#include "systemoption/AnalogKeySetting.h"
#include "systemoption/KeyAssignInfo.h"

namespace {

constexpr std::size_t FieldsAt = 20;
constexpr std::size_t KeysAt = FieldsAt + CSystemInf::StoredSize + 2;

/// A save folder of its own, with all settings at their defaults.
class SettingsFile : public testing::Test {
protected:
    SettingsFile() {
        AppFolders().save = m_folder.Root();
        SystemInfResetAll();
    }
    ~SettingsFile() override {
        SystemInfResetAll();
        AppFolders().save.clear();
    }

    std::vector<std::byte> SaveAndRead() const {
        EXPECT_EQ(SystemInfSave(), S_OK);
        return Bytes(ReadAll(m_path));
    }

    const TempFolder m_folder;
    const Path m_path = m_folder.Root() + Path(SettingsFileName);
};

}  // namespace

TEST_F(SettingsFile, HasTheseBytes) {
    const std::vector<std::byte> file = SaveAndRead();
    ASSERT_GT(file.size(), KeysAt + 10);
    const std::span<const std::byte> bytes(file);
    EXPECT_EQ(ToHex(bytes.first(18)), ToHex(FromHex("42 52 45 58 53 61 72 76 65 6C 53 59 53 4D 00 00 00 00")));
    EXPECT_EQ(ToHex(bytes.subspan(FieldsAt, CSystemInf::StoredSize)),
              ToHex(FromHex("00 00 00 00 01 00 00 00 00 00 00 00 15 00 00 00 01 00 00 00 00 00 00 00 01 00 01 01 00"
                            "00 00 00 00 00 00 00 00 00 01 02 C8 00 01 00 00 00 01 00 00 00 FF FF FF FF FF FF FF FF"
                            "07 01 1F 00 00 00 99 00 00 00 99 00 00 00 99 00 00 00 99 00 00 00 99 00 00 00"
                            "FF FF FF FF FF 00 FF 00 FF 00 FF 00 FF 00 FF 00 FF 00 E8 03 00 00 00 01 06 01 01 00"
                            "14 00 00 00 D0 07 00 00 50 00 00 00 01 01 01 01 00"
                            "F0 F0 FF FF FF EF EE FF EE EE EE FF 9B A8 FF 00 9B D1 FF 00 9B F7 FF 00 9B FF EC 00"
                            "FF FF FF FF 00 00 00 00 00 00 00 00 FF FF FF FF 01 01 00 00 F4 01 00 00 01 01 01 01"
                            "00 00 2C 01 88 13 00 00 01 00 00 00 00 00 00 01 00 00 01 64 02 64 00 64"
                            "01 01 00 00 00 01 00 01 00 01 00 00 01 01 01 00 01 01 01 00 00")));
    // 54 keys of 21 bytes follow their header, then 17 chunks of 14 + 66 bytes.
    EXPECT_EQ(ToHex(bytes.subspan(KeysAt, 8)), ToHex(FromHex("4B 79 41 49 36 00 00 00")));
    EXPECT_EQ(ToHex(bytes.subspan(KeysAt + 10, 19)),
              ToHex(FromHex("41 73 40 3A 08 00 00 00 00 00 00 00 26 00 00 00 00 00 00")));
    EXPECT_EQ(file.size(), KeysAt + 10 + 54 * 21 + 17 * 80);
}

TEST_F(SettingsFile, ComesBackAsItWasSaved) {
    TheSystemInf.SetWindowPos(-7, 40);
    TheSystemInf.SetCharacterVoiceVolume(6, 12);
    TheSystemInf.SetNewestSlot(33);
    TheKeyAssign.RemoveAction(0x2000);
    TheKeyAssign.Add(0x2000, {.code = 'S', .ctrl = true});
    TheAnalogSettings.GetPad().SetDeadZone(CAnalogKeySetting::Trigger2, false, 77);
    const CSystemInf settings = TheSystemInf;
    const CKeyAssignInfo keys = TheKeyAssign;
    const CAnalogKeySettingPack analog = TheAnalogSettings;
    ASSERT_EQ(SystemInfSave(), S_OK);
    SystemInfResetAll();
    ASSERT_EQ(SystemInfLoad(), S_OK);
    EXPECT_EQ(TheSystemInf, settings);
    EXPECT_EQ(TheKeyAssign, keys);
    EXPECT_EQ(TheAnalogSettings, analog);
}

TEST_F(SettingsFile, DamageIsFoundWhereverItIs) {
    const std::vector<std::byte> good = SaveAndRead();
    const std::size_t analogAt = good.size() - 17 * 80;
    const struct {
        const char* what;
        std::size_t offset;
        std::uint8_t value;
        std::size_t blockStart, blockSize;  // gets a new CRC, so that the value itself is judged
        HRESULT result;
    } cases[]{
        {"magic", 0, 'X', 0, 18, E_FILE_CORRUPT},
        {"name", 9, 'X', 0, 18, E_FILE_CORRUPT},
        {"tag", 10, 'X', 0, 18, E_FILE_CORRUPT},
        {"version", 14, 1, 0, 18, E_FILE_CORRUPT},
        {"header", 18, 0, 0, 0, E_FILE_CORRUPT},
        {"first field", FieldsAt, 9, 0, 0, E_FILE_CORRUPT},
        {"last field", KeysAt - 3, 9, 0, 0, E_FILE_CORRUPT},
        {"key table's tag", KeysAt, 'X', KeysAt, 8, E_FILE_CORRUPT},
        {"more keys than there are", KeysAt + 4, 55, KeysAt, 8, E_FILE_CORRUPT},
        {"a modifier that is neither on nor off", KeysAt + 10 + 17, 2, KeysAt + 10, 19, E_FILE_CORRUPT},
        {"a key of two actions", KeysAt + 10 + 12, 13, KeysAt + 10, 19, E_FAIL},
        {"chunk header", analogAt + 4, 1, 0, 0, E_BAD_CHUNK},
        {"chunk version", analogAt + 4, 1, analogAt, 12, E_BAD_VERSION},
        {"chunk tag", analogAt, 'X', analogAt, 12, E_BAD_CHUNK},
        {"thresholds", analogAt + 14, 1, 0, 0, E_BAD_CHUNK},
    };
    for (const auto& damage : cases) {
        std::vector<std::byte> bad = good;
        bad[damage.offset] = std::byte(damage.value);
        if (damage.blockSize != 0) {
            SealBlock(bad, damage.blockStart, damage.blockSize);
        }
        m_folder.Put("SarvelSys.bin", bad);
        EXPECT_EQ(SystemInfLoad(), damage.result) << damage.what;
    }
    for (const std::size_t size : {std::size_t{0}, std::size_t{19}, KeysAt, good.size() - 1}) {
        m_folder.Put("SarvelSys.bin", std::span(good).first(size));
        EXPECT_EQ(SystemInfLoad(), E_END_OF_FILE) << size;
    }
}

TEST_F(SettingsFile, IndicesOutOfRangeBecomeDefaultsAndOtherValuesStay) {
    std::vector<std::byte> file = SaveAndRead();
    const auto set = [&](std::size_t offset, std::uint8_t value) { file[offset] = std::byte(value); };
    set(57, 6);     // cursor shape
    set(222, 17);   // vibrating joystick
    set(223, 3);    // high-frequency mode
    set(225, 200);  // low-frequency mode
    set(224, 250);  // a strength, which nobody looks anything up by
    SealBlock(file, FieldsAt, CSystemInf::StoredSize);
    m_folder.Put("SarvelSys.bin", file);
    ASSERT_EQ(SystemInfLoad(), S_OK);
    EXPECT_EQ(TheSystemInf.GetCursorShape(), 0u);
    EXPECT_EQ(TheSystemInf.GetDiVibrationEffect(), 0u);
    EXPECT_EQ(TheSystemInf.GetDiHighFreqMode(), 1u);
    EXPECT_EQ(TheSystemInf.GetDiLowFreqMode(), 2u);
    EXPECT_EQ(TheSystemInf.GetDiHighFreqStrength(), 250u);
}

TEST_F(SettingsFile, SurvivesAFullDiskAndConfigurationMode) {
    const std::vector<std::byte> good = SaveAndRead();
    TheSystemInf.SetLastSlot(5);
    {
        const DiskFull full(300);
        EXPECT_TRUE(Failed(SystemInfSave()));
    }
    EXPECT_EQ(Bytes(ReadAll(m_path)), good);
    SystemInfEnterConfigMode();
    EXPECT_EQ(SystemInfSave(), E_WRONG_STATE);
    SystemInfLeaveConfigMode();
    EXPECT_EQ(Bytes(ReadAll(m_path)), good);
    EXPECT_EQ(m_folder.Count(), 1u);
}

TEST(SystemInf, SettersKeepTheirLimits) {
    CSystemInf settings;
    settings.SetVolume(7, 300);
    EXPECT_EQ(settings.GetVolume(SoundChannel::Voice), 255u);
    settings.SetVolume(0, -1);
    EXPECT_EQ(settings.GetVolume(SoundChannel::Bgm), 0u);
    settings.SetBgmFadeTime(100);
    EXPECT_EQ(settings.GetBgmFadeTime(), 500u);
    settings.SetCursorMoveTime(0);
    EXPECT_EQ(settings.GetCursorMoveTime(), 1u);
    settings.SetDiHighFreqMode(3);
    EXPECT_EQ(settings.GetDiHighFreqMode(), 1u);
    settings.SetExtraChoice(2);
    settings.SetExtraChoice(3);
    EXPECT_EQ(settings.GetExtraChoice(), 0u);
    EXPECT_TRUE(settings.SetFrameRateIndex(4));
    EXPECT_FALSE(settings.SetFrameRateIndex(5));
    EXPECT_EQ(settings.GetFrameInterval(), 1u);
    EXPECT_FALSE(settings.SetCharacterVoiceVolume(7, 1));
    EXPECT_EQ(settings.GetCharacterVoiceVolume(7), 0u);
}

TEST(SystemInf, SeveralValuesShareAField) {
    CSystemInf settings;
    EXPECT_EQ(settings.GetCursorHideDelay(false), 0xFFFFFFFFu);
    settings.SetCursorAutoHide(true);
    settings.SetCursorHideDelay(20000);
    EXPECT_TRUE(settings.IsCursorAutoHide());
    EXPECT_EQ(settings.GetCursorHideDelay(false), 10000u);

    EXPECT_EQ(settings.GetCharacterTextColor(3, false), 0xFFA89B);
    settings.SetCharacterColorOn(3, false);
    EXPECT_EQ(settings.GetCharacterTextColor(3, false), CSystemInf::NoColor);
    settings.SetCharacterTextColor(3, 0x123456);
    EXPECT_EQ(settings.GetCharacterTextColor(3, true), 0x123456);
    EXPECT_FALSE(settings.IsCharacterColorOn(3));
}

TEST(SystemInf, ConfirmationsAndEffectsAnswerForSpecialCases) {
    CSystemInf settings;
    for (std::uint32_t id = 0; id < Confirm::Count; ++id) {
        EXPECT_TRUE(settings.SetConfirmEnabled(id, false));
        EXPECT_FALSE(settings.IsConfirmEnabled(id));
    }
    EXPECT_TRUE(settings.IsConfirmEnabled(Confirm::Always));
    EXPECT_FALSE(settings.IsConfirmEnabled(Confirm::Never));
    EXPECT_FALSE(settings.IsConfirmEnabled(18));
    EXPECT_FALSE(SystemInfClearConfirm(18, true));

    EXPECT_TRUE(settings.IsEffectOptionEnabled(2));
    TheSystemInf.SetScreenEffect(false);
    EXPECT_FALSE(settings.IsEffectOptionEnabled(2));
    EXPECT_TRUE(settings.IsEffectOptionEnabled(2, true));
    TheSystemInf.SetScreenEffect(true);
    EXPECT_FALSE(settings.SetEffectOption(4, true));
}

TEST(AnalogSettings, EachDeadZoneOfAPadReachesItsOwnDirection) {
    using Zones = CAnalogKeySetting;
    CAnalogKeySettingPack pack;
    std::int32_t value = 0;
    for (const auto axis : {Zones::X, Zones::Y, Zones::RotationX, Zones::RotationY}) {
        pack.GetPad().SetDeadZone(axis, true, ++value);
        pack.GetPad().SetDeadZone(axis, false, ++value);
    }
    pack.GetPad().SetDeadZone(Zones::Trigger1, true, 9);
    pack.GetPad().SetDeadZone(Zones::Trigger2, true, 10);
    std::vector<std::int32_t> levels(C360Controller::LevelCount);
    AnalogSettingsApply(
        pack, [](std::size_t, std::uint32_t, bool, std::int32_t) {},
        [&levels](std::uint32_t level, std::int32_t threshold) { levels.at(level) = threshold; });
    EXPECT_EQ(levels, (std::vector<std::int32_t>{2, 1, 3, 4, 6, 5, 7, 8, 9, 10})) << "left, right, up, down";
}
