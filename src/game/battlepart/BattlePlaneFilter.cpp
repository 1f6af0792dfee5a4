#include "BattlePlaneFilter.h"

#include <algorithm>
#include <array>

#include "app/FrameTimer.h"
#include "app/Log.h"
#include "battlecommon/BattleDraw.h"

namespace {

constexpr std::int32_t Width = 800, Height = 600;
constexpr std::int16_t Opaque = 255;
constexpr std::int32_t Cell = 40, Columns = Width / Cell, Rows = Height / Cell;
constexpr std::int32_t Bands = Columns + Rows - 1, BandDelay = 32;
constexpr std::int16_t LastBand = 1312;  // when the front has passed the last band
constexpr std::int32_t Bars = 25, BarHeight = 12, BarDelay = 66;

constexpr RECT SoftEdge{1, 1, 255, 255};  // the outermost texels would mix with those of the other side
constexpr std::int32_t Overlap = 5;       // so that nothing shines through between a wipe and its edge

std::int16_t AlphaOf(std::uint32_t argb) {
    return static_cast<std::int16_t>(argb >> 24);
}

}  // namespace

class CWork_BattlePlaneFilter final : public CWork_Battle {
public:
    void Fade(CTaskInfo& task, std::uint32_t milliseconds, PlaneState newTarget, std::uint32_t argb);
    void FadeGrid(CTaskInfo& task, std::uint32_t milliseconds, PlaneState newTarget, std::uint32_t argb);
    /// Sideways, from `way.x` to `way.y`.
    void Move(CTaskInfo& task, std::uint32_t milliseconds, PlaneState newTarget, std::uint32_t argb, TaskProc draw,
              POINT way);
    void Finish();

    STaskResult DrawWipeLeft(CTaskInfo& task);
    STaskResult DrawWipeRight(CTaskInfo& task);
    STaskResult DrawBars(CTaskInfo& task);

    PlaneState target = PlaneState::Clear;
    bool isIdle = true;

private:
    void Begin(CTaskInfo& task, TaskProc draw);
    STaskResult StepAnimate(CTaskInfo& task);
    STaskResult DrawCovered(CTaskInfo& task);
    STaskResult DrawFade(CTaskInfo& task);
    STaskResult DrawGrid(CTaskInfo& task);

    template <typename Draw>
    static STaskResult DrawIn(Draw draw);
    HRESULT DrawArea(std::int32_t x, std::int32_t y, std::int32_t width, std::int32_t height, std::int32_t alpha) const;
    HRESULT DrawEdge(BattleImage image, std::int32_t x) const;
    std::uint8_t GetCurrentAlpha() const;

    std::uint32_t m_color = OpaqueBlack;
    std::int16_t m_startAlpha = 0, m_endAlpha = 0;
    CFixedLerp m_main;
    CFixedLerp m_offset;
};

void CWork_BattlePlaneFilter::Begin(CTaskInfo& task, TaskProc draw) {
    isIdle = false;
    task.SetStep(WorkProc<&CWork_BattlePlaneFilter::StepAnimate>);
    task.SetDrawProc(draw);
}

std::uint8_t CWork_BattlePlaneFilter::GetCurrentAlpha() const {
    return static_cast<std::uint8_t>(isIdle ? (target == PlaneState::Covered ? m_endAlpha : 0) : m_main.Value());
}

void CWork_BattlePlaneFilter::Fade(CTaskInfo& task, std::uint32_t milliseconds, PlaneState newTarget,
                                   std::uint32_t argb) {
    const std::int16_t from = newTarget == target ? GetCurrentAlpha() : std::int16_t{0};
    target = newTarget;
    m_color = argb;
    const bool covers = target == PlaneState::Covered;
    m_startAlpha = covers ? from : AlphaOf(argb);
    m_endAlpha = covers ? AlphaOf(argb) : from;
    m_main.Set(static_cast<std::int32_t>(milliseconds), m_startAlpha, m_endAlpha);
    m_offset = {};
    Begin(task, WorkProc<&CWork_BattlePlaneFilter::DrawFade>);
}

