#include "StatusMenuPages.h"

#include <algorithm>

#include "AbilityWindow.h"
#include "AccessoryWindow.h"
#include "CharaStatusWindow.h"
#include "ItemWindow.h"
#include "QuestOrderWindow.h"
#include "SkillWindow.h"

namespace {

template <typename Page>
std::unique_ptr<IStatusMenuPage> Make(SStatusMenuContext& menu) {
    return std::make_unique<Page>(menu);
}

constexpr SStatusMenuPageKind Pages[] = {
    {SideMenuEntry::Items, SideMenuTitle::Items, false, Make<CItemWindow>},
    {SideMenuEntry::Status, SideMenuTitle::Status, true, Make<CCharaStatusWindow>},
    {SideMenuEntry::Skills, SideMenuTitle::Skills, true, Make<CSkillWindow>},
    {SideMenuEntry::Equipment, SideMenuTitle::None, true, Make<CAccessoryWindow>},
    {SideMenuEntry::Quests, SideMenuTitle::Quests, false, Make<CQuestOrderWindow>},
    {SideMenuEntry::Abilities, SideMenuTitle::Abilities, true, Make<CAbilityWindow>, HasAbilityTree},
};

}  // namespace

const SStatusMenuPageKind* FindStatusMenuPage(SideMenuEntry entry) {
    const auto* const found = std::ranges::find(Pages, entry, &SStatusMenuPageKind::entry);
    return found == std::end(Pages) ? nullptr : found;
}
