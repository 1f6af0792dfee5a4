#include "tasksystem/TaskControler.h"

#include <gtest/gtest.h>

#include <functional>
#include <string>

#include "ExitErrorReport.h"
#include "TestGraphics.h"
#include "dialogs/MessageBox.h"
#include "directgraphics/Graphics.h"
#include "tasksystem/TaskUtility.h"
#include "userinterface/UIFControl.h"

namespace {

std::string heard;  // what happened, in order

std::string NameOf(const CTaskInfo& task) {
    return {task.GetName().begin(), task.GetName().end()};
}

/// A task that writes down what happens to it.
class Actor : public ITaskWork {
public:
    ~Actor() override { heard += name + ".gone "; }

    STaskResult OnStep(CTaskInfo& task) {
        heard += name + ".step ";
        const auto run = step;  // the step may end the work
        return run ? run(task) : TaskResult_Yield;
    }
    STaskResult OnDraw(CTaskInfo& /*task*/) {
        heard += name + ".draw ";
        return TaskResult_Yield;
    }
    int OnMessage(CTaskInfo& /*task*/, int message, std::intptr_t param) {
        const bool isTask = message >= TaskMsg_ChildReleased && message <= TaskMsg_ChildVisibleChanged;
        const std::string value = isTask ? NameOf(*TaskMsgRecord<CTaskInfo>(param)) : std::to_string(param);
        heard += name + "(" + std::to_string(message) + "," + value + ") ";
        return answer;
    }

    std::string name;
    std::function<STaskResult(CTaskInfo&)> step;
    int answer = 0;
};

class TaskController : public testing::Test {
protected:
    static void SetUpTestSuite() {
        ScriptMessageBoxAnswers({});
        window = GameWindow::Create(u"", {});
        direct3d = Direct3DCreate9();
        graphics = std::make_unique<CGraphics>();
        SGraphicsSettings settings;
        settings.presentParams = TestPresentParameters(*window);
        ASSERT_EQ(graphics->Create(*direct3d, *window, settings), S_OK);
    }
    static void TearDownTestSuite() {
        graphics.reset();
        direct3d.reset();
        window.reset();
    }

    void SetUp() override {
        control.ResetRoot();
        TheTaskController = std::make_unique<CTaskController>(control, *graphics);
        TheTaskController->GetFirstRoot()->SetStep(TaskIdleProc);
        heard.clear();
    }
    void TearDown() override {
        TheTaskController.reset();
        ExitErrorReportShow();
    }

    /// Priorities are those of the name: "a" moves and is drawn before "b".
    static CTaskInfo* Create(const std::string& name, std::function<STaskResult(CTaskInfo&)> step = nullptr,
                             TaskSlot* slot = nullptr) {
        CTaskInfo* const task = TaskCreate(slot, std::u16string(name.begin(), name.end()));
        Actor* const actor = TaskAttachWork<Actor>(task);
        actor->name = name;
        actor->step = std::move(step);
        task->SetMovePriority(static_cast<std::uint32_t>(name[0]));
        task->SetDrawPriority(static_cast<std::uint32_t>(name[0]));
        task->SetStep(WorkProc<&Actor::OnStep>);
        task->SetDrawProc(WorkProc<&Actor::OnDraw>);
        task->SetMessageHandler(WorkProc<&Actor::OnMessage>);
        task->Set(TaskFlag::Visible);
        return task;
    }
    static CTaskInfo* Add(CTaskInfo* parent, const std::string& name,
                          std::function<STaskResult(CTaskInfo&)> step = nullptr, TaskSlot* slot = nullptr) {
        CTaskInfo* const task = Create(name, std::move(step), slot);
        EXPECT_TRUE(TaskAttach(parent, task));
        return task;
    }
    static std::string Frame() {
        heard.clear();
        if (!TheTaskController->Frame()) {
            heard += "END";
        }
        return heard;
    }

    GsUIF::CControl control;
    static inline std::unique_ptr<GameWindow> window;
    static inline std::shared_ptr<IDirect3D9> direct3d;
    static inline std::unique_ptr<CGraphics> graphics;
};

STaskResult EndSelf(CTaskInfo& task) {
    task.Deactivate();
    return TaskResult_Yield;
}

}  // namespace

