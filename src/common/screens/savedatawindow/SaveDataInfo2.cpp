#include "savedatawindow/SaveDataInfo2.h"

#include "app/Log.h"
#include "directgraphics/GsCopy.h"
#include "savecontrol/LocalSave.h"

namespace {

constexpr std::uint32_t JobBudget = 1000;  // ms

class CThreadJob_SaveDataInfoLoad final : public IThreadJob {
public:
    explicit CThreadJob_SaveDataInfoLoad(CSaveDataInfo2& record) : m_record(record) {}

    HRESULT Run(IThreadJobHandlerInterface& handler) override {
        if (handler.IsCancelRequested()) {
            return E_CANCELLED;
        }
        m_record.Read();
        return S_OK;
    }
    std::u16string GetInfo() const override { return u"save slot"; }

private:
    CSaveDataInfo2& m_record;
};

}  // namespace

HRESULT CSaveDataInfo2::Setup(std::uint32_t number, SaveSlotFilter filter) {
    TRY(info.Reset());
    info.slot = number;
    m_filter = filter;
    AskFilter(nullptr);
    return S_OK;
}

HRESULT CSaveDataInfo2::CopyFrom(const CLocalSaveInfo& other) {
    info.slot = other.slot;
    info.header = other.header;
    exists = true;
    isHeaderValid = true;
    AskFilter(&info.header);
    return LogHr(GsCopySurfaceRect(info.thumbnail, 0, 0, other.thumbnail));
}

HRESULT CSaveDataInfo2::StartLoad() {
    return m_isStale && m_job == 0 ? JobAdd(&m_job, std::make_unique<CThreadJob_SaveDataInfoLoad>(*this), JobBudget)
                                   : S_OK;
}

HRESULT CSaveDataInfo2::PollLoad() {
    if (m_job == 0) {
        return S_OK;
    }
    const HRESULT hr = JobPoll(m_job);
    if (hr == S_FALSE) {
        return S_OK;
    }
    m_job = 0;
    if (hr == E_CANCELLED) {
        return S_OK;
    }
    TRY(LogHr(hr));
    m_isStale = false;
    return S_FALSE;
}

void CSaveDataInfo2::CancelLoad() {
    if (m_job != 0) {
        MayFail(JobRemove(m_job));
        m_job = 0;
    }
}

void CSaveDataInfo2::Read() {
    isHeaderValid = false;
    AskFilter(nullptr);
    exists = LocalSaveIsSlotFile(info.slot);
    if (exists && Succeeded(info.Load())) {
        isHeaderValid = true;
        AskFilter(&info.header);
    }
}
