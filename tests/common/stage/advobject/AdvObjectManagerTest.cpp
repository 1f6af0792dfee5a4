#include <cmath>

#include "advobject/AdvObjectManager.h"

#include "RoomSaveParts.h"
#include "StageTest.h"
#include "advobject/module/KeyFrameMotion.h"
#include "advobject/module/Shake.h"
#include "advobject/module/Vibrate.h"
#include "savecontrol/StateBlock.h"

using AdvObjectManager = StageTest;
using namespace AdvObject;

TEST_F(AdvObjectManager, AGameSavedInMidMotionAndMidLoadGoesOnAfterLoading) {
    Run(R"(
        object-create 1, 1, 1, 0, 0, 0, 0, 0, 0, 255, 0xFFFFFF, 1
        object-create 2, 1, 2, 0, 0, 0, 0, 0, 0, 255, 0xFFFFFF, 1
        object-image 2, 1, 2, 1, 0
        object-image-wait 2, 1, 1
        object-move 2, 1, 1, 200, 0, 200, 0
        object-create 3, 1, 0, 0, 0, 0, 50, 50, 0, 255, 0, 1    # a bare canvas isn't saved
        object-image 3, 1, 0, 0, 0
        yield
        object-image 1, 1, 1, 1, 0
        yield
        yield
    )");
    Frame(100);
    ASSERT_TRUE(Object(1).IsLoading());
    EXPECT_EQ(Object(11).GetPosition().x, 100);
    JoinRoomSaveParts();
    CLocalSavePrivateData& state = CurrentGameState();
    *state.Find(ObjectsSavePart) = TheObjectManager.SaveState();
    File file;
    ASSERT_EQ(file.Open(folder.Root() + u"save", FileMode::Create), S_OK);
    ASSERT_EQ(state.Write(file), S_OK);

    TheTaskController.reset();
    EXPECT_TRUE(TheObjectManager.GetObjects().empty());
    state.Clear();
    StartController();
    ASSERT_EQ(InitImageBuffer(4), S_OK);
    EXPECT_TRUE(TheObjectManager.GetObjects().empty());

    file.Seek(0, SeekFrom::Start);
    ASSERT_EQ(state.Read(file), S_OK);
    ASSERT_EQ(InitImageBuffer(1), S_OK);  // fewer pages than the places in the save ask for
    EXPECT_EQ(TheObjectManager.GetObjects().size(), 2u);
    Pixels screen = Frame(0);
    EXPECT_EQ(screen.At(700, 500), Grey);
    screen = Frame(100);
    EXPECT_EQ(Object(11).GetPosition().x, 100);  // the motion begins again where it began
    Frame(100);
    EXPECT_EQ(Object(11).GetPosition().x, 200);
    Frame();
    EXPECT_EQ(Object(11).FindModule(11), nullptr);
}

TEST_F(AdvObjectManager, TheStateOfAnEmptyStageAndOfAnObject) {
    EXPECT_EQ(TheObjectManager.SaveState().GetState(), CObjectSnapshot().GetState());
    EXPECT_EQ(CObjectSnapshot().GetState().size(), 20u);
    TheObjectManager.CreateObject(11, 3, AdvObjectBustupLayer, u"小雪");
    TheObjectManager.CreateObject(12, 3, AdvObjectNotSaved, u"hidden");
    const std::vector<std::byte> state = TheObjectManager.SaveState().GetState();
    ASSERT_EQ(state.size(), 20u + 169);
    EXPECT_EQ(ToHex(std::span(state).subspan(20, 12)), "4F 42 4A 43 0B 00 00 00 10 01 00 00");
    EXPECT_EQ(ToHex(std::span(state).subspan(20 + 4 + 95, 6)), "0F 5C EA 96 00 00");
}

TEST_F(AdvObjectManager, ADamagedStateChangesNothing) {
    CObject& object = CreatePicture(11);
    auto motion = std::make_unique<CModule_Animation_KeyFrameMotion>();
    motion->SetParam({CModule_Animation_KeyFrameMotion::MovesOpacity, {{}, {.time = 100}}});
    ASSERT_NE(object.AddModule(11, std::move(motion)), nullptr);
    object.Restart();
    const std::vector<std::byte> good = TheObjectManager.SaveState().GetState();
    TheObjectManager.DeleteAllObjects();
    TheObjectManager.CreateObject(77, 0, 0, u"");
    for (std::size_t i = 0; i < good.size(); ++i) {
        std::vector<std::byte> damaged = good;
        damaged[i] ^= std::byte{0x41};
        EXPECT_TRUE(Failed(TheObjectManager.LoadState(CObjectSnapshot(damaged)))) << i;
    }
    for (const std::size_t size : {std::size_t{0}, std::size_t{9}, std::size_t{100}, good.size() - 1}) {
        EXPECT_TRUE(Failed(TheObjectManager.LoadState(CObjectSnapshot({good.begin(), good.begin() + size})))) << size;
    }
    EXPECT_NE(TheObjectManager.FindObject(77), nullptr);
    ASSERT_EQ(TheObjectManager.LoadState(CObjectSnapshot(good)), S_OK);
    EXPECT_EQ(TheObjectManager.SaveState().GetState(), good);
}