TEST_F(TaskController, AttachedTaskIsDrawnAtOnceAndMovesFromTheNextFrameOn) {
    CTaskInfo* const b = Add(nullptr, "b");
    Add(nullptr, "a");
    Add(b, "c");
    EXPECT_EQ(Frame(), "a.draw b.draw c.draw ");
    EXPECT_EQ(Frame(), "a.step b.step c.step a.draw b.draw c.draw ");
    b->Set(TaskFlag::Paused);
    EXPECT_EQ(Frame(), "a.step c.step a.draw c.draw ");
    b->Set(TaskFlag::Paused, false);
    EXPECT_TRUE(TaskSetDrawPriority(b, 0));
    EXPECT_EQ(Frame(), "a.step b.step c.step b.draw a.draw c.draw ");
}

// How tasks end, each seen from a family of three: p with its child c and grandchild d.
TEST_F(TaskController, EndsTasksInOrder) {
    const struct {
        const char* name;
        char who;
        std::function<void(CTaskInfo&)> end;
        const char* expected;
    } cases[] = {
        {"child deactivates itself", 'c', [](CTaskInfo& task) { task.Deactivate(); },
         "p.step c.step c(1,0) d(6,0) p(4,c) d(1,0) c(4,d) p.draw "
         "d(1,0) c(4,d) d.gone c(1,0) p(4,c) c.gone "},
        {"parent deactivates itself", 'p', [](CTaskInfo& task) { task.Deactivate(); },
         "p.step p(1,0) c(6,0) c(1,0) d(6,0) p(4,c) d(1,0) c(4,d) "
         "d(1,0) c(4,d) d.gone c(1,0) p(4,c) c.gone p(1,0) p.gone "},
        {"child is killed", 'c', [](CTaskInfo& task) { TaskKill(&task); },
         "p.step c.step c(1,0) d(6,0) p(4,c) p(3,c) c.gone d(1,0) p.draw d(1,0) d.gone p(4,c) "},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        TaskSlot slot;
        const auto step = [&c](CTaskInfo& task) {
            if (NameOf(task)[0] == c.who) {
                c.end(task);
            }
            return TaskResult_Yield;
        };
        CTaskInfo* const p = Add(nullptr, "p", step);
        CTaskInfo* const child = Add(p, "c", step, c.who == 'c' ? &slot : nullptr);
        Add(child, "d", step);
        Frame();
        EXPECT_EQ(Frame(), c.expected);
        EXPECT_EQ(slot.Get(), nullptr);
        if (c.who == 'c') {
            p->Deactivate();
        }
        Frame();
        EXPECT_EQ(Frame(), "");
    }
}

TEST_F(TaskController, PushedRootHidesTheOthersUntilItEnds) {
    Add(nullptr, "a");
    CTaskInfo* const b = Add(nullptr, "b");
    Add(b, "c");
    CTaskInfo* const kept = Add(nullptr, "k");
    kept->Set(TaskFlag::Kept);
    Frame();

    bool end = false;
    CTaskInfo* const modal = Create("m", [&end](CTaskInfo& task) { return end ? EndSelf(task) : TaskResult_Yield; });
    EXPECT_EQ(TaskPushRoot(modal), nullptr);
    EXPECT_TRUE(TaskIsRootPending());
    EXPECT_EQ(Frame(), "a.step b.step c.step k.step a.draw b.draw c.draw k.draw m(1,1) k(1,1) ");
    EXPECT_FALSE(TaskIsRootPending());
    EXPECT_EQ(control.GetLayer(), 1u);
    Add(modal, "n");
    Add(nullptr, "o");
    EXPECT_EQ(Frame(), "m.step k.step k.draw n.draw o.draw ");

    EXPECT_EQ(TheTaskController->BroadcastMessage(TaskMsg_FocusChanged, 1), S_OK);
    EXPECT_EQ(heard, "m.step k.step k.draw n.draw o.draw n(9,1) m(9,1) k(9,1) o(9,1) a(9,1) c(9,1) b(9,1) ");

    end = true;
    EXPECT_EQ(Frame(),
              "m.step m(1,0) n(6,0) n.step k.step o.step k.draw n.draw o.draw "
              "o(1,0) o.gone n(1,0) m(4,n) n.gone m(1,0) m.gone a(1,1) b(1,1) k(1,1) ");
    EXPECT_EQ(control.GetLayer(), 0u);
    EXPECT_EQ(Frame(), "a.step b.step c.step k.step a.draw b.draw c.draw k.draw ");
}

