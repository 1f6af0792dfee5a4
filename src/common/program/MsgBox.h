// Questions and notices for the player, in the system's message boxes. Their caption is the product's title.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>

#include "app/Log.h"
#include "dialogs/MessageBox.h"

int MsgBoxV(std::uint32_t style, std::u16string_view format, std::span<const FormatArg> args);
int SendMsgBoxToMainWindowV(const SSourceLocation& where, std::uint32_t style, std::u16string_view format,
                            std::span<const FormatArg> args);

/// Logs and shows the text, cut at 2,047 characters; returns the pressed button. Main thread only.
template <typename... Args>
int MsgBox(std::uint32_t style, std::u16string_view format, const Args&... args) {
    const std::array<FormatArg, sizeof...(Args)> list{FormatArg(args)...};
    return MsgBoxV(style, format, list);
}

/// From any thread: logs the text as an error, has the main thread show it and waits until the box is closed.
template <typename... Args>
int SendMsgBoxToMainWindow(const SSourceLocation& where, std::uint32_t style, std::u16string_view format,
                           const Args&... args) {
    const std::array<FormatArg, sizeof...(Args)> list{FormatArg(args)...};
    return SendMsgBoxToMainWindowV(where, style, format, list);
}

/// The main loop's end of SendMsgBoxToMainWindow. It lives on the main thread for as long as the loop runs; before and
/// after that, senders show their boxes themselves.
class CMsgBoxServer {
public:
    CMsgBoxServer();
    ~CMsgBoxServer();  ///< Senders that still wait get the answer 0.
    CMsgBoxServer(const CMsgBoxServer&) = delete;
    CMsgBoxServer& operator=(const CMsgBoxServer&) = delete;

    /// Shows what other threads have sent; call it in each turn of the loop.
    void ShowWaiting();
};
