// The player's settings: one record for the whole run, read everywhere through the accessors below.
// SettingsTable.h names every field with its default, its limits and its place in the settings file.
#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "base/Geometry.h"
#include "base/Result.h"
#include "files/File.h"
#include "systemoption/SettingsTable.h"

class CKeyAssignInfo;
class CAnalogKeySettingPack;

/// What the drawing device is started with. Formats and types are the device's own numbers.
struct SBootSettings {
    std::uint32_t adapter = 0;
    std::uint32_t deviceType = 1;    ///< 1 hardware, 2 reference.
    std::uint32_t screenFormat = 0;  ///< 0: a window, else the format of the full-screen mode.
    std::uint32_t textureFormat = 21;
    std::uint32_t textureFilter = 1;  ///< 0 none, 1 bilinear, 2 to 6 anisotropic x2 to x32.
    std::uint32_t multisample = 0;
    bool hardwareTransform = true;
    bool verticalSync = false;
    bool pixelShader = true;
    bool vertexShader = true;
    bool mipmap = false;
    bool operator==(const SBootSettings&) const = default;
};

/// Channels of GetVolume, and the bits of TestSoundFlag.
namespace SoundChannel {
inline constexpr std::uint32_t Bgm = 0, Se = 1, Voice = 2, SystemSe = 3;
/// How much of its volume music keeps while a voice speaks. The flag: whether it fades then at all.
inline constexpr std::uint32_t BgmUnderVoice = 4;
inline constexpr std::uint32_t Count = 5;
}  // namespace SoundChannel

/// Questions that the player can switch off one by one.
namespace Confirm {
inline constexpr std::uint32_t SkipUnread = 0, Save = 1, Load = 2, QuickSave = 3, QuickLoad = 4, DeleteSave = 6;
inline constexpr std::uint32_t ReturnToTitle = 7, Quit = 8, ApplySettings = 9, CancelSettings = 10, ReturnToScenes = 11;
inline constexpr std::uint32_t DiscardItem = 16, LeaveSkills = 17;
inline constexpr std::uint32_t Count = 18;
inline constexpr std::uint32_t Never = 19, Always = 20;  ///< Not switches: for dialogs that never or always ask.
}  // namespace Confirm

class CSystemInf {
public:
    static constexpr std::uint32_t SpeakerCount = 7;
    static constexpr std::int32_t NoColor = -1;

    constexpr CSystemInf() { SetDefaults(); }
    constexpr void SetDefaults();
    bool operator==(const CSystemInf&) const = default;
    /// Takes over these settings; all others stay as they are.
    void CopyFrom(const CSystemInf& from, std::span<const Setting> settings);

    // Window and screen.
    SBootSettings GetBootSettings() const;
    void SetBootSettings(const SBootSettings& boot);
    POINT GetWindowPos() const;
    void SetWindowPos(std::int32_t x, std::int32_t y);
    bool IsWindowed() const { return IsOn(Setting::Windowed); }
    void SetWindowed(bool on) { Switch(Setting::Windowed, on); }
    std::uint32_t GetFrameRateIndex() const { return Get(Setting::FrameRate); }
    bool SetFrameRateIndex(std::uint32_t index) { return SetIfAllowed(Setting::FrameRate, index); }
    std::uint32_t GetFrameInterval() const;  ///< Milliseconds.
    /// 0 to 5, though there are only two cursors: see SetCursorShape in MainWindow.h.
    std::uint32_t GetCursorShape() const { return Get(Setting::CursorShape); }
    bool SetCursorShape(std::uint32_t shape) { return SetIfAllowed(Setting::CursorShape, shape); }
    std::uint32_t GetWindowOpacity() const { return Get(Setting::WindowOpacity); }
    void SetWindowOpacity(std::uint32_t opacity) { SetClamped(Setting::WindowOpacity, opacity); }
    /// The setting alone decides, as it does for gradual effects: `force` changes nothing.
    bool IsScreenEffectEnabled(bool force = false) const;
    void SetScreenEffect(bool on) { Switch(Setting::ScreenEffects, on); }
    bool IsGradualEffectEnabled(bool force = false) const;
    void SetGradualEffect(bool on) { Switch(Setting::GradualEffects, on); }
    bool IsScreenAnimationEnabled() const { return (Get(Setting::EffectOptions) & ScreenAnimationBits) != 0; }
    void SetScreenAnimation(bool on) { SwitchBits(Setting::EffectOptions, ScreenAnimationBits, on); }
    /// Bits 0 to 3; off while screen effects are off in the settings in force, unless forced.
    bool IsEffectOptionEnabled(std::uint32_t bit, bool force = false) const;
    bool SetEffectOption(std::uint32_t bit, bool on);

