#include "battlecommon/BattleArt.h"

HRESULT BattleDrawCell(const SBattleSheets& sheets, std::int32_t number, std::int32_t x, std::int32_t y,
                       std::uint8_t alpha, std::uint32_t rgb) {
    if (!sheets.Has(number)) {
        return S_OK;
    }
    const CVTexture* const image = BattleGetImage(sheets.first + number / sheets.PerSheet());
    if (!image) {
        return S_OK;
    }
    SBattleSprite sprite = BattlePiece(x, y, sheets.Find(number));
    sprite.rgb = rgb;
    sprite.alpha = alpha;
    return BattleDrawSprites(image, {&sprite, 1});
}

HRESULT BattleDrawGradient(const RECT& area, D3DCOLOR left, D3DCOLOR right) {
    TheBattleQuad.SetCornerColor(CSpriteQuad::TopLeft, left);
    TheBattleQuad.SetCornerColor(CSpriteQuad::BottomLeft, left);
    TheBattleQuad.SetCornerColor(CSpriteQuad::TopRight, right);
    TheBattleQuad.SetCornerColor(CSpriteQuad::BottomRight, right);
    const HRESULT hr = TheBattleQuad.DrawRect(area, nullptr, {});
    TheBattleQuad.SetAlpha(255);
    TheBattleQuad.SetColor({0xFFFFFFFF});
    return hr;
}

void BattleSetMultiplyBlend() {
    if (IDirect3DDevice9* const device = TheGraphics.GetDevice()) {
        device->SetRenderState(D3DRS_SRCBLEND, D3DBLEND_ZERO);
        device->SetRenderState(D3DRS_DESTBLEND, D3DBLEND_SRCCOLOR);
    }
}
