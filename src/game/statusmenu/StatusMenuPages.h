// Which page an entry of the side menu opens.
#pragma once

#include <memory>

#include "MemberChoice.h"
#include "SideMenu.h"
#include "StatusMenuPage.h"

struct SStatusMenuPageKind {
    SideMenuEntry entry;
    SideMenuTitle title;
    bool needsMember;  ///< The player chooses one first.
    std::unique_ptr<IStatusMenuPage> (*create)(SStatusMenuContext& menu);
    MemberTest canChoose = IsSomebody;
};

/// Null for an entry that opens none.
const SStatusMenuPageKind* FindStatusMenuPage(SideMenuEntry entry);
