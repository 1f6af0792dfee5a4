// Every setting, in the order of the settings file: width in the file, default, limits. The record, its accessors, the
// reader and the writer all follow this table.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

#include "gameres/GameRes.h"

enum class Setting : std::uint8_t {
    Adapter,
    DeviceType,
    ScreenFormat,
    TextureFormat,
    TextureFilter,
    Multisample,
    HardwareTransform,
    VerticalSync,
    PixelShader,
    VertexShader,
    Mipmap,
    WindowX,
    WindowY,
    CursorShape,
    Windowed,
    FrameRate,
    WindowOpacity,
    ScreenEffects,
    GradualEffects,
    EffectOptions,
    Confirmations,
    ExtraOptionBits,
    ExtraOptionBits2,
    SoundSwitches,
    Volumes,
    VoiceSwitches,
    VoiceVolumes,
    BgmFadeTime,
    VoiceWaitsForFade,
    SpareSoundSwitch,
    TextQuality,
    TextDecoration,
    CharacterColor,
    SimpleTextWhileSkipping,
    TextSpeed,
    AutoWaitBase,
    AutoWaitPerChar,
    CancelSkipAtChoices,
    CancelAutoAtChoices,
    CancelSkipOnKey,
    CancelAutoOnKey,
    SkipUnreadText,
    CharacterColors,
    LastSettingsPage,
    LastSavePage,
    LastSlot,
    NewestSlot,
    SaveComment,
    Reserved0,
    OtherPageChoice,
    Reserved1,
    Reserved2,
    Reserved3,
    WheelOpensBacklog,
    WheelClosesBacklog,
    WheelAdvancesText,
    CursorAutoMove,
    GlideCancelledByMouse,
    CursorMoveTime,
    CursorHide,
    PauseWhenInactive,
    OtherSwitchD,
    Reserved4,
    KeepDisplayOn,
    DenySuspend,
    OtherSwitchE,
    ControllerKind,
    VibrateAtChoices,
    SliderInput,
    DiVibrationEffect,
    DiHighFreqMode,
    DiHighFreqStrength,
    DiLowFreqMode,
    DiLowFreqStrength,
    XiVibration,
    XiVibrationStrength,
    ShowBootDialog,
    CgVoice,
    OtherSwitchA,
    VoiceKeptOnPageTurn,
    OtherPageChoice2,
    OtherSwitchB,
    OtherSwitchC,
    TrayAutoHide,
    ConfirmPageSwitch,
    ExtraSwitch0,
    ExtraSwitch1,
    ExtraSwitch2,
    ExtraSwitch3,
    ExtraSwitch4,
    ExtraSwitch5,
    ExtraSwitch6,
    ExtraSwitch7,
    ExtraSwitch8,
    ExtraSwitch9,
    ExtraSwitch10,
    ExtraChoice,
};

inline constexpr std::size_t SettingListMax = 7;

struct SettingRow {
    Setting setting;
    std::uint8_t bytes;  ///< Width of one value in the file.
    std::uint8_t count = 1;
    std::array<std::uint32_t, SettingListMax> standard{};
    std::uint32_t least = 0;
    std::uint32_t most = 0xFFFFFFFF;
    bool isIndex = false;  ///< Others look things up by it: a file can't bring in a value beyond the limits.
};

