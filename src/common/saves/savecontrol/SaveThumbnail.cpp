#include "savecontrol/SaveThumbnail.h"

#include "app/Log.h"
#include "app/MosaicAreaEs.h"
#include "directgraphics/Graphics.h"
#include "pictures/PngUtility.h"
#include "savecontrol/SmallPicture.h"
#include "savecontrol/StateBlock.h"
#include "tasksystem/TaskControler.h"

namespace {

constexpr std::size_t UsualShapes = 20;

CSSurface capture;
CEsMosaicArea captureArea;
CSSurface thumbnail;

struct Step {
    std::uint32_t width, height;
    std::uint32_t mosaicBlock;
};
constexpr std::array Steps{Step{400, 300, 10}, Step{SaveThumbnailWidth, SaveThumbnailHeight, 5}};

}  // namespace

HRESULT SaveDataCaptureScreen() {
    if (!TheTaskController) {
        return LogFail(E_NOT_INITIALISED);
    }
    const auto width = TheGraphics.GetWidth(), height = TheGraphics.GetHeight();
    TRY(LogHr(capture.CreateSystemMemory(TheGraphics, width, height)));
    TRY(LogHr(captureArea.Create(UsualShapes, static_cast<std::int32_t>(width), static_cast<std::int32_t>(height))));
    return TheTaskController->AddCaptureTexture2(&capture, &captureArea);
}

bool SaveDataHasCapture() {
    return capture.IsCreated();
}

HRESULT SaveDataMakeThumbnail(CSSurface* target) {
    if (!capture.IsCreated()) {
        return LogFail(E_NOT_INITIALISED);
    }
    SmallPicture picture;
    TRY(picture.Read(capture));
    for (const Step& step : Steps) {
        picture = picture.ShrinkTo(step.width, step.height);
        const std::uint32_t ratio = std::max(capture.GetWidth() / step.width, 1u);
        picture.PixelateAreas(captureArea.GetShapes(), ratio, step.mosaicBlock);
    }
    CSSurface& surface = target ? *target : thumbnail;
    TRY(SaveDataCreateThumbSurface(surface));
    return picture.WriteTo(surface);
}

CSSurface& SaveDataThumbnail() {
    return thumbnail;
}

HRESULT SaveDataCreateThumbSurface(CSSurface& surface) {
    TRY(LogHr(surface.CreateSystemMemory(TheGraphics, SaveThumbnailWidth, SaveThumbnailHeight)));
    return LogHr(surface.FillRGB(Black, 0xFF));
}

void SaveDataReleaseThumbnails() {
    capture.Release();
    thumbnail.Release();
}

HRESULT LocalSaveWriteThumbnail(File& file, CSSurface& surface) {
    std::int64_t start = 0, end = 0;
    std::uint32_t length = 0;
    TRY(LogHr(file.Tell(start)));
    TRY(LogHr(file.Write(&length, sizeof length)));
    constexpr RECT Area{0, 0, SaveThumbnailWidth, SaveThumbnailHeight};
    TRY(LogHr(SurfaceWritePng(file, surface, &Area)));
    TRY(LogHr(file.Tell(end)));
    length = static_cast<std::uint32_t>(end - start - static_cast<std::int64_t>(sizeof length));
    TRY(LogHr(file.Seek(start, SeekFrom::Start)));
    TRY(LogHr(file.Write(&length, sizeof length)));
    return LogHr(file.Seek(end, SeekFrom::Start));
}

HRESULT LocalSaveReadThumbnail(File& file, CSSurface* surface) {
    std::uint32_t length = 0;
    std::uint64_t left = 0;
    std::int64_t start = 0;
    TRY(LogHr(file.Read(&length, sizeof length)));
    TRY(GetBytesLeft(file, left));
    if (length > left) {
        return LogFail(E_FILE_CORRUPT);
    }
    TRY(LogHr(file.Tell(start)));
    if (surface) {
        TRY(LogHr(surface->FillRGB(Black, 0xFF)));
        TRY(LogHr(PngLoadToSurface(*surface, nullptr, file, D3DFMT_UNKNOWN, false)));
    }
    return LogHr(file.Seek(start + length, SeekFrom::Start));
}
