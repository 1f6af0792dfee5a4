#include "BattlePictures.h"

#include <algorithm>

#include "DataFileWriter.h"
#include "Fighters.h"
#include "StagePictures.h"
#include "WagWriter.h"
#include "art/BattlePieces.h"
#include "battlecommon/BattleMenuArt.h"
#include "battlecommon/BattleResultArt.h"
#include "battlecommon/BattleStartArt.h"
#include "text/Text.h"

namespace {

/// A part around the eyes that has the shape of the cell.
RECT AroundEyes(const RECT& eyes, SIZE cell) {
    const std::int32_t half = eyes.Width() * cell.cy / cell.cx / 2, middle = (eyes.top + eyes.bottom) / 2;
    return {eyes.left, middle - half, eyes.right, middle + half};
}

/// Calls paint(fighter, cell) for those whose cells lie on this sheet. The first fighter has the number `from`.
template <typename Paint>
void ForEachCell(const SBattleSheets& sheets, BattleImage image, const std::vector<Fighter>& fighters,
                 std::int32_t from, Paint paint) {
    for (std::int32_t i = 0; i < std::ssize(fighters); ++i) {
        if (sheets.first + (from + i) / sheets.PerSheet() == image) {
            paint(fighters[static_cast<std::size_t>(i)], sheets.Find(from + i));
        }
    }
}

Picture PaintFaces(const SBattleSheets& sheets, BattleImage image, const std::vector<Fighter>& fighters) {
    Canvas canvas(512, 512);
    ForEachCell(sheets, image, fighters, 1, [&](const Fighter& fighter, const RECT& cell) {
        canvas.Fill(CellArea(cell).Inside(0),
                    Fade(Ink::Hex(0x8AA6D0), Ink::Hex(0x46548C), CellArea(cell).top, CellArea(cell).bottom));
        canvas.Paste(fighter.figure, AroundEyes(fighter.eyes, sheets.cell), cell);
    });
    return canvas.Finish();
}

Picture PaintNames(const SBattleSheets& sheets, BattleImage image, const std::vector<Fighter>& fighters, int height) {
    Canvas canvas(256, 256);
    ForEachCell(sheets, image, fighters, 0, [&](const Fighter& fighter, const RECT& cell) {
        const std::u16string_view name = fighter.character.name;
        const int fitting = FitHeight(name, sheets.cell.cx - 2, name.size() > 3 ? height * 5 / 6 : height);
        WriteRimmedIn(canvas, cell, name, fitting, BattleInk::Cream);
    });
    return canvas.Finish();
}

/// The head, with all its hair.
Picture PaintCutIn(const Picture& figure, const RECT& eyes, bool isMirrored = false) {
    constexpr std::int32_t Edge = 256, Part = 400, AboveEyes = 165;
    const auto within = [](std::int32_t start, std::uint32_t size) {
        return std::clamp(start, 0, static_cast<std::int32_t>(size) - Part);
    };
    const std::int32_t left = within((eyes.left + eyes.right - Part) / 2, figure.width);
    const std::int32_t top = within((eyes.top + eyes.bottom) / 2 - AboveEyes, figure.height);
    Canvas canvas(Edge, Edge);
    canvas.Paste(figure, {left, top, left + Part, top + Part}, {0, 0, Edge, Edge});
    if (isMirrored) {
        canvas.Mirror();
    }
    return canvas.Finish();
}

Picture PaintCommandFaces(const std::vector<Fighter>& fighters) {
    Canvas canvas(512, 512);
    for (std::int32_t i = 0; i < BattleCommandFaceCount; ++i) {
        const RECT cell = BattleCommandFace(i);
        canvas.Paste(fighters[static_cast<std::size_t>(i)].figure, {80, 50, 320, 282}, cell);
    }
    return canvas.Finish();
}

/// The sheets with a cell for each character.
Picture PaintPeople(BattleImage image, const std::vector<Fighter>& fighters) {
    const auto isOneOf = [image](const SBattleSheets& sheets) {
        return image >= sheets.first && image < sheets.first + sheets.count;
    };
    return isOneOf(BattleFaces)        ? PaintFaces(BattleFaces, image, fighters)
           : isOneOf(BattleSmallFaces) ? PaintFaces(BattleSmallFaces, image, fighters)
           : isOneOf(BattleSmallNames) ? PaintNames(BattleSmallNames, image, fighters, 15)
                                       : PaintNames(BattleNames, image, fighters, 19);
}

Picture PaintSheet(BattleImage image, const std::vector<Fighter>& fighters) {
    switch (image) {
        case BattleImage::MainState:
            return PaintBattleState();
        case BattleImage::Digit:
            return PaintBattleDigits();
        case BattleImage::Icon:
            return PaintBattleIcons();
        case BattleImage::EffectStr:
            return PaintBattleWords();
        case BattleImage::CmdFace:
            return PaintCommandFaces(fighters);
        case BattleImage::Song:
        case BattleImage::SongGradient:
            return PaintBattleSongs(image == BattleImage::Song);
        case BattleImage::MenuPanel:
            return PaintBattlePanel(ListNames(fighters));
        case BattleImage::MenuButton:
            return PaintBattleButtons();
        case BattleImage::BlackOut:
        case BattleImage::BlackOutRight:
            return PaintSoftEdge(image == BattleImage::BlackOutRight);
        default:
            return PaintPeople(image, fighters);
    }
}

std::vector<WagEntry> PaintStartBanner() {
    constexpr std::pair<std::u16string_view, std::u16string_view> signs[] = {
        {u"str001_01.png", u"戰"}, {u"str001_02.png", u"鬥"}, {u"str001_03.png", u"開"}, {u"str001_04.png", u"始"},
        {u"str001_05.png", u"！"}, {u"str002_01.png", u"迎"}, {u"str002_02.png", u"擊"}};
    std::vector<WagEntry> entries;
    for (const auto& [name, sign] : signs) {
        const bool isFirstWord = name.ends_with(u"01.png") || name.ends_with(u"02.png");
        entries.push_back({.picture = EncodePng(PaintBattleSign(sign, isFirstWord)), .names = {std::u16string(name)}});
    }
    return entries;
}

std::vector<WagEntry> PaintPanels(const std::vector<Fighter>& fighters) {
    std::vector<Picture> figures;
    for (const Fighter& fighter : fighters) {
        figures.push_back(fighter.figure);
    }
    const std::vector<std::u16string_view> names = ListNames(fighters);
    std::vector<WagEntry> panels;
    panels.push_back({.picture = EncodePng(PaintVictoryCondition()), .names = {std::u16string(VictoryArt::Name)}});
    constexpr std::u16string_view results[] = {ResultArt::Names[0], ResultArt::Names[2], ResultArt::Names[4]};
    for (int i = 0; i < 3; ++i) {
        panels.push_back(
            {.picture = EncodePng(PaintBattleResult(i, figures, names)), .names = {std::u16string(results[i])}});
    }
    return panels;
}

/// For the moment in which somebody interrupts another: both heads, the calls, and marks for the target.
std::vector<WagEntry> PaintCutIns(const std::vector<Fighter>& fighters) {
    std::vector<WagEntry> cutIns;
    const auto add = [&](std::u16string_view name, const Picture& picture) {
        cutIns.push_back({.picture = EncodePng(picture), .names = {std::u16string(name)}});
    };
    for (const auto& [character, look, eyes, figure] : fighters) {
        const auto& [name, other] = character.cutInNames;
        const bool isEnemy = character.charIndex == SCharDefineData::Heroines;  // stands at the left and looks right
        if (name != u"-") {
            add(name, PaintCutIn(figure, eyes, isEnemy));
        }
        if (other != u"-") {
            add(other, PaintCutIn(look(Mood::Surprised), eyes, isEnemy));
        }
    }
    for (const auto& [name, call, isEnemy] : Balloons) {
        add(name, PaintBalloon(call, isEnemy));
    }
    add(u"Target_L_R.png", PaintTargetMarker(true));
    add(u"Target_R_R.png", PaintTargetMarker(false));
    return cutIns;
}

}  // namespace