namespace SettingRows {

constexpr SettingRow Flag(Setting setting, bool standard) {
    return {setting, 1, 1, {standard ? 1u : 0u}};
}

constexpr SettingRow Number(Setting setting, std::uint8_t bytes, std::uint32_t standard, std::uint32_t least = 0,
                            std::uint32_t most = 0xFFFFFFFF) {
    return {setting, bytes, 1, {standard}, least, most};
}

constexpr SettingRow Index(Setting setting, std::uint32_t standard, std::uint32_t most) {
    return {setting, 1, 1, {standard}, 0, most, true};
}

constexpr SettingRow List(Setting setting, std::uint8_t bytes, std::uint8_t count, std::uint32_t standard,
                          std::uint32_t most) {
    SettingRow row{setting, bytes, count, {}, 0, most};
    row.standard.fill(standard);
    return row;
}

/// Each speaker's own colour; the three general classes start with theirs switched off by a top byte of 0xFF.
constexpr SettingRow Colors(Setting setting) {
    constexpr std::uint32_t OwnColorOff = 0xFF000000;
    constexpr std::size_t GeneralClasses = 3;
    SettingRow row{setting, 4, static_cast<std::uint8_t>(GameResSpeakerColors.size())};
    for (std::size_t speaker = 0; speaker < GameResSpeakerColors.size(); ++speaker) {
        row.standard[speaker] = GameResSpeakerColors[speaker] | (speaker < GeneralClasses ? OwnColorOff : 0);
    }
    return row;
}

}  // namespace SettingRows

inline constexpr auto SettingsTable = [] {
    using namespace SettingRows;
    constexpr std::uint32_t AllBits = 0xFFFFFFFF;
    constexpr std::uint32_t None = 0xFFFFFFFF;
    return std::to_array<SettingRow>({
        Number(Setting::Adapter, 4, 0),
        Number(Setting::DeviceType, 4, 1),
        Number(Setting::ScreenFormat, 4, 0),
        Number(Setting::TextureFormat, 4, 21),
        Number(Setting::TextureFilter, 4, 1),
        Number(Setting::Multisample, 4, 0),
        Flag(Setting::HardwareTransform, true),
        Flag(Setting::VerticalSync, false),
        Flag(Setting::PixelShader, true),
        Flag(Setting::VertexShader, true),
        Flag(Setting::Mipmap, false),
        Number(Setting::WindowX, 4, 0),
        Number(Setting::WindowY, 4, 0),
        Index(Setting::CursorShape, 0, 5),
        Flag(Setting::Windowed, true),
        Number(Setting::FrameRate, 1, 2, 0, 4),
        Number(Setting::WindowOpacity, 2, 200, 0, 255),
        Number(Setting::ScreenEffects, 4, 1),
        Number(Setting::GradualEffects, 4, 1),
        Number(Setting::EffectOptions, 4, AllBits),
        Number(Setting::Confirmations, 4, AllBits),
        Number(Setting::ExtraOptionBits, 1, 7),
        Number(Setting::ExtraOptionBits2, 1, 1),
        Number(Setting::SoundSwitches, 4, 0x1F),
        List(Setting::Volumes, 4, 5, 153, 255),
        Number(Setting::VoiceSwitches, 4, AllBits),
        List(Setting::VoiceVolumes, 2, 7, 255, 255),
        Number(Setting::BgmFadeTime, 4, 1000, 500, 5000),
        Flag(Setting::VoiceWaitsForFade, false),
        Flag(Setting::SpareSoundSwitch, true),
        Number(Setting::TextQuality, 1, 6),
        Flag(Setting::TextDecoration, true),
        Flag(Setting::CharacterColor, true),
        Flag(Setting::SimpleTextWhileSkipping, false),
        Number(Setting::TextSpeed, 4, 20),
        Number(Setting::AutoWaitBase, 4, 2000),
        Number(Setting::AutoWaitPerChar, 4, 80),
        Flag(Setting::CancelSkipAtChoices, true),
        Flag(Setting::CancelAutoAtChoices, true),
        Flag(Setting::CancelSkipOnKey, true),
        Flag(Setting::CancelAutoOnKey, true),
        Flag(Setting::SkipUnreadText, false),
        Colors(Setting::CharacterColors),
        Number(Setting::LastSettingsPage, 4, None),
        Number(Setting::LastSavePage, 4, 0),
        Number(Setting::LastSlot, 4, 0),
        Number(Setting::NewestSlot, 4, None),
        Flag(Setting::SaveComment, true),
        Number(Setting::Reserved0, 1, 1),
        Number(Setting::OtherPageChoice, 1, 0),
        Number(Setting::Reserved1, 1, 0),
        Number(Setting::Reserved2, 4, 500),
        Number(Setting::Reserved3, 1, 1),
        Flag(Setting::WheelOpensBacklog, true),
        Flag(Setting::WheelClosesBacklog, true),
        Flag(Setting::WheelAdvancesText, true),
        Flag(Setting::CursorAutoMove, false),
        Flag(Setting::GlideCancelledByMouse, false),
        Number(Setting::CursorMoveTime, 2, 300, 1, 30000),
        Number(Setting::CursorHide, 4, 5000, 1000, 10000),
        Flag(Setting::PauseWhenInactive, true),
        Flag(Setting::OtherSwitchD, false),
        Number(Setting::Reserved4, 1, 0),
        Flag(Setting::KeepDisplayOn, false),
        Flag(Setting::DenySuspend, false),
        Flag(Setting::OtherSwitchE, false),
        Number(Setting::ControllerKind, 1, 0),
        Flag(Setting::VibrateAtChoices, true),
        Flag(Setting::SliderInput, false),
        Index(Setting::DiVibrationEffect, 0, 16),
        Index(Setting::DiHighFreqMode, 1, 2),
        Number(Setting::DiHighFreqStrength, 1, 100, 0, 100),
        Index(Setting::DiLowFreqMode, 2, 2),
        Number(Setting::DiLowFreqStrength, 1, 100, 0, 100),
        Flag(Setting::XiVibration, false),
        Number(Setting::XiVibrationStrength, 1, 100, 0, 100),
        Flag(Setting::ShowBootDialog, true),
        Flag(Setting::CgVoice, true),
        Flag(Setting::OtherSwitchA, false),
        Number(Setting::VoiceKeptOnPageTurn, 1, 0),
        Number(Setting::OtherPageChoice2, 1, 0, 0, 3),
        Flag(Setting::OtherSwitchB, true),
        Flag(Setting::OtherSwitchC, false),
        Flag(Setting::TrayAutoHide, true),
        Flag(Setting::ConfirmPageSwitch, false),
        Flag(Setting::ExtraSwitch0, true),
        Flag(Setting::ExtraSwitch1, false),
        Flag(Setting::ExtraSwitch2, false),
        Flag(Setting::ExtraSwitch3, true),
        Flag(Setting::ExtraSwitch4, true),
        Flag(Setting::ExtraSwitch5, true),
        Flag(Setting::ExtraSwitch6, false),
        Flag(Setting::ExtraSwitch7, true),
        Flag(Setting::ExtraSwitch8, true),
        Flag(Setting::ExtraSwitch9, true),
        Flag(Setting::ExtraSwitch10, false),
        Number(Setting::ExtraChoice, 1, 0, 0, 2),
    });
}();

