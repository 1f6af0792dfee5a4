// The pages of the environment settings: what each shows, and what it does.
#pragma once

#include <functional>
#include <memory>

#include "SettingWork.h"

struct SSettingPageSource {
    const DialogTemplate* dialog = nullptr;
    std::function<std::unique_ptr<DialogHandler>(SSettingWork& work)> make;
};

SSettingPageSource TextPage();
SSettingPageSource ScreenPage();
SSettingPageSource OtherPage();
SSettingPageSource ConfirmationPage();
SSettingPageSource MousePage();
SSettingPageSource SoundPage();
SSettingPageSource CharacterPage();

SSettingPageSource KeyHeadingPage();
SSettingPageSource KeyPage(SettingDevice device);
SSettingPageSource ControllerKindPage();
SSettingPageSource JoystickPage();
SSettingPageSource PadPage();
SSettingPageSource AnalogPage(SettingDevice device);
