#include "object3d/Object3DSubAnimation.h"

#include <gtest/gtest.h>

#include "DefinitionWriter.h"
#include "TestFiles.h"

namespace {

using Animation = CObject3DSubAnimation;

template <typename Content>
HRESULT Load(Animation& animation, const Content& content, bool isBinary = false) {
    const TempFolder folder;
    File file;
    EXPECT_EQ(file.Open(folder.Put("test", content), FileMode::Read), S_OK);
    return animation.Load(file, static_cast<std::uint32_t>(std::size(content)), isBinary);
}

constexpr std::string_view Example =
    "KeyFrame 0 { CamPosition 0 100 -300 linear; CamFov 76 none; BloomBlur 10 spline; }\n"
    "KeyFrame 500 { FogColor 10 20 30 none; BloomBlur 20 spline; }\n"
    "KeyFrame 1000 { CamPosition 100 100 -100 linear; FadeColor 0 0 0 40 linear;"
    " BloomBlur 20 none; CamFov 20 none; }\n";

TEST(Object3DSubAnimation, EachChannelRunsAlongItsOwnKeysFromTheStartToTheEnd) {
    for (const bool isBinary : {false, true}) {
        Animation animation;
        ASSERT_EQ(
            isBinary ? Load(animation, MakeBinaryDefinition(Example), true) : Load(animation, std::string(Example)),
            S_OK);
        EXPECT_EQ(animation.GetLength(), 1000);
        EXPECT_FALSE(animation.HasChannel(Animation::CamLookAt));

        animation.Advance(250);
        EXPECT_EQ(animation.GetValues(Animation::CamPosition), (Animation::Values{25, 100, -250}));
        EXPECT_EQ(animation.GetValues(Animation::CamFov), (Animation::Values{0.76f}));
        EXPECT_EQ(animation.GetValues(Animation::FogColor), (Animation::Values{10, 20, 30, 255})) << "before its first";
        EXPECT_EQ(animation.GetValues(Animation::FadeColor), (Animation::Values{0, 0, 0, 40}));
        EXPECT_GT(animation.GetValues(Animation::BloomBlur)[0], 15) << "the curve has no corner at 500";
        EXPECT_FALSE(animation.IsFinished());

        animation.Advance(750);
        EXPECT_EQ(animation.GetValues(Animation::CamPosition), (Animation::Values{100, 100, -100}));
        EXPECT_EQ(animation.GetValues(Animation::CamFov), (Animation::Values{0.2f}));
        EXPECT_EQ(animation.GetValues(Animation::FogColor), (Animation::Values{10, 20, 30, 255})) << "behind its last";
        EXPECT_TRUE(animation.IsFinished());
    }
}

TEST(Object3DSubAnimation, ALoopGoesOnFromTheStart) {
    Animation animation;
    ASSERT_EQ(Load(animation, std::string(Example)), S_OK);
    ASSERT_EQ(animation.SetLoop(true), S_OK);
    animation.Advance(1250);
    EXPECT_EQ(animation.GetValues(Animation::CamPosition), (Animation::Values{25, 100, -250}));
    EXPECT_FALSE(animation.IsFinished());
    ASSERT_EQ(animation.SetLoop(true), S_OK);
    EXPECT_EQ(animation.GetValues(Animation::CamPosition), (Animation::Values{0, 100, -300})) << "it begins anew";
}

TEST(Object3DSubAnimation, OneKeyFrameHasNoLength) {
    Animation animation;
    ASSERT_EQ(Load(animation, std::string("KeyFrame 0 { FadeColor 1 2 3 4 none; }")), S_OK);
    EXPECT_TRUE(animation.HasChannel(Animation::FadeColor));
    EXPECT_TRUE(animation.IsFinished());
    animation.Advance(100);
    EXPECT_EQ(animation.GetValues(Animation::FadeColor), (Animation::Values{1, 2, 3, 4}));
}

TEST(Object3DSubAnimation, AFaultyDefinitionLeavesNothing) {
    const struct {
        std::string source;
        HRESULT result = E_FILE_CORRUPT;
    } cases[] = {
        {"KeyFrame -1 { CamFov 1 none; }"},
        {"KeyFrame 5 { CamFov 1 none; } KeyFrame 5 { CamFov 1 none; }"},
        {"KeyFrame 0 { }"},
        {"KeyFrame 0 { BgColor 0 0 256 0 none; }"},
        {"KeyFrame 0 { FogColor -1 0 0 none; }"},
        {"KeyFrame 0 { CamRange 11 10 none; }"},
        {"KeyFrame 0 { FogRange 11 10 none; }"},
        {"KeyFrame 0 { CamFov 1 curved; }"},
        {"KeyFrame 0 { CamFov 1 none; }  KeyFrame 32768 { CamFov 1 none; }", E_FAIL},
        {"KeyFrame 0 { CamFov 1 none; }  KeyFrame 20000 { BloomBlur 1 none; }  KeyFrame 40000 { BloomBlur 1 none; }",
         E_FAIL},
        {"KeyFrame 0 { Light 1 none; }", E_FAIL},
        {"KeyFrame 0 { CamFov 1 none;"},
    };
    for (const auto& [source, result] : cases) {
        Animation animation;
        ASSERT_EQ(Load(animation, std::string(Example)), S_OK);
        EXPECT_EQ(Load(animation, source), result) << source;
        EXPECT_FALSE(animation.IsLoaded() || animation.HasChannel(Animation::CamFov)) << source;
    }
}

}  // namespace
