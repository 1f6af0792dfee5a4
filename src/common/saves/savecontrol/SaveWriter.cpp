#include "savecontrol/SaveWriter.h"

#include <algorithm>
#include <utility>

#include "app/Log.h"
#include "base/FailWithoutMemory.h"
#include "threads/Clock.h"

CSaveWriter TheSaveWriter;

CSaveWriter::Result CSaveWriter::Write(const Path& path, std::vector<std::byte> content) {
    Result result;
    bool isWriting = false;
    {
        const std::lock_guard lock(m_lock);
        auto waiting = std::ranges::find(m_waiting, path, &Entry::path);
        if (waiting == m_waiting.end()) {
            waiting = m_waiting.emplace(waiting);
            waiting->path = path;
        }
        waiting->content = std::move(content);
        result = waiting->result;
        isWriting = std::exchange(m_isWriting, true);
    }
    if (!isWriting) {
        try {
            m_thread = std::async(std::launch::async, &CSaveWriter::WriteAll, this);
        } catch (const std::exception&) {  // there is no thread to be had: this one writes
            WriteAll();
        }
    }
    if (Clock::IsStepping()) {
        Wait();  // a run that is repeated leaves the same files
    }
    return result;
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
        Entry entry = std::move(m_waiting.front());
        m_waiting.pop_front();
        lock.unlock();
        const HRESULT hr = FailWithoutMemory([&entry] { return LogHr(ReplaceFile(entry.path, entry.content)); });
        lock.lock();
        m_failure = Failed(hr) ? hr : m_failure;
        entry.written.set_value(hr);
    }
    m_isWriting = false;
}
