#pragma once

#include <array>
#include <string_view>

#include "VGSSVTexture.h"

struct SCharDefineData;

inline constexpr std::u16string_view BattleArchive = u"btf.arc";
inline constexpr std::u16string_view CutInContainer = u"inci.wag";

/// The pictures with which a character speaks up: two cut-ins, and one that its script may load.
class CBattleCharPictures {
public:
    /// "-", or nothing, is no picture.
    HRESULT LoadCutins(std::u16string_view first, std::u16string_view second);
    HRESULT LoadCutins(const SCharDefineData& define);
    HRESULT LoadExtraImage(std::u16string_view name);
    void UpdateCutinTextures();
    void UpdateExtraImage();
    /// Gives the cut-ins' video memory back once the frame is drawn.
    void SurrenderCutins();
    void ReleaseCutins();
    void ReleaseExtraImage() { m_extra.Release(); }

    /// One of those that are there; null without any.
    CVGSSVTexture* PickCutin();
    CVGSSVTexture& GetExtraImage() { return m_extra; }

private:
    std::array<CVGSSVTexture, 2> m_cutins;
    CVGSSVTexture m_extra;
};
