#include <cmath>
#include <cstring>

#include "EsoTest.h"
#include "SoundWriter.h"
#include "sound/SoundDevice.h"
#include "soundcontrol/SoundControl.h"
#include "systemoption/SystemInf.h"
#include "threads/Clock.h"

namespace {

constexpr char RedInTheMiddle[] = "object a\ntexture a red.png\nshow a\nmove a 400 300 0\n";

}  // namespace

TEST_F(EsoTest, ShowsEachKindOfObject) {
    const struct {
        const char* name;
        std::string source;
        int frames;
        struct {
            int x, y;
            D3DCOLOR color;
        } pixels[3];
    } cases[] = {
        {"in space", RedInTheMiddle, 1, {{400, 300, Red}, {352, 300, Red}, {340, 300, Nothing}}},
        {"on the screen",
         "object a screen\ntexture a red.png\nshow a\nmove a 100 100 0",
         1,
         {{52, 52, Red}, {148, 148, Red}, {153, 100, Nothing}}},
        {"a quad", "quad q 200 100 0 0 1 1\nshow q\nmove q 400 300 0", 1, {{310, 260, Blue}, {290, 300, Nothing}}},
        {"earlier ones lie above later ones",
         "object a\ntexture a green.png\nshow a\nmove a 440 300 0\nobject b\ntexture b red.png\nshow b\nmove b 400 300 "
         "0",
         1,
         {{420, 300, Green}, {370, 300, Red}}},
        {"added colours",
         "object a add\ntexture a red.png\nshow a\nmove a 400 300 0\nobject b\ntexture b green.png\nshow b\nmove b 400 "
         "300 0",
         1,
         {{400, 300, D3DCOLOR{0xFFFFFF00}}}},
        {"children",
         std::string(RedInTheMiddle) + "object b parent a\ntexture b green.png\nshow b\nmove b 164 64 0",
         1,
         {{400, 300, Red}, {500, 300, Green}}},
        {"half of a way",
         "object a\ntexture a red.png\nshow a\n0..1 move a 100 300 0 to 700 300 0",
         16,
         {{400, 300, Red}, {100, 300, Nothing}}},
        {"two that name each other as parent",
         "object a\nobject b parent a\ntexture a red.png\nshow a\nmove a 400 300 0",
         1,
         {{400, 300, Red}}},
        {"a nested layer, whose objects all show the last picture",
         "layer main 800 600 10\nnested n part from 0 to 5\nmove n 400 300 0\n"
         "layer part 200 200 5\nobject a\ntexture a red.png\nshow a\nmove a 100 100 0\n"
         "object b\ntexture b green.png\n0.5..5 show b\nmove b 0 100 0",
         20,
         {{400, 300, Green}, {300, 300, Green}}},
        {"a camera",
         std::string(RedInTheMiddle) + "camera c 0 0\nlook c 700 300 0\neye c 700 300 -750",
         1,
         {{100, 300, Red}, {400, 300, Nothing}}},
        {"a picture that is missing",
         "object a\ntexture a none.png\nshow a\nmove a 400 300 0",
         1,
         {{400, 300, Nothing}}},
    };
    for (const auto& test : cases) {
        CEsoScene scene;
        CEsoOnePlay player(scene);
        player.Initialize();
        Load(player, test.source);
        Step(player, test.frames);
        player.UpdateCamera();
        const Pixels screen = Draw(player);
        for (const auto& pixel : test.pixels) {
            EXPECT_EQ(pixel.color.value ? screen.At(pixel.x, pixel.y) : D3DCOLOR{}, pixel.color)
                << test.name << " at " << pixel.x << ' ' << pixel.y;
        }
    }
}

TEST_F(EsoTest, TimeBecomesFrames) {
    CEsoOnePlay player;
    player.Initialize();
    Load(player, "object a screen\ntexture a red.png\nshow a\n0..9.9666 move a 0 0 0 to 299 0 0");
    const struct {
        int milliseconds, frames;
    } cases[] = {{0, 0}, {32, 0}, {33, 1}, {100, 3}, {1000, 30}, {-1, 1}, {-5, 0}};
    for (const auto& test : cases) {
        player.Restart(true);
        player.Update(500, false);  // one frame, whatever the time
        player.Update(test.milliseconds, false);
        EXPECT_EQ(std::lround(player.GetObject(0)->matrix.GetPosition().x) + 400, test.frames) << test.milliseconds;
    }
}

TEST_F(EsoTest, EndsLoopsAndStartsAgain) {
    CEsoOnePlay player;
    player.Initialize();
    const std::string source = "layer main 800 600 2\n" + std::string(RedInTheMiddle);
    Load(player, source);
    Step(player, 60);
    EXPECT_FALSE(player.Update(0, false));
    EXPECT_EQ(Draw(player).At(400, 300), Red);
    EXPECT_TRUE(player.Update(-1, false));
    EXPECT_EQ(Draw(player).At(400, 300), Nothing);

    player.Restart(true);
    player.SetLoop(true);
    Step(player, 1);
    player.ReplaceObjectTexture(u"green.png", 0);
    Step(player, 100);
    EXPECT_FALSE(player.Update(-1, false));
    EXPECT_EQ(Draw(player).At(400, 300), Green);

    player.Restart(true);
    player.SetKeepShownAtEnd(true);
    Step(player, 100);
    EXPECT_EQ(Draw(player).At(400, 300), Red);
}

