#include "ShopList.h"

#include "StatusMenuArt.h"

namespace {

constexpr std::int32_t PriceEnd = 14, OwnedEnd = 130;  ///< From the row's end.
constexpr std::int32_t TimesDistance = 32, Gap = 4;

}  // namespace

HRESULT CShopList::Create(const CVTexture& common, GsUIF::CItem* parent, const CSmItemListUI::SLayout& layout,
                          bool& byMouse) {
    m_width = layout.size.cx;
    return m_list.Create(common, parent, layout, byMouse);
}

void CShopList::SetRows(std::vector<SShopRow> rows) {
    std::size_t row = 0;
    while (m_rows.size() > rows.size()) {
        if (row < rows.size() && m_rows[row].name == rows[row].name) {
            ++row;
            continue;
        }
        m_rows.erase(m_rows.begin() + static_cast<std::ptrdiff_t>(row));
        m_list.RemoveRow(row);
    }
    const bool isLonger = rows.size() > m_rows.size();
    std::swap(m_rows, rows);
    if (isLonger) {
        m_list.SetCount(m_rows.size());
        return;
    }
    for (row = 0; row < m_rows.size(); ++row) {
        if (!(m_rows[row] == rows[row])) {
            m_list.RefreshRow(row);
        }
    }
}

void CShopList::Clear() {
    m_rows.clear();
    m_decided.reset();
    m_list.SetCount(0);
}

COLORREF CShopList::GetRowColor(std::size_t row, SmRowLook look) const {
    constexpr COLORREF Dim = COLORREF::Rgb(0xB4, 0xB4, 0xC0);
    return m_rows[row].isDim ? Dim : ISmListOwner::GetRowColor(row, look);
}

std::int32_t CShopList::GetRoomBehindName(std::size_t row) const {
    constexpr std::int32_t PriceWidth = 6 * 9;
    return m_rows[row].owned ? OwnedEnd + TimesDistance + Gap : m_rows[row].price ? PriceEnd + PriceWidth + Gap : 0;
}

HRESULT CShopList::DrawRow(CGsSprite& sprites, std::size_t row, POINT at) {
    namespace Art = StatusMenuArt::Items;
    const SShopRow& shown = m_rows[row];
    const COLORREF color = GetRowColor(row, m_list.GetLook(row));
    if (shown.icon.Width() > 0) {
        TRY(sprites.AddSimple(at.x + 6, at.y + 3, shown.icon));
    }
    if (shown.owned) {
        TRY(sprites.AddQuad(at.x + m_width - OwnedEnd - TimesDistance, at.y + 10, Art::Times.Width(),
                            Art::Times.Height(), Art::Times, color));
        TRY(GsSpriteDrawNumber(sprites, at.x + m_width - OwnedEnd, at.y + 5, color, 255, Art::CountDigits,
                               GsNumberRight, *shown.owned));
    }
    if (shown.price) {
        TRY(GsSpriteDrawNumber(sprites, at.x + m_width - PriceEnd, at.y + 5, color, 255, Art::CountDigits,
                               GsNumberRight, *shown.price));
    }
    return shown.isNew ? sprites.AddSimple(at.x - 2, at.y - 8, Art::New) : S_OK;
}
