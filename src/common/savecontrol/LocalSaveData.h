// The running game as saves keep it: the current state and three recovery points to which the story can go back.
#pragma once

#include <array>
#include <memory>

#include "savecontrol/ILocalSaveData.h"
#include "savecontrol/LocalSaveHeader.h"
#include "savecontrol/LocalSceneParam.h"
#include "savecontrol/SavePart.h"

class CScenarioVariable;

/// One game state: the parts that have joined, see SavePart.h.
class CLocalSavePrivateData final : public ILocalSavePrivateData {
public:
    CLocalSavePrivateData();
    ~CLocalSavePrivateData() override;

    /// Null while the part's room has not joined.
    template <typename Record>
    Record* Find(SavePartKey<Record> key) {
        ISavePart* part = FindPart(key.part);
        return part ? static_cast<Record*>(part->Record()) : nullptr;
    }
    CLocalSceneParam& GetSceneParam();
    CScenarioVariable& GetVariables();  ///< The local ones.

    HRESULT Initialize();
    HRESULT Clear();
    HRESULT NewGame();
    HRESULT CopyFrom(const CLocalSavePrivateData& other);
    HRESULT Read(File& file);
    HRESULT Write(File& file);

    /// A copy of the header's values that goes with the state and its recovery points, not into the file.
    SLocalSaveHeader header;

private:
    ISavePart* FindPart(SavePart part) const;

    mutable std::array<std::unique_ptr<ISavePart>, static_cast<std::size_t>(SavePart::Count)> m_parts;
};

class CLocalSavePrivateDataSet final : public ILocalSavePrivateDataSet {
public:
    static constexpr std::size_t RecoveryPointCount = 3;

    HRESULT Reset() override;
    HRESULT Initialize() override;
    HRESULT CopyFrom(const ILocalSavePrivateDataSet& other) override;
    HRESULT Clear() override;
    HRESULT Read(File& file) override;
    HRESULT Write(File& file) override;
    CLocalSavePrivateData& GetCurrent() override { return m_states[0]; }
    CLocalSavePrivateData& GetRecoveryPoint(std::size_t number) { return m_states.at(number); }  ///< From 1.

private:
    std::array<CLocalSavePrivateData, 1 + RecoveryPointCount> m_states;
};

class CLocalSaveData final : public ILocalSaveData {
public:
    HRESULT Initialize() override;
    HRESULT Reset() override;
    CLocalSavePrivateDataSet& GetPrivateDataSet() override { return m_dataSet; }
    HRESULT SetSaveInfo(const SLocalSaveHeader& header) override;
    HRESULT ClearAll() override;
    HRESULT CopyFrom(const ILocalSaveData& other) override;
    HRESULT Read(File& file) override;
    HRESULT Write(File& file) override;
    HRESULT NewGame() override;
    HRESULT StoreRecoveryPoint1() override { return StoreRecoveryPoint(1); }
    HRESULT StoreRecoveryPoint2() override { return StoreRecoveryPoint(2); }
    HRESULT StoreRecoveryPoint3() override { return StoreRecoveryPoint(3); }
    HRESULT RestoreRecoveryPoint1() { return RestoreRecoveryPoint(1); }
    HRESULT RestoreRecoveryPoint2() { return RestoreRecoveryPoint(2); }
    HRESULT RestoreRecoveryPoint3() { return RestoreRecoveryPoint(3); }

private:
    HRESULT StoreRecoveryPoint(std::size_t number);
    HRESULT RestoreRecoveryPoint(std::size_t number);

    CLocalSavePrivateDataSet m_dataSet;
};

/// The running game. It is there from the first use on, with a scene and variables to work on.
CLocalSaveData& TheLocalSaveData();
inline CLocalSavePrivateData& CurrentGameState() {
    return TheLocalSaveData().GetPrivateDataSet().GetCurrent();
}
