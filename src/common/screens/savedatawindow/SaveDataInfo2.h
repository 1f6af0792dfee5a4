// What the save screen knows of one slot. Heads of manual saves are read by jobs: while one runs, the record is its.
#pragma once

#include "app/ThreadWorker.h"
#include "savecontrol/LocalSaveInfo.h"
#include "savedatawindow/SaveDataWindow.h"

class CSaveDataInfo2 {
public:
    CSaveDataInfo2() = default;
    ~CSaveDataInfo2() { CancelLoad(); }
    CSaveDataInfo2(const CSaveDataInfo2&) = delete;
    CSaveDataInfo2& operator=(const CSaveDataInfo2&) = delete;

    HRESULT Setup(std::uint32_t number, SaveSlotFilter filter);
    /// From a rotation, which has read it already.
    HRESULT CopyFrom(const CLocalSaveInfo& info);

    /// The file has changed, or was never read.
    void Invalidate() { m_isStale = true; }
    /// When it is stale and no job is there yet.
    HRESULT StartLoad();
    /// S_FALSE when a job has just ended.
    HRESULT PollLoad();
    /// The slot stays stale.
    void CancelLoad();
    /// Nobody may look at the rest before.
    bool IsKnown() const { return !m_isStale; }
    /// On the job thread.
    void Read();

    bool HasHeader() const { return exists && isHeaderValid; }

    CLocalSaveInfo info;
    bool exists = false;
    bool isHeaderValid = false;
    bool isUsable = true;

private:
    void AskFilter(const SLocalSaveHeader* header) { isUsable = !m_filter || m_filter(header); }

    SaveSlotFilter m_filter = nullptr;
    bool m_isStale = false;
    JobId m_job = 0;
};
