// The scheduler: once per frame it moves the tasks in the order of their move priority, draws them in the order of
// their draw priority, releases those that ended, and changes the root when a modal screen came or went.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "app/MosaicAreaEs.h"
#include "tasksystem/TaskInfo.h"

class CGraphics;
class CSSurface;
class CTexture;
namespace GsUIF {
class CControl;
}

class CTaskController {
public:
    /// Starts the dialog that asks whether to quit, or sets `confirmed` at once. The slot takes the dialog's task,
    /// which sets `confirmed` later if the player agrees.
    using QuitCallback = HRESULT (*)(TaskSlot& quitTask, int& confirmed);

    CTaskController(GsUIF::CControl& control, CGraphics& graphics);
    ~CTaskController();
    CTaskController(const CTaskController&) = delete;
    CTaskController& operator=(const CTaskController&) = delete;

    /// The first root, named "DefaultRootTask": it gets the first step of the program. Null once it was released.
    CTaskInfo* GetFirstRoot() const { return m_firstRoot; }

    /// False ends the application.
    bool Frame();

    bool AttachTask(CTaskInfo* parent, CTaskInfo* task);
    bool SetDrawPriority(CTaskInfo* task, std::uint32_t priority);
    /// The task becomes the root after this frame. Returns the one that waited for that until now, or null.
    CTaskInfo* SetPendingRoot(CTaskInfo* task);
    CTaskInfo* GetPendingRoot() const { return m_pendingRoot; }
    /// The task ended before it became the root: it is released with the others that end in this frame.
    void ForgetPendingRoot(CTaskInfo& task);

    /// Releases the tasks below this one that have ended, or all of them.
    static void ReleaseBelow(CTaskInfo& task, bool all);

    void SetQuitCallback(QuitCallback callback) { m_quitCallback = callback; }
    /// At the end of the frame, unless the dialog is already there.
    void RequestQuitDialog();
    bool IsQuitDialogActive() const;

    /// To every task of every root; ends at the first failure and returns it. Failures of top-level tasks don't count.
    HRESULT BroadcastMessage(int message, std::intptr_t param);
    /// Before a slot is saved: the first root and every task below it store their state into the save data.
    HRESULT BroadcastSave();

    bool NotifyDeviceLost();
    bool NotifyDeviceReset();

    /// The next drawn frame goes into the texture; one frame, then the registration is over.
    HRESULT AddCaptureTexture(CTexture* texture);
    /// False when it wasn't registered.
    bool RemoveCaptureTexture(const CTexture* texture);
    /// The next frame is drawn once more, in pass 2, for this picture; the area takes the frame's mosaic rectangles.
    HRESULT AddCaptureTexture2(CSSurface* surface, CEsMosaicArea* area);

    int GetDrawPass() const { return m_drawPass; }
    CEsMosaicArea& GetScreenArea() { return m_screenArea; }
    /// While it is set, until the next frame begins, no modal screen can be opened.
    void SetFrameFlag(bool flag) { m_frameFlag = flag; }
    bool GetFrameFlag() const { return m_frameFlag; }

private:
    using Node = CTaskInfo::Node;
    struct Capture {
        CSSurface* surface;
        CEsMosaicArea* area;
    };
    /// What a pushed root hides.
    struct SavedRoot {
        CTaskInfo* root;
        std::vector<CTaskInfo*> others;  // the other top-level tasks, in their order
    };

    /// Without the root.
    std::vector<CTaskInfo*> GetTopLevel() const;
    /// The top-level tasks of the current root and of all that wait below it.
    std::vector<CTaskInfo*> GetAllTopLevel() const;
    static std::vector<CTaskInfo*> GetWithDescendants(std::vector<CTaskInfo*> tasks);
    bool CallDevice(bool (CTaskInfo::*callback)());

    bool MoveTasks();
    bool MoveRing(Node& head, const CTaskInfo* parent, bool parentEnded);
    bool MoveTask(CTaskInfo& task);
    bool RunSteps(CTaskInfo& task);

    void LetAttachedTasksMove();
    static void LetAttachedTasksMove(const Node& head);

    bool DrawFrame();
    HRESULT DrawPasses();
    HRESULT DrawPass(int pass);
    HRESULT DrawChain();
    void FillCaptureTextures();

    void ReleaseEnded();
    static void ReleaseTask(CTaskInfo& task);
    static void ReleaseWhole(CTaskInfo& task);

    bool IsBelowCurrentRoot(const CTaskInfo& task) const;
    static void UnlinkDrawNodes(CTaskInfo& task);
    void LinkDrawNodes(CTaskInfo& task);
    void AttachTopLevel(const std::vector<CTaskInfo*>& tasks);
    std::vector<CTaskInfo*> TakeTopLevel(bool kept);
    void PushPendingRoot();
    bool PopEndedRoot();
    bool StartQuitDialog();

    GsUIF::CControl& m_control;
    CGraphics& m_graphics;
    TaskSlot m_firstRoot;
    /// Its m_moveNode heads the ring of the top-level tasks, its m_drawNode that of all tasks that are drawn.
    CTaskInfo* m_root = nullptr;
    CTaskInfo* m_pendingRoot = nullptr;
    std::vector<SavedRoot> m_saved;
    bool m_frameFlag = false;
    int m_drawPass = 0;
    std::uint32_t m_frame = 0;
    std::uint32_t m_topLevelMoved = 0;
    CEsMosaicArea m_screenArea;
    std::vector<CTexture*> m_captureTextures;
    std::vector<Capture> m_captures;
    QuitCallback m_quitCallback = nullptr;
    bool m_quitRequested = false;
    TaskSlot m_quitTask;
    int m_quitConfirmed = 0;
};

extern std::unique_ptr<CTaskController> TheTaskController;
