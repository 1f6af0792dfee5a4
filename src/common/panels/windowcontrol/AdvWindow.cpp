#include "windowcontrol/AdvWindow.h"

#include "app/Log.h"
#include "soundcontrol/SoundControl.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskUtility.h"
#include "textcontrol/AdvTextInfoPack.h"
#include "windowcontrol/AdvWindowWork.h"
#include "windowcontrol/SkinDatabase.h"

namespace {

/// Calls the function with the window's work and answers what it does, or why there is no such work.
template <typename Function>
HRESULT With(const CTaskInfo* window, Function&& function) {
    CTWork_AdvWindow* work = nullptr;
    TRY(LogHr(GetWork(window, work)));
    if constexpr (std::is_void_v<std::invoke_result_t<Function, CTWork_AdvWindow&>>) {
        function(*work);
        return S_OK;
    } else {
        return function(*work);
    }
}

/// The same for questions.
template <typename Function>
bool Ask(const CTaskInfo* window, Function&& function) {
    const CTWork_AdvWindow* const work = FindWork<CTWork_AdvWindow>(window);
    return work && function(*work);
}

HRESULT GetFace(const CTaskInfo* window, AdvWindow::CWindowSkinInfo AdvWindow::CSkinInfo::*part, std::int32_t& face) {
    return With(window, [&](const CTWork_AdvWindow& work) {
        const AdvWindow::CSkinInfo* const skin = work.GetSkin();
        if (!skin) {
            return LogFail(E_FAIL);
        }
        face = (skin->*part).textStyle.face;
        return S_OK;
    });
}

}  // namespace

HRESULT AdvWindowCreate(TaskSlot& slot, CTaskInfo* parent, const SAdvWindowCreateParams& params) {
    if (params.textureEdge == 0 || params.maxLines == 0 || !params.pack) {
        return LogFail(E_INVALIDARG);
    }
    if (TaskIsActive(slot)) {
        return S_OK;
    }
    CTaskInfo* const task = TaskCreate(&slot);
    CTWork_AdvWindow* const work = TaskAttachWork<CTWork_AdvWindow>(task);
    task->SetStep(WorkProc<&CTWork_AdvWindow::Step>);
    task->SetDrawProc(WorkProc<&CTWork_AdvWindow::Draw>);
    task->SetMovePriority(params.movePriority);
    task->SetDrawPriority(params.drawPriority);
    task->Show();
    return TaskStart(parent, task, work ? work->Init(params) : E_FAIL);
}

HRESULT AdvWindowSetSkinByName(CTaskInfo* window, std::u16string_view skin) {
    return With(window, [skin](CTWork_AdvWindow& work) {
        const AdvWindow::CSkinData* const found = WindowSkinFindData(skin);
        return found ? work.SetSkin(*found) : E_FAIL;
    });
}

const AdvWindow::CSkinInfo* AdvWindowGetSkinInfo(const CTaskInfo* window) {
    const CTWork_AdvWindow* const work = FindWork<CTWork_AdvWindow>(window);
    return work ? work->GetSkin() : nullptr;
}

HRESULT AdvWindowGetFontFace(const CTaskInfo* window, std::int32_t& face) {
    return GetFace(window, &AdvWindow::CSkinInfo::messageWindow, face);
}
HRESULT AdvWindowGetNameFontFace(const CTaskInfo* window, std::int32_t& face) {
    return GetFace(window, &AdvWindow::CSkinInfo::nameWindow, face);
}

HRESULT AdvWindowGetSkinImage(const CTaskInfo* window, bool shown, WaitIconState state, SWaitIconImage& image,
                              std::shared_ptr<const CVTexture>& texture) {
    return With(window, [&](const CTWork_AdvWindow& work) {
        if (state >= WaitIconState::Count) {
            return LogFail(E_INVALIDARG);
        }
        if (!work.GetSkin()) {
            return LogFail(E_NOT_INITIALISED);
        }
        image = work.GetSkin()->GetWaitIconImage(shown, state);
        return work.GetSkinTexture(image.image, texture);
    });
}

HRESULT AdvWindowSetPlacement(CTaskInfo* window, std::optional<POINT> position, std::optional<SIZE> size) {
    return With(window, [&](CTWork_AdvWindow& work) {
        if (position) {
            work.SetPosition(*position);
        }
        return size ? work.SetSize(*size) : S_OK;
    });
}

HRESULT AdvWindowGetPlacement(const CTaskInfo* window, POINT& position, SIZE& size) {
    return With(window, [&](const CTWork_AdvWindow& work) {
        position = work.GetPosition();
        size = work.GetSize();
    });
}

HRESULT AdvWindowShow(CTaskInfo* window, bool animate) {
    return With(window, [animate, window](CTWork_AdvWindow& work) {
        if (work.IsShown()) {
            return;
        }
        if (animate && TheSystemInf.IsScreenAnimationEnabled()) {
            work.StartFade(true);
            return;
        }
        work.ShowNow();
        if (TaskIsActive(window)) {
            window->Show();
        }
    });
}

