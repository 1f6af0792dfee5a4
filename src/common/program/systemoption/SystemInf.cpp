#include "systemoption/SystemInf.h"

#include "app/ByteReader.h"
#include "app/ByteWriter.h"
#include "app/Log.h"
#include "systemoption/AnalogKeySetting.h"
#include "systemoption/KeyAssignInfo.h"

namespace {

constexpr std::uint32_t ColorMask = 0x00FFFFFF;
constexpr std::uint32_t ColorOffBits = 0xFF000000;
constexpr std::uint32_t EffectOptionCount = 4;
constexpr std::uint32_t ExtraSwitchCount = 11;

/// Logs "error" and answers false.
bool Refuse(std::source_location where = std::source_location::current()) {
    LogFail(E_INVALIDARG, where);
    return false;
}

Setting ExtraSwitch(std::uint32_t index) {
    return static_cast<Setting>(static_cast<std::uint32_t>(Setting::ExtraSwitch0) + index);
}

}  // namespace

CSystemInf TheSystemInf;

void CSystemInf::SetClamped(Setting setting, std::uint32_t value) {
    const SettingRow& row = GetSettingRow(setting);
    Set(setting, std::clamp(value, row.least, row.most));
}

void CSystemInf::SetOrKeep(Setting setting, std::uint32_t value) {
    if (value <= GetSettingRow(setting).most) {
        Set(setting, value);
    }
}

bool CSystemInf::SetIfAllowed(Setting setting, std::uint32_t value) {
    if (value > GetSettingRow(setting).most) {
        return Refuse();
    }
    Set(setting, value);
    return true;
}

void CSystemInf::CopyFrom(const CSystemInf& from, std::span<const Setting> settings) {
    for (const Setting setting : settings) {
        for (std::uint32_t index = 0; index < GetSettingRow(setting).count; ++index) {
            Set(setting, from.Get(setting, index), index);
        }
    }
}

SBootSettings CSystemInf::GetBootSettings() const {
    return {.adapter = Get(Setting::Adapter),
            .deviceType = Get(Setting::DeviceType),
            .screenFormat = Get(Setting::ScreenFormat),
            .textureFormat = Get(Setting::TextureFormat),
            .textureFilter = Get(Setting::TextureFilter),
            .multisample = Get(Setting::Multisample),
            .hardwareTransform = IsOn(Setting::HardwareTransform),
            .verticalSync = IsOn(Setting::VerticalSync),
            .pixelShader = IsOn(Setting::PixelShader),
            .vertexShader = IsOn(Setting::VertexShader),
            .mipmap = IsOn(Setting::Mipmap)};
}

void CSystemInf::SetBootSettings(const SBootSettings& boot) {
    Set(Setting::Adapter, boot.adapter);
    Set(Setting::DeviceType, boot.deviceType);
    Set(Setting::ScreenFormat, boot.screenFormat);
    Set(Setting::TextureFormat, boot.textureFormat);
    Set(Setting::TextureFilter, boot.textureFilter);
    Set(Setting::Multisample, boot.multisample);
    Switch(Setting::HardwareTransform, boot.hardwareTransform);
    Switch(Setting::VerticalSync, boot.verticalSync);
    Switch(Setting::PixelShader, boot.pixelShader);
    Switch(Setting::VertexShader, boot.vertexShader);
    Switch(Setting::Mipmap, boot.mipmap);
}

POINT CSystemInf::GetWindowPos() const {
    return {GetSigned(Setting::WindowX), GetSigned(Setting::WindowY)};
}

void CSystemInf::SetWindowPos(std::int32_t x, std::int32_t y) {
    SetSigned(Setting::WindowX, x);
    SetSigned(Setting::WindowY, y);
}

std::uint32_t CSystemInf::GetFrameInterval() const {
    constexpr std::array<std::uint32_t, 3> Intervals{66, 33, 16};
    const std::uint32_t index = GetFrameRateIndex();
    return index < Intervals.size() ? Intervals[index] : 1;
}

bool CSystemInf::IsScreenEffectEnabled(bool) const {
    return IsOn(Setting::ScreenEffects);
}

bool CSystemInf::IsGradualEffectEnabled(bool) const {
    return IsOn(Setting::GradualEffects);
}

bool CSystemInf::IsEffectOptionEnabled(std::uint32_t bit, bool force) const {
    if (bit >= EffectOptionCount) {
        return Refuse();
    }
    return (force || TheSystemInf.IsScreenEffectEnabled()) && (Get(Setting::EffectOptions) >> bit & 1) != 0;
}

bool CSystemInf::SetEffectOption(std::uint32_t bit, bool on) {
    if (bit >= EffectOptionCount) {
        return Refuse();
    }
    SwitchBits(Setting::EffectOptions, 1u << bit, on);
    return true;
}

void CSystemInf::SetVolume(std::uint32_t channel, std::int32_t volume) {
    const auto loudest = static_cast<std::int32_t>(GetSettingRow(Setting::Volumes).most);
    Set(Setting::Volumes, static_cast<std::uint32_t>(std::clamp(volume, 0, loudest)), channel % SoundChannel::Count);
}

