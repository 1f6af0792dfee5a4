// The scroll bar of the menu's lists.
#pragma once

#include <optional>

#include "directgraphics/GsSprite.h"
#include "userinterface/UIFControl.h"

class CSmScrollBar {
public:
    /// The bar becomes a child of the parent, whose handler must pass its notifications on to OnNotify.
    HRESULT Create(GsUIF::CItem* parent, std::uint16_t id, POINT at, std::int32_t height);
    /// With nothing to scroll the bar is out of use.
    void SetRange(std::int32_t total, std::int32_t visible);
    void SetValue(std::int32_t value) { m_form->SetValue(value); }
    /// Where the player has moved it to, if he has.
    std::optional<std::int32_t> OnNotify(const GsUIF::SItemNotify& notify);
    bool HasFocus() const { return m_item->HasFocus(); }
    /// `sprites` must have the common sheet as their texture.
    HRESULT Draw(CGsSprite& sprites) const;

private:
    GsUIF::CScrollBarForm* m_form = nullptr;  ///< Belongs to the parent.
    GsUIF::CItem* m_item = nullptr;
    GsUIF::ScrollPart m_lit = GsUIF::ScrollPart::None;
};
