#include "soundcontrol/SndManager.h"

#include <algorithm>

#include "app/Log.h"

AdvSound::CSndManager TheSndManager;

namespace AdvSound {

namespace {

void StopObject(CSndObject& object, std::uint32_t fade) {
    if (fade != 0) {
        object.StartFade(fade, 0, true);
    } else {
        object.Stop();
    }
}

enum class Return { No, IfSaved, Also };

/// What happens to the sounds of a kind that play now: stop, go on if they played then, or go on in any case.
Return RuleFor(SoundKey key, std::uint32_t restore) {
    if (IsKind(key, SoundKind::Bgm) && (restore & (RestoreBgm | RestoreBoth)) != 0) {
        return (restore & (KeepBgm | KeepBoth)) != 0 ? Return::Also : Return::IfSaved;
    }
    if (IsKind(key, SoundKind::Se) && (restore & (RestoreSe | RestoreBoth)) != 0) {
        return (restore & (KeepSe | KeepBoth)) != 0 ? Return::Also : Return::IfSaved;
    }
    return Return::No;
}

}  // namespace

CSndObject* CSndManager::FindObject(SoundKey key) const {
    const auto found = m_objects.find(key);
    return found == m_objects.end() ? nullptr : found->second.get();
}

CSndObject& CSndManager::Add(SndParams params) {
    const SoundKey key = params.key;
    return *(m_objects[key] = std::make_unique<CSndObject>(std::move(params)));
}

HRESULT CSndManager::Play(SoundKey key, std::int32_t kindParam, std::uint32_t fade, std::int32_t volume, bool loop) {
    const SndKind* kind = FindKind(key);
    if (!kind) {
        return LogFail(E_INVALIDARG);
    }
    CSndObject* object = FindObject(key);
    if (!object) {
        SndParams params;
        params.key = params.file = key;
        params.loop = loop;
        params.kindParam = kindParam;
        params.name = Format(u"%s-%u", kind->name, KeyIndex(key));
        object = &Add(std::move(params));
    }
    if (object->GetParams().file != key) {
        object->SetFile(key);
    }
    if (object->GetParams().kindParam != kindParam) {
        object->SetKindParam(kindParam);
    }
    if (object->IsLooping() != loop) {
        object->SetLoop(loop);
    }
    object->GoToVolume(fade, std::min(volume, SoundFullVolume));
    return object->Play();
}

void CSndManager::Stop(SoundKey key, std::uint32_t fade) {
    if (CSndObject* object = FindObject(key)) {
        StopObject(*object, fade);
    }
}

void CSndManager::StopKind(SoundKind kind, std::uint32_t fade, std::int32_t keep) {
    for (const auto& [key, object] : m_objects) {
        if (IsKind(key, kind) && key != MakeKey(kind, keep)) {
            StopObject(*object, fade);
        }
    }
}

void CSndManager::ApplyVolumes() {
    for (const auto& [key, object] : m_objects) {
        object->ApplyVolume();
    }
}

void CSndManager::ReplayPlaying() {
    Update(0);  // while a question was open no frame took away what had ended: it would be heard again
    for (const auto& [key, object] : m_objects) {
        if (object->IsPlaying()) {
            MayFail(object->Play());
        }
    }
}

void CSndManager::DeleteAllObjects() {
    m_objects.clear();
    m_presets.clear();
}

void CSndManager::Update(std::uint32_t elapsed) {
    std::erase_if(m_objects, [&](const auto& entry) { return !entry.second->Update(elapsed); });
}

CSndSnapshot CSndManager::SaveState() const {
    CSndSnapshot state;
    state.presets = m_presets;
    for (const auto& [key, object] : m_objects) {
        if (object->IsLooping() && !object->IsFadingOut()) {
            state.sounds.push_back(object->GetParams());
        }
    }
    return state;
}

HRESULT CSndManager::LoadState(const CSndSnapshot& state) {
    DeleteAllObjects();
    m_presets = state.presets;
    for (const SndParams& params : state.sounds) {
        if (FindObject(params.key)) {
            return LogFail(E_INVALID_DATA);
        }
        Add(params).Pause();
    }
    return S_OK;
}

void CSndManager::ResumeAll() {
    for (const auto& [key, object] : m_objects) {
        object->Resume();
    }
}

void CSndManager::ReturnTo(const CSndSnapshot& state, std::uint32_t restore, std::uint32_t fade) {
    const auto isSaved = [&](SoundKey key) {
        return std::ranges::find(state.sounds, key, &SndParams::key) != state.sounds.end();
    };
    m_presets.clear();
    std::erase_if(m_objects, [&](const auto& entry) {
        return RuleFor(entry.first, restore) == Return::No || !entry.second->IsPlaying();
    });
    for (const auto& [key, object] : m_objects) {
        if (isSaved(key)) {
            if (object->IsFadingOut()) {
                object->GoToVolume(fade, SoundFullVolume);
            }
        } else if (RuleFor(key, restore) == Return::IfSaved) {
            StopObject(*object, fade);
        }
    }
    for (const SndParams& params : state.sounds) {
        if (RuleFor(params.key, restore) == Return::No || FindObject(params.key)) {
            continue;
        }
        CSndObject& object = Add(params);
        object.Pause();
        object.GoToVolume(fade, SoundFullVolume);
    }
    ResumeAll();
}

}  // namespace AdvSound
