#include "skillinfo/SkillInfoCtrl.h"

#include "GameTables.h"

namespace {

constexpr std::size_t KeyLimit = 64;

std::size_t PlaceOf(std::int32_t id) {
    return static_cast<std::size_t>(std::int64_t{id} - CSkillInfoCtrl::FirstRandomId);
}

HRESULT WriteSkill(CLsBinary2& out, const CSkillInfo& skill) {
    out.ResetCrc();
    const SSkillData& data = skill.data;
    TRY(out.WriteNumbers(std::int16_t{skill.IsRandom()}, data.id, skill.flags));
    TRY(out.WriteStringW(skill.IsRandom() ? skill.define->key.View() : data.key.View()));  // its own may be cut
    TRY(skill.IsRandom() ? out.WriteNumbers(skill.subLevels) : out.WriteNumbers(data.level));
    TRY(out.WriteNumbers(data.enchantSlots));
    return out.WriteCrc();
}

/// S_FALSE when there is no such skill any more.
HRESULT ReadSkill(CLsBinary2& in, CSkillInfo& skill) {
    in.ResetCrc();
    std::int16_t isRandom = 0, level = 0;
    std::int32_t id = 0;
    std::uint32_t flags = 0;
    std::u16string key;
    std::array<std::int16_t, 5> subLevels{};
    std::array<std::int32_t, 5> enchants{};
    TRY(in.ReadNumbers(isRandom, id, flags));
    TRY(in.ReadStringW(key, KeyLimit));
    TRY(isRandom ? in.ReadNumbers(subLevels) : in.ReadNumbers(level));
    TRY(in.ReadNumbers(enchants));
    TRY(in.CheckCrc());
    if (isRandom) {
        const SSkillDefine* const define = TheGameTables().skillDefines.Find(key);
        if (!define) {
            return S_FALSE;
        }
        skill.RollSubLevels(*define);
        skill.subLevels = subLevels;
    } else if (const CSkillInfo* const unique = FindUniqueSkill(key, level)) {
        skill = *unique;
    } else {
        return S_FALSE;
    }
    skill.data.id = id;
    skill.data.enchantSlots = enchants;
    skill.flags = flags & ~std::uint32_t{CSkillInfo::HeldByItem};  // items mark theirs anew, but nothing that was sold
    return skill.BindDefines();
}

HRESULT WriteSkills(CLsBinary2& out, const CNameMap<CSkillInfo>& skills) {
    out.ResetCrc();
    TRY(out.WriteNumbers(static_cast<std::int32_t>(skills.GetCount())));
    TRY(out.WriteCrc());
    for (const auto& [key, skill] : skills) {
        TRY(WriteSkill(out, *skill));
    }
    return S_OK;
}

HRESULT ReadSkills(CLsBinary2& in, const auto& add) {
    in.ResetCrc();
    std::int32_t count = 0;
    TRY(in.ReadNumbers(count));
    TRY(in.CheckCrc());
    std::int32_t unknown = 0;
    for (std::int32_t i = 0; i < count; ++i) {
        auto skill = std::make_unique<CSkillInfo>();
        const HRESULT hr = ReadSkill(in, *skill);
        TRY(hr);
        if (hr == S_FALSE) {
            ++unknown;
        } else {
            TRY(add(std::move(skill)));
        }
    }
    if (unknown > 0) {
        LogPrint(Here(), LogType::Warning, u"%s - SkillData Read Error. ( %d / %d )", u"", unknown, count);
    }
    return S_OK;
}

}  // namespace

HRESULT CUniqueSkills::Load(const CTableNames& entries) {
    Release();
    TNamedTable<SSkillData, &SSkillData::key> rows;
    TRY(rows.Load(entries));
    for (const SSkillData& row : rows.Records()) {
        CSkillInfo& skill = m_skills.emplace_back();
        skill.data = row;
        skill.sourceId = row.id;
        m_byKey.Add(row.key, &skill);
    }
    for (CSkillInfo& skill : m_skills) {
        TRY(skill.BindDefines());
    }
    return S_OK;
}