HRESULT AdvWindowHide(CTaskInfo* window, bool animate) {
    return With(window, [animate](CTWork_AdvWindow& work) {
        if (!work.IsShown()) {
            return;
        }
        if (animate && TheSystemInf.IsScreenAnimationEnabled()) {
            work.StartFade(false);
        } else {
            work.HideNow();
        }
    });
}

bool AdvWindowIsShown(const CTaskInfo* window) {
    return Ask(window, [](const CTWork_AdvWindow& work) { return work.IsShown(); });
}
bool AdvWindowIsMoving(const CTaskInfo* window) {
    return Ask(window, [](const CTWork_AdvWindow& work) { return work.IsMoving(); });
}
HRESULT AdvWindowStopMotion(CTaskInfo* window) {
    return With(window, [](CTWork_AdvWindow& work) { return work.StopMotion(); });
}

HRESULT AdvWindowSetText(CTaskInfo* window, const SAdvWindowPage& page) {
    return With(window, [&](CTWork_AdvWindow& work) { return work.SetText(page); });
}
HRESULT AdvWindowClearText(CTaskInfo* window) {
    return With(window, [](CTWork_AdvWindow& work) { work.ClearText(); });
}
HRESULT AdvWindowRequestClear(CTaskInfo* window) {
    return With(window, [](CTWork_AdvWindow& work) { work.RequestClear(); });
}

HRESULT AdvWindowRefreshText(CTaskInfo* window) {
    if (!TaskIsActive(window)) {
        return S_OK;
    }
    return With(window, [](CTWork_AdvWindow& work) {
        const CAdvTextInfoPack& pack = work.GetPack();
        work.ClearText();
        TRY(work.SetText({.records = pack.text.GetRecords(),
                          .startsWithName = pack.startsWithName,
                          .feedMode = static_cast<TextFeedMode>(pack.feedMode),
                          .fonts = &pack.fonts,
                          .ruby = &pack.lineRuby,
                          .hyperlinks = &pack.hyperlinks,
                          .indents = &pack.indents,
                          .defaultColors = &pack.defaultColors}));
        MayFail(work.GetText().FinishFeed());
        return S_OK;
    });
}

bool AdvWindowIsTextComplete(const CTaskInfo* window) {
    return Ask(window, [](const CTWork_AdvWindow& work) { return !work.GetText().IsFeeding(); });
}
HRESULT AdvWindowFinishText(CTaskInfo* window) {
    return With(window, [](CTWork_AdvWindow& work) { return work.GetText().FinishFeed(); });
}
HRESULT AdvWindowGetCharCount(const CTaskInfo* window, std::size_t& count) {
    return With(window, [&](const CTWork_AdvWindow& work) { count = work.GetText().GetCharCount(); });
}
HRESULT AdvWindowGetTextBounds(CTaskInfo* window, RECT& bounds) {
    return With(window, [&](CTWork_AdvWindow& work) { return work.GetText().GetLastCharScreenRect(bounds); });
}
HRESULT AdvWindowSetCharEffect(CTaskInfo* window, std::uint32_t effect) {
    return With(window, [effect](CTWork_AdvWindow& work) { return work.GetText().SetCharEffect(effect); });
}
HRESULT AdvWindowRestyle(CTaskInfo* window) {
    return With(window, [](CTWork_AdvWindow& work) { return work.Restyle(); });
}
HRESULT AdvWindowSetPlain(CTaskInfo* window, bool plain) {
    return With(window, [plain](CTWork_AdvWindow& work) { return work.SetPlain(plain); });
}
HRESULT AdvWindowSetFace(CTaskInfo* window, std::uint32_t face) {
    return With(window, [face](CTWork_AdvWindow& work) { return work.SetFace(face); });
}

const CAdvTextInfoPack* AdvWindowGetInfoPack(const CTaskInfo* window) {
    const CTWork_AdvWindow* const work = FindWork<CTWork_AdvWindow>(window);
    return work ? &work->GetPack() : nullptr;
}

HRESULT AdvWindowStopVoices(const CTaskInfo* window) {
    constexpr std::uint32_t FadeTime = 400;  // ms
    if (!TaskIsActive(window)) {
        return S_OK;
    }
    return With(window, [](const CTWork_AdvWindow& work) {
        for (const std::uint32_t voice : work.GetPack().GetVoices()) {
            MayFail(SoundControlVoice(SoundAction::Stop, static_cast<std::int32_t>(VoiceIdGetNumber(voice)), 0, false,
                                      FadeTime));
        }
    });
}

HRESULT AdvWindowSaveTextures(CTaskInfo* window) {
    return With(window, [](CTWork_AdvWindow& work) { return work.SaveTextures(); });
}
HRESULT AdvWindowRestoreTextures(CTaskInfo* window) {
    return With(window, [](CTWork_AdvWindow& work) { return work.RestoreTextures(); });
}
