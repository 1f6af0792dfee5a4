#include "EnchantLines.h"

#include "GameTables.h"
#include "skillinfo/ItemInfo.h"
#include "skillinfo/SkillInfo.h"
#include "text/Format.h"

namespace {

constexpr std::array<std::u16string_view, SEnchant::Kinds> Names{
    u"HP",         u"力量",       u"術力",         u"堅韌",         u"心防",         u"增幅",       u"對手的力量",
    u"對手的術力", u"對手的堅韌", u"對手的心防",   u"自身的力量",   u"自身的術力",   u"自身的堅韌", u"自身的心防",
    u"攻擊威力",   u"術法威力",   u"防禦威力",     u"術法防禦威力", u"治療量",       u"傷害減免",   u"傷害減免率",
    u"防禦貫穿",   u"反射",       u"吸收",         u"防禦率",       u"汲取",         u"效果時間",   u"聽眾變化",
    u"聽眾人數",   u"支持率變化", u"行動技能次數", u"防禦技能次數", u"後排技能次數", u"技能次數"};

/// Nothing for an id that the tables don't have.
std::u16string DescribeEnchant(std::int32_t id, const CEnchantInfoList& amounts) {
    SEnchant enchant;
    if (id == 0 || Failed(DecodeEnchantId(id, enchant))) {
        return {};
    }
    const bool isFactor = GetEnchantVariants(enchant.kind)[enchant.variant].mode == EnchantMode::Factor;
    return Format(u"%s　%+d%s", Names[enchant.kind], amounts.Get(enchant), isFactor ? u"％" : u"");
}

EnchantLines Describe(const auto& owner, const CEnchantInfoList& amounts) {
    EnchantLines lines;
    for (std::size_t place = 0; place < lines.size(); ++place) {
        lines[place] = DescribeEnchant(owner.GetEnchant(place), amounts);
    }
    return lines;
}

}  // namespace

EnchantLines GetEnchantLines(const CSkillInfo& skill) {
    return Describe(skill, TheGameTables().enchants.skillAmounts);
}

EnchantLines GetEnchantLines(const CItemInfo& item) {
    return item.skill ? GetEnchantLines(*item.skill) : Describe(item, TheGameTables().enchants.itemAmounts);
}
