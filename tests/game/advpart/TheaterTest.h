// A theater with scripts, animations and a stage made for the test.
#pragma once

#include "AnimationWriter.h"
#include "BloomTexture.h"
#include "SceneAssembler.h"
#include "StageTest.h"
#include "theater/AdvTheater.h"

class TheaterTest : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        for (CBloomTexture& texture : TheBloomTextures) {
            ASSERT_EQ(texture.Create(TheGraphics), S_OK);
        }
        // Each stands in the middle for a second and speaks halfway.
        for (const auto& [name, color] : {std::pair("red", Red), std::pair("green", Green)}) {
            const std::string picture = std::string(name) + ".png";
            folder.Put("data/atsg/" + picture, EncodePng({100, 100, [color = color](int, int) { return color; }}));
            folder.Put("data/atcp/" + std::string(name) + ".eso", MakeAnimation("layer main 800 600 1\n"
                                                                                "camera eye 0 100\n"
                                                                                "look eye 400 300 0\n"
                                                                                "eye eye 400 300 -750\n"
                                                                                "object actor\n"
                                                                                "texture actor " +
                                                                                picture +
                                                                                "\n"
                                                                                "show actor\n"
                                                                                "move actor 400 300 0\n"
                                                                                "camera side 1 0\n"
                                                                                "look side 500 300 0\n"
                                                                                "eye side 500 300 -750\n"
                                                                                "0.5 object speech marker3\n"));
        }
    }
    void TearDown() override {
        theater = {};
        StageTest::TearDown();
        EXPECT_EQ(EsoCountObjects(), 0u);
        EXPECT_EQ(TheEsoTextures.Count(), 0u);
        for (CBloomTexture& texture : TheBloomTextures) {
            texture.Release();
        }
    }

    void PutTheaterScript(const std::string& name, std::string_view source) {
        folder.Put("data/tev/" + name + ".bin", AssembleScenario(source, GetTheaterCommandTable().Words(), {}));
    }

    TaskSlot theater;
};