    // Sound. Volumes are 0 to 255.
    std::uint32_t GetVolume(std::uint32_t channel) const {
        return Get(Setting::Volumes, channel % SoundChannel::Count);
    }
    void SetVolume(std::uint32_t channel, std::int32_t volume);
    bool TestSoundFlag(std::uint32_t bit) const { return (Get(Setting::SoundSwitches) >> (bit % 32) & 1) != 0; }
    void SetSoundFlag(std::uint32_t bit, bool on) { SwitchBits(Setting::SoundSwitches, 1u << (bit % 32), on); }
    bool IsBgmEnabled() const { return TestSoundFlag(SoundChannel::Bgm); }
    void SetBgmEnabled(bool on) { SetSoundFlag(SoundChannel::Bgm, on); }
    bool IsSeEnabled() const { return TestSoundFlag(SoundChannel::Se); }
    void SetSeEnabled(bool on) { SetSoundFlag(SoundChannel::Se, on); }
    bool IsVoiceEnabled() const { return TestSoundFlag(SoundChannel::Voice); }
    void SetVoiceEnabled(bool on) { SetSoundFlag(SoundChannel::Voice, on); }
    bool IsSystemSeEnabled() const { return TestSoundFlag(SoundChannel::SystemSe); }
    void SetSystemSeEnabled(bool on) { SetSoundFlag(SoundChannel::SystemSe, on); }
    bool IsBgmFadeOnVoice() const { return TestSoundFlag(SoundChannel::BgmUnderVoice); }
    void SetBgmFadeOnVoice(bool on) { SetSoundFlag(SoundChannel::BgmUnderVoice, on); }
    bool IsCharacterVoiceEnabled(std::uint32_t speaker) const;
    void SetCharacterVoiceEnabled(std::uint32_t speaker, bool on);
    std::uint32_t GetCharacterVoiceVolume(std::uint32_t speaker) const;  ///< 0 for an unknown speaker.
    bool SetCharacterVoiceVolume(std::uint32_t speaker, std::uint32_t volume);
    std::uint32_t GetBgmFadeTime() const { return Get(Setting::BgmFadeTime); }
    void SetBgmFadeTime(std::uint32_t milliseconds) { SetClamped(Setting::BgmFadeTime, milliseconds); }
    bool IsVoiceWaitsForFade() const { return IsOn(Setting::VoiceWaitsForFade); }
    void SetVoiceWaitsForFade(bool on) { Switch(Setting::VoiceWaitsForFade, on); }
    std::uint8_t IsVoiceKeptOnPageTurn() const { return static_cast<std::uint8_t>(Get(Setting::VoiceKeptOnPageTurn)); }
    void SetVoiceKeptOnPageTurn(std::uint8_t kept) { Set(Setting::VoiceKeptOnPageTurn, kept); }

