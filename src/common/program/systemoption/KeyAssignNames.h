// What the settings call keys and buttons.
#pragma once

#include <cstdint>
#include <string>

struct SKeyAssignKey;

// Each gives the name and returns false when there is none; the text then shows the bare number.
bool KeyAssignKeyName(std::u16string& name, const SKeyAssignKey& key);
bool KeyboardKeyName(std::u16string& name, std::uint32_t virtualKey);
bool JoystickCodeName(std::u16string& name, std::uint32_t input);
bool XInputButtonName(std::u16string& name, std::uint32_t button);
