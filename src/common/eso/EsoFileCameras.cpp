#include "EsoFileCameras.h"

#include <algorithm>

#include "Test3DObject.h"
#include "app/CrtRand.h"
#include "app/Log.h"

void CEsoFileCameras::Clear(CEsoCamera& live) {
    const bool isOurs = m_target && live.GetTarget() == m_target;
    if (isOurs && m_target->hasFileParent) {
        live.Bake();
    }
    if (isOurs) {
        live.SetTarget(nullptr);
    }
    *this = {};
}

CEsoFileCameras::Entry& CEsoFileCameras::EntryOf(std::int32_t number) {
    const auto index = static_cast<std::size_t>(number);
    m_entries.resize(std::max(m_entries.size(), index + 1));
    return m_entries[index];
}

CEsoCamera& CEsoFileCameras::Get(std::int32_t number) {
    return EntryOf(number).view;
}

void CEsoFileCameras::Add(std::int32_t number, std::int32_t weight, const CTest3DObject& object, CEsoCamera& live) {
    Entry& entry = EntryOf(number);
    m_count += entry.object ? 0 : 1;
    entry.object = &object;
    entry.weight = weight;
    if (m_first < 0) {
        m_first = m_selected = number;
        m_target = &object;
        live.SetTarget(&object);
    }
}

bool CEsoFileCameras::Has(const CTest3DObject& object, std::int32_t number) const {
    return number >= 0 && m_entries[static_cast<std::size_t>(number)].object == &object;
}

void CEsoFileCameras::Select(std::int32_t number, CEsoCamera& live) {
    if (number < 0 || static_cast<std::size_t>(number) >= m_entries.size() || number >= m_first + m_count) {
        return;
    }
    const Entry& entry = EntryOf(number);
    if (!entry.object) {
        return;
    }
    m_selected = number;
    m_target = entry.object;
    live.CopyFrom(entry.view);
    live.SetTarget(entry.object);
}

void CEsoFileCameras::Choose(CEsoCamera& live) {
    if (m_first != 1) {
        return;
    }
    std::int32_t chosen = 1;
    if (!m_goesBack) {
        std::int64_t chance = CrtRand() % 100;
        for (std::size_t number = 1; number < m_entries.size(); ++number) {
            chance -= m_entries[number].weight;
            if (chance < 0) {
                chosen = static_cast<std::int32_t>(number);
                break;
            }
        }
    }
    m_goesBack = !m_goesBack;
    Select(chosen, live);
}

std::int32_t EsoReadCameraList(const SEsoLayer& layer, std::array<SEsoStartCamera, EsoCameraLimit>& cameras) {
    std::array<std::int32_t, EsoObjectIds> numbers;
    numbers.fill(-1);
    std::int32_t count = 0;
    for (const SEsoCommand& command : layer.commands) {
        if (command.object < 0) {
            continue;
        }
        std::int32_t& number = numbers[static_cast<std::size_t>(command.object)];
        const auto* const set = std::get_if<SEsoObjectSet>(&command.data);
        if (set && set->type == EsoObjectType::Camera) {
            number = set->camera;
            SEsoStartCamera& camera = cameras[static_cast<std::size_t>(number)];
            count += camera.exists ? 0 : 1;
            camera.exists = true;
        }
        const bool isPath = command.kind == EsoKind::CameraAtPath || command.kind == EsoKind::CameraEyePath;
        if (isPath || command.kind < EsoKind::CameraAt || command.kind > EsoKind::CameraZoom) {
            continue;
        }
        if (number < 0) {
            LogFail(E_INVALIDARG);
            continue;
        }
        constexpr float ScreenHalfWidth = 400, ScreenHalfHeight = 300;
        EsoMoveCamera(cameras[static_cast<std::size_t>(number)].view, command.kind,
                      std::get<SEsoKeys>(command.data).start, ScreenHalfWidth, ScreenHalfHeight);
    }
    return count;
}

void EsoMoveCamera(CEsoCamera& camera, EsoKind kind, const D3DVECTOR& value, float halfWidth, float halfHeight) {
    const D3DVECTOR point{value.x - halfWidth, halfHeight - value.y, value.z};
    switch (kind) {
        case EsoKind::CameraAt:
        case EsoKind::CameraAtPath:
            return camera.SetAt(point);
        case EsoKind::CameraEye:
        case EsoKind::CameraEyePath:
            return camera.SetEye(point);
        case EsoKind::CameraRoll:
            return camera.SetRoll(value.x);
        case EsoKind::CameraPitch:
            return camera.SetPitch(value.x);
        case EsoKind::CameraYaw:
            return camera.SetYaw(-value.x);
        case EsoKind::CameraBaseAngles:
            return camera.SetBaseAngles(value.x, -value.y, value.z);
        case EsoKind::CameraZoom:
            return camera.SetZoomValue(value.x);
        default:
            return;
    }
}
