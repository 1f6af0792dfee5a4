#include "skillinfo/Explanation.h"

#include <algorithm>

HRESULT CSkillExplanationList::LoadSkills(const CTableNames& entries) {
    TRY(m_skills.Load(entries));
    for (SSkillExplanation& explanation : m_skills.Records()) {
        explanation.pageCount = std::clamp<std::int16_t>(explanation.pageCount, 0, 4);
    }
    return S_OK;
}

void CSkillExplanationList::Release() {
    m_skills.Clear();
    m_abilities.Clear();
}