    // Text.
    /// Always the best quality, whatever is stored.
    std::uint8_t GetTextQuality() const { return BestTextQuality; }
    void SetTextQuality(std::uint8_t quality) { Set(Setting::TextQuality, quality); }
    bool IsTextDecorationEnabled() const { return IsOn(Setting::TextDecoration); }
    void SetTextDecoration(bool on) { Switch(Setting::TextDecoration, on); }
    bool IsCharacterColorEnabled() const { return IsOn(Setting::CharacterColor); }
    void SetCharacterColorEnabled(bool on) { Switch(Setting::CharacterColor, on); }
    /// 0xRRGGBB; NoColor for an unknown speaker or, unless raw, one whose own colour is off.
    std::int32_t GetCharacterTextColor(std::uint32_t speaker, bool raw) const;
    bool SetCharacterTextColor(std::uint32_t speaker, std::uint32_t rgb);
    bool IsCharacterColorOn(std::uint32_t speaker) const;
    bool SetCharacterColorOn(std::uint32_t speaker, bool on);
    bool IsSimpleTextWhileSkipping() const { return IsOn(Setting::SimpleTextWhileSkipping); }
    void SetSimpleTextWhileSkipping(bool on) { Switch(Setting::SimpleTextWhileSkipping, on); }
    std::int32_t GetTextSpeed() const { return GetSigned(Setting::TextSpeed); }
    void SetTextSpeed(std::int32_t speed) { SetSigned(Setting::TextSpeed, speed); }
    std::int32_t GetAutoWaitBase() const { return GetSigned(Setting::AutoWaitBase); }
    void SetAutoWaitBase(std::int32_t milliseconds) { SetSigned(Setting::AutoWaitBase, milliseconds); }
    std::int32_t GetAutoWaitPerChar() const { return GetSigned(Setting::AutoWaitPerChar); }
    void SetAutoWaitPerChar(std::int32_t milliseconds) { SetSigned(Setting::AutoWaitPerChar, milliseconds); }
    bool IsCancelSkipAtChoices() const { return IsOn(Setting::CancelSkipAtChoices); }
    void SetCancelSkipAtChoices(bool on) { Switch(Setting::CancelSkipAtChoices, on); }
    bool IsCancelAutoAtChoices() const { return IsOn(Setting::CancelAutoAtChoices); }
    void SetCancelAutoAtChoices(bool on) { Switch(Setting::CancelAutoAtChoices, on); }
    bool IsCancelSkipOnKey() const { return IsOn(Setting::CancelSkipOnKey); }
    void SetCancelSkipOnKey(bool on) { Switch(Setting::CancelSkipOnKey, on); }
    bool IsCancelAutoOnKey() const { return IsOn(Setting::CancelAutoOnKey); }
    void SetCancelAutoOnKey(bool on) { Switch(Setting::CancelAutoOnKey, on); }
    bool IsSkipUnreadText() const { return IsOn(Setting::SkipUnreadText); }
    void SetSkipUnreadText(bool on) { Switch(Setting::SkipUnreadText, on); }

    // Confirmations, by the ids of namespace Confirm.
    bool IsConfirmEnabled(std::uint32_t id) const;
    bool SetConfirmEnabled(std::uint32_t id, bool on);

