#include "EsoNameChange.h"

#include <algorithm>
#include <vector>

#include "app/Log.h"
#include "textcontrol/TextFieldUtility.h"

namespace {

std::vector<std::u16string_view> SplitAtSpaces(std::u16string_view text) {
    std::vector<std::u16string_view> words;
    for (std::size_t space = 0; space != text.npos;) {
        space = text.find(u' ');
        words.push_back(text.substr(0, space));
        text.remove_prefix(space == text.npos ? text.size() : space + 1);
    }
    return words;
}

}  // namespace

std::u16string EsoChangeName(std::u16string_view name, const SEsoNameChange& change) {
    constexpr std::size_t Longest = 129;
    constexpr std::size_t LongestOnTheWay = 0x10000;  // words may become longer again and again
    std::u16string changed(name);
    if (change.from.empty()) {
        return changed;
    }
    const std::vector<std::u16string_view> from = SplitAtSpaces(change.from), to = SplitAtSpaces(change.to);
    if (from.size() != to.size()) {
        LogFail(E_INVALIDARG);
        return changed;
    }
    std::ranges::replace(changed, u'\u3000', u' ');
    for (std::size_t word = 0; word < from.size(); ++word) {
        changed = WideStringReplace(changed, from[word], to[word]).substr(0, LongestOnTheWay);
    }
    changed.resize(std::min(changed.size(), Longest));
    return changed;
}
