#include "savedatawindow/SaveDataWindow.h"

#include "DialogFixture.h"

TEST_F(DialogFixture, WithoutAQuickSaveNobodyIsAskedAndNothingIsLoaded) {
    for (const bool asks : {true, false}) {
        TheSystemInf.SetConfirmEnabled(Confirm::QuickLoad, asks);
        m_answer = 1;
        EXPECT_EQ(SaveDataWindowQuickLoadQuery(m_answer, nullptr), S_OK);
        EXPECT_EQ(m_answer, 0);
        EXPECT_FALSE(TaskIsRootPending());
    }
}