    // Mouse and window behaviour.
    bool IsWheelOpensBacklog() const { return IsOn(Setting::WheelOpensBacklog); }
    void SetWheelOpensBacklog(bool on) { Switch(Setting::WheelOpensBacklog, on); }
    bool IsWheelClosesBacklog() const { return IsOn(Setting::WheelClosesBacklog); }
    void SetWheelClosesBacklog(bool on) { Switch(Setting::WheelClosesBacklog, on); }
    bool IsWheelAdvancesText() const { return IsOn(Setting::WheelAdvancesText); }
    void SetWheelAdvancesText(bool on) { Switch(Setting::WheelAdvancesText, on); }
    bool IsCursorAutoMove() const { return IsOn(Setting::CursorAutoMove); }
    void SetCursorAutoMove(bool on) { Switch(Setting::CursorAutoMove, on); }
    bool IsGlideCancelledByMouse() const { return IsOn(Setting::GlideCancelledByMouse); }
    void SetGlideCancelledByMouse(bool on) { Switch(Setting::GlideCancelledByMouse, on); }
    std::uint32_t GetCursorMoveTime() const { return Get(Setting::CursorMoveTime); }
    void SetCursorMoveTime(std::uint32_t milliseconds) { SetClamped(Setting::CursorMoveTime, milliseconds); }
    bool IsCursorAutoHide() const { return (Get(Setting::CursorHide) & CursorAutoHideBit) != 0; }
    void SetCursorAutoHide(bool on) { SwitchBits(Setting::CursorHide, CursorAutoHideBit, on); }
    /// Milliseconds; 0xFFFFFFFF while the cursor does not hide itself, unless forced.
    std::uint32_t GetCursorHideDelay(bool force) const;
    void SetCursorHideDelay(std::uint32_t milliseconds);
    bool IsPauseWhenInactive() const { return IsOn(Setting::PauseWhenInactive); }
    void SetPauseWhenInactive(bool on) { Switch(Setting::PauseWhenInactive, on); }
    bool IsKeepDisplayOn() const { return IsOn(Setting::KeepDisplayOn); }
    bool IsDenySuspend() const { return IsOn(Setting::DenySuspend); }
    bool IsTrayAutoHide() const { return IsOn(Setting::TrayAutoHide); }
    void SetTrayAutoHide(bool on) { Switch(Setting::TrayAutoHide, on); }
    bool IsShowBootDialog() const { return IsOn(Setting::ShowBootDialog); }
    void SetShowBootDialog(bool on) { Switch(Setting::ShowBootDialog, on); }

    // Controllers.
    enum Controller : std::uint32_t { NoController = 0, JoystickController = 1, PadController = 2 };
    std::uint32_t GetControllerType() const { return Get(Setting::ControllerKind); }
    void SetControllerType(std::uint8_t kind) { Set(Setting::ControllerKind, kind); }
    bool IsVibrationEnabled() const;  ///< For the kind of controller in use.
    bool IsSliderInputAccepted() const { return IsOn(Setting::SliderInput); }
    void SetSliderInputAccepted(bool on) { Switch(Setting::SliderInput, on); }
    /// 0 none, else the number of the joystick that vibrates.
    std::uint32_t GetDiVibrationEffect() const { return Get(Setting::DiVibrationEffect); }
    void SetDiVibrationEffect(std::uint32_t effect) { SetClamped(Setting::DiVibrationEffect, effect); }
    std::uint32_t GetDiHighFreqMode() const { return Get(Setting::DiHighFreqMode); }
    void SetDiHighFreqMode(std::uint32_t mode) { SetOrKeep(Setting::DiHighFreqMode, mode); }
    std::uint32_t GetDiHighFreqStrength() const { return Get(Setting::DiHighFreqStrength); }
    void SetDiHighFreqStrength(std::uint32_t percent) { SetClamped(Setting::DiHighFreqStrength, percent); }
    std::uint32_t GetDiLowFreqMode() const { return Get(Setting::DiLowFreqMode); }
    void SetDiLowFreqMode(std::uint32_t mode) { SetOrKeep(Setting::DiLowFreqMode, mode); }
    std::uint32_t GetDiLowFreqStrength() const { return Get(Setting::DiLowFreqStrength); }
    void SetDiLowFreqStrength(std::uint32_t percent) { SetClamped(Setting::DiLowFreqStrength, percent); }
    bool IsXiVibration() const { return IsOn(Setting::XiVibration); }
    void SetXiVibration(bool on) { Switch(Setting::XiVibration, on); }
    std::uint32_t GetXiVibrationStrength() const { return Get(Setting::XiVibrationStrength); }
    void SetXiVibrationStrength(std::uint32_t percent) { SetClamped(Setting::XiVibrationStrength, percent); }

