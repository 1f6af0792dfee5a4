// The backlog's frame and pieces, each where the program's tables look for it.
#include <cmath>
#include <numbers>

#include "BackLogArt.h"
#include "Pictures.h"

namespace {

constexpr Ink Gold = Ink::Hex(0xE8C07A);
constexpr Ink PaleGold = Ink::Hex(0xFFF1C8);
constexpr Ink Night = Ink::Hex(0x2B3670);

Spot ToSpot(POINT point) {
    return {static_cast<float>(point.x), static_cast<float>(point.y)};
}

void PaintFrame(Canvas& canvas) {
    canvas.Fill(Box(0, 0, 800, 44), Fade(Ink::Hex(0x1D2550), Ink::Hex(0x1D2550, 0), 0, 44));
    canvas.Fill(Stroke({{24, 40}, {400, 40}, {776, 40}}, 1.5f, 1.5f), Gold);
    canvas.Write(u"對話記錄", {110, 21}, 24, PaleGold);
}

/// A bell-shaped speaker with waves; how many of them are lit changes while it speaks.
void PaintVoice(Canvas& canvas, Spot corner, Ink ink, int waves) {
    const Spot middle{corner.x + 11, corner.y + 16};
    canvas.Fill({{middle.x - 7, middle.y - 4},
                 {middle.x - 2, middle.y - 4},
                 {middle.x + 4, middle.y - 9},
                 {middle.x + 4, middle.y + 9},
                 {middle.x - 2, middle.y + 4},
                 {middle.x - 7, middle.y + 4}},
                ink);
    for (int wave = 0; wave < waves; ++wave) {
        const float radius = 5 + 4 * static_cast<float>(wave);
        std::vector<Spot> arc;
        for (int step = -2; step <= 2; ++step) {
            const float angle = static_cast<float>(step) * std::numbers::pi_v<float> / 8;
            arc.push_back({middle.x + 3 + radius * std::cos(angle), middle.y + radius * std::sin(angle)});
        }
        canvas.Fill(Stroke(arc, 2, 2), ink);
    }
}

void PaintReturn(Canvas& canvas, POINT place, Ink top, Ink bottom) {
    const Spot corner = ToSpot(place);
    const auto width = static_cast<float>(BackLogArt::ReturnSize.cx);
    const auto height = static_cast<float>(BackLogArt::ReturnSize.cy);
    canvas.Fill(RoundBox(corner.x + 0.5f, corner.y + 0.5f, corner.x + width - 0.5f, corner.y + height - 0.5f, 5), Gold);
    canvas.Fill(RoundBox(corner.x + 2, corner.y + 2, corner.x + width - 2, corner.y + height - 2, 4),
                Fade(top, bottom, corner.y, corner.y + height));
    canvas.Write(u"返", {corner.x + width / 2, corner.y + 18}, 15, PaleGold);
    canvas.Write(u"回", {corner.x + width / 2, corner.y + 36}, 15, PaleGold);
}

/// Arrows point both ways: the same piece stands at both ends.
void PaintBarPiece(Canvas& canvas, POINT place, Ink ink, bool isThumb) {
    const Spot corner = ToSpot(place);
    canvas.Fill(RoundBox(corner.x + 1, corner.y + 0.5f, corner.x + 19, corner.y + 9.5f, 4), ink);
    if (!isThumb) {
        canvas.Fill({{corner.x + 10, corner.y + 1.5f},
                     {corner.x + 14, corner.y + 5},
                     {corner.x + 10, corner.y + 8.5f},
                     {corner.x + 6, corner.y + 5}},
                    Ink::Hex(0x1D2550));
    }
}

}  // namespace

Picture PaintBackLog() {
    using namespace BackLogArt;
    Canvas canvas(872, 608);
    PaintFrame(canvas);
    const auto line = static_cast<float>(Separator.top);
    canvas.Fill(Box(60, line, 700, line + 1), Ink::Hex(0xE8C07A, 0.45f));
    PaintVoice(canvas, ToSpot(Voice), PaleGold, 2);
    PaintVoice(canvas, ToSpot(VoiceOff), Ink::Hex(0x7D819C), 0);
    for (int frame = 0; frame < VoiceFrames; ++frame) {
        PaintVoice(canvas, {static_cast<float>(VoicePlaying.x), static_cast<float>(VoicePlaying.y + frame * VoiceSize)},
                   Ink::Hex(0xFFB45C), frame);
    }
    PaintReturn(canvas, Return, Ink::Hex(0x4A5794), Night);
    PaintReturn(canvas, ReturnPressed, Ink::Hex(0xF0A862), Ink::Hex(0xB4586A));
    canvas.Fill(RoundBox(static_cast<float>(ReturnGlow.x) + 1, static_cast<float>(ReturnGlow.y) + 1,
                         static_cast<float>(ReturnGlow.x) + 21, static_cast<float>(ReturnGlow.y) + 52, 5),
                Ink::Hex(0x6A5A30, 0.7f));
    PaintBarPiece(canvas, Arrow, Gold, false);
    PaintBarPiece(canvas, ArrowLit, PaleGold, false);
    PaintBarPiece(canvas, Thumb, Gold, true);
    PaintBarPiece(canvas, ThumbLit, PaleGold, true);
    return canvas.Finish();
}
