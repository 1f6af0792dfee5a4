#include "StaffRole.h"

#include "DataFile.h"
#include "EffectTask.h"
#include "MainWindow.h"
#include "PartFade.h"
#include "app/FrameTimer.h"
#include "directgraphics/Scene.h"
#include "pictures/ScreenPicture.h"
#include "scenariocontrol/ScenarioInput.h"
#include "soundcontrol/SoundControl.h"
#include "tasksystem/ModalScreen.h"
#include "tasksystem/TaskPriorities.h"
#include "text/Format.h"
#include "window/GameWindow.h"

namespace {

constexpr std::int32_t Music = 4;
constexpr std::uint32_t MusicFade = 500;      // ms; like the picture's
constexpr std::uint32_t PixelTime = 24;       // ms in which the names rise by one pixel
constexpr std::uint32_t SmoothInterval = 16;  // ms from frame to frame

HRESULT LoadNames(CScreenPicture& picture, std::int32_t roll) {
    const std::u16string entry = Format(u"staffrole%02d.png", roll);
    return picture.Load(u"gd.arc", DataFileExists(u"gd.arc", entry) == S_OK ? entry : u"staffrole01.png");
}

class CTWork_StaffRole final : public ITaskWork {
public:
    CTWork_StaffRole() { TheAppState.frameInterval = SmoothInterval; }
    ~CTWork_StaffRole() override { TheAppState.frameInterval = 0; }

    HRESULT Start(std::int32_t roll) {
        TRY(m_ground.Load(u"gd.arc", u"staffground.png"));
        TRY(LoadNames(m_names, roll));
        MayFail(SoundControlBgm(SoundAction::Play, Music, true, 0, SoundFullVolume));
        return S_OK;
    }

    STaskResult Step(CTaskInfo& task) {
        if (m_time == 0) {
            MayFail(m_fade.Open(task));
        }
        m_time += TheFrameTimer.GetElapsed();
        if (!m_isOver && (GetRise() > GameWindow::ClientHeight + m_names.GetSize().cy || ScenarioIsAnyInput())) {
            m_isOver = true;
            MayFail(SoundControlBgm(SoundAction::Stop, Music, false, MusicFade, SoundFullVolume));
        }
        if (m_isOver && m_fade.Close(task)) {
            task.Deactivate();
        }
        return TaskResult_Yield;
    }

    STaskResult Draw(CTaskInfo& /*task*/) {
        if (const CScene scene; scene) {
            m_ground.Draw({}, GameWindow::ClientRect);
            m_names.Draw({0, GameWindow::ClientHeight - GetRise()},
                         {0, 0, GameWindow::ClientWidth, m_names.GetSize().cy});
        }
        return TaskResult_Yield;
    }

private:
    std::int32_t GetRise() const { return static_cast<std::int32_t>(m_time / PixelTime); }

    CScreenPicture m_ground;
    CScreenPicture m_names;
    CPartFade m_fade;
    std::uint32_t m_time = 0;  ///< ms
    bool m_isOver = false;
};

class CTWork_StaffRoleInter final : public CModalScreen {
public:
    explicit CTWork_StaffRoleInter(std::int32_t roll) : m_roll(roll) {}

private:
    HRESULT CreateScreen(CTaskInfo& root, TaskSlot& screen) override {
        HidePicture();
        TRY(EffectStart<CTWork_StaffRole>({screen, &root, MovePriority::Screen, DrawPriority::Back + 1}, m_roll));
        screen->Set(TaskFlag::QuitSuspended);  // no name passes behind the question
        return S_OK;
    }

    std::int32_t m_roll;
};

}  // namespace

HRESULT StaffRoleStart(std::int32_t roll) {
    return ModalScreenOpen(std::make_unique<CTWork_StaffRoleInter>(roll), u"staff roll");
}
