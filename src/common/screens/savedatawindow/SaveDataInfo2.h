// What the save screen knows of one slot. The heads of manual saves are read by jobs: while one runs, nobody else may
// touch the record.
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
    /// For automatic and quick saves, whose CLocalSaveDeque has read them already.
    HRESULT CopyFrom(const CLocalSaveInfo& info);

    /// The file has changed, or was never read.
    void Invalidate() { m_isStale = true; }
    /// Starts the job that reads the file, if that is needed and hasn't happened yet.
    HRESULT StartLoad();
    /// S_FALSE when a job has just ended.
    HRESULT PollLoad();
    /// The slot stays stale.
    void CancelLoad();
    /// Until this is true, nobody may look at the members below.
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
