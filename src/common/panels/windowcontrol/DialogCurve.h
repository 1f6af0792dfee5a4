// How dialogs come and go: they fade, and their height grows from 70 percent and shrinks back.
#pragma once

#include <cstdint>

struct SDialogCurve {
    float scaleX = 1;
    float scaleY = 1;
    std::int32_t alpha = 255;
};

/// For the steps from 0 to `steps`, which isn't 0.
SDialogCurve DialogOpenCurve(std::uint32_t step, std::uint32_t steps);
SDialogCurve DialogCloseCurve(std::uint32_t step, std::uint32_t steps);
