// A modal screen: the game stands still while it runs, and its last picture is seen behind the screen. A dialog, the
// save screen or the settings derive a work from CModalScreen that creates their own task:
//
//     class CTWork_BackLogInter final : public CModalScreen {
//         HRESULT CreateScreen(CTaskInfo& root, TaskSlot& screen) override { return BackLogCreate(&root, screen); }
//     };
//     return ModalScreenOpen(std::make_unique<CTWork_BackLogInter>(), u"backlog");
#pragma once

#include <memory>
#include <string_view>

#include "directgraphics/Texture.h"
#include "tasksystem/TaskInfo.h"

/// The work of the root that a modal screen pushes. It ends when its screen has ended.
class CModalScreen : public ITaskWork {
public:
    ~CModalScreen() override;

protected:
    /// Called once the game's last picture is in place. Puts the screen's task into the slot and attaches it below the
    /// root. A failure ends the program.
    virtual HRESULT CreateScreen(CTaskInfo& root, TaskSlot& screen) = 0;
    /// Called when the screen has ended; the game goes on with the next frame.
    virtual void OnScreenEnded() {}
    /// Black takes the place of the game's last picture: for a screen that fades to black before it ends.
    void HidePicture();

private:
    friend HRESULT ModalScreenOpen(std::unique_ptr<CModalScreen> screen, std::u16string_view name, TaskSlot* slot);

    HRESULT Capture();
    HRESULT ShowPicture(CTaskInfo& root);
    STaskResult StepOpen(CTaskInfo& root);
    STaskResult StepWait(CTaskInfo& root);
    static STaskResult Release(CTaskInfo& root);

    CSTexture m_capture;
    std::unique_ptr<CVTexture> m_picture;
    TaskSlot m_pictureTask;
    TaskSlot m_screen;
};

/// Opens the screen with the next frame; call it while tasks move, so that this frame's picture is still to be drawn.
/// E_ROOT_PENDING, and nothing happens, while TaskIsRootPending.
HRESULT ModalScreenOpen(std::unique_ptr<CModalScreen> screen, std::u16string_view name, TaskSlot* slot = nullptr);
