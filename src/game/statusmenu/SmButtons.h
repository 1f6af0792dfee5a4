// Framed buttons with captions from a sheet of pictures, for the menu's pages and dialogs.
#pragma once

#include <utility>
#include <vector>

#include "StatusMenuArt.h"
#include "userinterface/ButtonLook.h"
#include "userinterface/UIFControl.h"

class CSmButtons {
public:
    struct SButton {
        std::uint16_t id = 0;
        RECT place;    ///< From the parent's corner.
        RECT caption;  ///< The piece of the sheet that is drawn in the middle of the button.
        std::uint32_t flags = GsUIF::ItemFlag::Selectable | GsUIF::ItemFlag::WalkStopIfFirst;
        GsUIF::SItemLinks links{.up = GsUIF::ItemLink::Previous,
                                .down = GsUIF::ItemLink::Next,
                                .left = GsUIF::ItemLink::Stay,
                                .right = GsUIF::ItemLink::Stay};
    };

    /// Other sheets may have a frame of their own, with the same border.
    explicit CSmButtons(const RECT& frame = StatusMenuArt::Items::Button) : m_frame(frame) {}

    void Clear() { m_buttons.clear(); }
    /// The button becomes a child of the parent, whose handler must pass its notifications on to OnNotify.
    HRESULT Add(GsUIF::CItem* parent, const SButton& button);
    /// A button that isn't shown can't have the focus either.
    void Show(std::uint16_t id, bool show);
    /// What is out of use is drawn faintly.
    void SetUsable(std::uint16_t id, bool usable);
    bool IsUsable(std::uint16_t id) const;
    /// Its caption is lit.
    void SetChosen(std::uint16_t id, bool chosen) { Find(id).isChosen = chosen; }
    /// Without a sound.
    void Focus(std::uint16_t id) const { Find(id).item->SetFocusQuietly(); }

    /// True when the player has decided on a button.
    bool OnNotify(const GsUIF::SItemNotify& notify);
    /// `sprites` must have the sheet as their texture.
    HRESULT Draw(CGsSprite& sprites, std::uint16_t alpha = 255) const;

private:
    struct SState : SButton {
        GsUIF::CItem* item = nullptr;  ///< Belongs to the parent.
        GsUIF::ButtonLook look = GsUIF::ButtonLook::Normal;
        bool isShown = true, isUsable = true, isChosen = false;
    };

    const SState& Find(std::uint16_t id) const;
    SState& Find(std::uint16_t id) { return const_cast<SState&>(std::as_const(*this).Find(id)); }

    const RECT m_frame;
    std::vector<SState> m_buttons;
};

/// A piece of the texture whose corners keep their size while the rest stretches.
HRESULT AddFramedQuad(CGsSprite& sprites, const RECT& place, const RECT& piece, std::int32_t border,
                      COLORREF color = White, std::uint16_t alpha = 255);
