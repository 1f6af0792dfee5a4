#include "softcompositor/SoftBlendMode.h"

#include <array>

const char16_t* BlendModeName(std::uint32_t mode) {
    static constexpr std::array<const char16_t*, 20> names{
        u"Normal",     u"Add",       u"Multiply",  u"Screen",    u"SignedAdd",  u"Copy",        u"dissolve",
        u"Subtract",   u"Overlay",   u"HardLight", u"SoftLight", u"VividLight", u"LinearLight", u"PinLight",
        u"ColorDodge", u"ColorBurn", u"Darken",    u"Lighten",   u"Difference", u"Exclusion",
    };
    return mode < names.size() ? names[mode] : u"unknown";
}
