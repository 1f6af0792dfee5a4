#include "ScriptNames.h"

#include <algorithm>

namespace {

using namespace NameKinds;

/// An argument that is a name.
struct NamingArgument {
    std::string_view command;
    std::size_t argument;
    const NameKind& kind;
};
constexpr NamingArgument NamingArguments[] = {
    // The story's.
    {"background", 2, Background},
    {"background-set", 4, Background},
    {"figures", 4, Figure},
    {"face", 1, Figure},
    {"music", 1, Music},
    {"music-once", 1, Music},
    {"music-stop", 1, Music},
    {"music-volume", 1, Music},
    {"music-cross", 1, Music},
    {"music-cross", 2, Music},
    {"sound", 1, Sound},
    {"sound-stop", 1, Sound},
    {"sound-volume", 1, Sound},
    {"voice", 1, Voice},
    {"battle", 12, EnemyGroup},
    {"battle-with-partner", 12, EnemyGroup},
    {"item-give", 1, Item},
    {"get-item-count", 2, Item},
    {"bag-count", 2, Item},
    {"skill-add", 1, Skill},
    {"skill-lose", 1, Skill},
    {"skill-count", 2, Skill},
    {"ability-learn", 2, TreeAbility},
    {"ability-raise", 2, TreeAbility},
    {"ability-forget", 2, Ability},
    {"ability-learned", 3, Ability},
    {"shop-name", 1, Shop},
    {"quest-item", 1, Item},
    {"quest-party", 1, EnemyGroup},
    {"quest-party-once", 1, Enemy},
    {"quest-party-once", 2, EnemyGroup},
    {"dungeon-defeats", 2, Enemy},
    {"map", 1, Map},
    {"map-event", 1, MapPlaceOrAlias},
    {"map-place-event", 1, MapPlace},
    {"map-events-at", 1, MapPlaceOrAlias},
    {"map-events-remove-at", 1, MapPlaceOrAlias},
    {"map-place-shown", 1, MapPlaceOrAlias},
    {"map-place-auto-save", 1, MapPlaceOrAlias},
    {"animation", 1, Effect},
    {"text-skin", 1, Skin},
    {"theater-play", 2, TheaterScript},
    // The theater's.
    {"stage", 1, TheaterStage},
    {"actor", 2, Actor},
    {"actor", 3, ActorLayer},
    {"actor", 4, ActorPicture},
    // Those of battles.
    {"song", 1, Music},
    {"reaction-voice", 1, Voice},
    {"clip", 1, FighterAnimation},
    {"clip", 2, FighterLayer},
    {"clip-with", 1, FighterAnimation},
    {"clip-with", 2, FighterLayer},
    {"clip-with", 6, FighterAnimation},
    {"clip-with", 7, FighterLayer},
    {"cut-in", 1, FighterAnimation},
    {"cut-in", 2, FighterLayer},
    {"cut-in-with", 1, FighterAnimation},
    {"cut-in-with", 2, FighterLayer},
    {"field", 4, Battlefield},
    {"field", 5, Battlefield},
    {"reaction-image", 1, BalloonPicture},
    {"run-for-other", 1, BattleLabel},
};

/// Their first argument is where the story goes on.
constexpr std::string_view LabelCommands[] = {"recovery-point", "recovery-point-2", "retry-point", "dungeon",
                                              "field-map-return"};

/// What stands for none, or for all places of a map.
bool IsNoName(std::string_view text) {
    return text.empty() || text == "none" || text == "-" || text == "_all";
}

}  // namespace

CheckScriptName CheckScriptNames(const KnownNames& known) {
    return [&known](std::string_view command, std::size_t argument, const std::string& text) {
        const auto naming = std::ranges::find_if(NamingArguments, [&](const NamingArgument& row) {
            return row.command == command && row.argument == argument;
        });
        if (naming != std::end(NamingArguments) && !IsNoName(text)) {
            known.Check(naming->kind, text);
        }
        return std::ranges::find(LabelCommands, command) != std::end(LabelCommands);
    };
}
