#include "advobject/AdvObjectScript.h"

#include "StageTest.h"
#include "advobject/AdvObjectBg.h"
#include "app/InputPlus.h"

using AdvObjectScript = StageTest;
using AdvObject::CObject;

TEST_F(AdvObjectScript, PicturesAreShownMovedFadedAndDeleted) {
    Run(R"(
        object-create 1, 1, 1, 0, 0, 0, 0, 0, 0, 255, 0xFFFFFF, 1
        object-image 1, 1, 1, 1, 0
        object-create 2, 1, 2, 5, 400, 600, 0, 0, 0, 255, 0xFFFFFF, 1
        object-align 2, 1, 1, 2                  # stands in the middle of the lower edge
        object-image 2, 1, 2, 1, 0
        object-create 2, 2, 2, 4, 360, 420, 0, 0, 0, 255, 0xFFFFFF, 1
        object-image 2, 2, 2, 2, 0               # partly behind the first
        object-image-wait 2, 0, 0
        set a, 1
        object-move 2, 1, 1, 100, 1, 200, 0
        object-fade 2, 1, 2, 100, 0, 0
        object-motion-wait 2, 1, 1, 0
        set a, 2
        object-delete 2, 0
        wait 9999, 0
    )");
    EXPECT_EQ(Value(u"a"), 0);
    EXPECT_EQ(ReadScreen(*TheGraphics.GetDevice()).At(10, 10), Nothing);  // still loading
    Pixels screen = Frame();
    EXPECT_EQ(Value(u"a"), 1);
    EXPECT_EQ(screen.At(10, 10), Grey);
    EXPECT_EQ(screen.At(349, 599), Grey);
    EXPECT_EQ(screen.At(350, 599), Red);
    EXPECT_EQ(screen.At(449, 400), Red);
    EXPECT_EQ(screen.At(450, 400), Grey);
    EXPECT_EQ(screen.At(399, 420), Red);

    screen = Frame(50);
    EXPECT_EQ(screen.At(449, 400), Grey);
    EXPECT_EQ(screen.At(450, 400), D3DCOLOR{0xFFBF4040});
    EXPECT_EQ(screen.At(549, 599), D3DCOLOR{0xFFBF4040});
    EXPECT_EQ(screen.At(380, 430), Green);

    screen = Frame(50);
    EXPECT_EQ(Value(u"a"), 2);
    EXPECT_EQ(screen.At(380, 430), Grey);
    EXPECT_EQ(TheObjectManager.GetObjects().size(), 1u);
}

TEST_F(AdvObjectScript, ANewPictureTakesTheOldOnesPlaceWhenItIsThere) {
    Run("object-create 1, 1, 1, 0, 0, 0, 0, 0, 0, 255, 0xFFFFFF, 1\nobject-image 1, 1, 1, 1, 0\n"
        "object-image-wait 1, 1, 1\nset a, 1\nobject-image 1, 1, 1, 2, 0\nyield\n"
        "object-image 1, 1, 1, 2, 0\nwait 9999, 0\n");
    EXPECT_EQ(Value(u"a"), 1);  // it waited within the frame
    EXPECT_EQ(ReadScreen(*TheGraphics.GetDevice()).At(0, 0), Grey);
    CObject& object = Object(1);
    EXPECT_TRUE(object.IsLoading());
    ScriptTest::Frame();  // asks for the same picture again while it is loading
    EXPECT_TRUE(object.IsLoading());
    EXPECT_EQ(Frame().At(0, 0), Blue);

    object.SetImage(AdvObject::MakeImageId(AdvObject::ImageBank::Background), true);
    EXPECT_EQ(Frame().At(0, 0), Blue);
    EXPECT_EQ(Frame().At(0, 0), Blue);
    EXPECT_FALSE(object.IsLoading());
    EXPECT_EQ(object.Refresh(), S_OK);
    EXPECT_EQ(Frame().At(0, 0), Grey);
}

