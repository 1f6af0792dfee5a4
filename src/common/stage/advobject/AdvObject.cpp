#include "advobject/AdvObject.h"

#include <algorithm>

#include "advobject/AdvObjectManager.h"
#include "advobject/AdvObjectPictureLoad.h"
#include "app/FrameTimer.h"
#include "app/Log.h"
#include "scenariocontrol/WrappedMath.h"
#include "tasksystem/TaskPriorities.h"
#include "tasksystem/TaskUtility.h"
#include "text/Format.h"

namespace AdvObject {

namespace {

constexpr std::uint32_t BlendModes = 21;

void Insert(std::vector<CModule*>& modules, CModule& module, std::uint32_t CModule::*order) {
    const auto place =
        std::ranges::upper_bound(modules, module.*order, {}, [order](const CModule* other) { return other->*order; });
    modules.insert(place, &module);
}

std::uint32_t NextTurn() {
    static std::uint32_t turn = 0;
    return ++turn;
}

}  // namespace

CObject::CObject(CManager& manager, std::uint32_t id, std::u16string_view name)
    : m_manager(manager), m_name(name), m_turn(NextTurn()) {
    m_param.id = id;
}

CObject::~CObject() {
    if (m_task) {
        m_task->SetReleaseCallback(TaskReleaseWorkProc);
        TaskKill(m_task);
    }
    FreeCell();
}

HRESULT CObject::Register() {
    const std::u16string name = Format(u"AdvObject-%u[\"%s\"]", m_param.id, m_name);
    const std::uint32_t priority = (m_param.order & OrderMask) + AdvObjectLayerOrder(m_param.flags);
    if (m_task) {
        m_task->SetName(name);
        m_turn = NextTurn();
        return TaskSetDrawPriority(m_task, priority) ? S_OK : LogFail(E_FAIL);
    }
    m_task = TaskCreate(nullptr, name);
    if (!m_task) {
        return LogFail(E_FAIL);
    }
    m_task->LendWork(*this);
    m_task->SetReleaseCallback(Release);
    m_task->SetStep(WorkProc<&CObject::Step>);
    m_task->SetDrawProc(WorkProc<&CObject::DrawStep>);
    m_task->SetMovePriority(MovePriority::Screen);
    m_task->SetDrawPriority(priority);
    if (!TaskAttach(nullptr, m_task)) {
        return LogFail(E_FAIL);
    }
    TaskSetVisible(m_task, IsVisible());
    return S_OK;
}

STaskResult CObject::Release(CTaskInfo& task) {
    CObject* object = nullptr;
    if (const HRESULT hr = ::GetWork(&task, object); Failed(hr)) {
        return TaskFail(hr);
    }
    task.ClearWork();
    object->m_task = nullptr;
    object->m_manager.DeleteObject(object->GetId());
    return TaskResult_Yield;
}

void CObject::DeactivateTask() {
    TaskDeactivate(m_task);
}

// Place and look.

void CObject::SetAnchor(std::uint32_t flags) {
    m_param.flags = (m_param.flags & ~AdvObjectAnchorMask) | (flags & AdvObjectAnchorMask);
}

bool CObject::SetSize(SIZE size) {
    if (size.cx < 0 || size.cy < 0) {
        LogFail(E_INVALIDARG);
        return false;
    }
    m_param.size = size;
    return true;
}

POINT CObject::GetOrigin() const {
    POINT origin;
    switch (m_param.flags & AdvObjectOriginX) {
        case AdvObjectCentre:
            origin.x = m_param.size.cx / 2;
            break;
        case AdvObjectRight:
            origin.x = m_param.size.cx;
            break;
        case AdvObjectOriginX:
            origin.x = m_param.originPoint.x;
            break;
        default:
            break;
    }
    switch (m_param.flags & AdvObjectOriginY) {
        case AdvObjectMiddle:
            origin.y = m_param.size.cy / 2;
            break;
        case AdvObjectBottom:
            origin.y = m_param.size.cy;
            break;
        case AdvObjectOriginY:
            origin.y = m_param.originPoint.y;
            break;
        default:
            break;
    }
    return {WrapAdd(origin.x, m_param.offset.x), WrapAdd(origin.y, m_param.offset.y)};
}

void CObject::SetOpacity(std::int32_t opacity) {
    m_param.opacity = std::clamp<std::int16_t>(static_cast<std::int16_t>(opacity), 0, 255);
}

bool CObject::SetBlendMode(std::uint32_t blend) {
    if (blend >= BlendModes) {
        LogFail(E_INVALIDARG);
        return false;
    }
    m_param.blend = static_cast<std::uint8_t>(blend);
    return true;
}

void CObject::SetVisible(bool visible) {
    m_param.flags = visible ? m_param.flags | AdvObjectVisible : m_param.flags & ~AdvObjectVisible;
    TaskSetVisible(m_task, visible);
}

void CObject::SetEdgeTrim(bool columns, bool rows) {
    m_param.flags &= ~(AdvObjectTrimX | AdvObjectTrimY);
    m_param.flags |= columns ? AdvObjectTrimX : 0u;
    m_param.flags |= rows ? AdvObjectTrimY : 0u;
}

// Modules.

CModule* CObject::AddModule(std::uint32_t id, std::unique_ptr<CModule> module) {
    if (!module || FindModule(id)) {
        LogFail(E_INVALIDARG);
        return nullptr;
    }
    CModule& added = *(m_modules[id] = std::move(module));
    added.m_id = id;
    added.m_owner = this;
    Insert(m_applyOrder, added, &CModule::applyOrder);
    Insert(m_updateOrder, added, &CModule::updateOrder);
    m_changed |= added.PaintsPicture();
    return &added;
}

CModule* CObject::FindModule(std::uint32_t id) const {
    const auto found = m_modules.find(id);
    return found != m_modules.end() ? found->second.get() : nullptr;
}

std::unique_ptr<CModule> CObject::DetachModule(std::uint32_t id) {
    CModule* const module = FindModule(id);
    if (!module) {
        return nullptr;
    }
    m_changed |= module->PaintsPicture();
    std::erase(m_applyOrder, module);
    std::erase(m_updateOrder, module);
    module->m_owner = nullptr;
    return std::move(m_modules.extract(id).mapped());
}

void CObject::RemoveModule(std::uint32_t id) {
    if (CModule* const module = FindModule(id)) {
        module->Finish();
        DetachModule(id);
    }
}

void CObject::DeleteModules() {
    while (!m_modules.empty()) {
        RemoveModule(m_modules.begin()->first);
    }
}

HRESULT CObject::ApplyFirstModule(const CSTexture& page, const RECT& cell) {
    m_changed = false;
    return m_applyOrder.empty() ? S_OK : m_applyOrder.front()->ApplyDraw(page, cell);
}

// Life.

/// Scripts may ask for pictures that can't be loaded: the object stays as it is.
STaskResult CObject::Step(CTaskInfo& /*task*/) {
    const std::int32_t wanted = m_param.imageId;
    if (const HRESULT hr = Update(TheFrameTimer.GetElapsed()); Failed(hr)) {
        DebugErrorBox(Here(), DataFault::Error, m_name, u"picture %d can't be shown: hr%08x", wanted % BankSize + 1,
                      hr);
    }
    return TaskResult_Yield;
}

HRESULT CObject::Update(std::uint32_t elapsed) {
    TRY(LogHr(LoadImage()));
    TRY(LogHr(WaitImageLoad(false)));
    m_motion = {};
    return UpdateModules(elapsed);
}

HRESULT CObject::UpdateModules(std::uint32_t elapsed) {
    const std::vector<CModule*> modules = m_updateOrder;
    for (CModule* const module : modules) {
        if (!module->Update(elapsed)) {
            return LogFail(E_FAIL);
        }
        if (module->IsDone()) {
            RemoveModule(module->GetId());
        }
    }
    return S_OK;
}

void CObject::Restart() {
    SetVisible(IsVisible());
    m_mustLoad = true;
    m_restoring = true;
    const HRESULT hr = LoadImage();
    MayFail(LogHr(Succeeded(hr) ? WaitImageLoad(true) : hr));
    m_restoring = false;
    for (auto next = m_modules.begin(); next != m_modules.end();) {
        const auto& [id, module] = *next++;
        if (Failed(module->Restart())) {
            LogPrint(Here(), LogType::Error, u"%s : %s", m_name, module->Describe());
            DetachModule(id);
        }
    }
}

}  // namespace AdvObject
