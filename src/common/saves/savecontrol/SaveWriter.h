// Writes files in the background: a slow disk only holds up whoever needs the file.
#pragma once

#include <cstddef>
#include <deque>
#include <future>
#include <mutex>
#include <vector>

#include "base/Result.h"
#include "files/File.h"

/// For the main thread. Call Wait before you read or write such a file in another way.
class CSaveWriter {
public:
    /// What became of a file, once it is ready.
    using Result = std::shared_future<HRESULT>;

    /// In the order given. Of what still waits for the same file only the newest is written.
    Result Write(const Path& path, std::vector<std::byte> content);
    /// Until everything lies on the disk.
    void Wait();
    /// The last failure since it was asked for, else S_OK.
    HRESULT TakeFailure();

private:
    struct Entry {
        Path path;
        std::vector<std::byte> content;
        std::promise<HRESULT> written;
        Result result = written.get_future();
    };

    void WriteAll();

    std::mutex m_lock;  // guards everything but m_thread
    std::deque<Entry> m_waiting;
    bool m_isWriting = false;
    HRESULT m_failure = S_OK;
    std::future<void> m_thread;  ///< Writes what waits, then ends.
};

extern CSaveWriter TheSaveWriter;
