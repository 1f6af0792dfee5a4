// MD5: fingerprints of saves, compiled scripts and fonts.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string_view>

#include "base/Result.h"

using Md5Digest = std::array<std::uint8_t, 16>;

class CMD5 {
public:
    CMD5();
    ~CMD5();

    void Init();
    /// False for a null pointer, or when more than 32 bits can count have been hashed; nothing changes then.
    bool Update(const void* data, std::size_t count);
    /// The digest of everything so far; hashing can go on behind it.
    Md5Digest GetDigest() const;

private:
    struct State;
    std::unique_ptr<State> m_state;
    std::uint32_t m_total = 0;
};

/// Reads the first 32 characters; E_INVALID_DATA when one of them is no hexadecimal digit.
HRESULT Md5FromHex(Md5Digest& digest, std::u16string_view text);
