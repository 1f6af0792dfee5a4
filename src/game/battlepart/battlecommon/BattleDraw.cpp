#include "battlecommon/BattleDraw.h"

#include <iterator>
#include <vector>

#include "battlecommon/BattleCharPictures.h"
#include "battlecommon/BattleObjects.h"

const std::array<std::u16string_view, static_cast<std::size_t>(BattleImage::Count)> BattleImageNames{
    u"Btl_MainState.png", u"Btl_Digit.png",    u"Btl_Icon.png",     u"Btl_EffectStr.png", u"Btl_Face001.png",
    u"Btl_Face002.png",   u"Btl_Face003.png",  u"Btl_FaceS.png",    u"Btl_CmdFace.png",   u"Btl_NameS001.png",
    u"Btl_NameS002.png",  u"Btl_NameS003.png", u"Btl_NameS004.png", u"Btl_NameS005.png",  u"Btl_NameS006.png",
    u"Btl_NameS007.png",  u"Btl_NameS008.png", u"Btl_NameM001.png", u"Btl_NameM002.png",  u"Btl_NameM003.png",
    u"Btl_NameM004.png",  u"Btl_NameM005.png", u"Btl_NameM006.png", u"Btl_NameM007.png",  u"Btl_NameM008.png",
    u"Btl_NameM009.png",  u"Btl_NameM010.png", u"BTSong.png",       u"BTSongGra.png",     u"Btl_MenuPanel.png",
    u"Btl_MenuBtn.png",   u"black_out.png",    u"black_outR.png"};

namespace {

constexpr std::u16string_view CutInNames[] = {
    u"in_001_a.png",        u"in_001_b.png",
    u"in_002_a.png",        u"in_002_b.png",
    u"in_003_a.png",        u"in_003_b.png",
    u"in_004.png",          u"in_004.png",
    u"in_005.png",          u"in_006.png",
    u"in_007.png",          u"in_008.png",
    u"in_009.png",          u"in_011.png",
    u"in_012.png",          u"in_119.png",
    u"in_201-a.png",        u"in_201-b.png",
    u"in_202-a.png",        u"in_202-b.png",
    u"in_203-a.png",        u"in_203-b.png",
    u"in_204-a.png",        u"in_204-b.png",
    u"in_211.png",          u"in_212.png",
    u"in_213.png",          u"in_214.png",
    u"in_221.png",          u"in_222.png",
    u"in_223.png",          u"in_224.png",
    u"in_225.png",          u"in_231.png",
    u"in_232.png",          u"in_233.png",
    u"in_234.png",          u"in_241a.png",
    u"in_241b.png",         u"in_241c.png",
    u"in_241d.png",         u"in_242a.png",
    u"in_242b.png",         u"in_242c.png",
    u"in_242d.png",         u"in_243a.png",
    u"in_243b.png",         u"in_243c.png",
    u"in_243d.png",         u"in_244a.png",
    u"in_244b.png",         u"in_244c.png",
    u"in_244d.png",         u"in_301.png",
    u"in_302.png",          u"in_303.png",
    u"in_304.png",          u"in_311.png",
    u"in_312.png",          u"in_313.png",
    u"in_314.png",          u"in_321.png",
    u"in_322.png",          u"in_323.png",
    u"in_324.png",          u"in_331.png",
    u"in_332.png",          u"in_333.png",
    u"in_334.png",          u"in_341.png",
    u"in_342.png",          u"in_343.png",
    u"in_344.png",          u"in_510.png",
    u"in_520.png",          u"BalloonL_001.png",
    u"BalloonR_001.png",    u"吹き出し味方ALI.png",
    u"吹き出し味方VET.png", u"吹き出し味方NOE.png",
    u"吹き出し味方RUN.png", u"吹き出し_モンスター.png",
    u"Target_L_R.png",      u"Target_R_R.png",
};

constexpr SBattleSprite BottomPanel[] = {
    {-1, 435, 32, 166, {0, 224, 32, 390}},
    {31, 435, 738, 166, {32, 224, 64, 390}},
    {769, 435, 32, 166, {64, 224, 96, 390}},
};

D3DCOLOR MakeColor(std::uint32_t rgb, std::uint8_t alpha) {
    return D3DCOLOR{std::uint32_t{alpha} << 24 | (rgb & 0xFFFFFF)};
}

void SetQuadColor(std::uint32_t rgb, std::uint8_t alpha) {
    TheBattleQuad.SetAlpha(alpha);
    TheBattleQuad.SetColor(MakeColor(rgb, alpha));
}

HRESULT DrawSprite(const CTexture* texture, const SBattleSprite& sprite, std::int32_t left, std::int32_t top) {
    SetQuadColor(sprite.rgb, sprite.alpha);
    return TheBattleQuad.DrawRect({left, top, left + sprite.width, top + sprite.height}, texture, sprite.source);
}

static_assert(std::size(CutInNames) == TargetMarkerRight + 1);

}  // namespace

