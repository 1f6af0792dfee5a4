#include "TextBench.h"

#include <algorithm>
#include <cstdio>

#include "Bench.h"
#include "BenchScreen.h"
#include "Counters.h"
#include "textcontrol/FontTable.h"
#include "textcontrol/TextField.h"

namespace {

constexpr int Characters = 400;
constexpr int Frames = 100;

std::u16string MakePage() {
    std::u16string text;
    for (int i = 0; i < Characters; ++i) {
        text += static_cast<char16_t>(u'一' + i * 7);
    }
    return text;
}

void DrawFrame(CGraphics& graphics, CTextField& field) {
    graphics.BeginScene();
    field.Draw();
    graphics.EndScene();
}

}  // namespace

std::string MeasureTextPage() {
    BenchScreen screen;
    if (!screen.Open()) {
        return "no drawing device";
    }
    FontTableRegisterAll(u"");
    CTextFieldCharTextureBuffer glyphs;
    glyphs.Init(screen.graphics, {{512, 512}});
    CTextField field;
    field.Init(screen.graphics);
    glyphs.Attach(field);
    field.SetSize(GameWindow::ClientWidth, GameWindow::ClientHeight);

    const std::u16string page = MakePage();
    const double first = BestOf(5, [&] {
        field.SetText({.text = page});
        DrawFrame(screen.graphics, field);
    });
    std::size_t allocations = AllocationsSoFar();
    double later = 1e30;
    for (int frame = 0; frame < Frames; ++frame) {
        screen.graphics.Present();  // outside of what is measured: there a software driver fills the pixels
        later = std::min(later, BestOf(1, [&] { DrawFrame(screen.graphics, field); }));
    }
    allocations = AllocationsSoFar() - allocations;
    FontTableRemoveAll();

    char text[128];
    std::snprintf(text, sizeof text, "%.1f ms, then %.0f us a frame; %zu allocations in %d frames", first * 1e3,
                  later * 1e6, allocations, Frames);
    return text;
}
