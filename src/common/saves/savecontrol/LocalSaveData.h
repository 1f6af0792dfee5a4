// The running game as saves keep it: the current state and three recovery points to which the story can go back.
#pragma once

#include <array>
#include <memory>

#include "directgraphics/Surface.h"
#include "savecontrol/ILocalSaveData.h"
#include "savecontrol/LocalSaveHeader.h"
#include "savecontrol/LocalSaveHistory.h"
#include "savecontrol/LocalSceneParam.h"
#include "savecontrol/SavePart.h"
#include "savecontrol/ScenarioVariable.h"

/// The parts that every game state has from the start; the other rooms' join at start-up.
inline constexpr SavePartKey<CLocalSceneParam> SceneParamSavePart{SavePart::SceneParam};
inline constexpr SavePartKey<CScenarioVariable> VariablesSavePart{SavePart::Variables};  ///< The local ones.

/// One game state: the parts that have joined, see SavePart.h.
class CLocalSavePrivateData final : public ILocalSavePrivateData {
public:
    /// Null while the part's room has not joined.
    template <typename Record>
    Record* Find(SavePartKey<Record> key) {
        ISavePart* part = FindPart(key.part);
        return part ? static_cast<Record*>(part->Record()) : nullptr;
    }
    CLocalSceneParam& GetSceneParam() { return *Find(SceneParamSavePart); }
    CScenarioVariable& GetVariables() { return *Find(VariablesSavePart); }

    HRESULT Initialize();
    void Clear();
    /// For callers that know the part, but not its record.
    HRESULT ResetPart(SavePart which);
    HRESULT CopyPart(SavePart which, const CLocalSavePrivateData& from);
    void StartStory();
    void BecomeRecovery();
    HRESULT CopyFrom(const CLocalSavePrivateData& other);
    /// E_NOT_INITIALISED, here and in Write, until every part has joined.
    HRESULT Read(File& file);
    HRESULT Write(File& file);

    /// A copy of the header's values that goes with the state and its recovery points, not into the file.
    SLocalSaveHeader header;

private:
    static constexpr std::size_t PartCount = static_cast<std::size_t>(SavePart::Count);

    /// Made when it is first asked for. Its address stays the same as long as the state lives.
    ISavePart* FindPart(SavePart part) const;
    HRESULT CheckComplete() const;
    /// All that have joined, in the order of saves, until one fails.
    HRESULT ForEachPart(const std::function<HRESULT(ISavePart& part, SavePart which)>& function) const;

    mutable std::array<std::unique_ptr<ISavePart>, PartCount> m_parts;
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
    HRESULT SetThumbnail(const CSSurface& picture) override;
    CSSurface& GetThumbnail() override { return m_thumbnail; }
    CLocalSavePrivateData& GetCurrent() override { return m_states[0]; }
    CLocalSavePrivateData& GetRecoveryPoint(std::size_t number) { return m_states.at(number); }  ///< From 1.

private:
    HRESULT ForEachState(const std::function<HRESULT(CLocalSavePrivateData& state)>& function);

    std::array<CLocalSavePrivateData, 1 + RecoveryPointCount> m_states;
    CSSurface m_thumbnail;
};

class CLocalSaveData final : public ILocalSaveData {
public:
    HRESULT Initialize() override;
    HRESULT Reset() override;
    CLocalSavePrivateDataSet& GetPrivateDataSet() override { return m_dataSet; }
    CLocalSaveHistory& GetHistory() override { return m_history; }
    HRESULT SetSaveInfo(const SLocalSaveHeader& header) override;
    HRESULT AppendHistory() override { return m_history.Append(m_dataSet); }
    HRESULT ClearAll() override;
    HRESULT CopyFrom(const ILocalSaveData& other) override;
    HRESULT Read(File& file) override;
    HRESULT Write(File& file) override;
    /// Finds the current state and its recovery points in a file that stands before what Write has written.
    static HRESULT FindStates(File& file, std::int64_t& start, std::int64_t& end);
    HRESULT NewGame() override;
    HRESULT StoreRecoveryPoint1() override { return StoreRecoveryPoint(1); }
    HRESULT StoreRecoveryPoint2() override { return StoreRecoveryPoint(2); }
    HRESULT StoreRecoveryPoint3() override { return StoreRecoveryPoint(3); }
    /// One that was never stored holds an empty game.
    bool HasRecoveryPoint(std::size_t number) {
        return !m_dataSet.GetRecoveryPoint(number).GetSceneParam().GetLabelName().empty();
    }
    HRESULT RestoreRecoveryPoint1() { return RestoreRecoveryPoint(1); }
    HRESULT RestoreRecoveryPoint2() { return RestoreRecoveryPoint(2); }
    HRESULT RestoreRecoveryPoint3() { return RestoreRecoveryPoint(3); }

private:
    HRESULT StoreRecoveryPoint(std::size_t number);
    HRESULT RestoreRecoveryPoint(std::size_t number);

    CLocalSavePrivateDataSet m_dataSet;
    CLocalSaveHistory m_history;
};

/// The running game. It is there from the first use on, with a scene and variables to work on.
CLocalSaveData& TheLocalSaveData();
inline CLocalSavePrivateData& CurrentGameState() {
    return TheLocalSaveData().GetPrivateDataSet().GetCurrent();
}