CSpriteQuad TheBattleQuad;

HRESULT CBattleImages::Load() {
    std::array<bool, BattleImageNames.size()> wanted;
    wanted.fill(true);
    TheBattleCtrl().SelectNamePlates(wanted);
    std::vector<std::u16string> names;
    for (std::size_t i = 0; i < wanted.size(); ++i) {
        if (wanted[i]) {
            names.emplace_back(BattleImageNames[i]);
        }
    }
    m_list.CreateFromNames(names);
    return LogHr(m_list.LoadAllAsync(BattleArchive, u"btg.wag"));
}

HRESULT CBattleImages::Update() {
    TRY(m_list.UpdateAll());
    std::ranges::transform(BattleImageNames, m_images.begin(), [&](auto name) { return m_list.Find(name); });
    return S_OK;
}

void CBattleImages::Release() {
    m_images = {};
    m_list.ReleaseAll();
}

const CVTexture* CBattleImages::Get(BattleImage image) const {
    const auto number = static_cast<std::size_t>(image);
    return number < m_images.size() && m_images[number] ? m_images[number]->GetVTexture() : nullptr;
}

const CVTexture* BattleGetImage(BattleImage image) {
    const SBattleObjects* const objects = FindBattleObjects();
    return objects ? objects->images.Get(image) : nullptr;
}

HRESULT LoadCutinImage(std::uint32_t number, CVGSSVTexture& texture) {
    if (number >= std::size(CutInNames)) {
        return LogFail(E_INVALIDARG);
    }
    return LogHr(texture.Load(BattleArchive, CutInContainer, CutInNames[number]));
}

CBattleScene::CBattleScene() {
    TheBattleQuad.Init(TheGraphics.GetDevice());
}

HRESULT BattleDrawSprites(const CTexture* texture, std::span<const SBattleSprite> sprites, std::int32_t x,
                          std::int32_t y) {
    for (const SBattleSprite& sprite : sprites) {
        TRY(LogHr(DrawSprite(texture, sprite, x + sprite.x, y + sprite.y)));
    }
    return S_OK;
}

HRESULT BattleDrawSpritesCentered(const CTexture* texture, std::span<const SBattleSprite> sprites, std::int32_t x,
                                  std::int32_t y) {
    for (const SBattleSprite& sprite : sprites) {
        TRY(LogHr(
            DrawSprite(texture, sprite, x + sprite.x - (sprite.width >> 1), y + sprite.y - (sprite.height >> 1))));
    }
    return S_OK;
}

HRESULT BattleDrawPlacedCentered(std::span<const SBattlePlacedSprite> sprites) {
    for (const SBattlePlacedSprite& sprite : sprites) {
        SetQuadColor(sprite.rgb, sprite.alpha);
        TRY(LogHr(TheBattleQuad.DrawCentered(sprite.x, sprite.y, sprite.texture, sprite.source, sprite.scaleX,
                                             sprite.scaleY, sprite.angle)));
    }
    return S_OK;
}

HRESULT DrawBottomPanel(std::int32_t x, std::int32_t y) {
    const CVTexture* const image = BattleGetImage(BattleImage::MenuButton);
    if (!image) {
        return S_OK;
    }
    TheBattleQuad.SetAlphaBlend();
    return BattleDrawSprites(image, BottomPanel, x, y);
}

void BattleSetTextureFilter(bool linear) {
    IDirect3DDevice9* const device = TheGraphics.GetDevice();
    const std::uint32_t needed = linear ? D3DPTFILTERCAPS_MAGFLINEAR | D3DPTFILTERCAPS_MINFLINEAR
                                        : D3DPTFILTERCAPS_MAGFPOINT | D3DPTFILTERCAPS_MINFPOINT;
    if (!device || (TheGraphics.GetCaps().TextureFilterCaps & needed) == 0) {
        return;
    }
    const std::uint32_t filter = linear ? D3DTEXF_LINEAR : D3DTEXF_POINT;
    for (std::uint32_t stage = 0; stage < 2; ++stage) {
        device->SetSamplerState(stage, D3DSAMP_MAGFILTER, filter);
        device->SetSamplerState(stage, D3DSAMP_MINFILTER, filter);
    }
}

HRESULT BattleSetMipmapEnable() {
    for (std::uint32_t stage = 0; stage < 2; ++stage) {
        HRESULT hr = TheGraphics.SetMipFilter(stage, true);
        hr = Failed(hr) ? hr : TheGraphics.SetConfiguredSampling(stage);
        if (Failed(hr)) {
            return LogPrintHr(hr, Here(), LogType::Error, u"g_Graphics.SetMipmapEnable() の実行に失敗。");
        }
    }
    return S_OK;
}
