#include "textcontrol/ScenarioUtility.h"

#include <gtest/gtest.h>

#include "savecontrol/LocalSaveData.h"
#include "textcontrol/AdvTextInfoPack.h"

TEST(ScenarioUtility, ShortTextsHaveALimit) {
    CTevString text;
    EXPECT_TRUE(text.Assign(std::string(1024, 'a')));
    EXPECT_FALSE(text.Assign(std::string(1025, 'b')));
    EXPECT_FALSE(text.Copy(text));
    EXPECT_EQ(text.Get(), std::string(1024, 'a'));
}

TEST(ScenarioUtility, FindsTheTextOfTheCurrentWindow) {
    JoinTextInfoSavePart();
    CLocalSceneParam& scene = CurrentGameState().GetSceneParam();
    scene.SetCurrentWindow(0);
    CAdvTextInfoPack* const pack = ScenarioGetCurrentTextInfo();
    ASSERT_NE(pack, nullptr);
    EXPECT_EQ(pack->GetSkinName(), u"Normal");
    pack->text.SetPendingString("text");
    ScenarioClearTextInfo(1);
    EXPECT_EQ(pack->text.GetRecords().size(), 1u);
    ScenarioClearTextInfo(AllMessageWindows);
    EXPECT_TRUE(pack->text.GetRecords().empty());
}
