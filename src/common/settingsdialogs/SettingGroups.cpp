#include "SettingGroups.h"

namespace {

using enum Setting;

constexpr Setting Sound[] = {SoundSwitches,       Volumes,          BgmFadeTime, VoiceWaitsForFade,
                             VoiceKeptOnPageTurn, SpareSoundSwitch, CgVoice};
constexpr Setting Text[] = {WindowOpacity,       TextSpeed,           AutoWaitBase,    AutoWaitPerChar,
                            TextDecoration,      CharacterColor,      TextQuality,     SimpleTextWhileSkipping,
                            CancelSkipAtChoices, CancelAutoAtChoices, CancelSkipOnKey, CancelAutoOnKey,
                            SkipUnreadText};
constexpr Setting Other[] = {ShowBootDialog, SaveComment,      PauseWhenInactive, OtherPageChoice, OtherSwitchA,
                             OtherSwitchB,   OtherPageChoice2, OtherSwitchC,      OtherSwitchD,    OtherSwitchE};
constexpr Setting Confirmation[] = {Confirmations, ConfirmPageSwitch};
constexpr Setting Mouse[] = {WheelAdvancesText,     WheelOpensBacklog, WheelClosesBacklog, CursorAutoMove,
                             GlideCancelledByMouse, CursorMoveTime,    CursorHide,         CursorShape};
constexpr Setting Characters[] = {CharacterColors, VoiceSwitches, VoiceVolumes};
constexpr Setting Screen[] = {ScreenEffects, GradualEffects, EffectOptions, FrameRate};
constexpr Setting Controller[] = {ControllerKind, VibrateAtChoices,   SliderInput,   DiVibrationEffect,
                                  DiHighFreqMode, DiHighFreqStrength, DiLowFreqMode, DiLowFreqStrength,
                                  XiVibration,    XiVibrationStrength};
constexpr Setting Joystick[] = {SliderInput,        DiVibrationEffect, DiHighFreqMode,
                                DiHighFreqStrength, DiLowFreqMode,     DiLowFreqStrength};
constexpr Setting Pad[] = {XiVibration, XiVibrationStrength};
constexpr Setting Unseen[] = {ExtraOptionBits, ExtraOptionBits2, ExtraSwitch0,  ExtraSwitch1, ExtraSwitch2,
                              ExtraSwitch3,    ExtraSwitch4,     ExtraSwitch5,  ExtraSwitch6, ExtraSwitch7,
                              ExtraSwitch8,    ExtraSwitch9,     ExtraSwitch10, ExtraChoice};

constexpr SSettingGroup Groups[] = {
    {SettingPageId::Sound, Sound},
    {SettingPageId::Text, Text},
    {SettingPageId::Other, Other},
    {SettingPageId::Confirmation, Confirmation},
    {SettingPageId::Mouse, Mouse},
    {SettingPageId::Characters, Characters},
    {SettingPageId::Screen, Screen},
    {SettingPageId::Controller, Controller},
    {SettingPageId::Joystick, Joystick},
    {SettingPageId::Pad, Pad},
    {-1, Unseen},
};

}  // namespace

std::span<const SSettingGroup> SettingGroups() {
    return Groups;
}