// Whatever waits below a modal screen, or moves from one root to the other, is linked nowhere for a while.
TEST_F(TaskController, TasksMayBeDestroyedWhileTheirRootIsHiddenOrChanges) {
    struct Owner : ITaskWork {
        ~Owner() override { TaskDestroy(owned); }
        TaskSlot owned;
    };
    TaskSlot hidden;
    Add(nullptr, "a", nullptr, &hidden);
    Frame();

    CTaskInfo* const modal = TaskCreate(nullptr, u"m");
    Owner* const owner = TaskAttachWork<Owner>(modal);
    modal->SetStep(TaskIdleProc);
    TaskPushRoot(modal);
    Frame();
    Add(nullptr, "k", nullptr, &owner->owned)->Set(TaskFlag::Kept);
    TaskDestroy(hidden);
    EXPECT_EQ(Frame(), "k.draw ");
    modal->Deactivate();
    EXPECT_EQ(Frame(), "k.step k.draw k(1,0) k.gone ");
    Frame();
    EXPECT_EQ(Frame(), "");
    EXPECT_EQ(TheTaskController->BroadcastMessage(TaskMsg_FocusChanged, 1), S_OK);
}

TEST_F(TaskController, ModalScreenThatFailsBeforeItOpensIsForgotten) {
    Add(nullptr, "a");
    CTaskInfo* const modal = Create("m");
    TaskPushRoot(modal);
    TaskDestroy(modal);
    EXPECT_FALSE(TaskIsRootPending());
    Frame();
    EXPECT_EQ(Frame(), "a.step a.draw ");

    CTaskInfo* const root = Create("r");
    TaskPushRoot(root);
    Frame();
    TaskDestroy(root);  // it is the only one at the top
    Frame();
    EXPECT_EQ(Frame(), "a.step a.draw ");
}

// However the screen ends, another one may open in the same frame, and the game goes on.
TEST_F(TaskController, ModalScreenThatEndsBeforeItOpensLeavesNoRoot) {
    const struct {
        const char* name;
        void (*end)(CTaskInfo*);
    } cases[] = {
        {"killed", TaskKill},
        {"deactivated", TaskDeactivate},
        {"deactivated and detached", TaskDeactivateDetach},
        {"destroyed", [](CTaskInfo* task) { TaskDestroy(task); }},
    };
    Add(nullptr, "a");
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        CTaskInfo* const modal = Create("m");
        Add(modal, "n");
        TaskPushRoot(modal);
        heard.clear();
        c.end(modal);
        EXPECT_FALSE(TaskIsRootPending());
        TheTaskController->Frame();
        EXPECT_NE(heard.find("n.gone"), std::string::npos);
        EXPECT_NE(heard.find("m.gone"), std::string::npos);
        EXPECT_EQ(Frame(), "a.step a.draw ");
    }
}

TEST_F(TaskController, TasksAreDrawnWithTheirOwnRoot) {
    CTaskInfo* const a = Add(nullptr, "a");
    Frame();
    CTaskInfo* const modal = Create("m");
    CTaskInfo* const n = Create("n");
    Add(n, "p");
    TaskAttach(modal, n);  // both before the screen opens
    TaskPushRoot(modal);
    EXPECT_EQ(Frame(), "a.step a.draw m(1,1) ");
    CTaskInfo* const b = Add(a, "b");  // below the hidden game
    EXPECT_TRUE(TaskSetDrawPriority(a, 'c'));
    EXPECT_EQ(Frame(), "m.step n.step p.step n.draw p.draw ");
    TaskAttach(b, n);  // into the hidden game
    EXPECT_EQ(Frame(), "m.step ");
    modal->Deactivate();
    Frame();
    EXPECT_EQ(Frame(), "a.step b.step n.step p.step b.draw a.draw n.draw p.draw ");
}

TEST_F(TaskController, TaskThatIsNeverAttachedTakesItsFamilyAlong) {
    CTaskInfo* const p = Create("p");
    Add(Add(p, "c"), "d");
    heard.clear();
    TaskDestroy(p);
    EXPECT_EQ(heard, "d(1,0) c(4,d) d.gone c(1,0) p(4,c) c.gone p.gone ");
    EXPECT_EQ(Frame(), "");
}

