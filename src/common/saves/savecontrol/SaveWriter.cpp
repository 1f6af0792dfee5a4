#include "savecontrol/SaveWriter.h"

#include <algorithm>

#include "app/Log.h"
#include "threads/Clock.h"

CSaveWriter TheSaveWriter;

void CSaveWriter::Write(const Path& path, std::vector<std::byte> content) {
    bool isWriting = false;
    {
        const std::lock_guard lock(m_lock);
        const auto waiting = std::ranges::find(m_waiting, path, &Entry::first);
        if (waiting != m_waiting.end()) {
            waiting->second = std::move(content);
        } else {
            m_waiting.emplace_back(path, std::move(content));
        }
        isWriting = std::exchange(m_isWriting, true);
    }
    if (!isWriting) {
        m_thread = std::async(std::launch::async, &CSaveWriter::WriteAll, this);
    }
    if (Clock::IsStepping()) {
        Wait();  // a run that is repeated leaves the same files
    }
}

void CSaveWriter::Wait() {
    if (m_thread.valid()) {
        m_thread.wait();
    }
}

HRESULT CSaveWriter::TakeFailure() {
    const std::lock_guard lock(m_lock);
    return std::exchange(m_failure, S_OK);
}

void CSaveWriter::WriteAll() {
    std::unique_lock lock(m_lock);
    while (!m_waiting.empty()) {
        const auto [path, content] = std::move(m_waiting.front());
        m_waiting.pop_front();
        lock.unlock();
        const HRESULT hr = LogHr(ReplaceFile(path, content));
        lock.lock();
        m_failure = Failed(hr) ? hr : m_failure;
    }
    m_isWriting = false;
}
