#include "user/DShowRender.h"

#include "app/Log.h"

HRESULT CDShowRender::Open(const Path& path, bool wantAudio) {
    m_suspended = false;
    TRY(LogHr(m_player.Open(path, wantAudio)));
    if (wantAudio) {
        LogPrint(Here(), LogType::Information,
                 m_player.HasSound() ? u"audio interface exist." : u"audio interface not found.");
    }
    m_path = path;
    m_wantAudio = wantAudio;
    m_volume = 0;
    return S_OK;
}

HRESULT CDShowRender::SetVolume(std::int32_t volume) {
    if (!m_player.HasSound()) {
        return S_FALSE;
    }
    m_volume = volume;
    m_player.SetVolume(volume);
    return S_OK;
}

void CDShowRender::Suspend() {
    if (!m_player.IsOpen()) {
        return;
    }
    m_player.Stop();
    m_position = m_player.GetPosition();
    m_player.Close();
    m_suspended = true;
}

HRESULT CDShowRender::Resume() {
    if (!m_suspended) {
        return S_OK;
    }
    const std::int32_t volume = m_volume;
    TRY(Open(m_path, m_wantAudio));
    MayFail(m_player.SetPosition(m_position));
    MayFail(SetVolume(volume));
    return Run();
}
