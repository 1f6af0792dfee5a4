// What tables and scripts call by name.
#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "TableText.h"

/// Either a kind of tables and the column that names its records, or a folder and the word that stands before a name in
/// its sources, as "layer" does in those of animations. With an empty word, the names are those of the files.
struct NameOrigin {
    std::string_view place, word;
};

struct NameKind {
    std::string_view what;
    NameOrigin origins[3];
};

namespace NameKinds {

inline constexpr NameKind Item{"item", {{"items", "name"}}};
inline constexpr NameKind Goods{"item or skill", {{"items", "name"}, {"randomSkills", "key"}}};
inline constexpr NameKind Skill{"skill", {{"skills", "key"}, {"randomSkills", "key"}}};
inline constexpr NameKind SkillAndLevel{"skill and level", {{"skills", "key level"}, {"randomSkills", "key"}}};
inline constexpr NameKind KnownSkill{"skill", {{"skills", "key"}}};
inline constexpr NameKind FoundSkill{"skill", {{"randomSkills", "key"}}};
inline constexpr NameKind Ability{"ability", {{"abilities", "key"}, {"subAbilities", "key"}}};
inline constexpr NameKind TreeAbility{"ability in the trees", {{"abilityTree", "ability"}}};
inline constexpr NameKind AbilityAndLevel{"ability and level",
                                          {{"abilities", "key level"}, {"subAbilities", "key level"}}};
inline constexpr NameKind MainAbility{"ability", {{"abilities", "key"}}};
inline constexpr NameKind SubAbility{"ability", {{"subAbilities", "key"}}};
inline constexpr NameKind Character{"character", {{"characters", "key"}}};
inline constexpr NameKind FightingCharacter{"character with a \"script\" and the key", {{"characters", "fighting"}}};
inline constexpr NameKind Enemy{"enemy", {{"characters", "name"}}};
inline constexpr NameKind EnemyGroup{"group", {{"enemyGroups", "name"}}};
inline constexpr NameKind EnemyParty{"party", {{"enemyParties", "party"}}};
inline constexpr NameKind EnemyLevels{"list of levels", {{"enemyLevels", "name"}}};
inline constexpr NameKind RandomFloor{"row of dungeonContents with 8 to 40 cells a side and the id",
                                      {{"dungeonContents", "floor"}}};
inline constexpr NameKind Growth{"growth", {{"growth", ""}}};
inline constexpr NameKind WeaponsByLevel{"table of weapons", {{"weaponsByLevel", ""}}};
inline constexpr NameKind WeaponsByAbility{"table of weapons", {{"weaponsByAbility", ""}}};
inline constexpr NameKind Shop{"shop", {{"shopGoods", ""}}};

// Commands of the story that need more than a story.
inline constexpr NameKind Ending{"ending", {{"story", "game-clear"}}};
inline constexpr NameKind Heroines{"heroine", {{"story", "heroines-create"}}};
inline constexpr NameKind DungeonVisit{"visit", {{"story", "dungeon"}}};
inline constexpr NameKind Fight{"fight", {{"story", "battle"}, {"story", "battle-with-partner"}, {"story", "dungeon"}}};

// A constant that a script defines itself can stand for any of these.
inline constexpr NameOrigin StoryConstant{"story", "constant"}, BattleConstant{"battles", "constant"};
inline constexpr NameKind Background{"background", {{"names", "backgrounds"}, StoryConstant, BattleConstant}};
inline constexpr NameKind Figure{"figure", {{"names", "figures"}, StoryConstant, BattleConstant}};
inline constexpr NameKind Music{"music", {{"names", "music"}, StoryConstant, BattleConstant}};
inline constexpr NameKind Sound{"sound", {{"names", "sounds"}, StoryConstant, BattleConstant}};
inline constexpr NameKind Voice{"voice", {{"names", "voices"}, StoryConstant, BattleConstant}};

inline constexpr NameKind Table{"table", {{"tables", ""}}};  ///< Of any kind.
inline constexpr NameKind Floor{"floor", {{"dungeon/maps", ""}}};

inline constexpr NameKind StoryScript{"script", {{"story", ""}}};
inline constexpr NameKind StoryLabel{"label", {{"story", "label"}}};
inline constexpr NameKind BattleScript{"battle script", {{"battles", ""}}};
inline constexpr NameKind BattleAi{"script BtlAI with the number", {{"battles", "numbers"}}};
inline constexpr NameKind BattleLabel{"label", {{"battles", "label"}}};
inline constexpr NameKind FighterAnimation{"animation", {{"fighters", ""}}};
inline constexpr NameKind FighterLayer{"layer", {{"fighters", "layer"}}};
inline constexpr NameKind BalloonPicture{"picture", {{"battles", "picture"}}};
inline constexpr NameKind Battlefield{"battlefield", {{"dungeon/scenes", ""}, {"theater/stages", ""}}};
inline constexpr NameKind Effect{"effect", {{"effects", ""}, {"effects", "layer"}}};
inline constexpr NameKind Map{"map", {{"maps", ""}}};
inline constexpr NameKind MapPlace{"place", {{"maps", "Place"}}};
inline constexpr NameKind MapPlaceOrAlias{"place", {{"maps", "Place"}, {"maps", "Alias"}}};
inline constexpr NameKind Skin{"skin", {{"definitions", "Skin"}}};
inline constexpr NameKind TheaterScript{"theater script", {{"theater/scripts", ""}}};
inline constexpr NameKind TheaterStage{"stage", {{"theater/stages", ""}}};
inline constexpr NameKind Actor{"actor", {{"theater/actors", ""}}};
inline constexpr NameKind ActorLayer{"layer", {{"theater/actors", "layer"}}};
inline constexpr NameKind ActorPicture{"picture", {{"theater", "picture"}}};

}  // namespace NameKinds

class KnownNames {
public:
    KnownNames(const std::filesystem::path& sources, std::span<const std::filesystem::path> tableFolders);

    void Add(const NameKind& kind, std::string_view name);
    bool Has(const NameKind& kind, const std::string& name) const;
    /// Throws std::runtime_error for a name that nothing of the kind has.
    void Check(const NameKind& kind, const std::string& name) const;
    /// Whether the game has anything of the kind.
    bool HasAny(const NameKind& kind) const;

private:
    void AddTables(std::string_view text);
    void AddRecords(const TextTable& table);
    void AddLines(const std::string& folder, const std::string& file, std::string_view text);
    void AddDefinitions(const std::string& folder, std::string_view text);

    std::map<std::pair<std::string, std::string>, std::set<std::string>> m_names;  // by their origins
};