TEST_F(AdvObjectManager, AnIdIsTakenUntilItsObjectMayBeReused) {
    CObject* const first = TheObjectManager.CreateObject(5, 1, AdvObjectFilterLayer, u"one");
    EXPECT_EQ(TheObjectManager.CreateObject(5, 2, 0, u"two"), nullptr);
    EXPECT_EQ(TheObjectManager.CreateObject(5, 2, AdvObjectReuse, u"two"), first);
    EXPECT_EQ(first->GetName(), u"one");
    EXPECT_EQ(first->GetTask()->GetDrawPriority(), 2u);
    first->DeactivateTask();
    EXPECT_NE(TheObjectManager.CreateObject(5, 2, AdvObjectReuse, u"two"), nullptr);
    Frame();
    EXPECT_EQ(Object(5).GetName(), u"two");
    Object(5).DeactivateTask();
    Frame();
    EXPECT_EQ(TheObjectManager.FindObject(5), nullptr);
}

TEST_F(AdvObjectManager, AmongEqualsTheOneThatWasShownLastStaysInFront) {
    CreatePicture(11);
    CreatePicture(12).SetColor(COLORREF::Rgb(255, 0, 0));
    const auto getFront = [this] { return Frame().At(410, 310); };
    ASSERT_EQ(getFront(), Nothing) << "red light on green";
    TheObjectManager.CreateObject(11, 0, AdvObjectReuse, u"");
    EXPECT_EQ(getFront(), Green);

    CTaskInfo* const screen = TaskCreate(nullptr, u"another screen");
    screen->SetStep(TaskIdleProc);
    TaskPushRoot(screen);
    EXPECT_EQ(getFront(), Green);
    EXPECT_EQ(getFront(), Nothing);
    screen->Deactivate();
    Frame();
    EXPECT_EQ(getFront(), Green);

    ASSERT_EQ(TheObjectManager.LoadState(TheObjectManager.SaveState()), S_OK);
    TheObjectManager.RefreshAll();
    Frame();
    EXPECT_EQ(getFront(), Green);
}

TEST_F(AdvObjectManager, ALoadedObjectGoesOnWithoutWhatCanNotStart) {
    using Motion = CModule_Animation_KeyFrameMotion;
    CObject& object = CreatePicture(11);
    auto endless = std::make_unique<Motion>();
    endless->SetParam({Motion::MovesPosition, {{}, {.time = 40000}}});
    object.AddModule(11, std::move(endless));
    object.SetImage(MakeImageId(ImageBank::Bustup, 99));
    ASSERT_EQ(TheObjectManager.LoadState(TheObjectManager.SaveState()), S_OK);
    TheObjectManager.RefreshAll();
    EXPECT_EQ(Object(11).FindModule(11), nullptr);
    EXPECT_EQ(Object(11).GetImageId(), NoImage);
}

TEST_F(AdvObjectManager, PicturesAreTurnedScaledTrimmedAndBlended) {
    CObject& object = CreatePicture(11);
    object.SetAnchor(AdvObjectCentre | AdvObjectMiddle);
    const struct {
        const char* what;
        std::function<void()> change;
        POINT inside, outside;
    } cases[] = {
        {"as it is", [] {}, {380, 280}, {379, 280}},
        {"trimmed", [&] { object.SetEdgeTrim(true, false); }, {381, 280}, {380, 280}},
        {"twice as wide",
         [&] {
             object.SetZoom({200, 100});
         },
         {370, 300},
         {400, 275}},
        {"turned by 45 degrees",
         [&] {
             object.SetZoom({100, 100}), object.SetRotation(450);
         },
         {400, 275},
         {382, 282}},
    };
    for (const auto& row : cases) {
        row.change();
        const Pixels screen = Frame();
        EXPECT_EQ(screen.At(row.inside.x, row.inside.y), Green) << row.what;
        EXPECT_EQ(screen.At(row.outside.x, row.outside.y), Nothing) << row.what;
    }
    object.SetBlendMode(4);
    EXPECT_EQ(Frame().At(400, 300), Nothing);
}

TEST_F(AdvObjectManager, AMotionFinishesByItsOwnLength) {
    using Motion = CModule_Animation_KeyFrameMotion;
    constexpr auto repeat = static_cast<std::uint32_t>(KeyFramePlay::Repeat);
    Motion::Key key{.time = 300};
    key.curves[Motion::PositionChannel] = Motion::Curve::Linear;
    key.values[Motion::PositionX] = 700;
    CObject& object = CreatePicture(11);
    const auto add = [&object](std::uint32_t id, Motion::Param param) -> CModule& {
        auto motion = std::make_unique<Motion>();
        motion->SetParam(std::move(param));
        CModule& added = *object.AddModule(id, std::move(motion));
        EXPECT_EQ(added.Restart(), S_OK);
        return added;
    };
    CModule& repeated = add(1, {Motion::MovesPosition | repeat, {{}, key}});
    Frame(100);
    const std::int32_t x = object.GetPosition().x;
    EXPECT_NEAR(x, 500, 1);
    repeated.Finish();
    EXPECT_EQ(object.GetPosition().x, x);  // a whole round further on
    EXPECT_TRUE(repeated.IsRunning());

    CModule& held = add(2, {Motion::HasStarted, {{.time = 3000}}});
    held.Finish();
    EXPECT_FALSE(held.IsRunning());
}