TEST_F(AdvObjectScript, WhatCommandsDoToAnObject) {
    const std::string create = "object-delete 2, 0\nobject-create 2, 1, 0, 7, -5, 20, 30, 40, 0, 100, 0x123456, 1\n";
    const struct {
        const char* command;
        std::function<std::int32_t(const CObject&)> get;
        std::int32_t value;
    } cases[] = {
        {"", [](const CObject& o) { return o.GetPosition().x; }, -5},
        {"", [](const CObject& o) { return static_cast<std::int32_t>(o.GetTask()->GetDrawPriority()); }, 0x4000007},
        {"object-position 2, 0, 1, 10, 0", [](const CObject& o) { return o.GetPosition().x; }, 5},
        {"object-position 0, 0, 0, 10, 1", [](const CObject& o) { return o.GetPosition().x; }, 10},
        {"object-offset 2, 1, 1, 3, 4", [](const CObject& o) { return o.GetOrigin().y; }, 4},
        {"object-align 2, 1, 2, 1", [](const CObject& o) { return o.GetOrigin().x * 100 + o.GetOrigin().y; }, 3020},
        {"object-zoom 2, 1, 1, 50, -50", [](const CObject& o) { return o.GetZoom().x * 1000 + o.GetZoom().y; }, 150050},
        {"object-rotation 2, 1, 0, 3550\nobject-rotation 2, 1, 1, 100", &CObject::GetRotation, 50},
        {"object-rotation 2, 1, 0, -3700", &CObject::GetRotation, -100},
        {"object-opacity 2, 1, 0, 300", &CObject::GetOpacity, 255},
        {"object-opacity 2, 1, 0, -5", &CObject::GetOpacity, 0},
        {"object-opacity 2, 1, 1, -300", &CObject::GetOpacity, 0},
        {"object-opacity 2, 1, 1, 300", &CObject::GetOpacity, 255},
        {"object-opacity 2, 1, 2, 7", &CObject::GetOpacity, 100},
        {"object-color 2, 1, 255", [](const CObject& o) { return o.GetParam().color.Red() + 0; }, 255},
        {"object-image 2, 1, 1, 0, 0", &CObject::GetImageId, -1},
        {"object-image 2, 1, 0, 0, 0", &CObject::GetImageId, 0},
        {"object-image 2, 1, 2, 2, 0", &CObject::GetImageId, 20000001},
        {"object-image 2, 1, 2, 2, 0\nobject-image 2, 1, 0, -1, 0", &CObject::GetImageId, -1},
        {"object-show 2, 1, 0", [](const CObject& o) { return o.IsVisible() + 0; }, 0},
        {"object-position 2, 9, 0, 1, 1", [](const CObject& o) { return o.GetPosition().x; }, -5},
        {"object-position 2, 1, 0, 0x7FFFFFFF, 0\nobject-position 2, 1, 1, 1, 0",
         [](const CObject& o) { return o.GetPosition().x; }, INT32_MIN},
        {"object-rotation 2, 1, 0, 3599\nobject-rotation 2, 1, 1, 0x7FFFFFFF", &CObject::GetRotation, -850},
        {"object-position 2, 1, 0, 0x7FFFFFFF, 0\nobject-move 2, 1, 1, 9, 1, 1, 0\nobject-move 2, 1, 1, 9, 1, 0, 0",
         [](const CObject& o) { return o.GetPosition().x; }, INT32_MIN},
        {"object-move 2, 1, 11, 0, 0, 1, 1", [](const CObject& o) { return o.FindModule(21) != nullptr; }, 0},
        {"object-move 2, 1, 10, 0, 0, 1, 1", [](const CObject& o) { return o.FindModule(20) != nullptr; }, 1},
    };
    for (const auto& row : cases) {
        EXPECT_EQ(Run(create + row.command + "\nyield\n"), TaskResult_Yield) << row.command;
        EXPECT_EQ(row.get(Object(11)), row.value) << row.command;
    }
    const char* const forbidden[] = {"object-create 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0",
                                     "object-align 2, 1, 3, 0",
                                     "object-blend 2, 1, 21",
                                     "object-image 2, 1, 3, 1, 0",
                                     "object-image 2, 1, 7, 1, 0",
                                     "object-delete 5, 0"};
    for (const char* const command : forbidden) {
        testing::internal::CaptureStderr();
        EXPECT_EQ(Run(create + command + "\nyield\n"), TaskResult_Yield) << command;
        EXPECT_FALSE(testing::internal::GetCapturedStderr().empty()) << command;
    }
}

