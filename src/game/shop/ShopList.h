// A list of the shop's screen: what one can do, or what there is at a counter.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "StatusMenuItemListUI.h"

struct SShopRow {
    std::u16string name{};
    RECT icon{};                          ///< In the status menu's common sheet; empty for none.
    std::optional<std::int32_t> owned{};  ///< How many the party has.
    std::optional<std::int32_t> price{};
    bool isDim = false;  ///< It can't be taken now.
    bool isNew = false;

    bool operator==(const SShopRow&) const = default;
};

class CShopList final : private ISmListOwner {
public:
    HRESULT Create(const CVTexture& common, GsUIF::CItem* parent, const CSmItemListUI::SLayout& layout, bool& byMouse);
    /// The list stays where it was as far as the rows are the same.
    void SetRows(std::vector<SShopRow> rows);
    void Clear();

    CSmItemListUI& UI() { return m_list; }
    /// Returns each choice once.
    std::optional<std::size_t> TakeDecided() { return std::exchange(m_decided, std::nullopt); }
    /// True once after another row has got the focus, or none.
    bool TakeFocusChange() { return std::exchange(m_hasFocusChanged, false); }
    bool HasPrices() const { return !m_rows.empty() && m_rows.front().price.has_value(); }

private:
    std::u16string GetRowName(std::size_t row) const override { return m_rows[row].name; }
    COLORREF GetRowColor(std::size_t row, SmRowLook look) const override;
    std::int32_t GetRoomBehindName(std::size_t row) const override;
    void OnRowFocused(std::optional<std::size_t> /*row*/) override { m_hasFocusChanged = true; }
    void OnRowDecided(std::size_t row) override { m_decided = row; }
    HRESULT DrawRow(CGsSprite& sprites, std::size_t row, POINT at) override;

    std::int32_t m_width = 0;
    std::vector<SShopRow> m_rows;
    std::optional<std::size_t> m_decided;
    bool m_hasFocusChanged = true;
    CSmItemListUI m_list{*this};
};