    // What the dialogs and the save screen remember.
    std::int32_t GetLastSettingsPage() const { return GetSigned(Setting::LastSettingsPage); }  ///< -1 none.
    void SetLastSettingsPage(std::int32_t page) { SetSigned(Setting::LastSettingsPage, page); }
    std::uint32_t GetLastSavePage() const { return Get(Setting::LastSavePage); }
    void SetLastSavePage(std::uint32_t page) { Set(Setting::LastSavePage, page); }
    std::uint32_t GetLastSlot() const { return Get(Setting::LastSlot); }  ///< Last saved, or chosen to load; 0 none.
    void SetLastSlot(std::uint32_t slot) { Set(Setting::LastSlot, slot); }
    std::int32_t GetNewestSlot() const { return GetSigned(Setting::NewestSlot); }  ///< Last saved by hand, -1 none.
    void SetNewestSlot(std::int32_t slot) { SetSigned(Setting::NewestSlot, slot); }
    bool IsSaveCommentEnabled() const { return IsOn(Setting::SaveComment); }
    void SetSaveCommentEnabled(bool on) { Switch(Setting::SaveComment, on); }

    // Options that no page of this edition shows. They are kept and saved, and change nothing.
    bool IsCgVoiceEnabled() const { return IsOn(Setting::CgVoice); }
    void SetCgVoiceEnabled(bool on) { Switch(Setting::CgVoice, on); }
    bool IsSpareSoundSwitch() const { return IsOn(Setting::SpareSoundSwitch); }
    void SetSpareSoundSwitch(bool on) { Switch(Setting::SpareSoundSwitch, on); }
    bool IsConfirmPageSwitch() const { return IsOn(Setting::ConfirmPageSwitch); }
    void SetConfirmPageSwitch(bool on) { Switch(Setting::ConfirmPageSwitch, on); }
    bool IsVibrateAtChoices() const { return IsOn(Setting::VibrateAtChoices); }
    void SetVibrateAtChoices(bool on) { Switch(Setting::VibrateAtChoices, on); }
    std::uint32_t GetExtraOptionBits() const { return Get(Setting::ExtraOptionBits); }
    void SetExtraOptionBits(std::uint8_t bits) { Set(Setting::ExtraOptionBits, bits); }
    std::uint32_t GetExtraOptionBits2() const { return Get(Setting::ExtraOptionBits2); }
    void SetExtraOptionBits2(std::uint8_t mask, bool on) { SwitchBits(Setting::ExtraOptionBits2, mask, on); }
    std::uint32_t GetOtherPageChoice() const { return Get(Setting::OtherPageChoice); }
    void SetOtherPageChoice(std::uint8_t choice) { Set(Setting::OtherPageChoice, choice); }
    std::uint32_t GetOtherPageChoice2() const { return Get(Setting::OtherPageChoice2); }
    bool SetOtherPageChoice2(std::uint32_t choice) { return SetIfAllowed(Setting::OtherPageChoice2, choice); }
    bool IsOtherSwitchA() const { return IsOn(Setting::OtherSwitchA); }
    void SetOtherSwitchA(bool on) { Switch(Setting::OtherSwitchA, on); }
    bool IsOtherSwitchB() const { return IsOn(Setting::OtherSwitchB); }
    void SetOtherSwitchB(bool on) { Switch(Setting::OtherSwitchB, on); }
    bool IsOtherSwitchC() const { return IsOn(Setting::OtherSwitchC); }
    void SetOtherSwitchC(bool on) { Switch(Setting::OtherSwitchC, on); }
    void SetOtherSwitchD(bool on) { Switch(Setting::OtherSwitchD, on); }
    void SetOtherSwitchE(bool on) { Switch(Setting::OtherSwitchE, on); }
    bool IsExtraSwitch(std::uint32_t index) const;
    void SetExtraSwitch(std::uint32_t index, bool on);
    std::uint32_t GetExtraChoice() const { return Get(Setting::ExtraChoice); }
    void SetExtraChoice(std::uint32_t choice);  ///< What is not on offer becomes 0.

