// The page for equipment: three places, each for any piece that the heroine may wear.
#pragma once

#include "MemberValues.h"
#include "SlotPage.h"

class CItemInfo;

class CAccessoryWindow final : public CSlotPage {
public:
    explicit CAccessoryWindow(SStatusMenuContext& menu);
    HRESULT Open(std::size_t member) override;
    HRESULT Update(std::uint32_t elapsed) override;

private:
    std::u16string GetName(SRow row) const override;
    COLORREF GetColor(SRow row) const override;
    std::u16string GetExplanation(SRow row) const override;
    HRESULT DrawMarks(CGsSprite& sprites, SRow row, POINT at) override;
    std::size_t FillStore() override;
    std::size_t FindFitting() const override;
    HRESULT Decide(SRow row) override;
    HRESULT ShowDetails(SRow row) override;
    HRESULT TryToLeave(bool& /*mayLeave*/) override { return S_OK; }
    HRESULT OnFocused(std::optional<SRow> row) override;
    HRESULT DrawMore(CGsSprite& sprites) override { return m_values.Draw(sprites); }

    /// Null for an empty place, and for the row that takes off.
    const CItemInfo* GetItem(SRow row) const;
    HRESULT Wear(CItemInfo* item);

    std::vector<CItemInfo*> m_stock;  ///< Of the store, behind the row that takes off.
    CMemberValues m_values;
};
