#include "object3d/AdvWedObject.h"

#include "DataFile.h"
#include "app/FrameTimer.h"
#include "app/Log.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Scene.h"

namespace {

constexpr HRESULT E_ABORT = MakeResult(0x80004004);

constexpr std::u16string_view Archive = u"o3d.arc";

/// The binary form wins over the text.
std::u16string FindAnimation(std::u16string_view name, bool& isBinary) {
    const std::u16string entry = u"anim\\" + std::u16string(name);
    isBinary = DataFileExists(Archive, entry + u".dta") != E_NOT_FOUND;
    return entry + (isBinary ? u".dta" : u".def");
}

}  // namespace

HRESULT CTWork_AdvWedObject::Start(const SWedObjectParams& saved) {
    ClearAnimation();
    params = saved;
    return S_OK;
}

HRESULT CTWork_AdvWedObject::LoadAnimation(std::u16string_view name, bool loops) {
    ClearAnimation();
    CPartialFile file;
    bool isBinary = false;
    std::uint64_t size = 0;
    const std::u16string entry = FindAnimation(name, isBinary);
    TRY(LogHr(OpenDataFile(file, Archive, entry)));
    TRY(LogHr(file.GetSize64(size)));
    TRY(m_animation.SetLoop(loops));
    const HRESULT hr = m_animation.Load(file.GetHandle(), static_cast<std::uint32_t>(size), isBinary);
    return Succeeded(hr) ? S_OK : LogFail(NameDataFile(E_FILE_CORRUPT, Archive, entry));
}

HRESULT CTWork_AdvWedObject::Play() {
    m_isPlaying = m_animation.IsLoaded();
    return m_isPlaying ? S_OK : LogFail(E_ABORT);
}

void CTWork_AdvWedObject::SkipToEnd() {
    m_isPlaying = false;
    m_animation.StartAt(m_animation.GetLength());
}

void CTWork_AdvWedObject::ClearAnimation() {
    m_isPlaying = false;
    m_animation.Clear();
}

STaskResult CTWork_AdvWedObject::Step(CTaskInfo& /*task*/) {
    if (m_isPlaying) {
        m_animation.Advance(TheFrameTimer.GetElapsed());
        m_isPlaying = !m_animation.IsFinished();
    }
    return TaskResult_Yield;
}

STaskResult CTWork_AdvWedObject::Draw(CTaskInfo& /*task*/) {
    if (!m_animation.HasChannel(CObject3DSubAnimation::FadeColor)) {
        return TaskResult_Yield;
    }
    if (const CScene scene; scene) {
        MayFail(GsFillRect(TheGraphics, std::nullopt, {}, params.fadeColor, params.fadeAlpha));
    }
    return TaskResult_Yield;
}

HRESULT AdvWedObjectCreate(const SEffectPlace& place, const SWedObjectParams& saved) {
    TRY(LogHr(EffectStart<CTWork_AdvWedObject>(place, saved)));
    TaskHide(place.slot);
    return S_OK;
}

HRESULT AdvWedObjectGetWork(const CTaskInfo* task, CTWork_AdvWedObject*& work) {
    return task ? GetWork(task, work) : LogFail(E_NOT_INITIALISED);
}
