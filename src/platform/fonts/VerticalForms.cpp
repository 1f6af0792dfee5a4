#include "fonts/VerticalForms.h"

#include <algorithm>
#include <iterator>

namespace {

struct Form {
    char16_t code;
    char16_t vertical;
};

constexpr Form Forms[] = {
    {u'\u2014', u'\uFE31'}, {u'\u2026', u'\uFE19'}, {u'\u3001', u'\uFE11'}, {u'\u3002', u'\uFE12'},
    {u'\u3008', u'\uFE3F'}, {u'\u3009', u'\uFE40'}, {u'\u300A', u'\uFE3D'}, {u'\u300B', u'\uFE3E'},
    {u'\u300C', u'\uFE41'}, {u'\u300D', u'\uFE42'}, {u'\u300E', u'\uFE43'}, {u'\u300F', u'\uFE44'},
    {u'\u3010', u'\uFE3B'}, {u'\u3011', u'\uFE3C'}, {u'\u3014', u'\uFE39'}, {u'\u3015', u'\uFE3A'},
    {u'\uFF08', u'\uFE35'}, {u'\uFF09', u'\uFE36'}, {u'\uFF0C', u'\uFE10'}, {u'\uFF3F', u'\uFE33'},
    {u'\uFF5B', u'\uFE37'}, {u'\uFF5D', u'\uFE38'},
};

// These lie on their side in a column, unless the font has a vertical form of them.
constexpr char16_t Turning[] =
    u"\u3008\u3009\u300A\u300B\u300C\u300D\u300E\u300F\u3010\u3011\u3014\u3015\u301C\u30FC"
    u"\uFF08\uFF09\uFF0D\uFF3B\uFF3D\uFF3F\uFF5B\uFF5C\uFF5D\uFF5E";

constexpr bool IsBetween(char16_t code, char16_t first, char16_t last) {
    return first <= code && code <= last;
}

}  // namespace

char16_t VerticalForm(char16_t code) {
    const Form* const form = std::ranges::find(Forms, code, &Form::code);
    return form != std::end(Forms) ? form->vertical : code;
}

bool IsUprightInColumn(char16_t code) {
    constexpr char16_t firstIdeographic = 0x2E80;
    const bool isHalfWidth = IsBetween(code, 0xFF61, 0xFFDC);
    return code >= firstIdeographic && !isHalfWidth && std::ranges::find(Turning, code) == std::end(Turning);
}