TEST_F(AdvObjectManager, AShakeReachesItsPeaksAndEnds) {
    CObject& object = CreatePicture(11);
    auto shake = std::make_unique<CModule_TempMotion_Shake>();
    using Shake = CModule_TempMotion_Shake;
    shake->SetParam({Shake::RemovesItself, Shake::Wave::Triangle, 0, {10, 0}, 200, 2, false});
    ASSERT_EQ(object.AddModule(1, std::move(shake))->Restart(), S_OK);
    EXPECT_EQ(Frame(90).At(409, 300), Nothing);  // a long frame stops at the peak
    EXPECT_EQ(object.GetMotion().position.x, 10);
    Frame(75);
    EXPECT_EQ(object.GetMotion().position.x, -5);
    Frame(25);
    EXPECT_EQ(object.GetMotion().position.x, -10);
    Frame(50);
    EXPECT_EQ(object.FindModule(1), nullptr);

    for (const auto& param : {Shake::Param{Shake::EndsObject, Shake::Wave{7}, 0, {10, 0}, 200, 2, false},
                              Shake::Param{Shake::EndsObject, Shake::Wave::Sine, 0, {10, 0}, 0, 1, false}}) {
        auto broken = std::make_unique<Shake>();
        broken->SetParam(param);
        EXPECT_EQ(CreatePicture(12).AddModule(1, std::move(broken))->Restart(), S_OK);
        Frame();
        Frame();
        EXPECT_EQ(TheObjectManager.FindObject(12), nullptr);
    }
}

TEST_F(AdvObjectManager, AVibrationStaysWithinItsRangesAndEnds) {
    using Vibrate = CModule_TempMotion_Vibrate;
    CObject& object = CreatePicture(11);
    auto vibrate = std::make_unique<Vibrate>();
    vibrate->SetParam({Vibrate::UniformScale | Vibrate::RemovesItself, 500, 10, 1000, {20, 0, 50, 50, 0}, {}});
    ASSERT_EQ(object.AddModule(1, std::move(vibrate))->Restart(), S_OK);
    bool moved = false;
    for (int i = 0; i < 49; ++i) {
        Frame(10);
        const SObjectMotion motion = object.GetMotion();
        moved |= motion.position.x != 0;
        EXPECT_LE(std::abs(motion.position.x), 20);
        EXPECT_EQ(motion.position.y, 0);
        EXPECT_EQ(motion.zoom.x, motion.zoom.y);
    }
    EXPECT_TRUE(moved);
    ASSERT_NE(object.FindModule(1), nullptr);
    Frame(10);
    EXPECT_EQ(object.FindModule(1), nullptr);
}

TEST_F(AdvObjectManager, ASavedSetOfModulesPaintsTheObjectsThatUseIt) {
    const auto module = [](ByteWriter& out, ModuleType type, std::uint32_t id, auto state) {
        std::size_t start = out.Size();
        out.WriteText("OMod");
        out.Write(type);
        out.WriteCrc(start);
        start = out.Size();
        out.WriteText("Modl");
        out.Write(id);
        out.Fill(8);
        out.Write(state);
        out.WriteCrc(start);
    };
    const auto object = [this](ByteWriter& out, std::uint32_t id, std::uint32_t modules) {
        const std::vector<std::byte> saved = [&] {
            TheObjectManager.DeleteAllObjects();
            CreatePicture(id);
            return TheObjectManager.SaveState().GetState();
        }();
        const std::size_t start = out.Size();
        out.WriteBytes(std::span(saved).subspan(20, 163));
        out.Write(modules);
        out.WriteCrc(start);
    };
    ByteWriter state;
    WriteStateListHead(state, StatePresetsTag, 1);
    object(state, 3, 1);
    module(state, ModuleType::FilterColor, 0, std::array<std::uint8_t, 7>{255, 0, 0, 0, 0, 255, 0});
    WriteStateListHead(state, StateObjectsTag, 1);
    object(state, 4, 1);
    module(state, ModuleType::Preset, 0, std::uint32_t{3});
    ASSERT_EQ(TheObjectManager.LoadState(CObjectSnapshot(state.Take())), S_OK);
    TheObjectManager.RefreshAll();
    EXPECT_EQ(Frame().At(410, 310), Blue);
    TheObjectManager.DeletePresetSets();
    EXPECT_EQ(Frame().At(410, 310), Green);
}
