// Whom an action reaches, and what guards them: a record for each place that it hits.
#pragma once

#include <array>
#include <vector>

#include "battlecommon/BattleAudience.h"
#include "battlecommon/BattleCharState.h"
#include "battlecommon/BattleParam.h"

class CBattleChar;

/// How the table sees a side.
struct SBattleLineUp {
    std::array<CBattleChar*, BattleSlotCount> members{};
    bool sharesHp = false;      ///< All places have the same HP.
    bool framePartner = false;  ///< Hits go to whoever is linked with the partner.

    CBattleChar* GetFrameLinked() const;
};

class CBattleActionTable {
public:
    CBattleActionTable() { Clear(); }

    void Clear();
    void SetSide(std::int32_t side, const SBattleLineUp& lineUp) {
        m_sides.at(static_cast<std::size_t>(side)) = lineUp;
    }
    /// E_FAIL for a place that doesn't exist. One where nobody stands gets no record.
    HRESULT ResolveTargets(CBattleChar& actor, const CCharSkillData& skill, const SBattleAudience& audience);

    /// Null for an empty record.
    SBattleActionResult* GetRecord(std::int32_t side, std::int32_t slot);
    std::int32_t CountFilled(std::int32_t side) const;
    /// In the order in which they were filled.
    const std::vector<SBattleActionResult*>& Filled() const { return m_filled; }
    const SBattleLineUp& Side(std::int32_t side) const { return m_sides.at(static_cast<std::size_t>(side)); }

private:
    struct SAction;

    /// Who guards the whole side, as long as the audience allows it.
    CBattleChar* FindCover(std::int32_t side, const SAudiencePeople& people) const;
    /// Who is hit in that place; null for nobody.
    CBattleChar* FindTarget(const SSkillData& skill, const SBattlePlace& place) const;
    void FillRecord(SAction& action, CBattleChar* cover, const SBattlePlace& place);
    void FillSide(SAction& action, CBattleChar* cover, std::int32_t side);
    SBattleActionResult& At(std::int32_t side, std::int32_t slot);

    std::array<SBattleLineUp, BattleSideCount> m_sides;
    std::array<std::array<SBattleActionResult, BattleSlotCount>, BattleSideCount> m_records;
    std::vector<SBattleActionResult*> m_filled;
};
