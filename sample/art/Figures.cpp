// Both figures stand on one body; hair, dress and face make the person. The middle axis lies at x = 200.
#include "Pictures.h"

namespace {

constexpr float Axis = 200;
constexpr Ink Skin = Ink::Hex(0xFFE3D0);
constexpr Ink SkinShadow = Ink::Hex(0xF0B9A6);
constexpr Ink Line = Ink::Hex(0x4A2E3A);

struct Look {
    Ink hair, hairShadow, eye, dress, dressShadow, trim;
    bool smile;
};

void FillBoth(Canvas& canvas, const Outline& left, const Shade& shade) {
    canvas.Fill(left, shade);
    canvas.Fill(Mirrored(left, Axis), shade);
}

void PaintBody(Canvas& canvas, const Look& look) {
    canvas.Fill(Curve({{182, 250}, {218, 250}, {222, 318}, {200, 336}, {178, 318}}), Fade(SkinShadow, Skin, 262, 320));
    canvas.Fill(Curve({{172, 306},
                       {228, 306},
                       {282, 330},
                       {304, 400},
                       {300, 520},
                       {330, 640},
                       {70, 640},
                       {100, 520},
                       {96, 400},
                       {118, 330}}),
                Fade(look.dress, look.dressShadow, 310, 600));
    canvas.Fill(Curve({{168, 304}, {232, 304}, {224, 342}, {200, 372}, {176, 342}}), Fade(Skin, SkinShadow, 304, 380));
    FillBoth(canvas, Stroke({{164, 300}, {178, 344}, {200, 378}}, 13, 9), Flat(look.trim));
    FillBoth(canvas, Stroke({{106, 396}, {122, 470}, {112, 600}}, 2.5f, 4), Flat(look.dressShadow));
    canvas.Fill(Oval({200, 384}, 10, 10), Ink::Hex(0xF6C35C));
    canvas.Fill(Oval({197, 381}, 4, 4), Ink::Hex(0xFFF3CC));
    canvas.Fill(Stroke({{128, 476}, {200, 488}, {272, 476}}, 15, 15), Flat(look.trim));
}

void PaintEye(Canvas& canvas, float x, const Look& look, bool mirrored) {
    const auto put = [&](const Outline& outline, const Shade& shade) {
        canvas.Fill(mirrored ? Mirrored(outline, Axis) : outline, shade);
    };
    put(Curve({{x - 17, 196}, {x, 184}, {x + 15, 194}, {x + 12, 215}, {x - 2, 222}, {x - 14, 212}}),
        Flat(Ink::Hex(0xFFFFFF)));
    put(Oval({x, 203}, 11, 17), Fade(Mix(look.eye, Ink::Hex(0x101020), 0.65f), look.eye, 188, 218));
    put(Oval({x, 203}, 5, 8), Flat(Ink::Hex(0x1A1428)));
    put(Stroke({{x - 20, 200}, {x - 8, 185}, {x + 6, 183}, {x + 17, 192}}, 3, 4.5f), Flat(Line));
    put(Stroke({{x - 18, 172}, {x, 165}, {x + 14, 169}}, 2, 3), Flat(look.hairShadow));
    canvas.Fill(Oval({mirrored ? 2 * Axis - x - 4 : x - 4, 195}, 4, 5), Ink::Hex(0xFFFFFF));
}

void PaintFace(Canvas& canvas, const Look& look) {
    canvas.Fill(Curve({{132, 150}, {200, 96}, {268, 150}, {264, 214}, {236, 254}, {200, 274}, {164, 254}, {136, 214}}),
                Fade(Skin, Mix(Skin, SkinShadow, 0.35f), 150, 274));
    canvas.Glow({154, 228}, 22, Ink::Hex(0xFF8E8E, 0.55f));
    canvas.Glow({246, 228}, 22, Ink::Hex(0xFF8E8E, 0.55f));
    PaintEye(canvas, 168, look, false);
    PaintEye(canvas, 168, look, true);
    canvas.Fill(Stroke({{200, 222}, {197, 230}, {201, 232}}, 1.6f, 1.6f), SkinShadow);
    if (look.smile) {
        canvas.Fill(Curve({{186, 243}, {200, 247}, {214, 243}, {208, 255}, {200, 258}, {192, 255}}),
                    Ink::Hex(0xC9525E));
    } else {
        canvas.Fill(Stroke({{189, 248}, {200, 251}, {211, 247}}, 2.4f, 2.4f), Ink::Hex(0xB04E5C));
    }
}

void PaintFringe(Canvas& canvas, const Look& look, const std::vector<std::vector<Spot>>& locks) {
    canvas.Fill(Curve({{118, 190},
                       {120, 110},
                       {156, 66},
                       {200, 54},
                       {244, 66},
                       {280, 110},
                       {282, 190},
                       {262, 146},
                       {200, 120},
                       {138, 146}}),
                Fade(look.hair, look.hairShadow, 60, 210));
    for (const std::vector<Spot>& lock : locks) {
        canvas.Fill(Stroke(lock, 34, 2), Fade(look.hair, look.hairShadow, 100, 210));
    }
    canvas.Fill(Stroke({{146, 106}, {200, 88}, {254, 106}}, 5, 5), Mix(look.hair, Ink::Hex(0xFFFFFF), 0.45f));
}

/// She holds a lamp, or not.
Canvas DrawAlicia(bool hasLamp) {
    const Look look{Ink::Hex(0xF7C873),
                    Ink::Hex(0xC98446),
                    Ink::Hex(0x3F8FD0),
                    Ink::Hex(0x5C7FC4),
                    Ink::Hex(0x2B3F86),
                    Ink::Hex(0xFFF6E6),
                    true};
    Canvas canvas(400, 600);
    const Outline long1 =
        Curve({{128, 120}, {96, 210}, {78, 330}, {92, 440}, {70, 540}, {122, 500}, {150, 400}, {156, 280}, {170, 150}});
    FillBoth(canvas, long1, Fade(look.hairShadow, Mix(look.hairShadow, Ink::Hex(0x6A3A2A), 0.5f), 150, 540));
    canvas.Fill(Curve({{136, 140}, {264, 140}, {276, 300}, {250, 350}, {150, 350}, {124, 300}}), look.hairShadow);
    PaintBody(canvas, look);
    PaintFace(canvas, look);
    PaintFringe(canvas, look,
                {{{190, 76}, {160, 120}, {146, 176}},
                 {{206, 76}, {196, 130}, {188, 168}},
                 {{214, 76}, {236, 120}, {254, 176}}});
    FillBoth(canvas, Stroke({{154, 96}, {124, 150}, {110, 230}, {108, 330}, {124, 420}}, 24, 4),
             Fade(look.hair, look.hairShadow, 140, 420));
    canvas.Fill(Curve({{262, 84}, {300, 60}, {304, 104}}), Ink::Hex(0xD8505E));
    canvas.Fill(Curve({{262, 84}, {246, 44}, {288, 52}}), Ink::Hex(0xE8707A));
    canvas.Fill(Oval({264, 82}, 8, 8), Ink::Hex(0xFFD9DC));
    if (hasLamp) {
        canvas.Glow({296, 380}, 100, Ink::Hex(0xFFD070, 0.8f));
        canvas.Fill(RoundBox(278, 352, 314, 408, 8), Ink::Hex(0xFFF0B0));
        canvas.Fill(Stroke({{280, 352}, {296, 336}, {312, 352}}, 4, 4), Ink::Hex(0x5A4030));
        canvas.Fill(Box(274, 406, 318, 414), Ink::Hex(0x5A4030));
    }
    return canvas;
}

}  // namespace

