#include "app/CheckedBlock.h"

#include <algorithm>

#include "app/Log.h"

namespace {

template <typename AnyFile>
HRESULT ReadBlock(AnyFile& file, std::span<std::byte> block, HRESULT damaged) {
    std::array<std::byte, sizeof(std::uint16_t)> stored;
    TRY(LogHr(file.Read(block.data(), block.size())));
    TRY(LogHr(file.Read(stored.data(), stored.size())));
    std::uint16_t crc = 0;
    Crc16Update(block.data(), block.size(), &crc);
    return Crc16Update(stored.data(), stored.size(), &crc) == 0 ? S_OK : LogFail(damaged);
}

}  // namespace

bool IsDamage(HRESULT hr) {
    constexpr HRESULT Damages[] = {E_FILE_CORRUPT, E_END_OF_FILE, E_BAD_CHUNK, E_BAD_VERSION, E_INVALID_DATA};
    return std::ranges::find(Damages, hr) != std::end(Damages);
}

HRESULT ReadCheckedBlock(IRFile& file, std::span<std::byte> block, HRESULT damaged) {
    return ReadBlock(file, block, damaged);
}

HRESULT ReadCheckedBlock(const File& file, std::span<std::byte> block, HRESULT damaged) {
    return ReadBlock(file, block, damaged);
}

HRESULT WriteCheckedBlock(const File& file, ByteWriter& block) {
    block.WriteCrc();
    TRY(LogHr(file.Write(block.Data().data(), block.Size())));
    return S_OK;
}
