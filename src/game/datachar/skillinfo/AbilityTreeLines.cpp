#include "skillinfo/AbilityTreeLines.h"

#include "NamedTable.h"

namespace StatusMenu {

namespace {

constexpr SAbilityLinePiece Pieces[] = {{575, 275}, {575, 289}, {575, 331}, {575, 345}, {575, 317}, {575, 303},
                                        {575, 359}, {575, 401}, {575, 415}, {575, 373}, {575, 387}};

SAbilityTreeLinePoint MakePoint(const SAbilityTreeLineElement& row) {
    return {row.piece, static_cast<std::int16_t>(row.x - row.Origin), static_cast<std::int16_t>(row.y - row.Origin),
            static_cast<std::int16_t>(row.width), static_cast<std::int16_t>(row.height)};
}

/// Where the next row goes on.
struct Place {
    std::u16string_view from, to;
    CAbilityTreeEdgeSet* set = nullptr;
    CAbilityTreeEdge* edge = nullptr;
};

}  // namespace

HRESULT CAbilityTreeEdgeSetList::Load(std::u16string_view entry) {
    TLsBinary2<SAbilityTreeLineElement> table;
    TRY(LoadTable(table, DataCharArchive, entry));
    return Build(table.Elements(), entry);
}

HRESULT CAbilityTreeEdgeSetList::Build(std::span<const SAbilityTreeLineElement> rows, std::u16string_view name) {
    m_sets.clear();
    Place place;
    const auto add = [&](const SAbilityTreeLineElement& row) {
        if (!row.from.empty() && (!place.set || row.from != place.from)) {
            const auto [set, isNew] = m_sets.try_emplace(std::u16string(row.from.View()));
            if (!isNew) {
                return false;
            }
            place = {row.from, {}, &set->second, nullptr};
        }
        if (!place.set) {
            return false;
        }
        if (!row.to.empty() && (!place.edge || row.to != place.to)) {
            const auto [edge, isNew] = place.set->try_emplace(std::u16string(row.to.View()));
            if (!isNew) {
                return false;
            }
            place.to = row.to;
            place.edge = &edge->second;
            place.edge->down = row.to == u"down";
        }
        if (place.edge) {
            place.edge->points.push_back(MakePoint(row));
        }
        return place.edge != nullptr;
    };
    std::uint32_t mistakes = 0;
    for (const SAbilityTreeLineElement& row : rows) {
        if (!add(row)) {
            MayFail(LogFail(E_FILE_CORRUPT));
            ++mistakes;
        }
    }
    if (mistakes > 0) {
        DebugErrorBox(Here(), DataFault::Error, name,
                      u"アビリティツリー結線定義ファイル \"%s\" に %u 個のエラーがあります。", name, mistakes);
        return LogFail(E_FILE_CORRUPT);
    }
    return S_OK;
}

const CAbilityTreeEdgeSet* CAbilityTreeEdgeSetList::Find(std::u16string_view ability) const {
    const auto found = m_sets.find(ability);
    return found == m_sets.end() ? nullptr : &found->second;
}

const SAbilityLinePiece* GetAbilityLinePiece(std::int32_t piece) {
    if (piece < 0 || static_cast<std::size_t>(piece) >= std::size(Pieces)) {
        MayFail(LogFail(E_INVALIDARG));
        return nullptr;
    }
    return &Pieces[piece];
}

}  // namespace StatusMenu