void CUniqueSkills::Release() {
    m_byKey.RemoveAll();
    m_skills.clear();
}

CSkillInfo* CUniqueSkills::Find(std::u16string_view key, int level) const {
    if (key == u"none") {
        return nullptr;
    }
    for (const auto& [name, skill] : m_byKey.Equal(key)) {
        if (level <= 0 || skill->data.level == level) {
            return skill;
        }
    }
    return nullptr;
}

CSkillInfo* FindUniqueSkill(std::u16string_view key, int level) {
    return TheGameTables().skills.Find(key, level);
}

CSkillInfo* CSkillInfoCtrl::CreateSkill(std::u16string_view key, int level, bool makeCopy) {
    if (key == u"none") {
        return nullptr;
    }
    if (level <= 0) {
        return CreateRandomSkill(key);
    }
    CSkillInfo* const skill = FindSkill(key, level);
    if (!makeCopy || !skill) {
        return skill;
    }
    if (CSkillInfo* const copy = FindSkillCopy(key)) {
        return copy == skill ? copy : nullptr;
    }
    return AddCopy(std::make_unique<CSkillInfo>(*skill));
}

CSkillInfo* CSkillInfoCtrl::CreateRandomSkill(std::u16string_view key) {
    const SSkillDefine* const define = TheGameTables().skillDefines.Find(key);
    if (!define) {
        LogPrint(Here(), LogType::Error, u"%s - Skill Define Name Error. Name : %s", u"", key);
        return nullptr;
    }
    if (m_free.empty() && m_random.size() == RandomSkillLimit) {
        LogPrint(Here(), LogType::Error, u"%s - Skill Buffer Over. Name : %s", u"", key);
        return nullptr;
    }
    const std::size_t place = m_free.empty() ? m_random.size() : m_free.back();
    CSkillInfo made;
    made.RollSubLevels(*define);
    made.data.id = FirstRandomId + static_cast<std::int32_t>(place);
    if (made.BindDefines() != S_OK) {
        LogPrint(Here(), LogType::Error, u"%s - Skill Update Error. Name : %s", u"", key);
        return nullptr;
    }
    if (m_free.empty()) {
        m_random.emplace_back();
    } else {
        m_free.pop_back();
    }
    m_random[place] = std::make_unique<CSkillInfo>(made);
    m_randomByKey.Add(made.data.key, m_random[place].get());
    return m_random[place].get();
}

CSkillInfo* CSkillInfoCtrl::AddCopy(std::unique_ptr<CSkillInfo> copy) {
    m_copiesByKey.Add(copy->data.key, copy.get());
    return m_copies.emplace_back(std::move(copy)).get();
}

CSkillInfo* CSkillInfoCtrl::FreeCurrent() {
    const std::size_t place = PlaceOf(m_randomByKey.GetCurrent()->data.id);
    m_free.push_back(static_cast<std::uint16_t>(place));
    m_released.push_back(std::move(m_random[place]));
    m_released.back()->Clear();
    return m_randomByKey.RemoveCurrent();
}

void CSkillInfoCtrl::ReleaseSkill(std::u16string_view key, std::int32_t id) {
    const std::u16string name(key);  // callers pass the skill's own, which clearing empties
    CSkillInfo* skill = m_randomByKey.FindFirst(name);
    if (id < 1) {
        while (skill && skill->GetShownName() == name) {
            FreeCurrent();
            skill = m_randomByKey.FindFirst(name);
        }
        return;
    }
    while (skill && skill->data.id != id) {
        skill = m_randomByKey.FindNext();
    }
    if (skill) {
        FreeCurrent();
    }
}

void CSkillInfoCtrl::DropUnheldSkills() {
    CSkillInfo* skill = m_randomByKey.GetAt(0);
    while (skill) {
        const bool unheld =
            (skill->flags & (CSkillInfo::Unidentified | CSkillInfo::HeldByItem)) == CSkillInfo::Unidentified;
        skill = unheld ? FreeCurrent() : m_randomByKey.GetNext();
    }
}

