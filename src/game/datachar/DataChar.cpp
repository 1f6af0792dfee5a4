#include "DataChar.h"

#include "GameTables.h"
#include "app/Log.h"
#include "partylist/StdPartySaveData.h"
#include "savecontrol/LocalSaveData.h"

namespace {

/// E_FAIL comes from an enchantment that can't exist: to the caller the save is damaged.
HRESULT CallDamaged(HRESULT hr) {
    return hr == E_FAIL ? E_BAD_CHUNK : hr;
}

}  // namespace

void CDataChar::Reset() {
    m_characters.ReleaseAll();
    m_items.Reset();
    m_skills.Reset();
}

HRESULT CDataChar::CopyFrom(const CDataChar& other) {
    Reset();
    m_skills.CopyFrom(other.m_skills);
    m_items.CopyFrom(other.m_items, m_skills);
    m_characters.CopyFrom(other.m_characters, m_skills, m_items);
    return S_OK;
}

HRESULT CDataChar::Write(File& file) const {
    CLsBinary2 out(file);
    out.Gather();
    TRY(LogHr(m_skills.Write(out)));
    TRY(LogHr(m_items.Write(out)));
    TRY(LogHr(m_characters.Write(out)));
    return LogHr(out.Flush());
}

HRESULT CDataChar::Read(File& file) {
    Reset();
    CLsBinary2 in(file);
    in.ReadAhead();
    const HRESULT hr = ReadAll(in);
    if (Failed(hr)) {
        Reset();
        return LogHr(hr);
    }
    return LogHr(in.EndReadAhead(file));
}

HRESULT CDataChar::ReadAll(CLsBinary2& in) {
    TRY(CallDamaged(m_skills.Read(in)));
    TRY(CallDamaged(m_items.Read(in, m_skills)));
    return m_characters.Read(in, m_skills, m_items);
}

void JoinDataCharSaveParts() {
    SavePartJoin(CharactersSavePart, {.write = &CDataChar::Write,
                                      .read = &CDataChar::Read,
                                      .clear = &CDataChar::Reset,
                                      .copy = &CDataChar::CopyFrom});
    SavePartJoin(PartySavePart, {.write = &CStdPartySaveData::Write,
                                 .read = &CStdPartySaveData::Read,
                                 .clear = &CStdPartySaveData::Clear,
                                 .copy = &CStdPartySaveData::CopyFrom});
}

CCharInfoList& GetCharInfoList() {
    return CurrentGameState().Find(CharactersSavePart)->Characters();
}

CItemInfoCtrl& GetItemInfoCtrl() {
    return CurrentGameState().Find(CharactersSavePart)->Items();
}

CSkillInfoCtrl& GetSkillInfoCtrl() {
    return CurrentGameState().Find(CharactersSavePart)->Skills();
}

CCharInfo* FindCharInfo(std::u16string_view name, std::int32_t id) {
    return GetCharInfoList().Find(name, id);
}

bool IsEquipmentItem(std::u16string_view item) {
    const SItemData* const definition = TheGameTables().items.Find(item);
    return definition && definition->kind >= ItemKind::FirstEquipment && definition->kind <= ItemKind::LastEquipment;
}

HRESULT CreateCharInfo(std::u16string_view key, int level, CCharInfo*& character) {
    const SGameTables& tables = TheGameTables();
    const SCharDefineData* const definition = tables.charDefines.Find(key);
    const CCharGrowthTable* const growth = definition ? tables.charGrowths.Find(definition->growthName) : nullptr;
    if (!growth) {
        return LogFail(E_FAIL);
    }
    TRY(GetCharInfoList().CreateChar(*definition, level, *growth, character));
    character->HealByPercent(100);
    return S_OK;
}

HRESULT CreateCharFromSetting(std::uint32_t number, bool makeCopies, CCharInfo*& character) {
    const SCharSettingData* const setting = TheGameTables().charSettings.GetAt(number);
    if (!setting) {
        return LogFail(E_FAIL);
    }
    TRY(CreateCharInfo(setting->charName, setting->level, character));
    TRY(character->InitFromSetting(*setting, GetSkillInfoCtrl(), makeCopies));
    character->HealByPercent(100);
    character->RecoverSkillCharges(100);
    return S_OK;
}

void DeleteCharInfo(CCharInfo* character) {
    GetCharInfoList().RemoveChar(character);
}

void DeleteFighter(CCharInfo* character) {
    for (const CCharSkillData& slot : character->Slots()) {
        if (slot.source && slot.source->IsRandom()) {
            GetSkillInfoCtrl().ReleaseSkill(slot.source->data.key, slot.source->data.id);
        }
    }
    DeleteCharInfo(character);
}

void EquipPartySkills(CCharInfo& character, const SSkillEntries& entries) {
    character.EquipSkills(entries, GetSkillInfoCtrl(), false);
}

void CountDefeatedChar(const CCharInfo& character) {
    GetCharInfoList().AddDefeatCount(character.define->name);
}

void RemoveUnidentifiedItems(std::int32_t container) {
    GetItemInfoCtrl().DeleteUnidentified(container, GetSkillInfoCtrl());
}

HRESULT LoadEnchantTables(std::u16string_view skillLevels, std::u16string_view skillKinds,
                          std::u16string_view itemLevels, std::u16string_view itemKinds) {
    CEnchantCtrl& enchants = TheGameTables().enchants;
    TRY(LogHr(enchants.LoadTables(skillLevels, itemLevels)));
    return LogHr(enchants.LoadProbabilities(skillKinds, itemKinds));
}

HRESULT ApplyEnchantToSkill(CSkillInfo& skill) {
    const CEnchantCtrl& enchants = TheGameTables().enchants;
    enchants.RollSkillEnchants(skill);
    return LogHr(skill.Recalc(&enchants));
}

HRESULT ApplyEnchantToItem(CItemInfo& item) {
    const CEnchantCtrl& enchants = TheGameTables().enchants;
    if (item.data.rules & ItemDefineFlag::OnlyOne) {
        return S_OK;
    }
    enchants.RollItemEnchants(item);
    return LogHr(item.Redefine(&enchants));
}