TEST_F(EsoTest, SkippingEndsWithThePassOrAtAnObjectThatForbidsIt) {
    CEsoOnePlay player;
    player.Initialize();
    Load(player, RedInTheMiddle);
    player.SetLoop(true);
    player.SkipToEnd();
    player.Update(0, false);
    EXPECT_TRUE(player.TakeSkipFinished());

    player.SetPause(true);
    player.SkipToEnd();
    player.Update(0, false);
    EXPECT_FALSE(player.TakeSkipFinished());

    Load(player, std::string(RedInTheMiddle) + "2..3 object stop noskip");
    player.SkipToEnd();
    EXPECT_FALSE(player.Update(0, false));
    EXPECT_TRUE(player.HasNoSkipObject());
    EXPECT_FALSE(player.TakeSkipFinished());
}

TEST_F(EsoTest, NestedObjectsAppearAnewInEveryPass) {
    folder.Put("data/dgcp/late.eso", [] {
        std::vector<std::byte> file = MakeAnimation(
            "layer main 800 600 1\nnested n part from 0 to 5\nmove n 400 300 0\n"
            "layer part 100 100 5\nobject a\ntexture a red.png\nshow a\nmove a 50 50 0");
        const float appears = 0.5f;
        std::memcpy(file.data() + 57 + 100 + 4 + 16, &appears, sizeof appears);
        return file;
    }());
    CEsoOnePlay player;
    player.Initialize();
    ASSERT_EQ(player.Load(u"late.eso", u"main"), S_OK);
    player.SetLoop(true);
    for (int pass = 0; pass < 2; ++pass) {
        Step(player, 15);
        EXPECT_EQ(Draw(player).At(400, 300), Nothing) << pass;
        Step(player, 16);
        EXPECT_EQ(Draw(player).At(400, 300), Red) << pass;
    }
}

TEST_F(EsoTest, PlayersDontTakeAnythingFromEachOther) {
    const std::string shown = std::string(RedInTheMiddle) + "object s shadow\ntexture s blue.png\nshow s\n";
    const std::function<void(std::unique_ptr<CEsoOnePlay>&)> ends[] = {
        [](auto& player) { player.reset(); },
        [](auto& player) { player->Release(); },
        [](auto& player) { player->Reset(); },
        [](auto& player) { player->ReleaseOwnTextures(), player.reset(); },
        [](auto& player) { CEsoOnePlay::ReleaseAllTextures(), player.reset(); },
        [](auto& player) { CEsoOnePlay::SurrenderTextures(), player.reset(); },
        [](auto&) { CEsoOnePlay::StaticRelease(); },
    };
    for (const auto& end : ends) {
        auto first = std::make_unique<CEsoOnePlay>();
        CEsoOnePlay second;
        for (CEsoOnePlay* player : {first.get(), &second}) {
            player->Initialize();
            Load(*player, shown);
            Step(*player, 3);
        }
        end(first);
        Step(second, 3);
        EXPECT_EQ(Draw(second).At(400, 300), Red);
    }
}

TEST_F(EsoTest, APlayerKeepsThePlaceOfItsPictures) {
    PutPicture("other/red.png", Green);
    CEsoOnePlay mine, yours;
    mine.Initialize();
    yours.Initialize();
    Load(mine, RedInTheMiddle);
    CEsoOnePlay::SetArchive(u"other.arc", u"dgcp\\");
    Load(yours, "object a\ntexture a red.png\nshow a\nmove a 600 300 0");
    Step(mine);
    Step(yours);
    const Pixels screen = Draw(mine);
    EXPECT_EQ(screen.At(400, 300), Red);
    EXPECT_EQ(screen.At(600, 300), Green);
}

TEST_F(EsoTest, PicturesLoadInTheBackground) {
    PutPicture("dgsg/!.png", Blue);
    TheThreadWorker.Start();
    CEsoOnePlay player;
    player.Initialize();
    Load(player, std::string(RedInTheMiddle) + "object m\ntexture m missing.png\nshow m\nmove m 600 300 0");
    ASSERT_EQ(player.LoadTextureList(true, true), S_OK);
    HRESULT hr = S_FALSE;
    while (hr == S_FALSE) {
        hr = player.CheckTextureLoad();
    }
    EXPECT_EQ(hr, S_OK);
    ASSERT_EQ(player.LoadTextureList(false, true), S_OK);  // forgotten with the player
    Step(player);
    const Pixels screen = Draw(player);
    EXPECT_EQ(screen.At(400, 300), Red);
    EXPECT_EQ(screen.At(600, 300), Blue);
    player.Release();
    TheThreadWorker.Stop();
}

