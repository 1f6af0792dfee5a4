#include "advobject/AdvObjectManager.h"

#include <algorithm>

#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "savecontrol/LocalSaveData.h"
#include "savecontrol/StateBlock.h"
#include "tasksystem/TaskUtility.h"

AdvObject::CManager TheObjectManager;

namespace AdvObject {

namespace {

CObject* Find(const CManager::Objects& objects, std::uint32_t id) {
    const auto found = objects.find(id);
    return found != objects.end() ? found->second.get() : nullptr;
}

HRESULT ReadObjects(CManager& manager, ByteReader& in, std::string_view tag, CManager::Objects& objects) {
    std::uint32_t count = ReadStateListHead(in, tag);
    if (!in.Ok()) {
        return LogFail(E_FILE_CORRUPT);
    }
    for (; count > 0; --count) {
        auto object = std::make_unique<CObject>(manager, 0, u"");
        TRY(object->Read(in));
        const std::uint32_t id = object->GetId();
        if (!objects.try_emplace(id, std::move(object)).second) {
            return LogFail(E_FILE_CORRUPT);
        }
    }
    return S_OK;
}

}  // namespace

CObject* CManager::CreateObject(std::uint32_t id, std::uint32_t order, std::uint32_t flags, std::u16string_view name) {
    CObject* object = FindObject(id);
    if (object && !TaskIsActive(object->GetTask())) {
        DeleteObject(id);  // it was to end with this frame
        object = nullptr;
    }
    if (object && (flags & AdvObjectReuse) == 0) {
        LogFail(E_OBJECT_EXISTS);
        return nullptr;
    }
    if (!object) {
        object = (m_objects[id] = std::make_unique<CObject>(*this, id, name)).get();
        object->m_param.flags = flags & AdvObjectNotSaved;
    }
    object->m_param.order = order & OrderMask;
    object->m_param.flags = (object->m_param.flags & ~AdvObjectLayerMask) | (flags & AdvObjectLayerMask);
    if (const HRESULT hr = object->Register(); Failed(hr)) {
        LogHr(hr);
        DeleteObject(id);
        return nullptr;
    }
    object->SetVisible(true);
    return object;
}

CObject* CManager::FindObject(std::uint32_t id) const {
    return Find(m_objects, id);
}

CObject* CManager::FindPresetSet(std::uint32_t id) const {
    return Find(m_presetSets, id);
}

bool CManager::DeleteObject(std::uint32_t id) {
    return m_objects.erase(id) > 0;
}

void CManager::RefreshAll() {
    for (const auto& [id, object] : m_objects) {
        object->Restart();
    }
}

std::vector<CObject*> CManager::GetInTurn() const {
    std::vector<CObject*> objects;
    for (const auto& [id, object] : m_objects) {
        objects.push_back(object.get());
    }
    std::ranges::sort(objects, {}, &CObject::m_turn);
    return objects;
}

CObjectSnapshot CManager::SaveState() const {
    ByteWriter state;
    WriteStateListHead(state, StatePresetsTag, m_presetSets.size());
    for (const auto& [id, set] : m_presetSets) {
        set->Write(state);
    }
    std::vector<CObject*> objects = GetInTurn();
    std::erase_if(objects, [](const CObject* object) { return !object->IsSaved(); });
    WriteStateListHead(state, StateObjectsTag, objects.size());
    for (const CObject* const object : objects) {
        object->Write(state);
    }
    return CObjectSnapshot(state.Take());
}

HRESULT CManager::LoadState(const CObjectSnapshot& snapshot) {
    ByteReader in(snapshot.GetState());
    Objects presetSets;
    Objects objects;
    TRY(ReadObjects(*this, in, StatePresetsTag, presetSets));
    TRY(ReadObjects(*this, in, StateObjectsTag, objects));
    m_presetSets = std::move(presetSets);
    m_objects = std::move(objects);
    for (CObject* const object : GetInTurn()) {
        TRY(LogHr(object->Register()));
    }
    return S_OK;
}

void CManager::DeleteAll() {
    m_objects.clear();
    m_presetSets.clear();
    m_imageBuffer.ReleaseAll();
}

HRESULT InitImageBuffer(std::uint32_t pages) {
    TheObjectManager.DeleteAllObjects();  // their pictures go with the old pages
    TRY(LogHr(TheObjectManager.GetImageBuffer().Init(TheGraphics, pages)));
    TRY(LogHr(TheObjectManager.LoadState(*CurrentGameState().Find(ObjectsSavePart))));
    TheObjectManager.RefreshAll();
    return S_OK;
}

}  // namespace AdvObject