void CWork_BattlePlaneFilter::FadeGrid(CTaskInfo& task, std::uint32_t milliseconds, PlaneState newTarget,
                                       std::uint32_t argb) {
    const bool covers = newTarget == PlaneState::Covered;
    m_color = argb;
    m_startAlpha = covers ? std::int16_t{0} : AlphaOf(argb);
    m_endAlpha = covers ? AlphaOf(argb) : std::int16_t{0};
    if (newTarget == target) {
        return;
    }
    target = newTarget;
    m_main.Set(static_cast<std::int32_t>(milliseconds), 0, LastBand);
    m_offset = {};
    Begin(task, WorkProc<&CWork_BattlePlaneFilter::DrawGrid>);
}

void CWork_BattlePlaneFilter::Move(CTaskInfo& task, std::uint32_t milliseconds, PlaneState newTarget,
                                   std::uint32_t argb, TaskProc draw, POINT way) {
    target = newTarget;
    m_color = argb;
    m_startAlpha = target == PlaneState::Covered ? std::int16_t{0} : Opaque;
    m_endAlpha = static_cast<std::int16_t>(Opaque - m_startAlpha);
    const auto time = static_cast<std::int32_t>(milliseconds);
    m_main.Set(time, m_startAlpha, m_endAlpha);
    m_offset.Set(time, static_cast<std::int16_t>(way.x), static_cast<std::int16_t>(way.y));
    Begin(task, draw);
}

void CWork_BattlePlaneFilter::Finish() {
    constexpr std::int32_t forever = 1'000'000'000;
    m_main.Update(forever);
    m_offset.Update(forever);
}

STaskResult CWork_BattlePlaneFilter::StepAnimate(CTaskInfo& task) {
    const std::uint32_t elapsed = TheFrameTimer.GetElapsed();
    m_offset.Update(static_cast<std::int32_t>(elapsed));
    if (!m_main.Update(static_cast<std::int32_t>(elapsed))) {
        isIdle = true;
        const bool covers = target == PlaneState::Covered;
        task.SetDrawProc(covers ? WorkProc<&CWork_BattlePlaneFilter::DrawCovered> : TaskIdleProc);
        task.SetStep(TaskIdleProc);
    }
    return TaskResult_Yield;
}

