#include "battlecommon/BattleListPanels.h"

#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleMenuArt.h"
#include "battlecommon/BattleSkill.h"
#include "battlecommon/BattleSkillData.h"

HRESULT BattleDrawSkillList(CBattleScrollList& list, const CBattleChar& character, const CCharSkillData* skill) {
    const auto shift = static_cast<std::int32_t>(list.GetShift());
    TRY(DrawBottomPanel(0, shift));
    if (const std::int32_t row = list.GetFocusedRow(); row >= 0) {
        constexpr std::uint32_t nothing = 0xFF50566C;
        const std::int32_t top = CBattleScrollList::RowTop(row);
        const std::uint32_t color = list.GetFocused() == 0 || !HoldsSkill(skill) ? nothing : GetSkillColor(skill);
        TRY(BattleDrawLight([&] {
            return BattleDrawGradient({13, top, 287, top + 22}, {color | 0xFF000000}, {color & 0xFFFFFF});
        }));
    }
    TRY(list.DrawArrows(BattleGetImage(BattleImage::MenuButton)));
    TRY(list.DrawTexts(shift));
    TRY(BattleDrawSkillDataFrame(shift));
    return HoldsSkill(skill) ? BattleDrawSkillData(*character.data, skill->skill.data, shift) : S_OK;
}

/// The panel unrolls to the right, and its names with it.
HRESULT BattleDrawTargetList(CBattleScrollList& list) {
    constexpr std::int32_t left = 321, full = 321, leastForTexts = 31;
    const std::int32_t width = full - static_cast<std::int32_t>(list.GetShift());
    const SBattleSprite ground{left, 435, width, 166, {32, 224, 64, 390}};
    TRY(BattleDrawOne(BattleImage::MenuButton, ground, 255));
    TRY(BattleDrawOne(BattleImage::MenuButton, BattlePiece(left + width - 1, 442, MenuButtonArt::Separator), 255));
    if (const std::int32_t row = list.GetFocusedRow(); row >= 0) {
        const SBattleSprite light{346, CBattleScrollList::RowTop(row), 274, 25, MenuButtonArt::Highlight};
        TRY(BattleDrawLight([&] { return BattleDrawOne(BattleImage::MenuButton, light, 255); }));
    }
    if (width == full) {
        TRY(list.DrawArrows(BattleGetImage(BattleImage::MenuButton)));
    }
    if (width < leastForTexts) {
        return S_OK;
    }
    IDirect3DDevice9* const device = TheGraphics.GetDevice();
    TRY(LogHr(device->SetViewport({left, 0, static_cast<std::uint32_t>(width), 600, 0, 1})));
    const HRESULT hr = list.DrawTexts(0);
    TheGraphics.SetFullViewport();
    return hr;
}
