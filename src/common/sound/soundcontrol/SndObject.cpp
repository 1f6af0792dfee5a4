#include "soundcontrol/SndObject.h"

#include <algorithm>

#include "MsgBox.h"
#include "app/Log.h"

namespace AdvSound {

std::int32_t SndFade::GetVolume() const {
    if (IsOver()) {
        return end;
    }
    const std::int64_t part = std::uint64_t{progress} * 256 / duration;
    return begin + static_cast<std::int32_t>(part * (end - begin) >> 8);
}

void CSndObject::SetFile(SoundKey file) {
    Stop();
    m_params.file = file;
}

void CSndObject::SetKindParam(std::int32_t kindParam) {
    Stop();
    m_params.kindParam = kindParam;
}

void CSndObject::SetLoop(bool loop) {
    Stop();
    m_player.Close();
    m_params.loop = loop;
}

void CSndObject::SetVolume(std::int32_t volume) {
    m_params.volume = std::clamp(volume, 0, SoundFullVolume);
    ApplyVolume();
}

void CSndObject::SetPan(std::int32_t pan) {
    m_params.pan = pan;
    m_player.SetPan(pan);
}

void CSndObject::ApplyVolume() {
    m_player.SetVolume(VolumeToAttenuation(GetKindVolume(m_params.key, m_params.kindParam) * m_params.volume >> 8));
}

void CSndObject::StartFade(std::uint32_t duration, std::int32_t volume, bool stopsSound) {
    m_params.fade = SndFade{m_params.volume, volume, duration, stopsSound};
}

void CSndObject::GoToVolume(std::uint32_t duration, std::int32_t volume) {
    if (duration != 0) {
        StartFade(duration, volume, false);
    } else {
        EndFade();
        SetVolume(volume);
    }
}

HRESULT CSndObject::Play() {
    if (m_params.file == NoSound) {
        return LogFail(E_INVALID_DATA);
    }
    m_params.playing = true;
    ApplyVolume();
    m_player.SetPan(m_params.pan);
    if (IsKindMuted(m_params.key)) {
        m_player.Stop();
        return S_OK;
    }
    if (m_player.IsPlaying()) {
        return S_OK;
    }
    std::u16string failure;
    const HRESULT hr = OpenAndPlay(failure);
    if (hr == E_NOT_FOUND) {  // a wrong number says nothing about the other sounds
        Stop();
        return hr;
    }
    if (Succeeded(hr)) {
        return S_OK;
    }
    if (const SndKind* kind = FindKind(m_params.key)) {
        kind->setOn(false);
        failure += Format(u"\n將 %s 靜音。", kind->name);
    }
    MsgBox(MB_ICONINFORMATION, u"%s", failure);
    return S_FALSE;
}

HRESULT CSndObject::OpenAndPlay(std::u16string& failure) {
    std::u16string fileName;
    if (const HRESULT hr = OpenSound(m_params.file, m_player, fileName); Failed(hr)) {
        failure = Format(u"無法開啟檔案 \"%s\"。", fileName);
        return LogHr(hr);
    }
    ApplyVolume();  // opening forgets both
    m_player.SetPan(m_params.pan);
    const HRESULT hr = m_player.Play(m_params.loop);
    if (Failed(hr)) {
        failure = Format(u"無法播放檔案 \"%s\"。", fileName);
        return LogHr(hr);
    }
    return S_OK;
}

void CSndObject::Stop() {
    m_params.playing = false;
    m_player.Stop();
}

void CSndObject::Resume() {
    if (!m_paused) {
        return;
    }
    m_paused = false;
    if (m_params.fade) {
        m_params.fade->progress = 0;
        SetVolume(m_params.fade->begin);
    }
    if (m_params.loop && m_params.playing) {
        MayFail(Play());
    }
}

bool CSndObject::Update(std::uint32_t elapsed) {
    if (m_paused) {
        return true;
    }
    if (!m_params.playing || (!m_player.IsPlaying() && !m_params.loop)) {
        return false;
    }
    if (m_params.fade) {
        SndFade& fade = *m_params.fade;
        fade.progress += elapsed;
        SetVolume(fade.GetVolume());
        if (fade.IsOver()) {
            const bool stop = fade.stopsSound;
            EndFade();
            if (stop) {
                Stop();
            }
        }
    }
    return true;
}

}  // namespace AdvSound