template <typename Draw>
STaskResult CWork_BattlePlaneFilter::DrawIn(Draw draw) {
    HRESULT hr = S_OK;
    if (const CBattleScene scene; scene) {
        hr = LogHr(draw());
    }
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

HRESULT CWork_BattlePlaneFilter::DrawArea(std::int32_t x, std::int32_t y, std::int32_t width, std::int32_t height,
                                          std::int32_t alpha) const {
    const SBattleSprite area[] = {
        {x, y, width, height, {0, 0, width, height}, m_color, static_cast<std::uint8_t>(alpha)}};
    return BattleDrawSprites(nullptr, area);
}

HRESULT CWork_BattlePlaneFilter::DrawEdge(BattleImage image, std::int32_t x) const {
    const CTexture* const picture = BattleGetImage(image);
    const SBattleSprite edge[] = {{x, 0, Width, Height, SoftEdge, m_color}};
    return picture ? BattleDrawSprites(picture, edge) : S_OK;
}

STaskResult CWork_BattlePlaneFilter::DrawCovered(CTaskInfo& /*task*/) {
    return DrawIn([this] { return DrawArea(0, 0, Width, Height, m_endAlpha); });
}

STaskResult CWork_BattlePlaneFilter::DrawFade(CTaskInfo& /*task*/) {
    return DrawIn([this] { return DrawArea(0, 0, Width, Height, m_main.Value() & Opaque); });
}

/// Cells grow or shrink, from the top left corner on.
STaskResult CWork_BattlePlaneFilter::DrawGrid(CTaskInfo& /*task*/) {
    const bool covers = target == PlaneState::Covered;
    const auto alpha = static_cast<float>(covers ? m_endAlpha : m_startAlpha);
    std::array<float, Bands> sizes{};
    for (std::int32_t band = 0; band < Bands; ++band) {
        const std::int32_t passed = std::clamp(m_main.Value() - BandDelay * band, 0, std::int32_t{Opaque});
        const float part = static_cast<float>(passed) / Opaque;
        sizes.at(static_cast<std::size_t>(band)) = covers ? part : 1 - part;
    }
    return DrawIn([&] {
        for (std::int32_t cell = 0; cell < Columns * Rows; ++cell) {
            const std::int32_t column = cell % Columns, row = cell / Columns;
            const float size = sizes.at(static_cast<std::size_t>(column + row));
            const auto edge = static_cast<std::int32_t>(Cell * size + 0.5f);
            if (edge > 0) {
                const std::int32_t margin = (Cell - edge) / 2;
                TRY(DrawArea(column * Cell + margin, row * Cell + margin, edge, edge,
                             static_cast<std::int32_t>(alpha * size)));
            }
        }
        return S_OK;
    });
}

STaskResult CWork_BattlePlaneFilter::DrawWipeLeft(CTaskInfo& /*task*/) {
    const std::int32_t x = m_offset.Value();
    return DrawIn([this, x] {
        const bool covers = target == PlaneState::Covered;
        TRY(DrawArea(covers ? x : x - Overlap, 0, Width + Overlap, Height, Opaque));
        return covers ? DrawEdge(BattleImage::BlackOut, x + Width) : DrawEdge(BattleImage::BlackOutRight, x - Width);
    });
}

STaskResult CWork_BattlePlaneFilter::DrawWipeRight(CTaskInfo& /*task*/) {
    const std::int32_t x = m_offset.Value();
    return DrawIn([this, x] {
        const bool covers = target == PlaneState::Covered;
        TRY(DrawArea(covers ? x - Overlap : x, 0, Width + Overlap, Height, Opaque));
        return covers ? DrawEdge(BattleImage::BlackOutRight, x - Width) : DrawEdge(BattleImage::BlackOut, x + Width);
    });
}

/// Bars come from both sides, or leave to them; the middle ones go first.
STaskResult CWork_BattlePlaneFilter::DrawBars(CTaskInfo& /*task*/) {
    return DrawIn([this] {
        const bool covers = target == PlaneState::Covered;
        for (std::int32_t row = 0; row < Bars; ++row) {
            const std::int32_t lead = BarDelay * std::min(row, Bars - 1 - row);
            const std::int32_t place = m_offset.Value() + lead;
            const std::int32_t x = covers ? std::min(place, 0) : std::max(place, 0);
            TRY(DrawArea(-x, 2 * BarHeight * row, Width, BarHeight, Opaque));
            TRY(DrawArea(x, 2 * BarHeight * row + BarHeight, Width, BarHeight, Opaque));
        }
        return S_OK;
    });
}

namespace {

CWork_BattlePlaneFilter* FindPlane(BattleSlot plane) {
    return FindWork<CWork_BattlePlaneFilter>(BattleGetTaskSlot(plane));
}

template <typename Action>
HRESULT WithPlane(BattleSlot plane, Action action) {
    CWork_BattlePlaneFilter* const work = FindPlane(plane);
    if (!work) {
        return LogFail(E_FAIL);
    }
    action(*work, *BattleGetTaskSlot(plane));
    return S_OK;
}

HRESULT MovePlane(BattleSlot plane, std::uint32_t milliseconds, PlaneState target, std::uint32_t argb, TaskProc draw,
                  POINT way) {
    return WithPlane(plane, [&](CWork_BattlePlaneFilter& work, CTaskInfo& task) {
        work.Move(task, milliseconds, target, argb, draw, way);
    });
}

constexpr std::int32_t Way = 2 * Width;

}  // namespace

HRESULT TMake_BattlePlaneFilter(CTaskInfo& parent, BattleSlot plane) {
    if (BattleTaskCreate<CWork_BattlePlaneFilter>(plane)) {
        CTaskInfo* const task = BattleGetTaskSlot(plane);
        task->Show();
        TaskAttach(&parent, task);
    }
    return S_OK;
}

HRESULT TCtrlChild_BattlePlaneFilter_Fade(BattleSlot plane, std::uint32_t milliseconds, PlaneState target,
                                          std::uint32_t argb) {
    return WithPlane(
        plane, [&](CWork_BattlePlaneFilter& work, CTaskInfo& task) { work.Fade(task, milliseconds, target, argb); });
}

HRESULT TCtrlChild_BattlePlaneFilter_FadeTo(BattleSlot plane, std::uint32_t milliseconds, PlaneState target,
                                            std::uint32_t argb) {
    return WithPlane(plane, [&](CWork_BattlePlaneFilter& work, CTaskInfo& task) {
        work.FadeGrid(task, milliseconds, target, argb);
    });
}

HRESULT TCtrlChild_BattlePlaneFilter_Set(BattleSlot plane, PlaneState target, std::uint32_t argb) {
    return FindPlane(plane) ? TCtrlChild_BattlePlaneFilter_Fade(plane, 0, target, argb) : S_OK;
}

void TCtrlChild_BattlePlaneFilter_Finish(BattleSlot plane) {
    if (CWork_BattlePlaneFilter* const work = FindPlane(plane)) {
        work->Finish();
    }
}

HRESULT TCtrlChild_BattlePlaneFilter_WipeLeft(BattleSlot plane, std::uint32_t milliseconds, PlaneState target) {
    return MovePlane(plane, milliseconds, target, OpaqueBlack, WorkProc<&CWork_BattlePlaneFilter::DrawWipeLeft>,
                     target == PlaneState::Clear ? POINT{0, Way} : POINT{-Way, 0});
}

HRESULT TCtrlChild_BattlePlaneFilter_WipeRight(BattleSlot plane, std::uint32_t milliseconds, PlaneState target) {
    return MovePlane(plane, milliseconds, target, OpaqueBlack, WorkProc<&CWork_BattlePlaneFilter::DrawWipeRight>,
                     target == PlaneState::Clear ? POINT{0, -Way} : POINT{Way, 0});
}

HRESULT TCtrlChild_BattlePlaneFilter_SlideBars(BattleSlot plane, std::uint32_t milliseconds, PlaneState target,
                                               std::uint32_t argb) {
    const std::int32_t end = target == PlaneState::Clear ? Width : 0;
    return MovePlane(plane, milliseconds, target, argb, WorkProc<&CWork_BattlePlaneFilter::DrawBars>, {end - Way, end});
}

PlaneState TCtrlChild_BattlePlaneFilter_GetState(BattleSlot plane) {
    const CWork_BattlePlaneFilter* const work = FindPlane(plane);
    return work ? work->target : PlaneState::Covered;
}

bool TCtrlChild_BattlePlaneFilter_IsIdle(BattleSlot plane) {
    const CWork_BattlePlaneFilter* const work = FindPlane(plane);
    return work && work->isIdle;
}

void TCtrlChild_BattlePlaneFilter_End(BattleSlot plane) {
    BattleTaskEnd(BattleGetTaskSlot(plane));
}

bool BattleAreFadesDone() {
    constexpr std::array planes{BattleSlot::PlaneFront, BattleSlot::PlaneBehind, BattleSlot::PlaneMiddle};
    if (BattleIsSkipPressed(false)) {
        std::ranges::for_each(planes, TCtrlChild_BattlePlaneFilter_Finish);
    }
    return std::ranges::all_of(planes, TCtrlChild_BattlePlaneFilter_IsIdle);
}

STaskResult BattleWaitFadeStep(CTaskInfo& task) {
    if (BattleAreFadesDone()) {
        task.SetStep(nullptr);
    }
    return TaskResult_Yield;
}