TEST_F(AdvObjectScript, AWaitForAMotionEndsWithItOrWithThePlayersClick) {
    const std::string script =
        "set a, 0\nobject-create 2, 1, 0, 0, 0, 0, 0, 0, 0, 255, 0, 1\nobject-move 2, 1, 1, 1000, 0, 100, 0\n"
        "object-motion-wait 2, 1, 1, ";
    const struct {
        bool skippable, click, effects;
        int position;
    } cases[] = {{true, false, true, 9}, {true, true, true, 100}, {false, true, true, 9}, {false, false, false, 100}};
    for (const auto& row : cases) {
        SetSkipState(false);
        TheSystemInf.SetScreenEffect(row.effects);
        Run(script + std::to_string(row.skippable) + "\nset a, 1\nyield\n");
        TheInput.AddButtons(0, row.click ? Button::Confirm : 0, 0, 0);
        Frame(100);
        TheInput.ClearState();
        EXPECT_EQ(Object(11).GetPosition().x, row.position);
        EXPECT_EQ(Value(u"a"), row.position == 100 ? 1 : 0);
    }
    Run("object-motion-wait 2, 1, 9, 0\nset a, 7\nyield\n");
    EXPECT_EQ(Value(u"a"), 7);
}

TEST_F(AdvObjectScript, ASkippedMotionLeavesTheObjectToTheNextCommand) {
    Run("object-create 2, 1, 0, 0, 0, 0, 0, 0, 0, 255, 0, 1\nobject-move 2, 1, 1, 1000, 0, 100, 0\n"
        "object-motion-wait 2, 1, 1, 1\nobject-position 2, 1, 0, 7, 0\nwait 9999, 0\n");
    TheInput.AddButtons(0, Button::Confirm, 0, 0);
    Frame();
    TheInput.ClearState();
    Frame();
    EXPECT_EQ(Object(11).GetPosition().x, 7);
    EXPECT_EQ(Object(11).FindModule(11), nullptr);
}

TEST_F(AdvObjectScript, BackgroundsCanBePlainColours) {
    ASSERT_EQ(AdvObjectCreateBg(TheObjectManager, 1, 0, 0, 0), S_OK);
    ASSERT_EQ(AdvObjectCreateColorBg(TheObjectManager, 2, 0, 1, COLORREF::Rgb(0, 255, 0)), S_OK);
    Frame();
    Pixels screen = Frame();
    EXPECT_EQ(screen.At(0, 0), Green);
    EXPECT_EQ(screen.At(799, 599), Green);
    ASSERT_EQ(AdvObjectCreateCanvasBg(TheObjectManager, 2, 0, 1, {800, 600}), S_OK);
    EXPECT_EQ(Frame().At(0, 0), Grey);
    EXPECT_EQ(AdvObjectCreateBg(TheObjectManager, 11, 0, 0, 0), E_INVALIDARG);

    ASSERT_EQ(AdvObjectCreateColorBg(TheObjectManager, 2, 0, 1, COLORREF::Rgb(0, 255, 0)), S_OK);
    EXPECT_EQ(Frame().At(0, 0), Green);
    ASSERT_EQ(AdvObjectCreateBg(TheObjectManager, 2, 0, 1, 1), S_OK);
    EXPECT_TRUE(TheTaskController->Frame());
    EXPECT_TRUE(Object(2).IsLoading());
    EXPECT_EQ(ReadScreen(*TheGraphics.GetDevice()).At(0, 0), Green);  // until the picture is there
    EXPECT_EQ(Frame().At(0, 0), Blue);
    AdvObjectDeleteAllBg(TheObjectManager);
    EXPECT_EQ(Frame().At(0, 0), Nothing);
}
