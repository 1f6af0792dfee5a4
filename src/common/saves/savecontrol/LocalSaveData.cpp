#include "savecontrol/LocalSaveData.h"

#include "app/Log.h"
#include "app/SaveDataChunk.h"
#include "directgraphics/GsCopy.h"
#include "savecontrol/SaveThumbnail.h"

namespace {

constexpr SaveTag DataTag = MakeTag("LSD_");
constexpr SaveTag DataSetTag = MakeTag("LSPS");
constexpr SaveTag StateTag = MakeTag("LSPD");

constexpr std::u16string_view FirstScenario = u"main2";

void GoToFirstScenario(CLocalSceneParam& scene) {
    MayFail(scene.SetScenarioName(FirstScenario));
    scene.SetCursor(0);
    scene.SetCursor2(0);
}

using SavePartFactories = std::array<SavePartFactory, static_cast<std::size_t>(SavePart::Count)>;

SavePartFactories& Factories() {
    static SavePartFactories factories;
    return factories;
}

void JoinOwnParts() {
    SavePartJoin(SceneParamSavePart, {.write = &CLocalSceneParam::WriteChunk,
                                      .read = &CLocalSceneParam::ReadChunk,
                                      .clear = &CLocalSceneParam::Reset,
                                      .copy = &CLocalSceneParam::CopyFrom,
                                      .startStory = &GoToFirstScenario});
    SavePartJoin(
        VariablesSavePart,
        {.write = [](CScenarioVariable& variables, File& file) { return variables.WriteChunk(file); },
         .read = [](CScenarioVariable& variables, File& file) { return variables.ReadChunk(file); },
         .clear = &CScenarioVariable::ClearValues,
         .copy = &CScenarioVariable::CopyValues,
         .initialise =
             [](CScenarioVariable& variables) { return variables.Create(LocalVariableCount, &LocalVariableNames()); }});
}

/// Runs the writer between the chunk's header and its end.
HRESULT WriteChunk(File& file, SaveTag tag, const std::function<HRESULT()>& writeData) {
    CSaveDataChunk chunk;
    TRY(chunk.Begin(file, tag, 0));
    TRY(writeData());
    return chunk.End();
}

}  // namespace

void SavePartJoinFactory(SavePart part, SavePartFactory factory) {
    Factories()[static_cast<std::size_t>(part)] = std::move(factory);
}

ISavePart* CLocalSavePrivateData::FindPart(SavePart which) const {
    static const bool joined = (JoinOwnParts(), true);
    static_cast<void>(joined);
    std::unique_ptr<ISavePart>& part = m_parts[static_cast<std::size_t>(which)];
    const SavePartFactory& factory = Factories()[static_cast<std::size_t>(which)];
    if (!part && factory) {
        part = factory();
        if (const HRESULT hr = part->Initialise(); Failed(hr)) {
            LogHr(hr);
        }
        part->Clear();
    }
    return part.get();
}

HRESULT CLocalSavePrivateData::ForEachPart(
    const std::function<HRESULT(ISavePart& part, SavePart which)>& function) const {
    for (std::size_t index = 0; index < PartCount; ++index) {
        const auto which = static_cast<SavePart>(index);
        ISavePart* part = FindPart(which);
        TRY(LogHr(part ? function(*part, which) : S_OK));
    }
    return S_OK;
}

HRESULT CLocalSavePrivateData::Initialize() {
    const HRESULT hr = ForEachPart([](ISavePart& part, SavePart) { return part.Initialise(); });
    Clear();
    return hr;
}

void CLocalSavePrivateData::Clear() {
    header = {};
    MayFail(ForEachPart([](ISavePart& part, SavePart) {
        part.Clear();
        return S_OK;
    }));
}

HRESULT CLocalSavePrivateData::ResetPart(SavePart which) {
    ISavePart* const part = FindPart(which);
    if (!part) {
        return S_OK;
    }
    part->Clear();
    return part->Initialise();
}

HRESULT CLocalSavePrivateData::CopyPart(SavePart which, const CLocalSavePrivateData& from) {
    ISavePart* const part = FindPart(which);
    return part ? part->CopyFrom(*from.FindPart(which)) : S_OK;
}

void CLocalSavePrivateData::StartStory() {
    MayFail(ForEachPart([](ISavePart& part, SavePart) {
        part.StartStory();
        return S_OK;
    }));
}

void CLocalSavePrivateData::BecomeRecovery() {
    MayFail(ForEachPart([](ISavePart& part, SavePart) {
        part.BecomeRecovery();
        return S_OK;
    }));
}

HRESULT CLocalSavePrivateData::CopyFrom(const CLocalSavePrivateData& other) {
    header = other.header;
    for (std::size_t index = 0; index < PartCount; ++index) {
        const auto which = static_cast<SavePart>(index);
        // The party names characters that are about to be replaced: it goes before them.
        const bool swapped = which == SavePart::Characters || which == SavePart::Party;
        const SavePart next = !swapped ? which : which == SavePart::Characters ? SavePart::Party : SavePart::Characters;
        TRY(LogHr(CopyPart(next, other)));
    }
    return S_OK;
}

/// A file without one of the parts would lose what its room keeps, without a word.
HRESULT CLocalSavePrivateData::CheckComplete() const {
    for (std::size_t index = 0; index < PartCount; ++index) {
        if (!FindPart(static_cast<SavePart>(index))) {
            LogPrint(Here(), LogType::Error, u"save part %u has not joined.", index);
            return E_NOT_INITIALISED;
        }
    }
    return S_OK;
}

HRESULT CLocalSavePrivateData::Write(File& file) {
    TRY(CheckComplete());
    return WriteChunk(file, StateTag,
                      [&] { return ForEachPart([&](ISavePart& part, SavePart) { return part.Write(file); }); });
}