Picture PaintAlicia() {
    return DrawAlicia(false).Finish();
}
Picture PaintAliciaWithLamp() {
    return DrawAlicia(true).Finish();
}

Picture PaintVeta() {
    const Look look{Ink::Hex(0x6E5A9E),
                    Ink::Hex(0x3A2E66),
                    Ink::Hex(0xC8546E),
                    Ink::Hex(0x9C4058),
                    Ink::Hex(0x4E1E3A),
                    Ink::Hex(0xF2D9B0),
                    false};
    Canvas canvas(400, 600);
    canvas.Fill(Curve({{120, 130},
                       {104, 210},
                       {116, 290},
                       {160, 300},
                       {240, 300},
                       {284, 290},
                       {296, 210},
                       {280, 130},
                       {200, 70}}),
                Fade(look.hairShadow, Ink::Hex(0x241A44), 120, 300));
    PaintBody(canvas, look);
    PaintFace(canvas, look);
    PaintFringe(canvas, look,
                {{{168, 78}, {146, 130}, {140, 184}},
                 {{186, 76}, {176, 124}, {168, 164}},
                 {{204, 76}, {206, 126}, {204, 168}},
                 {{224, 78}, {236, 126}, {238, 164}},
                 {{236, 80}, {258, 130}, {262, 184}}});
    FillBoth(canvas, Stroke({{152, 96}, {120, 150}, {112, 210}, {118, 270}, {142, 294}}, 26, 8),
             Fade(look.hair, look.hairShadow, 140, 300));
    canvas.Fill(Stroke({{122, 118}, {160, 78}, {200, 66}, {240, 78}, {278, 118}}, 9, 9), Ink::Hex(0xF2D9B0));
    return canvas.Finish();
}
