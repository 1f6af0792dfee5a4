#include "app/Md5.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "app/Log.h"

namespace {

constexpr std::array<std::uint32_t, 4> StartState{0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};

// floor(2^32 * abs(sin(step + 1)))
constexpr std::array<std::uint32_t, 64> SineTable{
    0xd76aa478, 0xe8c7b756, 0x242070db, 0xc1bdceee, 0xf57c0faf, 0x4787c62a, 0xa8304613, 0xfd469501,
    0x698098d8, 0x8b44f7af, 0xffff5bb1, 0x895cd7be, 0x6b901122, 0xfd987193, 0xa679438e, 0x49b40821,
    0xf61e2562, 0xc040b340, 0x265e5a51, 0xe9b6c7aa, 0xd62f105d, 0x02441453, 0xd8a1e681, 0xe7d3fbc8,
    0x21e1cde6, 0xc33707d6, 0xf4d50d87, 0x455a14ed, 0xa9e3e905, 0xfcefa3f8, 0x676f02d9, 0x8d2a4c8a,
    0xfffa3942, 0x8771f681, 0x6d9d6122, 0xfde5380c, 0xa4beea44, 0x4bdecfa9, 0xf6bb4b60, 0xbebfbc70,
    0x289b7ec6, 0xeaa127fa, 0xd4ef3085, 0x04881d05, 0xd9d4d039, 0xe6db99e5, 0x1fa27cf8, 0xc4ac5665,
    0xf4292244, 0x432aff97, 0xab9423a7, 0xfc93a039, 0x655b59c3, 0x8f0ccc92, 0xffeff47d, 0x85845dd1,
    0x6fa87e4f, 0xfe2ce6e0, 0xa3014314, 0x4e0811a1, 0xf7537e82, 0xbd3af235, 0x2ad7d2bb, 0xeb86d391};

constexpr int Shifts[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

int HexDigit(char16_t c) {
    return c >= u'0' && c <= u'9'   ? c - u'0'
           : c >= u'a' && c <= u'f' ? c - u'a' + 10
           : c >= u'A' && c <= u'F' ? c - u'A' + 10
                                    : -1;
}

}  // namespace

void CMD5::Init() {
    m_state = StartState;
    m_block.fill(0);
    m_waiting = 0;
    m_total = 0;
}

bool CMD5::Update(const void* data, std::size_t count) {
    if (!data || count > UINT32_MAX - m_total) {
        return false;
    }
    m_total += static_cast<std::uint32_t>(count);
    const auto* bytes = static_cast<const std::uint8_t*>(data);
    if (m_waiting > 0) {
        const std::size_t taken = std::min(count, BlockSize - m_waiting);
        std::memcpy(m_block.data() + m_waiting, bytes, taken);
        m_waiting += static_cast<std::uint32_t>(taken);
        bytes += taken;
        count -= taken;
        if (m_waiting < BlockSize) {
            return true;
        }
        Transform(m_block.data());
    }
    for (; count >= BlockSize; bytes += BlockSize, count -= BlockSize) {
        Transform(bytes);
    }
    std::memcpy(m_block.data(), bytes, count);
    m_waiting = static_cast<std::uint32_t>(count);
    return true;
}

Md5Digest CMD5::GetDigest() const {
    CMD5 last = *this;
    const std::uint64_t bits = std::uint64_t{m_total} * 8;
    std::array<std::uint8_t, BlockSize + 8> padding{0x80};
    const std::size_t zerosEnd = (m_waiting < 56 ? 56 : 120) - m_waiting;
    std::memcpy(padding.data() + zerosEnd, &bits, sizeof bits);
    last.m_total = 0;  // the padding doesn't count
    last.Update(padding.data(), zerosEnd + sizeof bits);
    Md5Digest digest;
    std::memcpy(digest.data(), last.m_state.data(), digest.size());
    return digest;
}

void CMD5::Transform(const std::uint8_t* block) {
    std::array<std::uint32_t, 16> words;
    std::memcpy(words.data(), block, BlockSize);
    auto [a, b, c, d] = m_state;
    for (unsigned step = 0; step < 64; ++step) {
        const unsigned round = step / 16;
        const std::uint32_t mixed = round == 0   ? (b & c) | (~b & d)
                                    : round == 1 ? (d & b) | (~d & c)
                                    : round == 2 ? b ^ c ^ d
                                                 : c ^ (b | ~d);
        constexpr unsigned Factor[4] = {1, 5, 3, 7};
        constexpr unsigned Offset[4] = {0, 1, 5, 0};
        const std::uint32_t word = words[(step * Factor[round] + Offset[round]) % 16];
        const std::uint32_t sum = a + mixed + SineTable[step] + word;
        a = d;
        d = c;
        c = b;
        b += std::rotl(sum, Shifts[round][step % 4]);
    }
    m_state = {m_state[0] + a, m_state[1] + b, m_state[2] + c, m_state[3] + d};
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
