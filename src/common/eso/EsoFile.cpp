#include "EsoFile.h"

#include <algorithm>
#include <cmath>

#include "direct3d/Direct3DX.h"

std::int32_t EsoFramesFromSeconds(float seconds) {
    constexpr float Longest = 10 * 60 * 60;
    return std::isnan(seconds) ? 0
                               : static_cast<std::int32_t>(std::clamp(seconds, -Longest, Longest) * EsoFramesPerSecond);
}

D3DVECTOR SEsoPath::At(std::int32_t frame, std::int32_t length) {
    if (frame <= 0 || length <= 0) {
        return start;
    }
    if (frame >= length) {
        return end;
    }
    if (lengths.empty()) {
        Measure();
    }
    const float wanted = lengths.back() * static_cast<float>(frame) / static_cast<float>(length);
    const auto sample = std::ranges::lower_bound(lengths, wanted) - lengths.begin();
    const float t = static_cast<float>(sample) / static_cast<float>(lengths.size() - 1), s = 1 - t;
    return start * (s * s * s) + startControl * (3 * t * s * s) + endControl * (3 * t * t * s) + end * (t * t * t);
}

void SEsoPath::Measure() {
    constexpr std::size_t Samples = 100;
    const D3DVECTOR a = end - start + (startControl - endControl) * 3;
    const D3DVECTOR b = (start + endControl) * 3 - startControl * 6;
    const D3DVECTOR c = (startControl - start) * 3;
    float total = 0;
    for (std::size_t i = 0; i <= Samples; ++i) {
        const float t = static_cast<float>(i) / Samples;
        const D3DVECTOR speed = a * (3 * t * t) + b * (2 * t) + c;
        total += std::hypot(speed.x, speed.y) / Samples;
        lengths.push_back(total);
    }
}
