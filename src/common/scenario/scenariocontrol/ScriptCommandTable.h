// All commands of an interpreter, by their ids. Whoever owns the interpreter fills its table from the lists of the
// families.
#pragma once

#include <span>
#include <vector>

#include "scenariocontrol/ScriptCommand.h"

template <typename Call>
class CScriptTable {
public:
    using Handler = HRESULT (*)(Call& call);

    /// `missing` stands for every command that no family has added.
    explicit CScriptTable(std::size_t size, Handler missing = nullptr) : m_words(size), m_handlers(size, missing) {
        for (std::size_t id = 0; id < size; ++id) {
            m_words[id].id = static_cast<std::uint16_t>(id);
        }
    }

    /// False, with a line in the log, when an id lies outside the table or is there already.
    bool Add(std::span<const ScriptCommandOf<Call>> family) {
        bool allNew = true;
        for (const ScriptCommandOf<Call>& command : family) {
            const std::uint16_t id = command.word.id;
            if (id >= Size() || m_isSet[id]) {
                LogPrint(Here(), LogType::Error, u"script command %u can't be set", id);
                allNew = false;
                continue;
            }
            m_words[id] = command.word;
            m_handlers[id] = command.handler;
            m_isSet[id] = true;
        }
        return allNew;
    }

    std::size_t Size() const { return m_words.size(); }
    /// Null for an id that must not be used.
    Handler GetHandler(std::uint16_t id) const { return id < Size() ? m_handlers[id] : nullptr; }
    /// The same for a command that is to run: when it has no handler, the log says so.
    Handler FindHandler(std::uint16_t id) const {
        const Handler handler = GetHandler(id);
        if (!handler) {
            LogPrint(Here(), LogType::Error,
                     id < Size() ? u"指定されたコマンドは利用できません。\nID=%u"
                                 : u"スクリプトのコマンドＩＤが不正です。スクリプトハンドラが存在しません。\nID=%u",
                     id);
        }
        return handler;
    }
    /// For the assembler.
    std::span<const ScriptWord> Words() const { return m_words; }

private:
    std::vector<ScriptWord> m_words;
    std::vector<Handler> m_handlers;
    std::vector<bool> m_isSet = std::vector<bool>(m_words.size());
};

/// For the scripts of the story, the dungeon and the field map. A command that no family has added is passed over, and
/// the player is told.
class CScriptCommandTable : public CScriptTable<ScriptCall> {
public:
    CScriptCommandTable();
};

CScriptCommandTable& GetScriptCommandTable();
