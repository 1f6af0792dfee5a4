#include "GameTables.h"

#include <array>

namespace {

CTableNames NamesOf(std::u16string_view prefix, std::span<const std::u16string_view> codes) {
    CTableNames names;
    for (const std::u16string_view code : codes) {
        names.push_back(std::u16string(prefix) + std::u16string(code) + u".bin");
    }
    return names;
}

constexpr std::u16string_view Four[] = {u"001", u"002", u"003", u"004"};
constexpr std::size_t Difficulties = 3;  // those that have enemies
constexpr std::u16string_view ItemTables[] = {u"000", u"001", u"002", u"003", u"004", u"005"};

/// The numbers of tables with skills for everybody. 012a and 012b share a table of explanations.
constexpr std::u16string_view CommonSkills[] = {u"000", u"001",  u"002",  u"003", u"004", u"505",
                                                u"005", u"006",  u"007",  u"008", u"009", u"010",
                                                u"011", u"012a", u"012b", u"501", u"510", u"520"};
constexpr std::u16string_view CommonExplanations[] = {u"001", u"002", u"003", u"004", u"505", u"005", u"006", u"007",
                                                      u"008", u"009", u"010", u"011", u"012", u"501", u"510", u"520"};
constexpr std::u16string_view OwnSkills[] = {
    u"201",  u"202",  u"203", u"204",  u"211",  u"212",  u"213",  u"214",  u"221",  u"222",  u"223",  u"224",  u"231",
    u"232",  u"233",  u"234", u"241a", u"241b", u"241c", u"241d", u"242a", u"243a", u"242b", u"243b", u"242c", u"243c",
    u"242d", u"243d", u"244", u"301",  u"302",  u"303",  u"304",  u"311",  u"312",  u"313",  u"314",  u"321",  u"322",
    u"323",  u"324",  u"331", u"332",  u"333",  u"334",  u"341",  u"342",  u"343",  u"344"};

CTableNames SkillNames(std::u16string_view prefix, std::span<const std::u16string_view> common) {
    CTableNames names = NamesOf(prefix, common);
    std::ranges::move(NamesOf(prefix, OwnSkills), std::back_inserter(names));
    return names;
}

HRESULT LoadSkills(SGameTables& tables) {
    TRY(tables.skills.Load(SkillNames(u"SkillUI", CommonSkills)));
    TRY(tables.skillDefines.Load(NamesOf(u"SkillData", Four)));
    TRY(tables.abilities.main.Load(NamesOf(u"AbilityMain", Four)));
    TRY(tables.abilities.sub.Load(NamesOf(u"AbilitySub", Four)));
    const auto explain = [&tables](SAbilityLevel& row) {
        row.explanation = tables.explanations.FindAbility(row.abilityName);
    };
    std::ranges::for_each(tables.abilities.main.Records(), explain);
    std::ranges::for_each(tables.abilities.sub.Records(), explain);
    return S_OK;
}

HRESULT LoadCharacters(SGameTables& tables) {
    TRY(tables.charDefines.Load({u"charData.bin"}));
    for (const auto& [key, character] : tables.charDefines.ByName()) {
        const CCharGrowthTable* growth = nullptr;
        TRY(tables.charGrowths.Load(character->growthName, growth));
    }
    return tables.charSettings.Load(u"CharSetting.bin");
}

HRESULT LoadItems(SGameTables& tables) {
    TRY(tables.items.Load(NamesOf(u"ItemData", ItemTables)));
    for (SItemData& item : tables.items.Records()) {
        item.skill = item.skillLevel > 0 ? tables.skills.Find(item.skillName, item.skillLevel) : nullptr;
    }
    return S_OK;
}

HRESULT LoadAll(SGameTables& tables) {
    TRY(tables.unjudgeNames.Load(u"UnjudgeSkill.bin", u"UnjudgeItem.bin"));
    TRY(tables.explanations.LoadSkills(SkillNames(u"SkillExp", CommonExplanations)));
    TRY(tables.explanations.LoadAbilities(NamesOf(u"AbilityExp", Four)));
    TRY(LoadSkills(tables));
    TRY(LoadCharacters(tables));
    TRY(LoadItems(tables));
    TRY(LoadTable(tables.coefficients, DataCharArchive, u"coefficient.bin"));
    TRY(tables.magnification.Load(u"mgnification.bin"));
    TRY(tables.enchants.LoadParams(u"EnchantParam_S.bin", u"EnchantParam_I.bin"));
    return tables.weaponNames.Load(tables.charDefines, tables.items);
}

struct ReleaseStep {
    const char16_t* text;
    void (*release)(SGameTables& tables);
};
constexpr ReleaseStep ReleaseSteps[] = {
    {u"ReleaseDataChar 開放 : s_explanation 型：CSkillExplanationList", [](auto& all) { all.explanations.Release(); }},
    {u"ReleaseDataChar 開放 : s_charDefineList 型：CCharDefineDataList", [](auto& all) { all.charDefines.Clear(); }},
    {u"ReleaseDataChar 開放 : s_charGrowthList 型：CCharGrowthList", [](auto& all) { all.charGrowths.Release(); }},
    {u"ReleaseDataChar 開放 : s_charSettingList 型：CCharSettingDataList",
     [](auto& all) { all.charSettings.Release(); }},
    {u"ReleaseDataChar 開放 : m_unjudgeCtrl 型：CUnjudgeNameCtrl", [](auto& all) { all.unjudgeNames.Release(); }},
    {u"ReleaseDataChar 開放 : s_coeffient 型：CCoefficientLoader", [](auto& all) { all.coefficients.Clear(); }},
    {u"ReleaseDataChar 開放 : s_magnification 型：CExpMagnification", [](auto& all) { all.magnification.Release(); }},
    {u"ReleaseDataChar 開放 : s_enchantCtrl 型：CEnchantCtrl", [](auto& all) { all.enchants.Release(); }},
    {u"ReleaseDataChar 開放 : pLocalSaveData->m_dataChar.ReleaseDataDefines()",
     [](auto& all) {
         all.items.Clear();
         all.skills.Release();
         all.skillDefines.Clear();
         all.abilities.main.Clear();
         all.abilities.sub.Clear();
     }},
};

}  // namespace

