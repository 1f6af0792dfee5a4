// How slot files and save screens see the saved game. Code that needs its parts uses LocalSaveData.h.
#pragma once

#include "base/Result.h"
#include "files/File.h"

class CSSurface;
struct SLocalSaveHeader;

/// One game state.
class ILocalSavePrivateData {
public:
    virtual ~ILocalSavePrivateData() = default;
};

/// The current game state with its recovery points, and a small picture of the screen.
class ILocalSavePrivateDataSet {
public:
    virtual ~ILocalSavePrivateDataSet() = default;
    virtual HRESULT Reset() = 0;
    virtual HRESULT Initialize() = 0;
    virtual HRESULT CopyFrom(const ILocalSavePrivateDataSet& other) = 0;
    virtual HRESULT Clear() = 0;
    virtual HRESULT Read(File& file) = 0;
    virtual HRESULT Write(File& file) = 0;
    virtual HRESULT SetThumbnail(const CSSurface& picture) = 0;
    virtual CSSurface& GetThumbnail() = 0;
    virtual ILocalSavePrivateData& GetCurrent() = 0;
};

/// Earlier states of the game.
class ILocalSaveHistory {
public:
    virtual ~ILocalSaveHistory() = default;
    virtual HRESULT CopyFrom(const ILocalSaveHistory& other) = 0;
    virtual HRESULT Read(File& file) = 0;
    virtual HRESULT Write(File& file) = 0;
    virtual void Trim() = 0;
    virtual HRESULT Append(const ILocalSavePrivateDataSet& states) = 0;
    virtual HRESULT Restore(ILocalSavePrivateDataSet& states, std::uint32_t index) = 0;
    virtual void Clear() = 0;
    virtual std::uint32_t GetCount() const = 0;
    virtual std::uint32_t GetPosition() const = 0;
    virtual ILocalSavePrivateDataSet* GetEntry(std::uint32_t index) const = 0;  ///< Null when there are fewer.
};

/// Everything that a slot save keeps. Objects of another class are refused with E_WRONG_TYPE.
class ILocalSaveData {
public:
    virtual ~ILocalSaveData() = default;
    virtual HRESULT Initialize() = 0;
    virtual HRESULT Reset() = 0;
    virtual ILocalSavePrivateDataSet& GetPrivateDataSet() = 0;
    virtual ILocalSaveHistory& GetHistory() = 0;
    /// Play time, difficulty and the scenario's values, not the time of the save.
    virtual HRESULT SetSaveInfo(const SLocalSaveHeader& header) = 0;
    virtual HRESULT AppendHistory() = 0;
    virtual HRESULT ClearAll() = 0;
    virtual HRESULT CopyFrom(const ILocalSaveData& other) = 0;
    /// One chunk "LSD_" from the current position; the file stands behind it afterwards.
    virtual HRESULT Read(File& file) = 0;
    virtual HRESULT Write(File& file) = 0;
    /// Begins the story anew. Parts without a `startStory` (SavePart.h) stay as they are.
    virtual HRESULT NewGame() = 0;
    virtual HRESULT StoreRecoveryPoint1() = 0;
    virtual HRESULT StoreRecoveryPoint2() = 0;
    virtual HRESULT StoreRecoveryPoint3() = 0;
};