constexpr const SettingRow& GetSettingRow(Setting setting) {
    return SettingsTable[static_cast<std::size_t>(setting)];
}

/// Where each setting's first value lies in the record.
inline constexpr auto SettingSlots = [] {
    std::array<std::uint32_t, SettingsTable.size() + 1> slots{};
    for (std::size_t row = 0; row < SettingsTable.size(); ++row) {
        slots[row + 1] = slots[row] + SettingsTable[row].count;
    }
    return slots;
}();
constexpr std::uint32_t SettingSlot(Setting setting) {
    return SettingSlots[static_cast<std::size_t>(setting)];
}
constexpr std::size_t SettingSlotCount() {
    return SettingSlots.back();
}

/// Bytes of all fields in the settings file.
constexpr std::size_t SettingsStoredSize() {
    std::size_t size = 0;
    for (const SettingRow& row : SettingsTable) {
        size += std::size_t{row.bytes} * row.count;
    }
    return size;
}

static_assert(SettingsTable.size() == 97 && SettingsStoredSize() == 230, "existing settings files must stay readable");
static_assert(
    [] {
        for (std::size_t row = 0; row < SettingsTable.size(); ++row) {
            if (static_cast<std::size_t>(SettingsTable[row].setting) != row) {
                return false;
            }
        }
        return true;
    }(),
    "the table follows the order of Setting");
