#include "FieldMapDate.h"

#include <algorithm>
#include <array>

#include "FieldMapArt.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"
#include "text/Format.h"

namespace {

namespace Art = FieldMapArt;

struct SPart {
    POINT at;
    const SGsImageCell* image = nullptr;
};

/// How a mode of the date looks and reads.
struct SDateMode {
    std::u16string_view title = u"%s";
    std::array<std::u16string_view, 2> periodNames{};
    std::array<SPart, 3> parts{};
    const SGsImageCell* periods = nullptr;  ///< Null for a mode without a panel.
    const SGsFrameSlices* gauge = nullptr;
};

constexpr SPart Plate{{0, 0}, &Art::DatePlate}, Remaining{{-14, -12}, &Art::RemainingWord};
constexpr POINT DayWord{89, 30};
constexpr SDateMode Modes[] = {
    {},
    {u"%s 第%u天 %s", {u"白天", u"夜晚"}, {Plate, {DayWord, &Art::DayWord}}, Art::DayAndEvening, &Art::GaugeFrame},
    {u"%s 剩餘%u宇宙日 %s",
     {u"午前", u"午後"},
     {Plate, {DayWord, &Art::SpaceDayWord}, Remaining},
     Art::Halves,
     &Art::SpaceGaugeFrame},
    {u"%s 剩餘%u日 %s",
     {u"白天", u"夜晚"},
     {Plate, {DayWord, &Art::RemainingDayWord}, Remaining},
     Art::DayAndEvening,
     nullptr}};

const SDateMode& GetMode(const CFieldMapSaveData& record) {
    const auto mode = static_cast<std::uint32_t>(record.dateMode);
    return Modes[mode < std::size(Modes) ? mode : 0];
}

void Draw(CGsSprite& sprites, POINT at, const SGsImageCell& image) {
    MayFail(sprites.AddSimple(at.x, at.y, GsRectFromPosSize(image)));
}

HRESULT Begin(CGsSprite& sprites, const CVTexture& atlas) {
    sprites.SetTexture(&atlas);
    return sprites.SetBlend(GsBlendNormal);
}

}  // namespace

std::u16string FieldMapFormatSaveTitle(const CFieldMapSaveData& record) {
    const SDateMode& mode = GetMode(record);
    const auto period = static_cast<std::uint32_t>(record.period);
    const std::u16string_view name = period < mode.periodNames.size() ? mode.periodNames[period] : u"";
    return Format(mode.title, record.title, record.day, name);
}

HRESULT FieldMapDrawDate(CGsSprite& sprites, const CVTexture& atlas, const CFieldMapSaveData& record) {
    constexpr POINT Corner{15, 15}, Day{105, 31}, Period{181, 43};
    const SDateMode& mode = GetMode(record);
    if (!mode.periods) {
        return S_OK;
    }
    TRY(Begin(sprites, atlas));
    for (const SPart& part : mode.parts) {
        if (part.image) {
            Draw(sprites, {Corner.x + part.at.x, Corner.y + part.at.y}, *part.image);
        }
    }
    TRY(GsSpriteDrawNumber(sprites, Day.x, Day.y, White, 255, Art::DayDigits, GsNumberLeft, record.day));
    Draw(sprites, Period, mode.periods[record.period == 0 ? 0 : 1]);
    return sprites.FlushTo(TheGraphics);
}

HRESULT FieldMapDrawGauge(CGsSprite& sprites, const CVTexture& atlas, const CFieldMapSaveData& record,
                          std::int32_t value, std::uint16_t flash) {
    constexpr POINT Frame{260, 5}, Value{640, 15}, Second{575, 43}, SecondValue{608, 45};
    constexpr std::int32_t FrameWidth = 535;
    constexpr RECT Bar{384, 16, 784, 36};
    const SDateMode& mode = GetMode(record);
    if (!mode.gauge) {
        return S_OK;
    }
    // It fills from the right.
    const std::int32_t filled = std::clamp(value, 0, 100) * Bar.Width() / 100, empty = Bar.Width() - filled;
    TRY(Begin(sprites, atlas));
    MayFail(sprites.AddQuad(Bar.left, Bar.top, empty, Bar.Height(), GsRectFromPosSize(Art::GaugeEmpty)));
    MayFail(sprites.AddQuad(Bar.left + empty, Bar.top, filled, Bar.Height(), GsRectFromPosSize(Art::GaugeFilled)));
    TRY(GsSpriteDrawNumber(sprites, Value.x, Value.y, White, 255, Art::GaugeDigits, GsNumberLeft, value));
    GsSpriteDrawHFrame(sprites, Frame.x, Frame.y, FrameWidth, White, 255, *mode.gauge);
    TRY(sprites.FlushTo(TheGraphics));
    if (flash > 0) {
        const auto grey = static_cast<std::uint8_t>(flash / 2);
        TRY(GsFillRect(TheGraphics, Bar, {}, COLORREF::Rgb(grey, grey, grey), 255, GsBlendAdd));
    }
    if (record.secondNumber < 0) {
        return S_OK;
    }
    TRY(Begin(sprites, atlas));
    Draw(sprites, Second, Art::NumberPlate);
    TRY(GsSpriteDrawNumber(sprites, SecondValue.x, SecondValue.y, White, 255, Art::SmallDigits, GsNumberLeft,
                           record.secondNumber));
    return sprites.FlushTo(TheGraphics);
}
