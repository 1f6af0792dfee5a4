#include "savecontrol/LocalSaveDeque.h"

#include <algorithm>

#include "MsgBox.h"
#include "app/Log.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/LocalSaveData.h"
#include "savecontrol/SaveThumbnail.h"

CLocalSaveDeque TheAutoSaves;
CLocalSaveDeque TheQuickSaves;

namespace {

bool IsIntact(CLocalSaveInfo& info) {
    return LocalSaveIsSlotFile(info.slot) && Succeeded(LocalSaveVerifySlot(info.slot)) && Succeeded(info.Load());
}

bool CanBeWritten(const std::unique_ptr<CLocalSaveInfo>& info) {
    const SSlotAttributes attributes = LocalSaveGetAttributes(info->slot);
    return !attributes.isFolder && !attributes.isReadOnly;
}

HRESULT SaveInto(CLocalSaveDeque& rotation, CSSurface* thumbnail, std::u16string_view failed,
                 CSaveWriter::Result* written = nullptr) {
    LocalSaveTakeSceneTitle();
    TRY(TheLocalSaveData().GetPrivateDataSet().SetThumbnail(thumbnail ? *thumbnail : SaveDataThumbnail()));
    std::uint32_t slot = 0;
    const HRESULT hr = rotation.SaveToOldest(&slot, written);
    if (Failed(hr)) {
        LogPrint(Here(), LogType::Error, failed, slot);
    }
    return hr;
}

}  // namespace

HRESULT CLocalSaveDeque::Init(std::uint32_t count, std::uint32_t firstSlot) {
    if (count == 0 || count > MaxCount || firstSlot == 0 || firstSlot >= MaxCount - count) {
        return LogFail(E_INVALIDARG);
    }
    Clear();
    for (std::uint32_t slot = firstSlot; slot < firstSlot + count; ++slot) {
        auto info = std::make_unique<CLocalSaveInfo>();
        if (const HRESULT hr = info->Reset(); Failed(hr)) {
            Clear();
            return LogHr(hr);
        }
        info->slot = slot;
        m_free.push_back(std::move(info));
    }
    FindSaves();
    return S_OK;
}

void CLocalSaveDeque::FindSaves() {
    const auto found = std::ranges::stable_partition(
        m_free, [](const std::unique_ptr<CLocalSaveInfo>& info) { return !IsIntact(*info); });
    if (found.empty()) {
        return;
    }
    std::ranges::move(found, std::back_inserter(m_used));
    m_free.erase(found.begin(), found.end());
    std::ranges::stable_sort(m_used, std::ranges::greater{},
                             [](const std::unique_ptr<CLocalSaveInfo>& info) { return info->header.saveTime; });
}

void CLocalSaveDeque::Clear() {
    m_used.clear();
    m_free.clear();
}

HRESULT CLocalSaveDeque::SaveToOldest(std::uint32_t* chosen, CSaveWriter::Result* written) {
    return Replace([chosen, written](CLocalSaveInfo& place) {
        if (chosen) {
            *chosen = place.slot;
        }
        if (written) {
            return LocalSaveKeepInSlot(place, *written);
        }
        TRY(LocalSaveSaveSlot(place.slot, nullptr));
        return place.Load();
    });
}

HRESULT CLocalSaveDeque::TakeOver(std::uint32_t from) {
    TRY(LogHr(LocalSaveVerifySlot(from)));
    const auto moveInto = [from](CLocalSaveInfo& place) {
        TRY(RenameFile(LocalSaveGetSlotPath(from), LocalSaveGetSlotPath(place.slot)));
        MayFail(place.Load());  // the save is safe there, even if its picture can't be read
        return S_OK;
    };
    const auto copy = std::ranges::find_if(m_used, [from](const std::unique_ptr<CLocalSaveInfo>& info) {
        return CanBeWritten(info) && LocalSaveHoldSameGame(info->slot, from);
    });
    if (copy == m_used.end()) {
        return Replace(moveInto);
    }
    TRY(LogHr(moveInto(**copy)));
    std::rotate(m_used.begin(), copy, std::next(copy));
    return S_OK;
}

/// Chooses a free place or else the oldest one, has it written, and makes it the newest.
HRESULT CLocalSaveDeque::Replace(const std::function<HRESULT(CLocalSaveInfo& place)>& write) {
    if (m_used.empty() && m_free.empty()) {
        return LogFail(E_NOT_INITIALISED);
    }
    FindSaves();  // what couldn't be read at the start may be intact all the same
    Infos* from = &m_free;
    auto place = std::ranges::find_if(m_free, CanBeWritten);
    if (place == m_free.end()) {
        from = &m_used;
        const auto oldest = std::find_if(m_used.rbegin(), m_used.rend(), CanBeWritten);
        if (oldest == m_used.rend()) {
            return LogFail(E_READ_ONLY);
        }
        place = std::prev(oldest.base());
    }
    TRY(LogHr(write(**place)));
    std::unique_ptr<CLocalSaveInfo> written = std::move(*place);
    from->erase(place);
    m_used.push_front(std::move(written));
    return S_OK;
}

void CLocalSaveDeque::Forget(std::uint32_t slot) {
    const auto slotOf = [](const std::unique_ptr<CLocalSaveInfo>& info) { return info->slot; };
    const auto deleted = std::ranges::find(m_used, slot, slotOf);
    if (deleted != m_used.end()) {
        m_free.insert(std::ranges::upper_bound(m_free, slot, {}, slotOf), std::move(*deleted));
        m_used.erase(deleted);
    }
}

const CLocalSaveInfo* CLocalSaveDeque::GetEntry(std::size_t index) const {
    if (index >= m_used.size()) {
        LogFail(E_INVALIDARG);
        return nullptr;
    }
    return m_used[index].get();
}

void LocalSaveInitRotations() {
    LogHr(TheAutoSaves.Init(RotationSlotCount, FirstAutoSlot));
    LogHr(TheQuickSaves.Init(RotationSlotCount, FirstQuickSlot));
}

void LocalSaveClearRotations() {
    TheAutoSaves.Clear();
    TheQuickSaves.Clear();
}

CSaveWriter::Result AutoSaveExecute(CSSurface* thumbnail) {
    CSaveWriter::Result written;
    const HRESULT hr = SaveInto(TheAutoSaves, thumbnail, u"AutoSave : Save failed! : FileIndex=%u", &written);
    if (Failed(hr)) {
        MsgBox(MB_ICONSTOP, u"無法進行自動儲存。[0x%08x]", hr);
    }
    return written;
}

bool QuickSaveExecute(CSSurface* thumbnail) {
    const HRESULT hr = SaveInto(TheQuickSaves, thumbnail, u"QuickSave : Save failed! : FileIndex=%u");
    if (Failed(hr)) {
        MsgBox(MB_ICONSTOP, u"無法進行快速儲存。[0x%08x]", hr);
        return false;
    }
    LocalSaveKeepGame();
    return true;
}

std::uint32_t AutoSaveGetNewestQuickSlot() {
    return TheQuickSaves.GetSaveCount() == 0 ? 0 : TheQuickSaves.GetEntry(0)->slot;
}
