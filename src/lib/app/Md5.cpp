#include "app/Md5.h"

#include <glib.h>

#include "app/Log.h"

namespace {

int HexDigit(char16_t c) {
    return c >= u'0' && c <= u'9'   ? c - u'0'
           : c >= u'a' && c <= u'f' ? c - u'a' + 10
           : c >= u'A' && c <= u'F' ? c - u'A' + 10
                                    : -1;
}

}  // namespace

struct CMD5::State {
    struct Free {
        void operator()(GChecksum* made) const { g_checksum_free(made); }
    };
    std::unique_ptr<GChecksum, Free> checksum{g_checksum_new(G_CHECKSUM_MD5)};
};

CMD5::CMD5() : m_state(std::make_unique<State>()) {}
CMD5::~CMD5() = default;

void CMD5::Init() {
    g_checksum_reset(m_state->checksum.get());
    m_total = 0;
}

bool CMD5::Update(const void* data, std::size_t count) {
    if (!data || count > UINT32_MAX - m_total) {
        return false;
    }
    m_total += static_cast<std::uint32_t>(count);
    g_checksum_update(m_state->checksum.get(), static_cast<const guchar*>(data), static_cast<gssize>(count));
    return true;
}

Md5Digest CMD5::GetDigest() const {
    const std::unique_ptr<GChecksum, State::Free> last(g_checksum_copy(m_state->checksum.get()));
    Md5Digest digest;
    gsize size = digest.size();
    g_checksum_get_digest(last.get(), digest.data(), &size);
    return digest;
}

HRESULT Md5FromHex(Md5Digest& digest, std::u16string_view text) {
    digest.fill(0);
    for (std::size_t i = 0; i < digest.size() * 2; ++i) {
        const int digit = i < text.size() ? HexDigit(text[i]) : -1;
        if (digit < 0) {
            return LogFail(E_INVALID_DATA);
        }
        digest[i / 2] = static_cast<std::uint8_t>(digest[i / 2] << 4 | digit);
    }
    return S_OK;
}
