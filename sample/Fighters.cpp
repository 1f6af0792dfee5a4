#include "Fighters.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "StagePictures.h"
#include "TableText.h"
#include "battlecommon/BattleArt.h"
#include "gameres/GameRes.h"
#include "text/Text.h"

namespace fs = std::filesystem;

namespace {

struct Model {
    std::u16string_view name;
    Picture (*paint)(Mood mood);
    RECT eyes;
};
constexpr RECT GirlsEyes{104, 160, 296, 238};
constexpr Model Models[] = {
    {u"alicia", PaintAlicia, GirlsEyes},
    {u"veta", PaintVeta, GirlsEyes},
    {u"noemi", PaintNoemi, GirlsEyes},
    {u"runa", PaintRuna, GirlsEyes},
    {u"rat", [](Mood) { return PaintMarshRat(); }, {40, 330, 250, 470}},
    {u"crab", [](Mood) { return PaintTideCrab(); }, {90, 380, 310, 480}},
    {u"wisp", [](Mood) { return PaintWisp(); }, {120, 360, 280, 460}},
    {u"guard", [](Mood) { return PaintDrownedGuard(); }, {120, 200, 280, 290}},
};

/// The upper part of what is seen: its middle is where eyes are.
RECT FindEyes(const Picture& figure) {
    constexpr std::uint8_t Seen = 128;
    RECT seen{static_cast<std::int32_t>(figure.width), static_cast<std::int32_t>(figure.height), 0, 0};
    for (std::uint32_t i = 0; i < figure.pixels.size(); ++i) {
        if (figure.pixels[i].Alpha() >= Seen) {
            const auto x = static_cast<std::int32_t>(i % figure.width), y = static_cast<std::int32_t>(i / figure.width);
            seen = {std::min(seen.left, x), std::min(seen.top, y), std::max(seen.right, x + 1), y + 1};
        }
    }
    if (seen.right == 0) {
        throw std::runtime_error("the picture shows nothing");
    }
    return {seen.left, seen.top, seen.right, seen.top + seen.Height() * 2 / 5};
}

Fighter MakeFighter(const SCharDefineData& character, const fs::path& pictures) {
    const std::u16string_view name = character.extraNames[1];
    const auto model = std::ranges::find(Models, name, &Model::name);
    if (model != std::end(Models) && !HasPicture(pictures, ToUtf8(name))) {
        return {character, model->paint, model->eyes, model->paint(Mood::Firm)};
    }
    const Picture figure = ReadFigure(pictures, ToUtf8(name));
    return {character, [figure](Mood) { return figure; }, FindEyes(figure), figure};
}

/// Names and faces lie in the sheets of battles in the order of the table.
void CheckPlace(const SCharDefineData& character, std::int32_t place) {
    const std::int32_t face = place + 1;
    if (!BattleFaces.Has(face) || !BattleSmallFaces.Has(face) || !BattleNames.Has(place) ||
        !BattleSmallNames.Has(place)) {
        throw std::runtime_error("there is room for " + std::to_string(place) + " characters");
    }
    if (character.imageIndex != place || character.uiIndex != place + 1) {
        throw std::runtime_error("here \"imageIndex\" must be " + std::to_string(place) + ", and \"uiIndex\" " +
                                 std::to_string(place + 1));
    }
    if ((place < SCharDefineData::Heroines ? place : SCharDefineData::Heroines) != character.charIndex) {
        throw std::runtime_error("the first four characters are the heroines, with their number as \"charIndex\"");
    }
    if (place < SCharDefineData::Heroines && GameResFindSpeaker(character.name.View()) < 0) {
        throw std::runtime_error("the settings have another name for her: src/common/program/gameres/GameRes.cpp");
    }
}

}  // namespace

std::vector<Fighter> ListFighters(const fs::path& sources) {
    std::vector<Fighter> fighters;
    const auto add = [&](const SCharDefineData& character) {
        CheckPlace(character, static_cast<std::int32_t>(fighters.size()));
        fighters.push_back(MakeFighter(character, sources / "pictures"));
    };
    MakeFromSource(sources / "tables/characters.txt", [&add](std::string_view text) {
        for (const TextTable& table : ParseTableText(text)) {
            if (table.kind == "characters") {
                ForEachRecord<SCharDefineData>(table, add);
            }
        }
    });
    if (fighters.size() < SCharDefineData::Heroines) {
        throw std::runtime_error("tables/characters.txt lacks a heroine");
    }
    return fighters;
}

std::vector<std::u16string_view> ListNames(const std::vector<Fighter>& fighters) {
    std::vector<std::u16string_view> names;
    for (const Fighter& fighter : fighters) {
        names.push_back(fighter.character.name);
    }
    return names;
}
