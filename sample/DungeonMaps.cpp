#include "DungeonMaps.h"

#include <map>
#include <set>
#include <stdexcept>
#include <string>
#include <vector>

#include "DataFileWriter.h"
#include "DungeonFloors.h"
#include "DungeonTables.h"
#include "SourceText.h"
#include "TableWriter.h"
#include "Tables.h"
#include "text/Text.h"

namespace {

using Legend = std::map<std::u16string, std::u16string>;

/// Takes a cell: two narrow characters or a wide one, so that cells lie below each other in an editor.
std::u16string TakeCell(std::u16string_view& line) {
    constexpr char16_t LastNarrow = 0x7F;
    const std::u16string cell(line.substr(0, !line.empty() && line[0] <= LastNarrow ? 2 : 1));
    line.remove_prefix(cell.size());
    return cell;
}

SKoteiMapData ReadLine(std::u16string_view line, const Legend& legend) {
    SKoteiMapData row;
    for (auto& cell : row.cells) {
        const std::u16string drawn = TakeCell(line);
        const auto meaning = legend.find(drawn);
        cell = meaning == legend.end() ? drawn : meaning->second;
        if (!drawn.empty() && !IsFixedMapSign(cell)) {
            throw std::runtime_error("nothing is drawn as \"" + ToUtf8(drawn) + "\"");
        }
    }
    if (!Trim(ToUtf8(line)).empty() || row.cells.back().empty()) {
        throw std::runtime_error("a line has 40 cells");
    }
    return row;
}

/// A map is its name, 40 lines, and what the pairs of letters in it mean.
std::vector<SKoteiMapData> ReadMap(const std::vector<std::u16string>& lines) {
    Legend legend{{u"##", u"1"}, {u"..", u"0"}};
    constexpr std::size_t Size = SKoteiMapData::Size;
    constexpr std::u16string_view Means = u" = ";
    if (lines.size() < 1 + Size) {
        throw SourceMistake(lines.size(), "behind the name stand 40 lines");
    }
    for (std::size_t i = 1 + Size; i < lines.size(); ++i) {
        if (const std::size_t means = lines[i].find(Means); means != std::u16string::npos) {
            legend[lines[i].substr(0, means)] = FromUtf8(Trim(ToUtf8(lines[i].substr(means + Means.size()))));
        }
    }
    std::vector<SKoteiMapData> rows;
    for (std::size_t i = 1; i <= Size; ++i) {
        AtSourceLine(1 + i, [&] { rows.push_back(ReadLine(lines[i], legend)); });
    }
    CMaze maze;
    constexpr POINT None{-1, -1};
    POINT start = None;
    const HRESULT hr = ParseFixedMap(rows, maze, start);
    if (Failed(hr) || start == None) {
        throw std::runtime_error("the party starts nowhere: one cell is 始");
    }
    if (hr == S_FALSE) {
        throw std::runtime_error("a floor has room for one 階, 30 of 敵 and of 外, and 20 of 箱, of 快 and of 希");
    }
    return rows;
}

std::vector<std::u16string> ReadLines(std::string_view text) {
    std::vector<std::u16string> lines;
    ReadSourceLines(text, [&lines](std::string_view line, std::size_t /*number*/) { lines.push_back(FromUtf8(line)); });
    return lines;
}

}  // namespace

void WriteDungeonMaps(const std::filesystem::path& texts, const std::filesystem::path& folder) {
    std::set<std::string> names;
    for (const std::filesystem::path& file : ListSources(texts)) {
        MakeFromSource(file, [&](std::string_view text) {
            const std::vector<std::u16string> lines = ReadLines(text);
            const std::vector<std::byte> table = MakeTable<SKoteiMapData>(ReadMap(lines));
            for (const std::string& name : ExpandNames(std::string(Trim(ToUtf8(lines[0]))))) {
                if (!names.insert(name).second) {
                    throw SourceMistake(1, "another file has the floor " + name + ", too");
                }
                WriteDataFile(folder / (name + ".bin"), table);
            }
        });
    }
}