void CSkillInfoCtrl::DeleteSkillCopies(std::u16string_view key) {
    const std::u16string name(key);
    while (m_copiesByKey.Find(name)) {
        m_copiesByKey.RemoveCurrent();
    }
    std::erase_if(m_copies, [&name](const auto& copy) { return copy->data.key == name; });
}

void CSkillInfoCtrl::Reset() {
    m_randomByKey.RemoveAll();
    m_random.clear();
    m_released.clear();
    m_free.clear();
    m_copiesByKey.RemoveAll();
    m_copies.clear();
}

CSkillInfo* CSkillInfoCtrl::FindRandomSkill(std::u16string_view key, std::int32_t id) const {
    if (id <= 0) {
        return m_randomByKey.Get(key);
    }
    const std::size_t place = PlaceOf(id);
    CSkillInfo* const skill = place < m_random.size() ? m_random[place].get() : nullptr;
    return skill && skill->data.id == id && skill->data.key == key ? skill : nullptr;
}

CSkillInfo* CSkillInfoCtrl::FindSkill(std::u16string_view key, int level) const {
    CSkillInfo* const copy = FindSkillCopy(key);
    return copy && copy->data.level == level ? copy : FindUniqueSkill(key, level);
}

CSkillInfo* CSkillInfoCtrl::FindOwn(const CSkillInfo* other) const {
    if (!other) {
        return nullptr;
    }
    const SSkillData& data = other->data;
    return other->IsRandom() ? FindRandomSkill(data.key, data.id) : FindSkill(data.key, data.level);
}

HRESULT CSkillInfoCtrl::Write(CLsBinary2& out) const {
    TRY(LogHr(WriteSkills(out, m_copiesByKey)));
    return LogHr(WriteSkills(out, m_randomByKey));
}

HRESULT CSkillInfoCtrl::Read(CLsBinary2& in) {
    Reset();
    const HRESULT hr = ReadAll(in);
    if (Failed(hr)) {
        Reset();
    }
    return LogHr(hr);
}

HRESULT CSkillInfoCtrl::ReadAll(CLsBinary2& in) {
    TRY(ReadSkills(in, [this](std::unique_ptr<CSkillInfo> skill) {
        AddCopy(std::move(skill));
        return S_OK;
    }));
    TRY(ReadSkills(in, [this](std::unique_ptr<CSkillInfo> skill) { return AddRandomSkill(std::move(skill)); }));
    for (std::size_t place = m_random.size(); place-- > 0;) {
        if (!m_random[place]) {
            m_free.push_back(static_cast<std::uint16_t>(place));
        }
    }
    return S_OK;
}

HRESULT CSkillInfoCtrl::AddRandomSkill(std::unique_ptr<CSkillInfo> skill) {
    const std::size_t place = PlaceOf(skill->data.id);
    if (place >= RandomSkillLimit) {
        return E_FILE_CORRUPT;
    }
    m_random.resize(std::max(m_random.size(), place + 1));
    if (m_random[place]) {
        return E_FILE_CORRUPT;
    }
    m_randomByKey.Add(skill->data.key, skill.get());
    m_random[place] = std::move(skill);
    return S_OK;
}

void CSkillInfoCtrl::CopyFrom(const CSkillInfoCtrl& other) {
    Reset();
    for (const auto& [key, skill] : other.m_copiesByKey) {
        AddCopy(std::make_unique<CSkillInfo>(*skill));
    }
    m_random.resize(other.m_random.size());
    for (const auto& [key, skill] : other.m_randomByKey) {
        std::unique_ptr<CSkillInfo>& copy = m_random[PlaceOf(skill->data.id)];
        copy = std::make_unique<CSkillInfo>(*skill);
        m_randomByKey.Add(key, copy.get());
    }
    m_free = other.m_free;
}