TEST_F(TaskController, DeviceDoesNotCallTasksWithoutTheirWork) {
    struct Screen : ITaskWork {
        bool OnDevice(CTaskInfo& /*task*/) { return true; }
    };
    CTaskInfo* const task = TaskCreate(nullptr);
    TaskAttachWork<Screen>(task);
    task->SetDeviceLostCallback(WorkProc<&Screen::OnDevice>);
    task->SetDeviceResetCallback(WorkProc<&Screen::OnDevice>);
    TaskAttach(nullptr, task);
    TaskKill(task);
    EXPECT_TRUE(TheTaskController->NotifyDeviceLost());
    EXPECT_TRUE(TheTaskController->NotifyDeviceReset());
}

TEST_F(TaskController, ResultsOfStepsEndTheApplication) {
    const struct {
        const char* name;
        int repeats;
        STaskResult last;
        bool goesOn;
        bool isError;
    } cases[] = {
        {"many repeats", 2999, TaskResult_Yield, true, false},
        {"too many repeats", 3000, TaskResult_Yield, false, true},
        {"exit", 0, TaskResult_Exit, false, false},
        {"error", 0, TaskResult_Error, false, true},
        {"unknown", 0, STaskResult{7}, false, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        int runs = 0;
        CTaskInfo* const task =
            Add(nullptr, "a", [&](CTaskInfo& /*task*/) { return runs++ < c.repeats ? TaskResult_Repeat : c.last; });
        EXPECT_TRUE(TheTaskController->Frame());
        EXPECT_EQ(TheTaskController->Frame(), c.goesOn);
        EXPECT_EQ(ExitErrorIsPending(), c.isError);
        ExitErrorReportShow();
        TaskKill(task);
        TheTaskController->Frame();
    }
    TheTaskController->GetFirstRoot()->Deactivate();
    EXPECT_FALSE(TheTaskController->Frame());
}

TEST_F(TaskController, TaskMovedInItsOwnStepLosesNobody) {
    CTaskInfo* const target = Add(nullptr, "z");
    Add(nullptr, "a", [target](CTaskInfo& task) {
        if (!task.GetParent()) {
            TaskAttach(target, &task);
        }
        return TaskResult_Yield;
    });
    CTaskInfo* const b = Add(nullptr, "b");
    Frame();
    EXPECT_EQ(Frame(), "a.step a(1,1) b.step z.step a.draw b.draw z.draw ");
    EXPECT_FALSE(TaskAttach(b, b));
}

TEST_F(TaskController, AsksBeforeQuitting) {
    Add(nullptr, "a")->Set(TaskFlag::QuitSuspended);
    Add(nullptr, "b");
    Frame();
    static int* confirmed = nullptr;
    TheTaskController->SetQuitCallback([](TaskSlot& slot, int& answer) {
        confirmed = &answer;
        Add(
            nullptr, "q", [](CTaskInfo& task) { return *confirmed ? EndSelf(task) : TaskResult_Yield; }, &slot);
        return S_OK;
    });
    TheTaskController->RequestQuitDialog();
    Frame();
    EXPECT_TRUE(TaskIsQuitDialogActive());
    TheTaskController->RequestQuitDialog();  // ignored: it is there
    CSSurface picture;
    ASSERT_EQ(picture.CreateSystemMemory(*graphics, 800, 600), S_OK);
    EXPECT_EQ(TheTaskController->AddCaptureTexture2(&picture, nullptr), S_OK);
    EXPECT_EQ(Frame(), "b.step q.step a.draw b.draw a.draw b.draw q.draw ") << "a picture of the game is without q";
    *confirmed = 1;
    EXPECT_EQ(Frame(), "b.step q.step q(1,0) END");
}

TEST_F(TaskController, SaveRequestReachesTheFirstRootAndStopsAtAFailure) {
    CTaskInfo* const root = TheTaskController->GetFirstRoot();
    CTaskInfo* const a = Add(root, "a");
    Add(a, "b");
    CTaskInfo* const c = Add(root, "c");
    heard.clear();
    EXPECT_EQ(TheTaskController->BroadcastSave(), S_OK);
    EXPECT_EQ(heard, "b(7,0) a(7,0) c(7,0) ");
    FindWork<Actor>(a)->answer = static_cast<int>(E_DISK_FULL);
    heard.clear();
    EXPECT_EQ(TheTaskController->BroadcastSave(), E_DISK_FULL);
    EXPECT_EQ(heard, "b(7,0) a(7,0) ");
    FindWork<Actor>(a)->answer = 0;
    TaskKill(c);
}

TEST_F(TaskController, CapturesOneFrame) {
    CTaskInfo* const task = TaskCreate(nullptr);
    static std::vector<int> passes;
    passes.clear();
    task->SetReleaseCallback(TaskIdleProc);
    task->SetStep(TaskIdleProc);
    task->SetDrawProc([](CTaskInfo& /*task*/) {
        passes.push_back(TaskGetDrawPass());
        TaskGetScreenArea()->AddRect({.a = 10, .b = 10, .c = 5, .d = 5});
        return TaskResult_Yield;
    });
    task->Show();
    TaskAttach(nullptr, task);
    graphics->SetClearColor(COLORREF::Rgb(10, 20, 30));

    CSTexture texture;
    CSSurface surface;
    CEsMosaicArea area(20, 800, 600);
    ASSERT_EQ(texture.CreateSystemMemory(*graphics, 1024), S_OK);
    ASSERT_EQ(surface.CreateSystemMemory(*graphics, 800, 600), S_OK);
    EXPECT_EQ(TaskAddCaptureTexture(&texture), S_OK);
    EXPECT_EQ(TheTaskController->AddCaptureTexture2(&surface, &area), S_OK);
    Frame();
    EXPECT_EQ(passes, (std::vector{2, 0}));
    EXPECT_EQ(area.GetShapes().size(), 1u);
    EXPECT_EQ(ReadPixels(texture).At(5, 5), D3DCOLOR::Argb(255, 10, 20, 30));
    EXPECT_EQ(ReadPixels(surface.GetSurface()).At(5, 5), D3DCOLOR::Argb(255, 10, 20, 30));

    Frame();
    EXPECT_EQ(passes, (std::vector{2, 0, 0}));
    EXPECT_EQ(TaskRemoveCaptureTexture(&texture), S_FALSE);
}

TEST_F(TaskController, SlotFollowsItsTask) {
    TaskSlot slot;
    CTaskInfo* const task = Create("a", nullptr, &slot);
    EXPECT_EQ(TaskCreate(&slot, u"b"), task);
    EXPECT_EQ(NameOf(*task), "b");
    TaskSlot moved = std::move(slot);
    EXPECT_EQ(moved.Get(), task);
    { const TaskSlot gone = std::move(moved); }
    TaskDestroy(task);
    EXPECT_EQ(heard, "a.gone ");
}

TEST_F(TaskController, WhatEndsWithAWorkNoLongerSendsItMessages) {
    struct Owner : ITaskWork {
        ~Owner() override { TaskKill(dialog); }
        TaskSlot dialog;
    };
    CTaskInfo* const task = TaskCreate(nullptr, u"a");
    task->SetStep(TaskIdleProc);
    Owner* const owner = TaskAttachWork<Owner>(task, TaskReleaseWorkProc);
    task->SetMessageHandler([](CTaskInfo& self, int, std::intptr_t) {
        heard += self.GetWork() ? "" : "too late ";
        return 0;
    });
    EXPECT_TRUE(TaskAttach(nullptr, task));
    Add(task, "b", nullptr, &owner->dialog);
    heard.clear();
    TaskKill(task);
    EXPECT_EQ(heard.find("too late"), std::string::npos);
    Frame();
}

TEST_F(TaskController, WorkOfAnotherClassIsRefused) {
    struct Other : ITaskWork {};
    CTaskInfo* const task = Create("a");
    Other* other = nullptr;
    EXPECT_EQ(GetWork(task, other), E_WRONG_TYPE);
    EXPECT_EQ(TaskAttachWork<Other>(task), nullptr);
    EXPECT_NE(TaskAttachWork<Actor>(task), nullptr);
    task->ClearWork();
    EXPECT_EQ(GetWork(task, other), E_NOT_INITIALISED);
    EXPECT_EQ(GetWork<Other>(nullptr, other), E_INVALIDARG);
    TaskDestroy(task);
}
