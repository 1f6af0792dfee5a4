#include "ExitErrorReport.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "MsgBox.h"
#include "app/ThreadWorker.h"

namespace {

/// The text of the only box that the function shows.
template <typename Show>
std::u16string ShownBy(Show&& show) {
    ScriptMessageBoxAnswers({});
    const std::size_t before = ShownMessageBoxes().size();
    show();
    return ShownMessageBoxes().size() == before + 1 ? ShownMessageBoxes().back().text : u"";
}

}  // namespace

TEST(ExitErrorReport, ShowsTheFirstErrorOnce) {
    struct Case {
        HRESULT hr;
        std::u16string expected;
    };
    const Case cases[] = {
        {E_ACCESS_DENIED, u"沒有讀取檔案的權限。\n錯誤編號 : hr80070005\n\n應用程式結束。"},
        {E_PENDING, u"發生錯誤。\n錯誤編號 : hr8000000a\n\n應用程式結束。"},
    };
    for (const Case& row : cases) {
        ExitErrorReportHr(Here(), row.hr);
        EXPECT_TRUE(ExitErrorIsPending());
        EXPECT_TRUE(ExitErrorReportEntry(Here(), ExitMessage::NoDevice, ExitCodeType::None, 0));
        EXPECT_EQ(ShownBy(ExitErrorReportShow), row.expected);
        EXPECT_EQ(ShownBy(ExitErrorReportShow), u"");
    }
    ExitErrorReportHr(Here(), ExitErrorNameFile(E_FAIL, u"sky.wag"));
    EXPECT_EQ(ShownBy(ExitErrorReportShow),
              u"安裝的檔案可能錯誤或破損，請重新安裝。\n\"sky.wag\"\n錯誤編號 : hr80004005\n\n應用程式結束。");
    ExitErrorReportHr(Here(), S_OK);
    EXPECT_FALSE(ExitErrorIsPending());
    ExitErrorReportEntry(Here(), ExitMessage::Error, static_cast<ExitCodeType>(7), 1);
    EXPECT_EQ(ShownBy(ExitErrorReportShow), u"\n錯誤編號 : 7-00000001\n\n應用程式結束。");
}

TEST(MsgBox, CutsLongTexts) {
    EXPECT_EQ(ShownBy([] { MsgBox(MB_OK, u"%s", std::u16string(3000, u'a')); }).size(), 2047u);
}

TEST(MsgBox, TheMainThreadShowsWhatOthersSend) {
    ScriptMessageBoxAnswers({IDYES});
    int answer = 0;
    std::atomic<bool> done = false;
    {
        CMsgBoxServer server;
        std::thread sender([&] {
            answer = SendMsgBoxToMainWindow(Here(), MB_YESNO, u"%u?", 1u);
            done = true;
        });
        while (!done) {
            server.ShowWaiting();
        }
        sender.join();
    }
    EXPECT_EQ(answer, IDYES);
    EXPECT_EQ(ShownMessageBoxes().back().text, u"1?");
}

TEST(MsgBox, JobMayAskWhileTheMainThreadWaitsForIt) {
    struct AskingJob : IThreadJob {
        HRESULT Run(IThreadJobHandlerInterface& /*handler*/) override {
            return SendMsgBoxToMainWindow(Here(), MB_YESNO, u"?") == IDYES ? S_OK : E_FAIL;
        }
    };
    ScriptMessageBoxAnswers({IDYES, IDYES});
    const CMsgBoxServer server;
    TheThreadWorker.Start();
    JobId job = 0;
    EXPECT_EQ(JobAdd(&job, std::make_unique<AskingJob>(), 0), S_OK);
    EXPECT_EQ(JobWait(job), S_OK);
    EXPECT_EQ(JobPoll(job), S_OK);
    EXPECT_EQ(JobAdd(&job, std::make_unique<AskingJob>(), 0), S_OK);
    TheThreadWorker.Stop();
}
