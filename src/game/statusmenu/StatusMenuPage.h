// A page of the status menu, which an entry of the side menu opens. The menu draws the ground and the title, makes the
// page anew for each visit, and lists all pages in StatusMenuPages.cpp.
#pragma once

#include <cstddef>
#include <cstdint>

#include "CharaInfoWindow.h"
#include "StatusMenu.h"

class CBgRenderer;

/// What the pages have of the menu. It outlives them.
struct SStatusMenuContext {
    /// For CanUseItem and UseItem. Without an opener who listens the answers stay "no".
    HRESULT AskOpener(SStatusMenuNotify& request) const;

    static constexpr std::uint16_t PageItemId = 2002;  ///< Of a page's container in TheUIControl.

    CTaskInfo* task = nullptr;    ///< The menu's: dialogs are its children, and drawn above it.
    CTaskInfo* opener = nullptr;  ///< May be null.
    CStatusMenuResource& resource;
    CBgRenderer& background;
    StatusMenuMembers& members;
    bool& byMouse;                      ///< How the player chose last. With keys, something must have the focus.
    std::uint32_t flags = 0;            ///< StatusMenuFlag
    std::uint32_t mode = 0;             ///< SStatusMenuParam::mode
    CNewAcquisitionItemList& newItems;  ///< Whoever deletes a stack or a skill takes it out of these first.
    CNewAcquisitionSkillList& newSkills;
};

enum class StatusMenuPageEnd : std::uint8_t {
    Open,  ///< The page goes on.
    /// The player goes back to the side menu. With StatusMenuFlag::OnePage the menu closes instead; when it asks
    /// before, the page may go on after all.
    Left,
    CloseMenu,  ///< At once, as after an item whose use the opener has taken over.
};

class IStatusMenuPage {
public:
    virtual ~IStatusMenuPage() = default;

    /// `member` is the place of the one that it is about. A page makes its items here...
    virtual HRESULT Open(std::size_t member) = 0;
    /// ...and destroys them here. It is still updated and drawn until the next page opens.
    virtual void Close() = 0;
    /// In each frame in which neither the question before quitting nor a captured item has the input. The page itself
    /// waits for its own dialogs.
    virtual HRESULT HandleInput(StatusMenuPageEnd& end) = 0;
    virtual HRESULT Update(std::uint32_t elapsed) = 0;
    /// Inside a scene. Above the page the menu draws TheControlGuide, which the page may fill.
    virtual HRESULT Draw() = 0;
};
