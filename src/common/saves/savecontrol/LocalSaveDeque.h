// Automatic and quick saves: each kind has ten slots of its own and writes over its oldest save when all are taken.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>

#include "savecontrol/LocalSaveInfo.h"
#include "savecontrol/SaveWriter.h"

class CLocalSaveDeque {
public:
    static constexpr std::uint32_t MaxCount = 10000;

    /// Looks at each slot's file. Damaged ones count as free.
    HRESULT Init(std::uint32_t count, std::uint32_t firstSlot);
    void Clear();

    /// Into the lowest free slot, or over the oldest save; places that can't be written are passed over. `slot`, which
    /// may be null, receives the chosen one. After a failure everything is as it was. With `written` the file is
    /// written in the background.
    HRESULT SaveToOldest(std::uint32_t* slot = nullptr, CSaveWriter::Result* written = nullptr);

    /// Moves an intact save here from another slot, as the newest one. It replaces a copy of itself, if there is one.
    HRESULT TakeOver(std::uint32_t slot);

    /// Call it when the slot's file has been deleted.
    void Forget(std::uint32_t slot);

    std::size_t GetSaveCount() const { return m_used.size(); }
    /// 0 is the newest; null when there are fewer.
    const CLocalSaveInfo* GetEntry(std::size_t index) const;

private:
    using Infos = std::deque<std::unique_ptr<CLocalSaveInfo>>;

    /// Moves the free places whose file is an intact save to the used ones.
    void FindSaves();
    HRESULT Replace(const std::function<HRESULT(CLocalSaveInfo& place)>& write);

    Infos m_used;  ///< The newest first.
    Infos m_free;  ///< By slot.
};

extern CLocalSaveDeque TheAutoSaves;
extern CLocalSaveDeque TheQuickSaves;

/// Reads the files of both. The drawing device must be there, for the pictures. A failure is logged; that kind of save
/// can't be made then.
void LocalSaveInitRotations();
void LocalSaveClearRotations();

// With this picture, or with SaveDataThumbnail() when it is null. The player is told of failures.

/// The file is written in the background. The result isn't valid() when the save failed at once.
CSaveWriter::Result AutoSaveExecute(CSSurface* thumbnail = nullptr);
/// False when it failed.
bool QuickSaveExecute(CSSurface* thumbnail = nullptr);
/// 0 when there is none.
std::uint32_t AutoSaveGetNewestQuickSlot();
