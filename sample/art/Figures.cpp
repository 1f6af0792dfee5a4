// All figures stand on one body; hair, dress and face make the person, and the face shows a mood. The middle axis lies
// at x = 200.
#include "Pictures.h"

namespace {

constexpr float Axis = 200;
constexpr int Width = 400, Height = 690;
constexpr Ink Skin = Ink::Hex(0xFFE3D0);
constexpr Ink SkinShadow = Ink::Hex(0xF0B9A6);
constexpr Ink Line = Ink::Hex(0x4A2E3A);
constexpr Ink MouthInk = Ink::Hex(0xC9525E);

struct Look {
    Ink hair, hairShadow, eye, dress, dressShadow, trim;
};

// How a mood changes the face.
enum class Eyes : unsigned char { Open, Wide, Laughing, Lowered };
enum class Mouth : unsigned char { Smile, SmallSmile, Flat, Down, Round, Laugh };
struct Face {
    Eyes eyes;
    Mouth mouth;
    float browInside;  ///< Pixels up at the nose; negative frowns.
    float blush;
    bool hasTears = false;
};

Face FaceFor(Mood mood) {
    switch (mood) {
        case Mood::Laughing:
            return {Eyes::Laughing, Mouth::Laugh, 2, 0.8f};
        case Mood::Calm:
            return {Eyes::Open, Mouth::SmallSmile, 0, 0.4f};
        case Mood::Sad:
            return {Eyes::Lowered, Mouth::Down, 8, 0.3f};
        case Mood::Surprised:
            return {Eyes::Wide, Mouth::Round, 4, 0.45f};
        case Mood::Firm:
            return {Eyes::Open, Mouth::Flat, -7, 0.3f};
        case Mood::Crying:
            return {Eyes::Lowered, Mouth::SmallSmile, 9, 0.9f, true};
        default:
            return {Eyes::Open, Mouth::Smile, 0, 0.55f};
    }
}

void FillBoth(Canvas& canvas, const Outline& left, const Shade& shade) {
    canvas.Fill(left, shade);
    canvas.Fill(Mirrored(left, Axis), shade);
}

void PaintBody(Canvas& canvas, const Look& look) {
    FillBoth(canvas, Curve({{160, 668}, {178, 658}, {196, 668}, {196, 687}, {160, 687}}), Flat(Ink::Hex(0x4A2A30)));
    canvas.Fill(Curve({{182, 250}, {218, 250}, {222, 318}, {200, 336}, {178, 318}}), Fade(SkinShadow, Skin, 262, 320));
    canvas.Fill(Curve({{172, 306},
                       {228, 306},
                       {270, 326},
                       {286, 400},
                       {274, 486},
                       {330, 660},
                       {70, 660},
                       {126, 486},
                       {114, 400},
                       {130, 326}}),
                Fade(look.dress, look.dressShadow, 310, 600));
    for (const float fold : {150.0f, 178.0f}) {
        FillBoth(canvas, Stroke({{fold + 12, 500}, {fold, 552}, {fold - 16, 620}}, 2, 5), Flat(look.dressShadow));
    }
    canvas.Fill(Curve({{168, 304}, {232, 304}, {224, 342}, {200, 372}, {176, 342}}), Fade(Skin, SkinShadow, 304, 380));
    FillBoth(canvas, Stroke({{164, 300}, {178, 344}, {200, 378}}, 13, 9), Flat(look.trim));
    canvas.Fill(Oval({200, 384}, 10, 10), Ink::Hex(0xF6C35C));
    canvas.Fill(Oval({197, 381}, 4, 4), Ink::Hex(0xFFF3CC));
    canvas.Fill(Stroke({{130, 468}, {200, 480}, {270, 468}}, 15, 15), Flat(look.trim));
}

/// Hanging down, with the hands before the dress.
void PaintArms(Canvas& canvas, const Look& look) {
    const Ink edge = Mix(look.dress, look.dressShadow, 0.8f);
    canvas.Fill(Oval({192, 515}, 15, 11, 20), SkinShadow);
    canvas.Fill(Oval({208, 516}, 15, 11, -20), Skin);
    const auto sleeve = [&](float rim, const Shade& shade) {
        FillBoth(canvas, Oval({135, 347}, 24 - rim, 26 - rim, 20), shade);
        FillBoth(canvas,
                 Stroke({{134, 346}, {110, 402}, {108, 452}, {134, 488}, {182, 510}}, 48 - 2 * rim, 30 - 2 * rim),
                 shade);
    };
    sleeve(0, Flat(edge));
    sleeve(2.2f, Fade(look.dress, Mix(look.dress, look.dressShadow, 0.7f), 320, 520));
    FillBoth(canvas, Stroke({{168, 492}, {180, 521}}, 6, 6), Flat(look.trim));
}

void PaintBrow(Canvas& canvas, float x, const Look& look, const Face& face) {
    const float in = face.browInside;
    FillBoth(canvas, Stroke({{x - 18, 172 + in * 0.3f}, {x, 165 - in * 0.2f}, {x + 14, 169 - in}}, 2, 3.2f),
             Flat(look.hairShadow));
}

void PaintEyes(Canvas& canvas, const Look& look, const Face& face) {
    constexpr float x = 168;
    PaintBrow(canvas, x, look, face);
    if (face.eyes == Eyes::Laughing) {
        FillBoth(canvas, Stroke({{x - 17, 208}, {x - 8, 196}, {x + 5, 195}, {x + 15, 206}}, 3, 4), Flat(Line));
        return;
    }
    const float open = face.eyes == Eyes::Lowered ? 8.0f : 0.0f;  // how far the lid has sunk
    FillBoth(canvas,
             Curve({{x - 17, 196 + open / 2},
                    {x, 184 + open},
                    {x + 15, 194 + open / 2},
                    {x + 12, 215},
                    {x - 2, 222},
                    {x - 14, 212}}),
             Flat(Ink::Hex(0xFFFFFF)));
    const float iris = face.eyes == Eyes::Wide ? 9.0f : 11.0f;
    const float middle = 203 + open * 0.6f, height = 17 - open * 0.7f;
    FillBoth(canvas, Oval({x, middle}, iris, height),
             Fade(Mix(look.eye, Ink::Hex(0x101020), 0.65f), look.eye, 188, 218));
    FillBoth(canvas, Oval({x, middle}, iris * 0.45f, height * 0.47f), Flat(Ink::Hex(0x1A1428)));
    FillBoth(
        canvas,
        Stroke({{x - 20, 200 + open / 2}, {x - 8, 185 + open}, {x + 6, 183 + open}, {x + 17, 192 + open / 2}}, 3, 4.5f),
        Flat(Line));
    for (const float side : {x, 2 * Axis - x}) {
        canvas.Fill(Oval({side - 4, 195 + open}, 4, 5 - open / 4), Ink::Hex(0xFFFFFF));
    }
}

void PaintMouth(Canvas& canvas, Mouth mouth) {
    switch (mouth) {
        case Mouth::Smile:
            return canvas.Fill(Curve({{186, 243}, {200, 247}, {214, 243}, {208, 255}, {200, 258}, {192, 255}}),
                               MouthInk);
        case Mouth::Laugh:
            canvas.Fill(Curve({{182, 240}, {200, 244}, {218, 240}, {211, 258}, {200, 263}, {189, 258}}), MouthInk);
            return canvas.Fill(Curve({{187, 242}, {200, 245}, {213, 242}, {210, 248}, {190, 248}}), Ink::Hex(0xFFF6F2));
        case Mouth::SmallSmile:
            return canvas.Fill(Stroke({{189, 247}, {200, 251}, {211, 247}}, 2.4f, 2.4f), MouthInk);
        case Mouth::Flat:
            return canvas.Fill(Stroke({{190, 249}, {200, 248}, {210, 249}}, 2.6f, 2.6f), MouthInk);
        case Mouth::Down:
            return canvas.Fill(Stroke({{190, 252}, {200, 247}, {210, 252}}, 2.6f, 2.6f), MouthInk);
        case Mouth::Round:
            return canvas.Fill(Oval({200, 250}, 7, 8.5f), MouthInk);
    }
}

void PaintFace(Canvas& canvas, const Look& look, const Face& face) {
    canvas.Fill(Curve({{132, 150}, {200, 96}, {268, 150}, {264, 214}, {236, 254}, {200, 274}, {164, 254}, {136, 214}}),
                Fade(Skin, Mix(Skin, SkinShadow, 0.35f), 150, 274));
    canvas.Glow({154, 228}, 22, Ink::Hex(0xFF8E8E, face.blush));
    canvas.Glow({246, 228}, 22, Ink::Hex(0xFF8E8E, face.blush));
    PaintEyes(canvas, look, face);
    canvas.Fill(Stroke({{200, 222}, {197, 230}, {201, 232}}, 1.6f, 1.6f), SkinShadow);
    PaintMouth(canvas, face.mouth);
    if (face.hasTears) {
        FillBoth(canvas, Curve({{158, 220}, {163, 232}, {160, 242}, {154, 240}, {153, 231}}),
                 Flat(Ink::Hex(0xCFEAFF, 0.95f)));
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

/// A keeper's cap with its badge.
void PaintCap(Canvas& canvas) {
    constexpr Ink Cloth = Ink::Hex(0x2F4270), Dark = Ink::Hex(0x1A2444);
    canvas.Fill(Curve({{112, 112}, {122, 62}, {200, 34}, {278, 62}, {288, 112}, {200, 92}}),
                Fade(Cloth, Dark, 34, 124));
    canvas.Fill(Curve({{118, 108}, {200, 86}, {282, 108}, {284, 132}, {200, 112}, {116, 132}}), Dark);
    canvas.Fill(Curve({{126, 130}, {200, 110}, {274, 130}, {250, 146}, {200, 136}, {150, 146}}), Ink::Hex(0x12182E));
    canvas.Fill(Oval({200, 80}, 12, 12), Ink::Hex(0xF6C35C));
    canvas.Fill({{195, 87}, {198, 73}, {202, 73}, {205, 87}}, Ink::Hex(0x7A4E24));
}

/// She holds a lamp, or not.
Canvas DrawAlicia(Mood mood, bool hasLamp) {
    const Look look{Ink::Hex(0xF7C873), Ink::Hex(0xC98446), Ink::Hex(0x3F8FD0),
                    Ink::Hex(0x5C7FC4), Ink::Hex(0x2B3F86), Ink::Hex(0xFFF6E6)};
    Canvas canvas(Width, Height);
    const Outline long1 =
        Curve({{128, 120}, {96, 210}, {78, 330}, {92, 440}, {70, 540}, {122, 500}, {150, 400}, {156, 280}, {170, 150}});
    FillBoth(canvas, long1, Fade(look.hairShadow, Mix(look.hairShadow, Ink::Hex(0x6A3A2A), 0.5f), 150, 540));
    canvas.Fill(Curve({{136, 140}, {264, 140}, {276, 300}, {250, 350}, {150, 350}, {124, 300}}), look.hairShadow);
    PaintBody(canvas, look);
    PaintArms(canvas, look);
    PaintFace(canvas, look, FaceFor(mood));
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

Picture PaintAlicia(Mood mood) {
    return DrawAlicia(mood, false).Finish();
}

Picture PaintAliciaWithLamp() {
    return DrawAlicia(Mood::Calm, true).Finish();
}

Picture PaintVeta(Mood mood) {
    const Look look{Ink::Hex(0x6E5A9E), Ink::Hex(0x3A2E66), Ink::Hex(0xC8546E),
                    Ink::Hex(0x9C4058), Ink::Hex(0x4E1E3A), Ink::Hex(0xF2D9B0)};
    Canvas canvas(Width, Height);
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
    PaintArms(canvas, look);
    PaintFace(canvas, look, FaceFor(mood));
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

Picture PaintNoemi(Mood mood) {
    const Look look{Ink::Hex(0x6FC8C0), Ink::Hex(0x2E7A80), Ink::Hex(0x3C8A5A),
                    Ink::Hex(0xF0E6D8), Ink::Hex(0xB89A90), Ink::Hex(0x2E7A80)};
    Canvas canvas(Width, Height);
    FillBoth(canvas, Curve({{126, 130}, {92, 190}, {96, 280}, {126, 330}, {150, 300}, {160, 180}}),
             Fade(look.hairShadow, Mix(look.hairShadow, Ink::Hex(0x102030), 0.5f), 130, 330));
    PaintBody(canvas, look);
    PaintArms(canvas, look);
    PaintFace(canvas, look, FaceFor(mood));
    PaintFringe(canvas, look,
                {{{160, 82}, {144, 130}, {134, 176}},
                 {{200, 74}, {198, 120}, {196, 160}},
                 {{240, 82}, {256, 130}, {266, 176}}});
    FillBoth(canvas, Oval({112, 146}, 24, 24), Fade(look.hair, look.hairShadow, 122, 172));
    canvas.Fill(Stroke({{262, 78}, {262, 42}, {278, 50}}, 4, 4), Ink::Hex(0xF6C35C));
    canvas.Fill(Oval({256, 80}, 8, 6, -20), Ink::Hex(0xF6C35C));
    return canvas.Finish();
}

Picture PaintRuna(Mood mood) {
    const Look look{Ink::Hex(0xE6E0F0), Ink::Hex(0x9A8CB4), Ink::Hex(0x9A62A8),
                    Ink::Hex(0x4E3A5E), Ink::Hex(0x241830), Ink::Hex(0xC8C0D8)};
    Canvas canvas(Width, Height);
    canvas.Fill(Curve({{250, 90}, {330, 90}, {352, 220}, {330, 400}, {316, 250}, {270, 150}}),
                Fade(look.hair, look.hairShadow, 90, 400));
    PaintBody(canvas, look);
    PaintArms(canvas, look);
    FillBoth(canvas, Curve({{96, 330}, {130, 312}, {158, 330}, {146, 372}, {104, 376}}),
             Fade(Ink::Hex(0xB8C0D0), Ink::Hex(0x5E6680), 310, 376));
    PaintFace(canvas, look, FaceFor(mood));
    PaintFringe(canvas, look,
                {{{156, 84}, {140, 140}, {136, 196}},
                 {{184, 76}, {170, 120}, {150, 160}},
                 {{236, 80}, {258, 130}, {264, 196}}});
    canvas.Fill(Stroke({{248, 76}, {276, 96}}, 12, 12), look.dress);
    return canvas.Finish();
}

Picture PaintKeeper(Mood mood) {
    const Look look{Ink::Hex(0xF2F0F4), Ink::Hex(0xB8B4C8), Ink::Hex(0x5A7A9A),
                    Ink::Hex(0x3E5486), Ink::Hex(0x1E2A4C), Ink::Hex(0xE8C07A)};
    Canvas canvas(Width, Height);
    canvas.Fill(Curve({{124, 120}, {112, 190}, {128, 250}, {272, 250}, {288, 190}, {276, 120}, {200, 60}}),
                Fade(look.hairShadow, Ink::Hex(0x9690AC), 120, 260));
    PaintBody(canvas, look);
    PaintArms(canvas, look);
    PaintFace(canvas, look, FaceFor(mood));
    FillBoth(canvas, Stroke({{148, 214}, {156, 220}, {166, 222}}, 1.5f, 1.5f), Flat(SkinShadow));
    canvas.Fill(Curve({{132, 190},
                       {150, 232},
                       {200, 236},
                       {250, 232},
                       {268, 190},
                       {272, 268},
                       {238, 328},
                       {200, 352},
                       {162, 328},
                       {128, 268}}),
                Fade(look.hair, look.hairShadow, 220, 350));
    for (const float strand : {156.0f, 178.0f}) {
        FillBoth(canvas, Stroke({{strand, 262}, {strand + 8, 296}, {strand + 18, 326}}, 2, 1), Flat(look.hairShadow));
    }
    canvas.Fill(Oval({200, 254}, 15, mood == Mood::Surprised ? 9.0f : 4.5f), Ink::Hex(0xA8505A));
    FillBoth(canvas, Curve({{200, 234}, {172, 236}, {148, 254}, {176, 252}, {200, 246}}),
             Fade(Ink::Hex(0xFFFFFF), look.hairShadow, 232, 262));
    FillBoth(canvas, Stroke({{146, 168}, {166, 160}, {186, 168}}, 7, 8), Flat(look.hair));
    PaintCap(canvas);
    return canvas.Finish();
}
