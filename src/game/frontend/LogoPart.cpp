#include "LogoPart.h"

#include "PartFade.h"
#include "StartPart.h"
#include "TitlePart.h"
#include "app/FrameTimer.h"
#include "directgraphics/Scene.h"
#include "pictures/ScreenPicture.h"
#include "scenariocontrol/ScenarioInput.h"
#include "window/GameWindow.h"

namespace {

constexpr std::uint32_t ShownTime = 2000;  // ms

class CTWork_Logo : public ITaskWork {
public:
    HRESULT Start(CTaskInfo& root) {
        TRY(m_picture.Load(u"gd.arc", u"logo.png"));
        TRY(m_fade.Open(root));
        return m_screen.Show(root, WorkProc<&CTWork_Logo::Draw>);
    }

    /// An input of the player ends it early.
    STaskResult Step(CTaskInfo& root) {
        m_shown += TheFrameTimer.GetElapsed();
        m_isOver = m_isOver || m_shown >= ShownTime || ScenarioIsAnyInput();
        return m_isOver && m_fade.Close(root) ? EndPart(root, TitlePartEntry) : TaskResult_Yield;
    }

    STaskResult Draw(CTaskInfo& /*task*/) {
        if (const CScene scene; scene) {
            m_picture.Draw({}, GameWindow::ClientRect);
        }
        return TaskResult_Yield;
    }

private:
    CScreenPicture m_picture;
    CPartFade m_fade;
    bool m_isOver = false;
    std::uint32_t m_shown = 0;
    CPartScreen m_screen;
};

}  // namespace

STaskResult LogoPartEntry(CTaskInfo& root) {
    return StartPart<CTWork_Logo>(root, GamePart::None);
}
