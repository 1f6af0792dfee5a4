#include "KnownNames.h"

#include <algorithm>
#include <stdexcept>

#include "DungeonFloors.h"
#include "DungeonTables.h"
#include "ScenarioTokens.h"
#include "SourceText.h"
#include "TableText.h"
#include "Tables.h"
#include "charinfo/CharDefine.h"
#include "skillinfo/AbilityData.h"
#include "skillinfo/SkillData.h"
#include "text/Text.h"

namespace fs = std::filesystem;

namespace {

/// Sources that others call by name, or that hold such names.
struct Folder {
    const char* path;
    std::string_view extension = ".txt";
    const char* ending = "";  ///< Of the names that others call them by.
};
constexpr Folder Folders[] = {
    {"battles"},
    {"story"},
    {"fighters", ".txt", ".eso"},
    {"effects"},
    {"theater/scripts"},
    {"theater/stages"},
    {"theater/stages", ".txt", ".vgs"},
    {"theater/actors", ".txt", ".eso"},
    {"maps", ".dtax"},
    {"definitions", ".dtax"},
};

}  // namespace

KnownNames::KnownNames(const fs::path& sources, std::span<const fs::path> tableFolders) {
    for (const fs::path& folder : tableFolders) {
        for (const fs::path& file : ListSources(folder)) {
            MakeFromSource(file, [this](std::string_view text) { AddTables(text); });
        }
    }
    for (const auto& [folder, extension, ending] : Folders) {
        for (const fs::path& file : ListSources(sources / folder, extension)) {
            const std::string name = file.stem().string();
            m_names[{folder, ""}].insert(name + ending);
            if (extension == ".dtax") {
                AddDefinitions(folder, ReadSource(file));
            } else {
                MakeFromSource(file, [&](std::string_view text) { AddLines(folder, name, text); });
            }
        }
    }
}

void KnownNames::AddTables(std::string_view text) {
    for (const TextTable& table : ParseTableText(text)) {
        CheckKind(table);
        AtSourceLine(table.line, [&] {
            for (const std::string& file : ExpandNames(table.name)) {
                m_names[{table.kind, ""}].insert(file);
                Add(NameKinds::Table, file);
            }
        });
        for (const TextRecord& record : table.records) {
            for (const TextRecord::Field& field : record.fields) {
                m_names[{table.kind, field.column}].insert(field.value);
            }
        }
        AddRecords(table);
    }
}

/// Names that only whole records have.
void KnownNames::AddRecords(const TextTable& table) {
    const auto addLevel = [&](std::u16string_view key, std::int32_t level) {
        m_names[{table.kind, "key level"}].insert(ToUtf8(key) + ' ' + std::to_string(level));
    };
    if (table.kind == "skills") {
        ForEachRecord<SSkillData>(table, [&](const SSkillData& skill) { addLevel(skill.key, skill.level); });
    } else if (table.kind == "abilities") {
        ForEachRecord<SAbility_MainData>(table,
                                         [&](const auto& ability) { addLevel(ability.abilityName, ability.level); });
    } else if (table.kind == "subAbilities") {
        ForEachRecord<SAbility_SubData>(table,
                                        [&](const auto& ability) { addLevel(ability.abilityName, ability.level); });
    } else if (table.kind == "characters") {
        ForEachRecord<SCharDefineData>(table, [this](const SCharDefineData& character) {
            if (!character.scriptLabel.empty()) {  // nobody would see the others in a fight
                Add(NameKinds::FightingCharacter, ToUtf8(character.key));
            }
        });
    } else if (table.kind == "dungeonContents") {
        ForEachRecord<SEnemyChoiceTable>(table, [this](const SEnemyChoiceTable& floor) {
            if (floor.size >= SmallestMaze && floor.size <= LargestMaze) {
                Add(NameKinds::RandomFloor, std::to_string(floor.id));
            }
        });
    }
}

void KnownNames::AddLines(const std::string& folder, const std::string& file, std::string_view text) {
    ReadSourceLines(text, [&](std::string_view line, std::size_t) {
        line.remove_prefix(std::min(line.find_first_not_of(" \t"), line.size()));
        line = folder == "story" ? line : Trim(line);  // a story's text may begin with a wide blank
        if (!line.empty() && ScenarioTokens::IsLetter(line.front())) {
            ScenarioTokens tokens(line);
            const std::string word = tokens.Next(), name = tokens.AtEnd() ? "" : tokens.Next();
            m_names[{folder, word}].insert({name, file + ':' + name});  // both are said
        }
    });
}

/// Several can stand in one line.
void KnownNames::AddDefinitions(const std::string& folder, std::string_view text) {
    ReadSourceLines(text, [&](std::string_view line, std::size_t) {
        constexpr std::string_view nameOrComment = "\"#";
        std::size_t begin = line.find_first_of(nameOrComment);
        while (begin != line.npos && line[begin] == '"') {
            const std::string_view before = Trim(line.substr(0, begin));
            const std::string_view word = before.substr(before.find_last_of(" \t{};") + 1);
            const std::size_t end = std::min(line.find('"', begin + 1), line.size());
            m_names[{folder, std::string(word)}].emplace(line.substr(begin + 1, end - begin - 1));
            begin = line.find_first_of(nameOrComment, end + 1);
        }
    });
}

void KnownNames::Add(const NameKind& kind, std::string_view name) {
    const NameOrigin& origin = kind.origins[0];
    m_names[{std::string(origin.place), std::string(origin.word)}].emplace(name);
}

bool KnownNames::Has(const NameKind& kind, const std::string& name) const {
    return std::ranges::any_of(kind.origins, [&](const NameOrigin& origin) {
        const auto known = m_names.find({std::string(origin.place), std::string(origin.word)});
        return known != m_names.end() && known->second.contains(name);
    });
}

void KnownNames::Check(const NameKind& kind, const std::string& name) const {
    if (!Has(kind, name)) {
        throw std::runtime_error("there is no " + std::string(kind.what) + " \"" + name + "\"");
    }
}

bool KnownNames::HasAny(const NameKind& kind) const {
    return std::ranges::any_of(kind.origins, [this](const NameOrigin& origin) {
        return m_names.contains({std::string(origin.place), std::string(origin.word)});
    });
}
