#include "GameCursor.h"

#include <algorithm>
#include <string_view>
#include <vector>

namespace {

struct Paint {
    char sign;
    std::uint32_t color;
};

constexpr Paint Paints[] = {
    {'#', 0xFF1B2440},  // outline
    {'o', 0xFFF4F1E6},  // body
    {'-', 0xFFC9C3AE},  // its shaded side
    {'*', 0xFFE0A82E},  // gold
    {'+', 0xFFFFE9A8},  // gold in the light
    {'b', 0xFF2F4A8A},  // blue
    {'l', 0xFF5B7FCB},  // blue in the light
};

constexpr std::string_view CursorRows[] = {
    "#...............",  //
    "##..............",  //
    "#o#.............",  //
    "#oo#............",  //
    "#ooo#...........",  //
    "#oooo#..........",  //
    "#ooooo#.........",  //
    "#oooooo#........",  //
    "#ooooooo#.......",  //
    "#oooooooo#......",  //
    "#ooooooooo#.....",  //
    "#ooo++-####.....",  //
    "#oo#**-#........",  //
    "#o#.#+*-#.......",  //
    "##..#**-#.......",  //
    "#....#+*-#......",  //
    ".....#**-#......",  //
    "......##........",  //
};

constexpr std::string_view IconRows[] = {
    "....########....",  //
    "..##llllllbb##..",  //
    ".#llllllbbbbbb#.",  //
    ".#lll+*bb+**bb#.",  //
    "#llll+*b+**bbbb#",  //
    "#lllb+*+**bbbbb#",  //
    "#lllb+***bbbbbb#",  //
    "#llbb+**bbbbbbb#",  //
    "#llbb+***bbbbbb#",  //
    "#lbbb+*+**bbbbb#",  //
    "#lbbb+*b+**bbbb#",  //
    "#bbbb+*bb+**bbb#",  //
    ".#bbb+*bbb+*bb#.",  //
    ".#bbbbbbbbbbbb#.",  //
    "..##bbbbbbbb##..",  //
    "....########....",  //
};

std::uint32_t ColorOf(char sign) {
    const auto* found = std::ranges::find(Paints, sign, &Paint::sign);
    return found != std::end(Paints) ? found->color : 0;
}

/// Each sign becomes a square of `scale` pixels.
template <std::size_t Rows>
std::vector<std::uint32_t> PaintRows(const std::string_view (&rows)[Rows], std::size_t scale) {
    const std::size_t width = rows[0].size() * scale;
    std::vector<std::uint32_t> pixels(width * Rows * scale);
    for (std::size_t n = 0; n < pixels.size(); ++n) {
        pixels[n] = ColorOf(rows[n / width / scale][n % width / scale]);
    }
    return pixels;
}

}  // namespace

WindowImage GetGameCursor() {
    static const std::vector<std::uint32_t> pixels = PaintRows(CursorRows, 1);
    return {{16, 18}, {0, 0}, pixels};
}

WindowImage GetGameIcon() {
    static const std::vector<std::uint32_t> pixels = PaintRows(IconRows, 4);
    return {{64, 64}, {0, 0}, pixels};
}
