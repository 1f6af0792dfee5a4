#include "pictures/DsmvUtil.h"

#include "app/Log.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"

HRESULT DsmvDrawFrame(MoviePlayer& movie, std::int32_t x, std::int32_t y) {
    IDirect3DDevice9* device = TheGraphics.GetDevice();
    if (!device) {
        return LogFail(E_NOT_INITIALISED);
    }
    MovieFrame frame;
    TRY(LogHr(movie.GetFrame(*device, frame)));
    return GsDrawTexturedQuadBlend(device, std::nullopt, x, y, frame.texture, RECT{0, 0, frame.size.cx, frame.size.cy},
                                   frame.edge);
}
