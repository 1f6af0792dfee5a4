#include "StatusMenuPages.h"

#include <algorithm>

#include "CharaStatusWindow.h"

namespace {

template <typename Page>
std::unique_ptr<IStatusMenuPage> Make(SStatusMenuContext& menu) {
    return std::make_unique<Page>(menu);
}

constexpr SStatusMenuPageKind Pages[] = {
    {SideMenuEntry::Status, SideMenuTitle::Status, true, Make<CCharaStatusWindow>},
};

}  // namespace

const SStatusMenuPageKind* FindStatusMenuPage(SideMenuEntry entry) {
    const auto* const found = std::ranges::find(Pages, entry, &SStatusMenuPageKind::entry);
    return found == std::end(Pages) ? nullptr : found;
}
