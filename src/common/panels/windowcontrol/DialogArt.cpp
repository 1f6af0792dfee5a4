#include "windowcontrol/DialogArt.h"

#include "DataFile.h"
#include "app/Log.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"
#include "pictures/STextureArray.h"

namespace {

constexpr std::u16string_view Archive = u"wnd.arc";
constexpr std::u16string_view ArtFile = u"dialog.wag";

enum Picture : std::uint8_t { Frames, Buttons, PictureCount };
CSTextureArray images;
std::array<std::unique_ptr<CVTexture>, PictureCount> textures;

constexpr POINT ButtonCells[] = {{0, 0}, {120, 0}, {0, 39}};
constexpr SIZE LargestWindow{1600, 1200};

constexpr POINT CheckBoxCorner{1, 80};
constexpr std::int32_t CheckBoxDistance = 17;
constexpr std::int32_t CheckBoxLooks = 4;

HRESULT LoadArt() {
    CPartialFile file;
    TRY(OpenDataFile(file, Archive, ArtFile));
    TRY(images.LoadFromOpenFile(file, ArtFile));
    if (images.GetCount() < PictureCount) {
        return NameDataFile(E_INVALID_DATA, Archive, ArtFile);
    }
    for (std::uint32_t n = 0; n < PictureCount; ++n) {
        TRY(TheGraphics.CreateVTextureFromImage(textures[n], *images.GetTexture(n), 1, false, ArtFile, false));
    }
    return S_OK;
}

/// The ground and the lines of a window lie side by side in the picture, and are cut alike.
SPolyWindowSkin FrameSkin(std::int32_t x) {
    SPolyWindowSkin skin = PolyWindowCutFrame({x, 1}, {2, 3}, {13, 56}, textures[Frames].get());
    skin.maxSize = LargestWindow;
    return skin;
}

}  // namespace

HRESULT MessageDialogInitialize() {
    if (images.GetCount() > 0) {
        return S_OK;
    }
    const HRESULT hr = LoadArt();
    if (Failed(hr)) {
        MessageDialogReleaseArt();
    }
    return Failed(hr) ? LogHr(hr) : S_OK;
}

HRESULT MessageDialogUploadArt() {
    if (images.GetCount() == 0) {
        return LogFail(E_NOT_INITIALISED);
    }
    for (const std::unique_ptr<CVTexture>& texture : textures) {
        if (const HRESULT hr = texture->Update(); Failed(hr)) {
            MessageDialogReleaseArt();
            return LogHr(hr);
        }
    }
    return S_OK;
}

void MessageDialogReleaseArt() {
    textures = {};
    images.Clear();
}

std::array<SPolyWindowSkin, 2> DialogFrameSkins() {
    return {FrameSkin(20), FrameSkin(1)};
}

/// All parts stretch: a button may be narrower than its two ends together, which then shrink.
SPolyWindowSkin DialogButtonSkin() {
    SPolyWindowSkin skin = PolyWindowCutFrame({0, 0}, {54, 19}, {12, 1}, textures[Buttons].get());
    for (SPolyWindowPart& part : skin.parts) {
        part.mode = PolyPartMode::Stretch;
    }
    skin.cells = ButtonCells;
    skin.maxSize = LargestWindow;
    return skin;
}

void DialogDrawCheckBox(POINT at, bool checked, GsUIF::ButtonLook look, std::uint16_t alpha) {
    const std::int32_t cell = (checked ? CheckBoxLooks : 0) + static_cast<std::int32_t>(look);
    const std::int32_t top = CheckBoxCorner.y + cell * CheckBoxDistance;
    const RECT source = RectAt({CheckBoxCorner.x, top}, DialogCheckBoxSize);
    MayFail(GsDrawTexture(TheGraphics, std::nullopt, at.x, at.y, textures[Buttons].get(), source, {}, White, alpha));
}