TEST_F(EsoTest, SoundsPlayOnceUnlessThePlayerIsMuted) {
    Clock::StartStepping();
    SoundDevice::OpenStepped();
    SystemInfResetAll();
    TheSystemInf.SetVolume(SoundChannel::Se, 255);
    const SoundSamples hum{.channels = 1, .samples = std::vector<std::int16_t>(SoundDevice::Rate / 2, 9000)};
    folder.Put("data/BtlSe/se0000.ogg", EncodeVorbis(hum));  // stands in for what is missing
    const auto hear = [] { return SoundDevice::Step(SoundDevice::Rate / 10).back(); };
    for (const bool mute : {false, true}) {
        CEsoOnePlay player;
        player.Initialize();
        Load(player, "0.1 sound missing");
        player.Update(0, mute);
        EXPECT_EQ(hear(), 0);
        player.Update(200, mute);
        EXPECT_EQ(hear() > 5000, !mute);
    }
    EXPECT_EQ(hear(), 0);  // it ended with its player
    CEsoOnePlay::StaticRelease();
    SoundShutdown();
    Clock::StopStepping();
}

TEST_F(EsoTest, TellsWhatItCameAcross) {
    CEsoOnePlay player;
    player.Initialize();
    Load(player,
         "object m marker2\n0.5 marker m\nobject c center\n0 move c 500 0 0\n0.2 offset 3 4 5\n"
         "0..0.1 object s flags 4\n0.3 marker s\n0.4 marker s");
    EXPECT_EQ(player.GetMarkerCount(), 2);
    player.SetMode(1);
    player.SetLayerParam(true);
    int markers = 0;
    for (int frame = 0; frame < 20; ++frame) {
        Step(player);
        markers += player.IsMarkerReached();
        EXPECT_EQ(player.HasMarkerObject1(), false);
    }
    EXPECT_EQ(markers, 2);
    EXPECT_EQ(player.GetCenterObjectX(), -100);
    EXPECT_EQ(player.GetOffset().x, -3);
    EXPECT_EQ(player.GetOffset().z, 5);
}

TEST(EsoObjects, LeaveTheirTreesAndNeverCloseACircle) {
    CTest3DObject root;
    EsoObject parent = EsoGetNewObject(), child = EsoGetNewObject();
    parent->SetParent(root);
    child->SetParent(*parent);
    EXPECT_FALSE(parent->SetParent(*child));
    EXPECT_FALSE(parent->SetParent(*parent));
    parent.reset();
    EXPECT_EQ(root.transformLink.FirstChild(), nullptr);
    EXPECT_EQ(child->transformLink.Parent(), nullptr);
    EXPECT_EQ(child->drawLink.Parent(), nullptr);
}

TEST(EsoObjects, ModesAndVariantsSwitchThemOnAndOff) {
    const struct {
        std::uint32_t flags;
        int mode, variants;
        bool enabled;
    } cases[] = {{0, 0, 0, true},     {0x20, 0, 0, false},  {0x20, 1, 0, true},  {0x200, 0, 0, false},
                 {0x200, 0, 1, true}, {0x100, 0, 1, false}, {0x100, 0, 2, true}, {0x400, 0, 4, true},
                 {0x300, 0, 2, true}, {0x220, 0, 1, false}, {0x220, 1, 1, true}, {0x220, 1, 0, false}};
    for (const auto& test : cases) {
        EXPECT_EQ(EsoIsEnabled(test.flags, test.mode, test.variants), test.enabled) << std::hex << test.flags;
    }
}

TEST_F(EsoTest, PlaysDamagedFiles) {
    const std::vector<std::byte> good = MakeAnimation(
        "layer main 800 600 1\ncamera c 1 50\nlook c 0 0 0 to 9 9 9\nroll c 5\nobject a shadow marker1\ntexture a "
        "red.png\n"
        "show a\nmarker a\nobject b parent a flags 4\ncurve b 0 0 0 to 9 9 0 by 1 1 1 and 2 2 2\nturny b 20\n"
        "nested n part from 0 to 0.5 shadow\nshake 2 5 5 5\nquad q 9 9 1 1 1 1\n0 sound x\n"
        "layer part 64 64 1\nobject d\ntexture d blue.png\nshow d\nalpha d 100\nnested e deep from 0 to 1\n"
        "layer deep 64 64 1\nobject f\ntexture f red.png\nshow f");
    std::uint32_t random = 1;
    CEsoOnePlay player;
    player.Initialize();
    for (int round = 0; round < 300; ++round) {
        std::vector<std::byte> bad = good;
        for (int change = 0; change < 3; ++change) {
            random = random * 1664525 + 1013904223;
            bad[57 + (random >> 8) % (bad.size() - 57)] = static_cast<std::byte>(random >> 24);
        }
        folder.Put("data/dgcp/bad.eso", bad);
        if (Failed(player.Load(u"bad.eso", u"main"))) {
            continue;
        }
        player.SetMode(3);
        player.SetLoop(true);
        for (int frame = 0; frame < 35; ++frame) {
            Step(player);
            TheEsoScene.UpdateTree();
            player.UpdateCamera();
        }
    }
    SUCCEED();
}