bool CSystemInf::IsCharacterVoiceEnabled(std::uint32_t speaker) const {
    return (Get(Setting::VoiceSwitches) >> (speaker % 32) & 1) != 0;
}

void CSystemInf::SetCharacterVoiceEnabled(std::uint32_t speaker, bool on) {
    SwitchBits(Setting::VoiceSwitches, 1u << (speaker % 32), on);
}

std::uint32_t CSystemInf::GetCharacterVoiceVolume(std::uint32_t speaker) const {
    return speaker < SpeakerCount ? Get(Setting::VoiceVolumes, speaker) : 0;
}

bool CSystemInf::SetCharacterVoiceVolume(std::uint32_t speaker, std::uint32_t volume) {
    if (speaker >= SpeakerCount || volume > GetSettingRow(Setting::VoiceVolumes).most) {
        return Refuse();
    }
    Set(Setting::VoiceVolumes, volume, speaker);
    return true;
}

std::int32_t CSystemInf::GetCharacterTextColor(std::uint32_t speaker, bool raw) const {
    if (speaker >= SpeakerCount || (!raw && !IsCharacterColorOn(speaker))) {
        return NoColor;
    }
    return static_cast<std::int32_t>(Get(Setting::CharacterColors, speaker) & ColorMask);
}

bool CSystemInf::SetCharacterTextColor(std::uint32_t speaker, std::uint32_t rgb) {
    if (speaker >= SpeakerCount) {
        return false;
    }
    const std::uint32_t top = Get(Setting::CharacterColors, speaker) & ~ColorMask;
    Set(Setting::CharacterColors, top | (rgb & ColorMask), speaker);
    return true;
}

bool CSystemInf::IsCharacterColorOn(std::uint32_t speaker) const {
    return speaker < SpeakerCount && (Get(Setting::CharacterColors, speaker) & ~ColorMask) == 0;
}

bool CSystemInf::SetCharacterColorOn(std::uint32_t speaker, bool on) {
    if (speaker >= SpeakerCount) {
        return false;
    }
    const std::uint32_t color = Get(Setting::CharacterColors, speaker) & ColorMask;
    Set(Setting::CharacterColors, on ? color : color | ColorOffBits, speaker);
    return true;
}

bool CSystemInf::IsConfirmEnabled(std::uint32_t id) const {
    if (id == Confirm::Never || id == Confirm::Always) {
        return id == Confirm::Always;
    }
    if (id >= Confirm::Count) {
        return Refuse();
    }
    return (Get(Setting::Confirmations) >> id & 1) != 0;
}

bool CSystemInf::SetConfirmEnabled(std::uint32_t id, bool on) {
    if (id >= Confirm::Count) {
        return Refuse();
    }
    SwitchBits(Setting::Confirmations, 1u << id, on);
    return true;
}

std::uint32_t CSystemInf::GetCursorHideDelay(bool force) const {
    constexpr std::uint32_t StaysVisible = 0xFFFFFFFF;
    return force || IsCursorAutoHide() ? Get(Setting::CursorHide) & ~CursorAutoHideBit : StaysVisible;
}

void CSystemInf::SetCursorHideDelay(std::uint32_t milliseconds) {
    const bool autoHide = IsCursorAutoHide();
    SetClamped(Setting::CursorHide, milliseconds);
    SetCursorAutoHide(autoHide);
}

bool CSystemInf::IsVibrationEnabled() const {
    switch (GetControllerType()) {
        case JoystickController:
            return GetDiVibrationEffect() != 0;
        case PadController:
            return IsXiVibration();
        default:
            return false;
    }
}

bool CSystemInf::IsExtraSwitch(std::uint32_t index) const {
    return index < ExtraSwitchCount ? IsOn(ExtraSwitch(index)) : Refuse();
}

void CSystemInf::SetExtraSwitch(std::uint32_t index, bool on) {
    if (index >= ExtraSwitchCount) {
        Refuse();
        return;
    }
    Switch(ExtraSwitch(index), on);
}

void CSystemInf::SetExtraChoice(std::uint32_t choice) {
    Set(Setting::ExtraChoice, choice <= GetSettingRow(Setting::ExtraChoice).most ? choice : 0);
}

std::array<std::byte, CSystemInf::StoredSize> CSystemInf::Store() const {
    std::array<std::byte, StoredSize> bytes{};
    std::size_t at = 0;
    for (const SettingRow& row : SettingsTable) {
        for (std::uint32_t index = 0; index < row.count; ++index) {
            const std::uint32_t value = Get(row.setting, index);
            std::memcpy(&bytes[at], &value, row.bytes);
            at += row.bytes;
        }
    }
    return bytes;
}

void CSystemInf::Restore(const std::array<std::byte, StoredSize>& bytes) {
    std::size_t at = 0;
    for (const SettingRow& row : SettingsTable) {
        for (std::uint32_t index = 0; index < row.count; ++index) {
            std::uint32_t value = 0;
            std::memcpy(&value, &bytes[at], row.bytes);
            at += row.bytes;
            Set(row.setting, row.isIndex && value > row.most ? row.standard[index] : value, index);
        }
    }
}
