#include "scenariocontrol/ScriptText.h"

#include <gtest/gtest.h>

TEST(ScriptText, KnowsItsEscapes) {
    EXPECT_EQ(AdvScriptUnescape(u"第一行\\n\\q第二行\\q\\\\n\\x。\\"), u"第一行\n\"第二行\"\\n。");
}
