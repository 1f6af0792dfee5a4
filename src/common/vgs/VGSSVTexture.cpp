#include "VGSSVTexture.h"

#include "VGSPictureFile.h"
#include "app/Log.h"
#include "directgraphics/Graphics.h"

namespace {

const char16_t* NameOf(WorkerCode code) {
    switch (code) {
        case WorkerCode::UnknownId:
            return u"TWR_InvalidParam";
        case WorkerCode::OnJobThread:
            return u"TWR_NotPossibleToCall";
        default:
            return u"TWR_Generic";
    }
}

}  // namespace

HRESULT CVGSSVTexture::Load(std::u16string_view archive, std::u16string_view container, std::u16string_view picture) {
    CVGSPictureFile file;
    TRY(file.Open(archive, container));
    return Load(file, picture);
}

HRESULT CVGSSVTexture::Load(CVGSPictureFile& container, std::u16string_view picture) {
    if (HasBegun()) {
        return S_OK;
    }
    m_failure = LoadNow(container, picture);
    m_state = Failed(m_failure) ? State::Missing : State::Loaded;
    return S_OK;
}

HRESULT CVGSSVTexture::LoadNow(CVGSPictureFile& container, std::u16string_view picture) {
    m_name = picture;
    WagFrame frame;
    File* file = nullptr;
    TRY(container.Find(picture, frame, file));
    if (const HRESULT hr = WagLoadFrameToTexture(m_image, nullptr, *file, frame); Failed(hr)) {
        return LogPrintHr(hr, Here(), LogType::Error, u"%s - FAILED. Load Error. %s - %s", u"", container.GetName(),
                          picture);
    }
    return S_OK;
}

HRESULT CVGSSVTexture::LoadAsync(CVGSPictureFile& container, std::u16string_view picture) {
    if (HasBegun()) {
        return S_OK;
    }
    m_failure = Queue(container, picture);
    m_state = Failed(m_failure) ? State::Failed : State::Loading;
    return m_failure;
}

HRESULT CVGSSVTexture::Queue(CVGSPictureFile& container, std::u16string_view picture) {
    m_name = picture;
    WagFrame frame;
    File* file = nullptr;
    TRY(container.Find(picture, frame, file));
    return WagLoad4agAsync(m_image, nullptr, *file, frame, m_job);
}

bool CVGSSVTexture::CheckLoad(HRESULT& failure) {
    const bool isLoaded = m_state == State::Loaded;
    if (m_state == State::Loading) {
        m_failure = PollJob();
        m_state = Failed(m_failure) ? State::Failed : m_job == 0 ? State::Loaded : State::Loading;
    }
    failure = m_failure;
    return isLoaded;
}

/// Forgets a job that has ended.
HRESULT CVGSSVTexture::PollJob() {
    JobStatus status = JobStatus::Running;
    HRESULT result = S_OK;
    const WorkerCode code = TheThreadWorker.PollJob(m_job, status, &result);
    if (code == WorkerCode::Success && status == JobStatus::Running) {
        return S_OK;
    }
    const JobId job = std::exchange(m_job, 0);
    if (code != WorkerCode::Success) {
        return LogPrintHr(E_FAIL, Here(), LogType::Error, u"%s - GetResult() Error. [%s] (%s)", u"", NameOf(code),
                          m_name);
    }
    switch (status) {
        case JobStatus::Cancelled:
            LogPrintHr(result, Here(), LogType::Information, u"%s - Load Cancel. (%s)", u"", m_name);
            return E_FAIL;
        case JobStatus::Failed:
            return LogPrintHr(result, Here(), LogType::Error, u"%s - Handler Error. (%s)", u"", m_name);
        default:
            DebugPrint(Here(), u"CVGSSVTexture Finish Handle : %08X\n", job);
            return S_OK;
    }
}

HRESULT CVGSSVTexture::UpdateTexture() {
    HRESULT failure = S_OK;
    if (!CheckLoad(failure)) {
        return S_FALSE;
    }
    if (!m_texture || m_texture->GetEdge() != m_image.GetEdge()) {
        TRY(CreateTexture());
    }
    if (m_texture->IsTemporarilyReleased()) {
        if (const HRESULT hr = m_texture->RestoreTemporaryRelease(); Failed(hr)) {
            return LogPrintHr(hr, Here(), LogType::Error, u"%s - SurrenderRestore FAILED. (%s)", u"", m_name);
        }
        return S_OK;
    }
    if (const HRESULT hr = m_texture->Update(true); Failed(hr)) {
        return LogPrintHr(hr, Here(), LogType::Error, u"%s - Update FAILED. (%s)", u"", m_name);
    }
    return S_OK;
}

HRESULT CVGSSVTexture::CreateTexture() {
    constexpr std::uint32_t AllLevels = 0;
    const std::uint32_t edge = m_image.GetEdge();
    if (const HRESULT hr = TheGraphics.CreateVTexture(m_texture, edge, AllLevels, m_image.GetFormat(), false, m_name);
        Failed(hr)) {
        return LogPrintHr(hr, Here(), LogType::Error, u"%s - Create Texture FAILED. size : %d px (%s)", u"", edge,
                          m_name);
    }
    if (const HRESULT hr = m_texture->SetSource(&m_image); Failed(hr)) {
        m_texture.reset();
        return LogPrintHr(hr, Here(), LogType::Error, u"%s - Attach Texture FAILED. size : %d px (%s)", u"", edge,
                          m_name);
    }
    return S_OK;
}

HRESULT CVGSSVTexture::SurrenderTexture() {
    return m_texture ? m_texture->ReleaseTemporarily() : S_OK;
}

HRESULT CVGSSVTexture::RequestSurrenderTexture() {
    return m_texture ? m_texture->RequestTemporaryRelease() : S_OK;
}

void CVGSSVTexture::Release() {
    if (m_job != 0) {
        MayFail(JobRemove(std::exchange(m_job, 0)));
    }
    m_texture.reset();
    m_image.Release();
    m_name.clear();
    m_state = State::Empty;
    m_failure = S_OK;
}