    /// The 97 fields as the settings file holds them, without their CRC.
    static constexpr std::size_t StoredSize = SettingsStoredSize();
    std::array<std::byte, StoredSize> Store() const;
    /// Values that others use as an index fall back to their default when they are out of range.
    void Restore(const std::array<std::byte, StoredSize>& bytes);

private:
    static constexpr std::uint8_t BestTextQuality = 6;
    static constexpr std::uint32_t ScreenAnimationBits = 3;
    static constexpr std::uint32_t CursorAutoHideBit = 1u << 24;

    std::uint32_t Get(Setting setting, std::uint32_t index = 0) const { return m_values[SettingSlot(setting) + index]; }
    std::int32_t GetSigned(Setting setting) const { return static_cast<std::int32_t>(Get(setting)); }
    bool IsOn(Setting setting) const { return Get(setting) != 0; }
    void Set(Setting setting, std::uint32_t value, std::uint32_t index = 0) {
        m_values[SettingSlot(setting) + index] = value;
    }
    void SetSigned(Setting setting, std::int32_t value) { Set(setting, static_cast<std::uint32_t>(value)); }
    void Switch(Setting setting, bool on) { Set(setting, on ? 1 : 0); }
    void SwitchBits(Setting setting, std::uint32_t bits, bool on) {
        Set(setting, on ? Get(setting) | bits : Get(setting) & ~bits);
    }
    void SetClamped(Setting setting, std::uint32_t value);
    void SetOrKeep(Setting setting, std::uint32_t value);
    bool SetIfAllowed(Setting setting, std::uint32_t value);

    std::array<std::uint32_t, SettingSlotCount()> m_values{};
};

constexpr void CSystemInf::SetDefaults() {
    for (const SettingRow& row : SettingsTable) {
        for (std::uint32_t index = 0; index < row.count; ++index) {
            m_values[SettingSlot(row.setting) + index] = row.standard[index];
        }
    }
}

/// The settings in force; TheKeyAssign and TheAnalogSettings belong to them. Until they are loaded, they hold their
/// defaults, but no key is assigned.
extern CSystemInf TheSystemInf;

void SystemInfSetDefaults(CSystemInf& settings);
/// Settings, key assignment and analog thresholds in force, all to their defaults.
void SystemInfResetAll();
/// For the box that turns a question off: with `clear`, the question is not asked again. False for an unknown id.
bool SystemInfClearConfirm(std::uint32_t id, bool clear);

/// Reads the settings file of the save folder. After a failure, settings may be half read: call SystemInfResetAll.
HRESULT SystemInfLoad();
/// Writes it; refused with E_WRONG_STATE in configuration mode. A failure leaves the old file as it was.
HRESULT SystemInfSave();

// The same for any file. The optional count receives the bytes read or written.
HRESULT SystemInfWrite(File& file, const CSystemInf& settings, const CKeyAssignInfo& keys,
                       const CAnalogKeySettingPack& analog, std::uint32_t* count = nullptr);
HRESULT SystemInfRead(File& file, CSystemInf& settings, CKeyAssignInfo& keys, CAnalogKeySettingPack& analog,
                      std::uint32_t* count = nullptr);
HRESULT SystemInfWriteFile(const Path& path, const CSystemInf& settings, const CKeyAssignInfo& keys,
                           const CAnalogKeySettingPack& analog, std::uint32_t* count = nullptr);
HRESULT SystemInfReadFile(const Path& path, CSystemInf& settings, CKeyAssignInfo& keys, CAnalogKeySettingPack& analog,
                          std::uint32_t* count = nullptr);

// Flags of the run, not saved.
void SystemInfSetMultiUser(bool multiUser);  ///< Saves lie in the user's documents, not beside the game.
bool SystemInfIsMultiUser();
/// In configuration mode SystemInfSave refuses. Nothing in the program begins it.
void SystemInfEnterConfigMode();
void SystemInfLeaveConfigMode();
bool SystemInfIsConfigMode();

/// Where data files come from: 2, a loose file when there is one, else the archive's entry.
constexpr int SystemInfGetDataSource() {
    return 2;
}