void WriteBattlePictures(const std::filesystem::path& data, const std::vector<Fighter>& fighters) {
    const std::filesystem::path folder = data / "btf", figures = data / "besg";
    std::vector<WagEntry> sheets;
    for (std::size_t i = 0; i < BattleImageNames.size(); ++i) {
        sheets.push_back({.picture = EncodePng(PaintSheet(static_cast<BattleImage>(i), fighters)),
                          .names = {std::u16string(BattleImageNames[i])}});
    }
    WriteDataFile(folder / "btg.wag", MakeWag(u"btg.wag", sheets));
    WriteDataFile(folder / "bsstr.wag", MakeWag(u"bsstr.wag", PaintStartBanner()));
    WriteDataFile(folder / "inci.wag", MakeWag(u"inci.wag", PaintCutIns(fighters)));
    WriteDataFile(folder / "btr.wag", MakeWag(u"btr.wag", PaintPanels(fighters)));
    for (const Fighter& fighter : fighters) {
        const std::string name = ToUtf8(fighter.character.extraNames[1]);
        WriteDataFile(figures / (name + ".png"), EncodeFigure(FitFigure(fighter.figure)));
        WriteDataFile(figures / (name + "-head.png"), EncodePng(PaintCutIn(fighter.figure, fighter.eyes)));
    }
    WriteDataFile(figures / "flash.png", EncodePng(PaintBlow()));
    WriteDataFile(figures / "band.png", EncodePng(PaintCutInBand()));
}