SGameTables& TheGameTables() {
    static SGameTables tables;
    return tables;
}

CTableNames GameTableNames() {
    CTableNames names{u"UnjudgeSkill.bin", u"UnjudgeItem.bin",  u"charData.bin",       u"CharSetting.bin",
                      u"coefficient.bin",  u"mgnification.bin", u"EnchantParam_S.bin", u"EnchantParam_I.bin"};
    const auto add = [&names](CTableNames more) { std::ranges::move(more, std::back_inserter(names)); };
    add(SkillNames(u"SkillUI", CommonSkills));
    add(SkillNames(u"SkillExp", CommonExplanations));
    add(NamesOf(u"ItemData", ItemTables));
    for (const std::u16string_view heroines :
         {u"SkillData", u"AbilityMain", u"AbilitySub", u"AbilityExp", u"AbilityTree", u"AbilityTreeLine"}) {
        add(NamesOf(heroines, Four));
    }
    for (const std::u16string_view difficulties : {u"ADVApp", u"ADVAppLV", u"ADVPList"}) {
        add(NamesOf(difficulties, std::span(Four).first(Difficulties)));
    }
    return names;
}

HRESULT LoadDataChar() {
    ReleaseDataChar();
    return LogHr(LoadAll(TheGameTables()));
}

void ReleaseDataChar() {
    SGameTables& tables = TheGameTables();
    tables.weaponNames.Release();  // these point at the items
    for (const ReleaseStep& step : ReleaseSteps) {
        LogPrint(Here(), LogType::Information, step.text);
        step.release(tables);
    }
    tables.parties.ReleaseAll();
}

HRESULT LoadAdvPartyTables(std::uint32_t difficulty) {
    CPartyListCtrl& parties = TheGameTables().parties;
    parties.Clear(0);
    if (difficulty >= Difficulties) {
        return LogFail(E_INVALIDARG);
    }
    const auto level = std::span(Four).subspan(difficulty, 1);
    return parties.LoadSet(0, NamesOf(u"ADVApp", level), NamesOf(u"ADVAppLV", level), NamesOf(u"ADVPList", level));
}
