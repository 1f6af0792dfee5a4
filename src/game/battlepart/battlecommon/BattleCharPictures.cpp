#include "battlecommon/BattleCharPictures.h"

#include "app/CrtRand.h"
#include "app/Log.h"
#include "charinfo/CharDefine.h"

namespace {

bool IsPicture(std::u16string_view name) {
    return !name.empty() && name != u"-";
}

HRESULT LoadPicture(CVGSSVTexture& texture, std::u16string_view name) {
    texture.Release();
    return IsPicture(name) ? LogHr(texture.Load(BattleArchive, CutInContainer, name)) : S_OK;
}

}  // namespace

HRESULT CBattleCharPictures::LoadCutins(std::u16string_view first, std::u16string_view second) {
    if (!IsPicture(first)) {
        std::swap(first, second);
    }
    ReleaseCutins();
    TRY(LoadPicture(m_cutins[0], first));
    return LoadPicture(m_cutins[1], second);
}

HRESULT CBattleCharPictures::LoadCutins(const SCharDefineData& define) {
    return LoadCutins(define.cutInNames[0], define.cutInNames[1]);
}

HRESULT CBattleCharPictures::LoadExtraImage(std::u16string_view name) {
    return LoadPicture(m_extra, name);
}

void CBattleCharPictures::UpdateCutinTextures() {
    for (CVGSSVTexture& cutIn : m_cutins) {
        MayFail(cutIn.UpdateTexture());
    }
}

void CBattleCharPictures::UpdateExtraImage() {
    MayFail(m_extra.UpdateTexture());
}

void CBattleCharPictures::SurrenderCutins() {
    for (CVGSSVTexture& cutIn : m_cutins) {
        MayFail(cutIn.RequestSurrenderTexture());
    }
}

void CBattleCharPictures::ReleaseCutins() {
    for (CVGSSVTexture& cutIn : m_cutins) {
        cutIn.Release();
    }
}

CVGSSVTexture* CBattleCharPictures::PickCutin() {
    std::array<CVGSSVTexture*, 2> loaded{};
    int count = 0;
    for (CVGSSVTexture& cutIn : m_cutins) {
        HRESULT failure = S_OK;
        if (cutIn.CheckLoad(failure)) {
            loaded[static_cast<std::size_t>(count++)] = &cutIn;
        }
    }
    return count > 0 ? loaded[static_cast<std::size_t>(CrtRand() % count)] : nullptr;
}