HRESULT CLocalSavePrivateData::Read(File& file) {
    TRY(CheckComplete());
    std::int64_t end = 0;
    TRY(SaveDataOpenChunk(file, StateTag, 0, &end));
    return ForEachPart([&](ISavePart& part, SavePart) {
        std::int64_t position = 0;
        TRY(file.Tell(position));
        if (position == end) {  // written before the program had this part
            part.Clear();
            return S_OK;
        }
        return part.Read(file);
    });
}

HRESULT CLocalSavePrivateDataSet::Reset() {
    TRY(Clear());
    m_thumbnail.Release();
    return S_OK;
}

HRESULT CLocalSavePrivateDataSet::Initialize() {
    TRY(ForEachState([](CLocalSavePrivateData& state) { return state.Initialize(); }));
    return SaveDataCreateThumbSurface(m_thumbnail);
}

HRESULT CLocalSavePrivateDataSet::Clear() {
    if (m_thumbnail.IsCreated()) {
        LogHr(m_thumbnail.FillColor({}));
    }
    return ForEachState([](CLocalSavePrivateData& state) {
        state.Clear();
        return S_OK;
    });
}

HRESULT CLocalSavePrivateDataSet::CopyFrom(const ILocalSavePrivateDataSet& other) {
    const auto* from = dynamic_cast<const CLocalSavePrivateDataSet*>(&other);
    if (!from) {
        return LogFail(E_WRONG_TYPE);
    }
    TRY(SetThumbnail(from->m_thumbnail));
    auto next = from->m_states.begin();
    return ForEachState([&](CLocalSavePrivateData& state) { return state.CopyFrom(*next++); });
}

HRESULT CLocalSavePrivateDataSet::Read(File& file) {
    TRY(SaveDataOpenChunk(file, DataSetTag));
    TRY(ForEachState([&](CLocalSavePrivateData& state) { return state.Read(file); }));
    return LocalSaveReadThumbnail(file, &m_thumbnail);
}

HRESULT CLocalSavePrivateDataSet::Write(File& file) {
    return WriteChunk(file, DataSetTag, [&] {
        TRY(ForEachState([&](CLocalSavePrivateData& state) { return state.Write(file); }));
        return LocalSaveWriteThumbnail(file, m_thumbnail);
    });
}

HRESULT CLocalSavePrivateDataSet::SetThumbnail(const CSSurface& picture) {
    return LogHr(GsCopySurfaceRect(m_thumbnail, 0, 0, picture));
}

HRESULT CLocalSavePrivateDataSet::ForEachState(const std::function<HRESULT(CLocalSavePrivateData&)>& function) {
    for (CLocalSavePrivateData& state : m_states) {
        TRY(function(state));
    }
    return S_OK;
}

HRESULT CLocalSaveData::Initialize() {
    m_history.Clear();
    return m_dataSet.Initialize();
}

HRESULT CLocalSaveData::Reset() {
    m_history.Clear();
    return m_dataSet.Reset();
}

HRESULT CLocalSaveData::SetSaveInfo(const SLocalSaveHeader& header) {
    SLocalSaveHeader& own = m_dataSet.GetCurrent().header;
    own.playTime = header.playTime;
    own.difficulty = header.difficulty;
    own.spare = header.spare;
    own.bits = header.bits;
    own.value = header.value;
    own.flags = header.flags;
    return S_OK;
}

HRESULT CLocalSaveData::ClearAll() {
    m_history.Clear();
    return m_dataSet.Clear();
}

HRESULT CLocalSaveData::CopyFrom(const ILocalSaveData& other) {
    const auto* from = dynamic_cast<const CLocalSaveData*>(&other);
    if (!from) {
        return LogFail(E_WRONG_TYPE);
    }
    TRY(m_dataSet.CopyFrom(from->m_dataSet));
    return m_history.CopyFrom(from->m_history);
}

HRESULT CLocalSaveData::Read(File& file) {
    TRY(SaveDataOpenChunk(file, DataTag));
    TRY(m_dataSet.Read(file));
    return m_history.Read(file);
}

HRESULT CLocalSaveData::Write(File& file) {
    return WriteChunk(file, DataTag, [&] {
        TRY(m_dataSet.Write(file));
        return m_history.Write(file);
    });
}

HRESULT CLocalSaveData::FindStates(File& file, std::int64_t& start, std::int64_t& end) {
    TRY(SaveDataOpenChunk(file, DataTag));
    TRY(SaveDataOpenChunk(file, DataSetTag));
    TRY(LogHr(file.Tell(start)));
    for (std::size_t count = 0; count <= CLocalSavePrivateDataSet::RecoveryPointCount; ++count) {
        TRY(SaveDataOpenChunk(file, StateTag, 0, &end));
        TRY(LogHr(file.Seek(end, SeekFrom::Start)));
    }
    return S_OK;
}

HRESULT CLocalSaveData::NewGame() {
    m_dataSet.GetCurrent().StartStory();
    return S_OK;
}

HRESULT CLocalSaveData::StoreRecoveryPoint(std::size_t number) {
    CLocalSavePrivateData& point = m_dataSet.GetRecoveryPoint(number);
    if (const HRESULT hr = point.CopyFrom(m_dataSet.GetCurrent()); Failed(hr)) {
        return LogFail(hr);
    }
    point.BecomeRecovery();
    return S_OK;
}

HRESULT CLocalSaveData::RestoreRecoveryPoint(std::size_t number) {
    const HRESULT hr = m_dataSet.GetCurrent().CopyFrom(m_dataSet.GetRecoveryPoint(number));
    return Failed(hr) ? LogFail(hr) : S_OK;
}

CLocalSaveData& TheLocalSaveData() {
    static CLocalSaveData data;
    return data;
}
