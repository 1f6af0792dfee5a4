#include "CharacterCode.h"

#include <iterator>

#include "app/Log.h"

std::u16string_view GameGetCharacterCode(std::uint32_t slot) {
    static constexpr std::u16string_view codes[] = {u"CH001a", u"CH002a", u"CH003a", u"CH004a"};
    if (slot >= std::size(codes)) {
        LogFail(E_INVALIDARG);
        return {};
    }
    return codes[slot];
}
