#include "CharSaveData.h"

#include "app/ByteReader.h"
#include "app/CheckedBlock.h"
#include "app/Log.h"

namespace {

/// Numbers in each of the blocks, one after the other.
constexpr std::array<std::size_t, 8> NumbersInBlock{
    1,        // unique skills
    1,        // random skills
    2,        // the bag's level and extension
    1, 1, 1,  // stacks in each of the item containers
    1,        // items ever obtained
    1,        // characters
};

}  // namespace

HRESULT CEmptyCharSaveData::Write(File& file) const {
    for (const std::size_t numbers : NumbersInBlock) {
        ByteWriter block;
        block.Fill(numbers * sizeof(std::int32_t));
        TRY(WriteCheckedBlock(file, block));
    }
    return S_OK;
}

HRESULT CEmptyCharSaveData::Read(File& file) const {
    for (const std::size_t numbers : NumbersInBlock) {
        std::vector<std::byte> block(numbers * sizeof(std::int32_t));
        TRY(ReadCheckedBlock(file, block));
        if (std::ranges::any_of(block, [](std::byte byte) { return byte != std::byte{0}; })) {
            return LogFail(E_BAD_VERSION);
        }
    }
    return S_OK;
}
