#include "scenariocontrol/ScenarioLines.h"

#include "DataFile.h"
#include "app/ByteReader.h"
#include "text/Format.h"

namespace {

/// 0 when it isn't known.
std::uint32_t FindLine(std::u16string_view archive, const std::u16string& list, std::uint32_t offset) {
    CPartialFile file;
    std::vector<std::byte> bytes;
    if (DataFileExists(archive, list) != S_OK || Failed(OpenDataFile(file, archive, list)) ||
        Failed(file.ReadAll(bytes))) {
        return 0;
    }
    std::uint32_t line = 0;
    for (ByteReader reader(bytes); reader.Left() >= sizeof(SScenarioLine);) {
        const auto entry = reader.Read<SScenarioLine>();
        if (entry.offset > offset) {
            break;
        }
        line = entry.line;
    }
    return line;
}

}  // namespace

std::u16string DescribeScenarioPlace(std::u16string_view script, std::uint32_t offset, std::u16string_view archive) {
    const std::uint32_t line = FindLine(archive, std::u16string(script) + u".lines", offset);
    return line != 0 ? Format(u"%s.txt:%u", script, line) : Format(u"%s, 0x%08x", script, offset);
}
