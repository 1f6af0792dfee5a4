#include "windowcontrol/WaitIcon.h"

#include <tuple>

#include "app/FrameTimer.h"
#include "app/Log.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Scene.h"
#include "tasksystem/TaskUtility.h"
#include "window/GameWindow.h"
#include "windowcontrol/AdvWindow.h"

namespace {

/// What makes two images the same animation, wherever they belong.
auto GetLook(const SWaitIconImage& image) {
    return std::tuple(image.image, image.source.x, image.source.y, image.size.cx, image.size.cy, image.cellCount,
                      image.step.x, image.step.y);
}

class CTWork_WaitIcon : public ITaskWork {
public:
    void SetImage(const SWaitIconImage& image, std::shared_ptr<const CVTexture> texture) {
        if (GetLook(image) != GetLook(m_image) || texture != m_texture) {
            m_time = 0;
            m_cell = 0;
        }
        m_image = image;
        m_texture = std::move(texture);
    }
    void SetPosition(POINT position) { m_position = position; }

    /// One cell a frame at most; what is left of a long frame counts for the next ones.
    STaskResult Step(CTaskInfo& task) {
        if (!task.Has(TaskFlag::Visible) || m_image.cellCount <= 0) {
            return TaskResult_Yield;
        }
        const auto interval = static_cast<std::uint32_t>(m_image.interval);
        m_time += TheFrameTimer.GetElapsed();
        if (m_time >= interval) {
            m_time -= interval;
            m_cell = (m_cell + 1) % m_image.cellCount;
        }
        return TaskResult_Yield;
    }

    STaskResult Draw(CTaskInfo& /*task*/) {
        if (m_image.cellCount <= 0) {
            return TaskResult_Yield;
        }
        if (const CScene scene; scene) {
            const POINT source{m_image.source.x + m_cell * m_image.step.x, m_image.source.y + m_cell * m_image.step.y};
            MayFail(LogHr(GsDrawTexture(TheGraphics, {}, m_position.x, m_position.y, m_texture.get(),
                                        RectAt(source, m_image.size))));
        }
        return TaskResult_Yield;
    }

private:
    SWaitIconImage m_image;
    std::shared_ptr<const CVTexture> m_texture;  ///< The window's; it may get another skin meanwhile.
    POINT m_position;
    std::uint32_t m_time = 0;
    std::int32_t m_cell = 0;
};

/// The point between two ends that lies at their beginning, in the middle, or at the end.
bool PickPoint(std::int32_t start, std::int32_t end, std::int32_t which, std::int32_t& point) {
    if (which < 0 || which > 2) {
        return false;
    }
    point = start + (end - start) * which / 2;
    return true;
}

}  // namespace

HRESULT WaitIconCreate(TaskSlot& slot, CTaskInfo* parent, std::uint32_t movePriority, std::uint32_t drawPriority) {
    CTaskInfo* const task = TaskCreate(&slot);
    const bool hasWork = TaskAttachWork<CTWork_WaitIcon>(task);
    task->SetStep(WorkProc<&CTWork_WaitIcon::Step>);
    task->SetDrawProc(WorkProc<&CTWork_WaitIcon::Draw>);
    task->SetMovePriority(movePriority);
    task->SetDrawPriority(drawPriority);
    return TaskStart(parent, task, hasWork ? S_OK : E_FAIL);
}

HRESULT WaitIconSetImage(CTaskInfo* icon, const SWaitIconImage& image, std::shared_ptr<const CVTexture> texture,
                         POINT position) {
    CTWork_WaitIcon* work = nullptr;
    TRY(LogHr(GetWork(icon, work)));
    if (!texture) {
        return LogFail(E_INVALIDARG);
    }
    work->SetImage(image, std::move(texture));
    work->SetPosition(position);
    return S_OK;
}

HRESULT WaitIconSetPosition(CTaskInfo* icon, POINT position) {
    CTWork_WaitIcon* work = nullptr;
    TRY(LogHr(GetWork(icon, work)));
    work->SetPosition(position);
    return S_OK;
}

HRESULT WaitIconFindPosition(const SWaitIconImage& image, CTaskInfo* window, POINT& position) {
    enum : std::int32_t { Screen = 0, Window = 1, TextEnd = 2 };
    std::int32_t across = image.placement >> 8 & 0xF;
    const std::int32_t down = image.placement >> 4 & 0xF;
    RECT area = GameWindow::ClientRect;
    switch (window ? image.placement & 0xF : Screen) {
        case Screen:
            break;
        case Window: {
            POINT corner;
            SIZE size;
            TRY(AdvWindowGetPlacement(window, corner, size));
            area = RectAt(corner, size);
            break;
        }
        case TextEnd:
            TRY(AdvWindowGetTextBounds(window, area));
            across = 2;
            break;
        default:
            return LogFail(E_FAIL);
    }
    POINT point;
    if (!PickPoint(area.left, area.right, across, point.x) || !PickPoint(area.top, area.bottom, down, point.y)) {
        return LogFail(E_INVALIDARG);
    }
    position = {SkinResolveAlign(point.x, point.x - image.size.cx, image.left),
                SkinResolveAlign(point.y, point.y - image.size.cy, image.top)};
    return S_OK;
}
