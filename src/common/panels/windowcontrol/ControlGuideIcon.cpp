#include "windowcontrol/ControlGuideIcon.h"

#include <algorithm>
#include <optional>

#include "InputSetup.h"
#include "systemoption/KeyAssignInfo.h"
#include "systemoption/SystemInf.h"
#include "window/KeyCodes.h"

namespace {

constexpr SControlGuideIcon Icons[] = {
    // clang-format off
    {'0', {14, 10}, {14, 13}, -12},
    {'1', {17, 26}, {11, 13}, -12},
    {'2', {14, 42}, {14, 13}, -12},
    {'3', {14, 58}, {14, 13}, -12},
    {'4', {13, 74}, {15, 13}, -12},
    {'5', {15, 90}, {13, 13}, -12},
    {'6', {14, 106}, {14, 13}, -12},
    {'7', {15, 122}, {13, 13}, -12},
    {'8', {14, 138}, {14, 13}, -12},
    {'9', {14, 154}, {14, 13}, -12},
    {'A', {44, 10}, {15, 13}, -12},
    {'B', {46, 26}, {13, 13}, -12},
    {'C', {45, 42}, {15, 13}, -12},
    {'D', {46, 58}, {15, 13}, -12},
    {'E', {46, 74}, {12, 13}, -12},
    {'F', {46, 90}, {12, 13}, -12},
    {'G', {45, 106}, {17, 13}, -12},
    {'H', {46, 122}, {15, 13}, -12},
    {'I', {46, 138}, {7, 13}, -12},
    {'J', {44, 154}, {11, 13}, -12},
    {'K', {46, 170}, {12, 13}, -12},
    {'L', {46, 186}, {11, 13}, -12},
    {'M', {46, 202}, {17, 13}, -12},
    {'N', {46, 218}, {16, 13}, -12},
    {'O', {45, 234}, {17, 13}, -12},
    {'P', {46, 250}, {12, 13}, -12},
    {'Q', {45, 266}, {17, 13}, -12},
    {'R', {46, 282}, {12, 13}, -12},
    {'S', {45, 298}, {12, 13}, -12},
    {'T', {44, 314}, {13, 13}, -12},
    {'U', {45, 330}, {16, 13}, -12},
    {'V', {44, 346}, {16, 13}, -12},
    {'W', {44, 362}, {21, 13}, -12},
    {'X', {45, 378}, {14, 13}, -12},
    {'Y', {44, 394}, {14, 13}, -12},
    {'Z', {45, 410}, {14, 13}, -12},
    {VK_BACK, {120, 202}, {39, 13}, -12},
    {VK_TAB, {118, 26}, {31, 13}, -12},
    {VK_RETURN, {120, 266}, {47, 13}, -12},
    {VK_SHIFT, {119, 58}, {41, 13}, -12},
    {VK_CONTROL, {119, 74}, {37, 13}, -12},
    {VK_PAUSE, {246, 250}, {47, 13}, -12},
    {VK_ESCAPE, {120, 10}, {29, 13}, -12},
    {VK_CONVERT, {119, 122}, {48, 13}, -12},
    {VK_NONCONVERT, {119, 106}, {49, 13}, -12},
    {VK_SPACE, {119, 138}, {47, 13}, -12},
    {VK_PRIOR, {120, 282}, {42, 13}, -12},
    {VK_NEXT, {120, 298}, {46, 13}, -12},
    {VK_END, {120, 218}, {35, 13}, -12},
    {VK_HOME, {120, 234}, {49, 13}, -12},
    {VK_RIGHT, {15, 170}, {16, 13}, -12},
    {VK_LEFT, {15, 186}, {16, 13}, -12},
    {VK_UP, {16, 201}, {15, 14}, -13},
    {VK_DOWN, {16, 217}, {15, 14}, -13},
    {VK_INSERT, {120, 170}, {26, 13}, -12},
    {VK_DELETE, {120, 186}, {30, 13}, -12},
    {VK_HELP, {120, 250}, {38, 13}, -12},
    {VK_APPS, {118, 154}, {38, 13}, -12},
    {VK_NUMPAD0, {178, 26}, {38, 13}, -12},
    {VK_NUMPAD0 + 1, {178, 42}, {38, 13}, -12},
    {VK_NUMPAD0 + 2, {178, 58}, {38, 13}, -12},
    {VK_NUMPAD0 + 3, {178, 74}, {38, 13}, -12},
    {VK_NUMPAD0 + 4, {178, 90}, {38, 13}, -12},
    {VK_NUMPAD0 + 5, {178, 106}, {38, 13}, -12},
    {VK_NUMPAD0 + 6, {178, 122}, {38, 13}, -12},
    {VK_NUMPAD0 + 7, {178, 138}, {38, 13}, -12},
    {VK_NUMPAD0 + 8, {178, 154}, {38, 13}, -12},
    {VK_NUMPAD9, {178, 170}, {38, 13}, -12},
    {VK_MULTIPLY, {178, 218}, {38, 13}, -12},
    {VK_ADD, {178, 186}, {38, 13}, -12},
    {VK_SUBTRACT, {178, 202}, {33, 13}, -12},
    {VK_DECIMAL, {178, 250}, {34, 13}, -12},
    {VK_DIVIDE, {178, 234}, {36, 13}, -12},
    {VK_F1, {77, 10}, {21, 13}, -12},
    {VK_F2, {77, 26}, {21, 13}, -12},
    {VK_F3, {77, 42}, {21, 13}, -12},
    {VK_F4, {77, 58}, {21, 13}, -12},
    {VK_F5, {77, 74}, {21, 13}, -12},
    {VK_F6, {77, 90}, {21, 13}, -12},
    {VK_F7, {77, 106}, {21, 13}, -12},
    {VK_F8, {77, 122}, {21, 13}, -12},
    {VK_F9, {77, 138}, {21, 13}, -12},
    {VK_F10, {77, 154}, {29, 13}, -12},
    {VK_F11, {77, 170}, {29, 13}, -12},
    {VK_F12, {77, 186}, {29, 13}, -12},
    {VK_F13, {77, 202}, {29, 13}, -12},
    {VK_F14, {77, 218}, {29, 13}, -12},
    {VK_F15, {77, 234}, {29, 13}, -12},
    {VK_F16, {77, 250}, {29, 13}, -12},
    {VK_F17, {77, 266}, {29, 13}, -12},
    {VK_F18, {77, 282}, {29, 13}, -12},
    {VK_F19, {77, 298}, {29, 13}, -12},
    {VK_F20, {77, 314}, {29, 13}, -12},
    {VK_F21, {77, 330}, {29, 13}, -12},
    {VK_F22, {77, 346}, {29, 13}, -12},
    {VK_F23, {77, 362}, {29, 13}, -12},
    {VK_F24, {77, 378}, {29, 13}, -12},
    {VK_SCROLL, {245, 235}, {54, 13}, -12},
    {VK_OEM_1, {246, 58}, {9, 13}, -12},
    {VK_OEM_PLUS, {246, 42}, {9, 13}, -12},
    {VK_OEM_COMMA, {246, 106}, {9, 14}, -12},
    {VK_OEM_MINUS, {244, 26}, {10, 13}, -12},
    {VK_OEM_PERIOD, {246, 122}, {9, 13}, -12},
    {VK_OEM_2, {245, 154}, {12, 13}, -12},
    {VK_OEM_3, {245, 186}, {17, 13}, -12},
    {VK_OEM_4, {246, 74}, {9, 16}, -12},
    {VK_OEM_5, {245, 136}, {13, 15}, -14},
    {VK_OEM_6, {245, 90}, {10, 16}, -12},
    {VK_OEM_7, {245, 202}, {11, 13}, -12},
    {VK_OEM_102, {245, 169}, {13, 14}, -13},
    // clang-format on
};

/// The keys whose icons also stand for a pad's buttons, in the order of KeyAssignNames.cpp; 0 for none.
constexpr std::uint32_t PadLooks[] = {VK_UP, VK_DOWN, VK_LEFT, VK_RIGHT, 0, 0, 0, 0, 'L', 'R', 'A', 'B', 'X', 'Y'};

/// The number of the first key or button that the player has given the action, on the devices from `first` to before
/// `end`.
std::optional<std::uint32_t> FindKey(std::uint64_t action, std::uint32_t first, std::uint32_t end) {
    for (const SKeyAssign* assign = TheKeyAssign.FindFirst(action); assign; assign = TheKeyAssign.FindNext()) {
        const std::uint32_t device = assign->key.Device();
        if (!assign->key.IsUnassigned() && device >= first && device < end) {
            return assign->key.Number();
        }
    }
    return std::nullopt;
}

const SControlGuideIcon* FindPadIcon(std::uint64_t action) {
    const std::optional<std::uint32_t> button = FindKey(action, SKeyAssignKey::FirstPad, SKeyAssignKey::DeviceEnd);
    return button && *button < std::size(PadLooks) ? ControlGuideFindIcon(PadLooks[*button]) : nullptr;
}

}  // namespace

std::span<const SControlGuideIcon> ControlGuideIcons() {
    return Icons;
}

const SControlGuideIcon* ControlGuideFindIcon(std::uint32_t key) {
    const auto* const icon = std::ranges::find(Icons, key, &SControlGuideIcon::key);
    return icon != std::end(Icons) ? icon : nullptr;
}

const SControlGuideIcon* ControlGuideFindActionIcon(std::uint64_t action) {
    const SControlGuideIcon* const onPad = AppIsPadInHand() ? FindPadIcon(action) : nullptr;
    const std::optional<std::uint32_t> key = FindKey(action, SKeyAssignKey::Keyboard, SKeyAssignKey::FirstJoystick);
    return onPad ? onPad : key ? ControlGuideFindIcon(*key) : nullptr;
}
