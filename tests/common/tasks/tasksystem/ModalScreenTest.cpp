#include "tasksystem/ModalScreen.h"

#include "TestGraphics.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Scene.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskUtility.h"
#include "userinterface/UIFControl.h"

namespace {

constexpr D3DCOLOR GamePixel = D3DCOLOR::Argb(255, 255, 0, 0);
constexpr D3DCOLOR DialogPixel = D3DCOLOR::Argb(255, 0, 0, 0);

std::string heard;

/// A task that fills its part of the screen.
template <std::int32_t left, std::int32_t right>
CTaskInfo* AddPainter(CTaskInfo* parent, TaskSlot* slot, COLORREF color) {
    static COLORREF paint;
    paint = color;
    CTaskInfo* const task = TaskCreate(slot, u"painter");
    task->SetReleaseCallback([](CTaskInfo&) {
        heard += "painter ";
        return TaskResult_Yield;
    });
    task->SetStep(TaskIdleProc);
    task->SetDrawProc([](CTaskInfo&) {
        const CScene scene;
        MayFail(GsFillRect(TheGraphics, RECT{left, 0, right, 600}, {}, paint));
        return TaskResult_Yield;
    });
    task->SetDrawPriority(10);
    task->Show();
    TaskAttach(parent, task);
    return task;
}

class Screen final : public CModalScreen {
public:
    ~Screen() override { heard += "work "; }
    HRESULT CreateScreen(CTaskInfo& root, TaskSlot& screen) override {
        AddPainter<400, 800>(&root, &screen, COLORREF::Rgb(0, 0, 0));
        opened = screen;
        return S_OK;
    }
    void OnScreenEnded() override { heard += "ended "; }

    static inline CTaskInfo* opened;
};

class ModalScreen : public GraphicsFixture {
protected:
    void SetUp() override {
        GraphicsFixture::SetUp();
        control.ResetRoot();
        TheTaskController = std::make_unique<CTaskController>(control, TheGraphics);
        TheTaskController->GetFirstRoot()->SetStep(TaskIdleProc);
        game = AddPainter<0, 800>(nullptr, nullptr, COLORREF::Rgb(255, 0, 0));
        TheTaskController->Frame();
        heard.clear();
    }
    void TearDown() override {
        TheTaskController.reset();
        GraphicsFixture::TearDown();
    }
    static std::pair<D3DCOLOR, D3DCOLOR> Frame() {
        EXPECT_TRUE(TheTaskController->Frame());
        const Pixels screen = ReadScreen(*TheGraphics.GetDevice());
        return {screen.At(100, 300), screen.At(700, 300)};
    }

    GsUIF::CControl control;
    CTaskInfo* game = nullptr;
};

}  // namespace

TEST_F(ModalScreen, StandsBeforeTheGamesLastPicture) {
    ASSERT_EQ(ModalScreenOpen(std::make_unique<Screen>(), u"modal"), S_OK);
    EXPECT_EQ(ModalScreenOpen(std::make_unique<Screen>(), u"second"), E_ROOT_PENDING);
    heard.clear();
    EXPECT_EQ(Frame(), std::pair(GamePixel, GamePixel));
    EXPECT_EQ(Frame(), std::pair(GamePixel, DialogPixel));
    EXPECT_EQ(Frame(), std::pair(GamePixel, DialogPixel));
    Screen::opened->Deactivate();
    Frame();
    Frame();
    EXPECT_EQ(heard, "ended painter work ");
    EXPECT_EQ(Frame(), std::pair(GamePixel, GamePixel));
}

TEST_F(ModalScreen, MayBeKilledAtAnyTime) {
    for (int frames = 0; frames < 4; ++frames) {
        SCOPED_TRACE(frames);
        heard.clear();
        TaskSlot slot;
        ASSERT_EQ(ModalScreenOpen(std::make_unique<Screen>(), u"modal", &slot), S_OK);
        for (int frame = 0; frame < frames; ++frame) {
            Frame();
        }
        TaskKill(slot);
        EXPECT_EQ(heard, frames < 2 ? "work " : "painter work ");
        Frame();
        EXPECT_EQ(Frame(), std::pair(GamePixel, GamePixel));
        EXPECT_EQ(control.GetLayer(), 0u);
    }
}
