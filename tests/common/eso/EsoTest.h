// Animations from their sources, played on a screen.
#pragma once

#include "AnimationWriter.h"
#include "AppFolders.h"
#include "EsoOnePlay.h"
#include "PictureWriter.h"
#include "TestFiles.h"
#include "TestGraphics.h"
#include "app/FrameTimer.h"
#include "app/ThreadWorker.h"
#include "directgraphics/Scene.h"
#include "text/Text.h"

inline constexpr D3DCOLOR Nothing{0xFF000000}, Red{0xFFFF0000}, Green{0xFF00FF00}, Blue{0xFF0000FF};

class EsoTest : public GraphicsFixture {
protected:
    void SetUp() override {
        GraphicsFixture::SetUp();
        AppFolders().data = folder.Root() + u"data/";
        PutPicture("dgsg/red.png", Red);
        PutPicture("dgsg/green.png", Green);
        PutPicture("dgsg/blue.png", Blue);
    }
    void TearDown() override {
        EXPECT_EQ(EsoCountObjects(), 0u);
        CEsoOnePlay::StaticRelease();
        EXPECT_EQ(TheEsoTextures.Count(), 0u);
        AppFolders() = {};
        GraphicsFixture::TearDown();
    }

    void PutPicture(const std::string& name, D3DCOLOR color, std::uint32_t edge = 100) {
        folder.Put("data/" + name, EncodePng({edge, edge, [&](int, int) { return color; }}));
    }

    /// The source is a layer's commands, or whole layers, of which "main" is played.
    void Load(CEsoOnePlay& player, std::string source) {
        if (!source.starts_with("layer")) {
            source = "layer main 800 600 10\n" + source;
        }
        const std::string name = "test" + std::to_string(++files) + ".eso";
        folder.Put("data/dgcp/" + name, MakeAnimation(source));
        ASSERT_EQ(player.Load(FromUtf8(name), u"main"), S_OK);
    }
    static void Step(CEsoOnePlay& player, int frames = 1) {
        for (; frames > 0; --frames) {
            player.Update(-1, false);
        }
    }
    Pixels Draw(CEsoOnePlay& player) {
        BeginOn(Black);
        player.Draw();
        return EndAndRead();
    }

    TempFolder folder;
    int files = 0;
};
