#include "ArchiveWriter.h"
#include "DefinitionWriter.h"
#include "DungeonFloors.h"
#include "FuzzReader.h"
#include "TableWriter.h"
#include "TestFiles.h"
#include "app/DataChunk.h"
#include "app/LsBinary2.h"
#include "app/VeskArc.h"
#include "user/DefFileFormA.h"

namespace {

struct Element {
    std::int32_t number = 0;
    TFixedText<20> text;

    static void Columns(auto& self, auto&& column) {
        column("number", self.number);
        column("text", self.text);
    }
};

constexpr SDefKeyword Keywords[] = {
    {u"a", u"*", DefIgnore, Keywords},
    {u"b", u"isn?", DefIgnore},
    {DefEndBlock, u"", DefIgnore},
    {},
};
void IgnoreMessage(const SSourceLocation&, std::u16string_view, void*) {}

void ReadDefinition(const MemoryFile& input, bool binary) {
    DefFileFormRead(input.Open(), static_cast<std::uint32_t>(input.Bytes().size()), binary, Keywords, IgnoreMessage,
                    nullptr);
}

constexpr std::string_view Definition = "a 1 \"x\" { b 2 \"y\"; }\nb 2 \"y\" 3;\n";

const FuzzReader archive(
    "archive",
    [](const MemoryFile& input) {
        File file;
        SArcEntryInfo info;
        VeskArcOpenEntryByName(file, input.GetPath(), u"b.txt", info);
        VeskArcOpenEntryByIndex(file, input.GetPath(), 1, info);
    },
    [] {
        return FuzzSeeds{MakeArchive({{u"a.txt", Bytes("a")}, {u"b.txt", Bytes("second")}})};
    });
const FuzzReader table(
    "table",
    [](const MemoryFile& input) {
        TLsBinary2<Element> records;
        records.Load(input.Open());
    },
    [] {
        const Element elements[] = {{1, u"sword"}, {2, u""}};
        return FuzzSeeds{MakeTable<Element>(elements)};
    });
const FuzzReader dungeonMap(
    "dungeon-map",
    [](const MemoryFile& input) {
        TLsBinary2<SKoteiMapData> lines;
        CMaze maze;
        POINT start;
        if (Succeeded(lines.Load(input.Open()))) {
            ParseFixedMap(lines.Take(), maze, start);
        }
    },
    [] {
        const SKoteiMapData lines[2];
        return FuzzSeeds{MakeTable<SKoteiMapData>(lines)};
    });
const FuzzReader definitionText(
    "definition-text", [](const MemoryFile& input) { ReadDefinition(input, false); },
    [] { return FuzzSeeds{Bytes(Definition)}; });
const FuzzReader definitionBinary(
    "definition-binary", [](const MemoryFile& input) { ReadDefinition(input, true); },
    [] { return FuzzSeeds{MakeBinaryDefinition(Definition)}; });

}  // namespace
