#include "Abilities.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include "AbilityArt.h"
#include "TableText.h"

namespace {

using Line = StatusMenu::SAbilityTreeLineElement;
using Row = SAbilityTreeDataElement;
/// The rows of one ability: the first says where it lies, the others only what else it needs.
using Node = std::span<const Row>;

constexpr std::int32_t Cell = StatusMenuArt::Abilities::CellEdge;
constexpr std::int32_t PieceEdge = 11;
constexpr std::int32_t Middle = (Cell - PieceEdge) / 2;  ///< Of a cell, for the corner of a piece.
constexpr std::int32_t Trunk = Cell + Middle;            ///< Lines go down in the column behind their ability.

/// The lines of one ability.
class CBranches {
public:
    explicit CBranches(std::u16string_view from) : m_from(from) {}

    void Add(std::u16string_view to, std::uint8_t sides, std::int32_t x, std::int32_t y, std::int32_t width = PieceEdge,
             std::int32_t height = PieceEdge) {
        const auto piece = std::ranges::find(LinePieceSides, sides) - LinePieceSides.begin();
        const auto stored = [](std::int32_t value) { return static_cast<std::uint16_t>(value + Line::Origin); };
        m_lines.push_back({.from = m_from,
                           .to = to,
                           .piece = static_cast<std::uint8_t>(piece),
                           .x = stored(x),
                           .y = stored(y),
                           .width = static_cast<std::uint16_t>(width),
                           .height = static_cast<std::uint16_t>(height)});
    }
    std::vector<Line> Take() { return std::move(m_lines); }

private:
    std::u16string_view m_from;
    std::vector<Line> m_lines;
};

std::vector<Node> ListNodes(std::span<const Row> tree) {
    std::vector<Node> nodes;
    for (auto first = tree.begin(); first != tree.end();) {
        const std::u16string_view ability = first->abilityName;
        const auto end = std::find_if(first + 1, tree.end(), [ability](const Row& row) {
            const std::u16string_view next = row.abilityName;
            return !next.empty() && next != ability;
        });
        nodes.emplace_back(first, end);
        first = end;
    }
    return nodes;
}

bool Needs(const Node& node, std::u16string_view ability) {
    return std::ranges::any_of(node, [ability](const Row& row) {
        return std::ranges::any_of(row.prerequisites, [ability](const SAbilityPrerequisite& needed) {
            return std::u16string_view(needed.abilityName) == ability;
        });
    });
}

/// One trunk for all that lie further down, and a branch to each.
std::vector<Line> ConnectAbility(const Row& from, std::span<const Node> tree) {
    using namespace LineSide;
    if (from.column < 1 || from.row < 1) {
        throw std::runtime_error("the ability " + ToUtf8(from.abilityName) + " needs a column and a row from 1 on");
    }
    CBranches lines(from.abilityName);
    std::map<std::int32_t, const Row*> below;  // by how far
    const Row* beside = nullptr;
    for (const Node& rows : tree) {
        if (!Needs(rows, from.abilityName)) {
            continue;
        }
        const Row& node = rows.front();
        if (node.column < from.column + 2 || node.row < from.row) {
            throw std::runtime_error("the ability " + ToUtf8(node.abilityName) + " lies before one that it needs");
        }
        (node.row == from.row ? beside : below[(node.row - from.row) * Cell]) = &node;
    }
    const auto distance = [&from](const Row& node) { return (node.column - from.column) * Cell; };
    if (!below.empty()) {
        constexpr std::u16string_view down = u"down";
        lines.Add(down, Left | Right, Cell, Middle, Trunk - Cell);
        lines.Add(down, beside ? Left | Right | Down : Left | Down, Trunk, Middle);
        lines.Add(down, Up | Down, Trunk, Middle + PieceEdge, PieceEdge, below.rbegin()->first - PieceEdge);
    }
    const std::int32_t start = Trunk + PieceEdge;
    for (const auto& [depth, node] : below) {
        const bool isLast = depth == below.rbegin()->first;
        lines.Add(node->abilityName, isLast ? Up | Right : Up | Down | Right, Trunk, Middle + depth);
        lines.Add(node->abilityName, Left | Right, start, Middle + depth, distance(*node) - start);
    }
    if (beside) {
        const std::int32_t x = below.empty() ? Cell : start;
        lines.Add(beside->abilityName, Left | Right, x, Middle, distance(*beside) - x);
    }
    return lines.Take();
}

template <typename Record>
std::vector<Record> ReadAll(std::span<const TextTable> tables, std::string_view kind) {
    std::vector<Record> records;
    for (const TextTable& table : tables) {
        if (table.kind == kind) {
            std::ranges::copy(TableTextReader(CodePage::Chinese).Read<Record>(table), std::back_inserter(records));
        }
    }
    return records;
}

}  // namespace

std::vector<Line> ConnectAbilities(std::span<const Row> tree) {
    const std::vector<Node> nodes = ListNodes(tree);
    std::vector<Line> lines;
    for (const Node& node : nodes) {
        std::ranges::copy(ConnectAbility(node.front(), nodes), std::back_inserter(lines));
    }
    return lines;
}

std::vector<SampleAbility> ListAbilities(const std::filesystem::path& text) {
    const std::vector<TextTable> tables = MakeFromSource(text, ParseTableText);
    std::map<std::u16string, SAbilityLevel> levels;
    for (const SAbility_MainData& level : ReadAll<SAbility_MainData>(tables, "abilities")) {
        levels.try_emplace(std::u16string(level.abilityName), level);
    }
    for (const SAbility_SubData& level : ReadAll<SAbility_SubData>(tables, "subAbilities")) {
        levels.try_emplace(std::u16string(level.abilityName), level);
    }
    std::vector<SampleAbility> abilities;
    const std::vector<Row> trees = ReadAll<Row>(tables, "abilityTree");
    for (const Node& node : ListNodes(trees)) {
        const std::u16string ability(node.front().abilityName);
        const auto level = levels.find(ability);
        if (level == levels.end()) {
            throw std::runtime_error(text.string() + ": there is no ability \"" + ToUtf8(ability) + "\"");
        }
        const std::u16string picture(node.front().text), name(level->second.displayName);
        const auto twin = std::ranges::find(abilities, picture, &SampleAbility::picture);
        if (twin != abilities.end() && twin->name != name) {
            throw std::runtime_error(text.string() + ": " + ToUtf8(twin->name) + " and " + ToUtf8(name) +
                                     " have the same picture in the column \"text\": " + ToUtf8(picture));
        }
        abilities.push_back({picture, name, level->second.bonusKind});
    }
    return abilities;
}
