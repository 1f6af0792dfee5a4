// What battles draw with: one quad, and the pictures that all their displays share.
#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "VGSTextureList.h"
#include "directgraphics/Scene.h"
#include "directgraphics/SpriteQuad.h"

enum class BattleImage : std::uint8_t {
    MainState = 0,
    Digit = 1,
    Icon = 2,
    EffectStr = 3,
    Face = 4,  ///< The first of three sheets.
    FaceS = 7,
    CmdFace = 8,
    NameS = 9,   ///< The first of eight sheets.
    NameM = 17,  ///< The first of ten sheets.
    Song = 27,
    SongGradient = 28,
    MenuPanel = 29,
    MenuButton = 30,
    BlackOut = 31,
    BlackOutRight = 32,
    Count = 33,
};
constexpr BattleImage operator+(BattleImage image, std::int32_t number) {
    return static_cast<BattleImage>(static_cast<std::int32_t>(image) + number);
}
extern const std::array<std::u16string_view, static_cast<std::size_t>(BattleImage::Count)> BattleImageNames;

/// The pictures of "btg.wag". Name plates are loaded only for those who fight.
class CBattleImages {
public:
    HRESULT Load();
    bool IsLoaded(HRESULT& failure) { return m_list.IsLoadFinished(failure); }
    HRESULT Update();
    void Release();
    const CVTexture* Get(BattleImage image) const;

private:
    CVGSTextureList m_list;
    std::array<std::shared_ptr<CVGSSVTexture>, BattleImageNames.size()> m_images;
};
/// Of the running battle. Null for a picture that isn't there.
const CVTexture* BattleGetImage(BattleImage image);

/// A picture of "inci.wag", by its number from 0 to 83.
inline constexpr std::uint32_t TargetMarkerLeft = 82, TargetMarkerRight = 83;
HRESULT LoadCutinImage(std::uint32_t number, CVGSSVTexture& texture);

/// A scene in which the quad draws:
///
///     if (const CBattleScene scene; scene) {
///         TRY(BattleDrawSprites(BattleGetImage(BattleImage::Icon), icons, x, y));
///     }
class CBattleScene : public CScene {
public:
    CBattleScene();
};
extern CSpriteQuad TheBattleQuad;

struct SBattleSprite {
    std::int32_t x, y, width, height;
    RECT source;
    std::uint32_t rgb = 0xFFFFFF;
    std::uint8_t alpha = 255;
};
/// With a picture, a turn and a size of its own.
struct SBattlePlacedSprite {
    const CTexture* texture;
    std::int32_t x, y;
    RECT source;
    std::int32_t angle = 0;
    float scaleX = 1, scaleY = 1;
    std::uint32_t rgb = 0xFFFFFF;
    std::uint8_t alpha = 255;
};
// The position is the top-left corner, or with Centered the middle.
HRESULT BattleDrawSprites(const CTexture* texture, std::span<const SBattleSprite> sprites, std::int32_t x = 0,
                          std::int32_t y = 0);
HRESULT BattleDrawSpritesCentered(const CTexture* texture, std::span<const SBattleSprite> sprites, std::int32_t x = 0,
                                  std::int32_t y = 0);
HRESULT BattleDrawPlacedCentered(std::span<const SBattlePlacedSprite> sprites);
HRESULT DrawBottomPanel(std::int32_t x = 0, std::int32_t y = 0);

/// Of both texture stages, where the device has it.
void BattleSetTextureFilter(bool linear);
HRESULT BattleSetMipmapEnable();
