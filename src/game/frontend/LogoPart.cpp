#include "LogoPart.h"

#include "Curtain.h"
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
        const HRESULT hr = m_picture.Load(u"gd.arc", u"logo.png");
        m_curtain.Open();
        return Failed(hr) ? hr : m_screen.Show(root, WorkProc<&CTWork_Logo::Draw>);
    }

    /// An input of the player ends it early.
    STaskResult Step(CTaskInfo& root) {
        const std::uint32_t elapsed = TheFrameTimer.GetElapsed();
        m_shown += elapsed;
        if (m_shown >= ShownTime || ScenarioIsAnyInput()) {
            m_curtain.Close();
        }
        m_curtain.Advance(elapsed);
        return m_curtain.IsClosed() ? EndPart(root, TitlePartEntry) : TaskResult_Yield;
    }

    STaskResult Draw(CTaskInfo& /*task*/) {
        if (const CScene scene; scene) {
            m_picture.Draw({}, GameWindow::ClientRect);
            m_curtain.Draw();
        }
        return TaskResult_Yield;
    }

private:
    CScreenPicture m_picture;
    CCurtain m_curtain;
    std::uint32_t m_shown = 0;
    CPartScreen m_screen;
};

}  // namespace

STaskResult LogoPartEntry(CTaskInfo& root) {
    return StartPart<CTWork_Logo>(root, GamePart::None);
}
