// The parts that a saved game state is made of. The state itself knows none of their rooms: each room names its record
// with a key, and start-up joins it with the functions that write, read, clear and copy it.
//
//     inline constexpr SavePartKey<CAdvSaveData> AdventureSavePart{SavePart::Adventure};
//
//     SavePartJoin(AdventureSavePart, {.write = &CAdvSaveData::WriteChunk,
//                                      .read = &CAdvSaveData::ReadChunk,
//                                      .clear = &CAdvSaveData::Reset,
//                                      .copy = &CAdvSaveData::CopyFrom});
//
//     CAdvSaveData* adventure = CurrentGameState().Find(AdventureSavePart);
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "base/Result.h"
#include "files/File.h"

/// In the order in which saves hold them.
enum class SavePart : std::uint8_t {
    SceneParam,
    TextInfo,
    Variables,
    ParamStack,
    TextRecord,
    Objects,
    Sounds,
    SoundStack,
    Adventure,
    FieldMap,
    Dungeon,
    Characters,
    Party,
    Shop,
    Count,
};

template <typename Record>
struct SavePartKey {
    SavePart part;
};

/// What a room does with its record. A reader must take exactly what the writer wrote.
template <typename Record>
struct SavePartFunctions {
    std::function<HRESULT(Record& part, File& file)> write;
    std::function<HRESULT(Record& part, File& file)> read;
    std::function<void(Record& part)> clear;  ///< As at the start of a game.
    std::function<HRESULT(Record& to, const Record& from)> copy;
    std::function<HRESULT(Record& part)> initialise{};   ///< Before the first clear and whenever a game is set up.
    std::function<void(Record& part)> startStory{};      ///< Clears only what a new story must not find.
    std::function<void(Record& part)> becomeRecovery{};  ///< For the copy that a recovery point has just received.
};

/// One part of one game state.
class ISavePart {
public:
    virtual ~ISavePart() = default;
    virtual HRESULT Write(File& file) = 0;
    virtual HRESULT Read(File& file) = 0;
    virtual void Clear() = 0;
    virtual HRESULT CopyFrom(const ISavePart& other) = 0;
    virtual HRESULT Initialise() = 0;
    virtual void StartStory() = 0;
    virtual void BecomeRecovery() = 0;
    virtual void* Record() = 0;
};

template <typename T>
class TSavePart final : public ISavePart {
public:
    explicit TSavePart(const SavePartFunctions<T>& functions) : m_functions(functions) {}
    HRESULT Write(File& file) override { return m_functions.write(m_record, file); }
    HRESULT Read(File& file) override { return m_functions.read(m_record, file); }
    void Clear() override { m_functions.clear(m_record); }
    HRESULT CopyFrom(const ISavePart& other) override {
        return m_functions.copy(m_record, static_cast<const TSavePart&>(other).m_record);
    }
    HRESULT Initialise() override { return m_functions.initialise ? m_functions.initialise(m_record) : S_OK; }
    void StartStory() override { CallIfSet(m_functions.startStory); }
    void BecomeRecovery() override { CallIfSet(m_functions.becomeRecovery); }
    void* Record() override { return &m_record; }

private:
    void CallIfSet(const std::function<void(T&)>& function) {
        if (function) {
            function(m_record);
        }
    }

    SavePartFunctions<T> m_functions;
    T m_record{};
};

using SavePartFactory = std::function<std::unique_ptr<ISavePart>()>;
void SavePartJoinFactory(SavePart part, SavePartFactory factory);

/// From then on every game state has the part.
template <typename Record>
void SavePartJoin(SavePartKey<Record> key, std::type_identity_t<SavePartFunctions<Record>> functions) {
    SavePartJoinFactory(key.part, [functions] { return std::make_unique<TSavePart<Record>>(functions); });
}
