#include "MsgBox.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <string>
#include <thread>

#include "AppStrings.h"
#include "app/ThreadWorker.h"

namespace {

constexpr std::size_t TextLimit = 2047;
constexpr std::size_t SentTextLimit = 1024;

struct SentBox {
    std::uint32_t style = 0;
    std::u16string text;
    int answer = 0;
    bool closed = false;
};

struct Mailbox {
    std::mutex lock;
    std::condition_variable closed;
    std::deque<SentBox*> waiting;  // each lives in the call that sent it
    std::thread::id server;        // shows the boxes; none outside of the main loop
};

Mailbox& TheMailbox() {
    static Mailbox mailbox;
    return mailbox;
}

int Show(std::uint32_t style, const std::u16string& text) {
    return ShowMessageBox(text, ProductTitle, style | MB_SETFOREGROUND);
}

void ShowSentBoxes() {
    Mailbox& mailbox = TheMailbox();
    std::unique_lock guard(mailbox.lock);
    while (!mailbox.waiting.empty() && mailbox.server == std::this_thread::get_id()) {
        SentBox* const box = mailbox.waiting.front();
        mailbox.waiting.pop_front();
        guard.unlock();
        const int answer = Show(box->style, box->text);
        guard.lock();
        box->answer = answer;
        box->closed = true;
        mailbox.closed.notify_all();
    }
}

}  // namespace

int MsgBoxV(std::uint32_t style, std::u16string_view format, std::span<const FormatArg> args) {
    std::u16string text = FormatV(format, args);
    if (text.size() > TextLimit) {
        text.resize(TextLimit);
        LogHrError(Here(), E_INSUFFICIENT_BUFFER);
    }
    LogPrint({"MsgBox", 0}, LogType::Information, u"%s", text);
    return Show(style, text);
}

int SendMsgBoxToMainWindowV(const SSourceLocation& where, std::uint32_t style, std::u16string_view format,
                            std::span<const FormatArg> args) {
    SentBox box{style, FormatV(format, args)};
    box.text.resize(std::min(box.text.size(), SentTextLimit));
    LogPrint(where, LogType::Error, u"%s", box.text);

    Mailbox& mailbox = TheMailbox();
    std::unique_lock guard(mailbox.lock);
    if (mailbox.server == std::thread::id() || mailbox.server == std::this_thread::get_id()) {
        guard.unlock();
        return Show(style, box.text);
    }
    mailbox.waiting.push_back(&box);
    guard.unlock();
    TheThreadWorker.AskForService();  // the main thread may be waiting for the very job that asks
    guard.lock();
    mailbox.closed.wait(guard, [&] { return box.closed; });
    return box.answer;
}

CMsgBoxServer::CMsgBoxServer() {
    {
        const std::lock_guard guard(TheMailbox().lock);
        TheMailbox().server = std::this_thread::get_id();
    }
    TheThreadWorker.SetWaitService(ShowSentBoxes);
}

CMsgBoxServer::~CMsgBoxServer() {
    TheThreadWorker.SetWaitService(nullptr);
    Mailbox& mailbox = TheMailbox();
    const std::lock_guard guard(mailbox.lock);
    mailbox.server = {};
    for (SentBox* box : mailbox.waiting) {
        box->closed = true;
    }
    mailbox.waiting.clear();
    mailbox.closed.notify_all();
}

void CMsgBoxServer::ShowWaiting() {
    ShowSentBoxes();
}
