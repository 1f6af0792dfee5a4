// A modal screen: it holds the game while it runs, and shows the game's last picture behind itself. A dialog, the save
// screen or the settings derive a work from CModalScreen that creates their own task:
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
    /// The picture stands: puts the screen's task into the slot and attaches it below the root. A failure ends the
    /// game.
    virtual HRESULT CreateScreen(CTaskInfo& root, TaskSlot& screen) = 0;
    /// The game goes on with the next frame.
    virtual void OnScreenEnded() {}
    /// For a screen that leaves in black.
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
