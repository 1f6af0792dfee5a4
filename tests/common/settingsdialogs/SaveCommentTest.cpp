#include "SaveComment.h"

#include <gtest/gtest.h>

#include "dialogs/DialogRun.h"
#include "dialogs/MessageBox.h"

TEST(SaveComment, ComesBackAsItWasTypedUnlessCancelled) {
    for (const std::int32_t answer : {IDOK, IDCANCEL}) {
        ScriptDialogs([answer](Dialog& dialog) {
            EXPECT_EQ(dialog.GetTitle(), u"No.07 - 第一章");
            EXPECT_EQ(dialog.Control(1025).GetText(), u"舊的註解");
            dialog.Type(1025, u"新的註解");
            dialog.Click(answer);
        });
        std::u16string comment = u"舊的註解";
        EXPECT_EQ(AskSaveComment(7, u"第一章", comment), answer == IDOK ? S_OK : E_CANCELLED);
        EXPECT_EQ(comment, answer == IDOK ? u"新的註解" : u"舊的註解");
    }
}
