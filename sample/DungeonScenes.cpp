#include "DungeonScenes.h"

#include <string>
#include <vector>

#include "DataFileWriter.h"
#include "SceneAssembler.h"
#include "SourceText.h"
#include "WagWriter.h"
#include "art/Pictures.h"
#include "text/Text.h"

namespace fs = std::filesystem;

namespace {

/// By the names that scenes know them by.
using Pictures = std::vector<std::pair<std::u16string, std::vector<std::byte>>>;

void WritePictures(const fs::path& path, const Pictures& pictures) {
    std::vector<WagEntry> entries;
    for (const auto& [name, picture] : pictures) {
        entries.push_back({.picture = picture, .names = {name}});
    }
    WriteDataFile(path, MakeWag(FromUtf8(path.filename().string()), entries));
}

void WriteScene(const fs::path& text, const fs::path& target, const Pictures& pictures) {
    std::vector<std::u16string> names;
    for (const auto& [name, picture] : pictures) {
        names.push_back(name);
    }
    WriteDataFile(fs::path(target).concat(".vgs"),
                  MakeFromSource(text, [&names](std::string_view source) { return AssembleScene(source, names); }));
    WritePictures(fs::path(target).concat(".wag"), pictures);
}

/// Walls are large: they are stored like photographs.
Pictures EncodeWalls(const DungeonWalls& walls, Picture (*change)(const Picture&)) {
    Pictures pictures;
    for (const auto& [name, picture] :
         {std::pair(u"wall.jpg", &walls.wall), std::pair(u"lamp.jpg", &walls.lampWall),
          std::pair(u"other.jpg", &walls.otherWall), std::pair(u"floor.jpg", &walls.floor),
          std::pair(u"otherfloor.jpg", &walls.otherFloor), std::pair(u"ceiling.jpg", &walls.ceiling)}) {
        pictures.emplace_back(name, EncodeJpeg(change ? change(*picture) : *picture));
    }
    pictures.emplace_back(u"shine.png", EncodePng(PaintShine()));
    for (int omen = 1; omen <= 3; ++omen) {
        pictures.emplace_back(FromUtf8("omen" + std::to_string(omen) + ".png"), EncodePng(PaintOmen(omen)));
    }
    return pictures;
}

}  // namespace

void WriteDungeonScenes(const fs::path& texts, const fs::path& data) {
    const fs::path scenes = data / "DG";
    int place = 0;
    for (const std::string name : DungeonStages) {
        const DungeonWalls walls = PaintDungeonWalls(++place);
        WriteScene(texts / "corridor.txt", scenes / name, EncodeWalls(walls, nullptr));
        WritePictures(scenes / (name + "_ext.wag"), EncodeWalls(walls, PaintGilded));
        WriteScene(texts / "battle.txt", data / "btf" / name, EncodeWalls(walls, nullptr));
    }
    const Pictures lights{{u"shine.png", EncodePng(PaintShine())},
                          {u"flame.png", EncodePng(PaintFlame())},
                          {u"ring.png", EncodePng(PaintRing())},
                          {u"portal.png", EncodePng(PaintPortal())},
                          {u"stairwell.png", EncodePng(PaintStairwell())}};
    WriteScene(texts / "symbol.txt", scenes / "enc01", lights);
    WriteScene(texts / "stairs.txt", scenes / "eff01", lights);
    WriteScene(texts / "portal.txt", scenes / "eff02", lights);

    Pictures masks;
    for (const int mask : {6, 20, 25, 35, 57}) {
        const std::string number = std::to_string(mask);
        masks.emplace_back(FromUtf8("EFMSK_" + std::string(2 - number.size(), '0') + number + ".png"),
                           EncodePng(PaintFadeMask(mask)));
    }
    WritePictures(scenes / "efmask.wag", masks);
    for (int tile = 1; tile <= 10; ++tile) {
        const std::string number = std::to_string(tile);
        WriteDataFile(data / "dgsg" / ("dmc" + std::string(3 - number.size(), '0') + number + ".png"),
                      EncodePng(PaintMapTile(tile)));
    }
}
