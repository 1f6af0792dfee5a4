#include "scenariocontrol/ParamAccess3.h"

#include "app/ByteWriter.h"
#include "app/Log.h"
#include "savecontrol/ScenarioVariable.h"

HRESULT CParamAccess3::SetVariableStores(CScenarioVariable* global, CScenarioVariable* local,
                                         std::uint32_t firstLocalId) {
    if (!global || !local || firstLocalId < global->GetCount() || local->GetCount() > UINT32_MAX - firstLocalId) {
        return LogFail(E_INVALIDARG);
    }
    stack.clear();
    m_global = global;
    m_local = local;
    m_firstLocalId = firstLocalId;
    return S_OK;
}

HRESULT CParamAccess3::ParamSetup(SParamStackFactor& out, std::size_t n) {
    out.resize(n);
    for (std::size_t i = 0; i < n; ++i) {
        const bool wrapped = cursor.Next();
        const HRESULT hr = wrapped ? E_FAIL : Decode(cursor.Current(), out[i]);
        if (Failed(hr)) {
            out.clear();
            return LogPrintHr(hr, Here(), LogType::Error, u"第 %d 引数 : CParamAccess3::ParamSetup", i + 1);
        }
    }
    return S_OK;
}

HRESULT CParamAccess3::Decode(const SScenarioRecord& record, SParamItem& out) {
    out.text.clear();
    out.count = record.count;
    out.value = static_cast<std::int32_t>(record.value);
    switch (static_cast<ParamKind>(record.kind)) {
        case ParamKind::Record:
            out.type = ParamType::Record;
            return S_OK;
        case ParamKind::Pool:
            out.type = ParamType::Pool;
            cursor.SeekPool(record.value);  // whoever reads there checks
            return S_OK;
        case ParamKind::Integer:
            out.type = ParamType::Integer;
            return S_OK;
        case ParamKind::Text:
            return DecodeText(record, out);
        case ParamKind::Variable:
            out.type = ParamType::Variable;
            out.value = record.count;
            return S_OK;
        case ParamKind::Parameter:
        case ParamKind::ParameterCopy:
            return DecodeParameter(record, out);
        case ParamKind::Storage:
            out.type = ParamType::Storage;
            return S_OK;
    }
    return E_FAIL;
}

HRESULT CParamAccess3::DecodeText(const SScenarioRecord& record, SParamItem& out) {
    out.type = ParamType::Text;
    if (record.value != TextFollows && !cursor.SeekPool(record.value)) {
        return E_FILE_CORRUPT;
    }
    std::optional<std::string> text = cursor.ReadPoolString(record.count);
    if (!text) {
        return E_FILE_CORRUPT;
    }
    out.text = std::move(*text);
    return S_OK;
}

HRESULT CParamAccess3::DecodeParameter(const SScenarioRecord& record, SParamItem& out) {
    if (stack.empty() || record.value >= stack.front().size()) {
        return E_FAIL;
    }
    const SParamItem& parameter = stack.front()[record.value];
    // A parameter can itself refer to a parameter of the function that called this one. A copy of that reference would
    // be looked up among this function's parameters: so we refer to the parameter instead.
    if (record.kind == static_cast<std::uint16_t>(ParamKind::ParameterCopy) && parameter.type != ParamType::Parameter) {
        out = parameter;
        return S_OK;
    }
    out.type = ParamType::Parameter;
    return S_OK;
}

HRESULT CParamAccess3::PushParams() {
    SParamStackFactor parameters;
    const HRESULT hr = ParamSetup(parameters, cursor.Current().count);
    if (Succeeded(hr)) {
        stack.push_front(std::move(parameters));
    }
    return hr;
}

void CParamAccess3::PopParams() {
    if (stack.empty()) {
        LogFail(E_NO_MORE_ITEMS);
        return;
    }
    stack.pop_front();
}

SParamItem* CParamAccess3::Follow(SParamItem& item) {
    SParamItem* at = &item;
    for (SParamStackFactor& parameters : stack) {
        if (at->type != ParamType::Parameter) {
            return at;
        }
        const std::uint32_t index = static_cast<std::uint32_t>(at->value);
        if (index >= parameters.size()) {
            return nullptr;
        }
        at = &parameters[index];
    }
    return at->type == ParamType::Parameter ? nullptr : at;
}

std::span<std::int32_t> CParamAccess3::FindVariable(std::uint32_t id) const {
    if (!m_global) {
        return {};
    }
    const bool isLocal = id >= m_firstLocalId;
    const std::span<std::int32_t> values = (isLocal ? m_local : m_global)->Values();
    const std::uint32_t index = isLocal ? id - m_firstLocalId : id;
    return index < values.size() ? values.subspan(index) : std::span<std::int32_t>();
}

std::optional<std::int32_t> CParamAccess3::GetInt(SParamItem& item) {
    if (item.type == ParamType::Integer) {
        return item.value;
    }
    SParamItem* const target = Follow(item);
    if (target && target->type == ParamType::Integer) {
        return target->value;
    }
    const std::span<std::int32_t> values = target ? GetValues(*target) : std::span<std::int32_t>();
    return values.empty() ? std::nullopt : std::optional(values.front());
}

const std::string* CParamAccess3::GetString(SParamItem& item) {
    const SParamItem* const target = Follow(item);
    return target && target->type == ParamType::Text ? &target->text : nullptr;
}

std::int32_t* CParamAccess3::GetValuePtr(SParamItem& item) {
    const std::span<std::int32_t> values = GetValues(item);
    return values.empty() ? nullptr : values.data();
}

std::span<std::int32_t> CParamAccess3::GetValues(SParamItem& item) {
    SParamItem* const target = Follow(item);
    if (target && target->type == ParamType::Variable) {
        return FindVariable(static_cast<std::uint32_t>(target->value));
    }
    if (target && target->type == ParamType::Storage) {
        return {&target->value, 1};
    }
    return {};
}

HRESULT CParamAccess3::CopyParamStackSafe(ScriptParamStack& to, const ScriptParamStack& from) {
    to = from;
    return S_OK;
}

namespace {

bool HasNumber(ParamType type) {
    return type >= ParamType::Integer && type != ParamType::Text;
}

/// Reads numbers one by one; the first failure stays.
class SavedStackReader {
public:
    explicit SavedStackReader(File& file) : m_file(file) {
        std::uint64_t size = 0;
        std::int64_t position = 0;
        m_hr = file.GetSize(size);
        m_hr = Succeeded(m_hr) ? file.Tell(position) : m_hr;
        m_left = Succeeded(m_hr) ? size - static_cast<std::uint64_t>(position) : 0;
    }

    HRESULT Result() const { return m_hr; }

    std::int32_t ReadNumber() {
        std::int32_t value = 0;
        ReadBytes(std::as_writable_bytes(std::span(&value, 1)));
        return value;
    }
    /// A count of things that take up `size` bytes each, at the least.
    std::size_t ReadCount(std::size_t size) {
        const std::int32_t count = ReadNumber();
        if (Succeeded(m_hr) && (count < 0 || static_cast<std::uint32_t>(count) > m_left / size)) {
            m_hr = E_FILE_CORRUPT;
        }
        return Succeeded(m_hr) ? static_cast<std::size_t>(count) : 0;
    }
    void ReadBytes(std::span<std::byte> bytes) {
        if (Succeeded(m_hr)) {
            m_hr = CdReadScrambled(m_file, bytes, m_crc);
            m_left -= bytes.size();
        }
    }
    HRESULT CheckCrc() {
        std::array<std::byte, 2> stored{};
        if (Succeeded(m_hr)) {
            m_hr = m_file.Read(stored.data(), stored.size());
        }
        if (Succeeded(m_hr) && Crc16Update(stored.data(), stored.size(), &m_crc) != 0) {
            m_hr = E_FILE_CORRUPT;
        }
        return m_hr;
    }
    void ReadItem(SParamItem& item) {
        item.type = static_cast<ParamType>(ReadNumber());
        if (item.type < ParamType::Record || item.type > ParamType::Storage) {
            m_hr = Succeeded(m_hr) ? E_FILE_CORRUPT : m_hr;
        } else if (item.type == ParamType::Text) {
            item.text.resize(ReadCount(1));
            ReadBytes(std::as_writable_bytes(std::span(item.text)));
        } else {
            item.value = HasNumber(item.type) ? ReadNumber() : -1;
        }
    }

private:
    File& m_file;
    HRESULT m_hr;
    std::uint64_t m_left;
    std::uint16_t m_crc = 0;
};

}  // namespace

HRESULT CParamAccess3::Write(File& file, const ScriptParamStack& stack) {
    ByteWriter plain;
    plain.Write(static_cast<std::int32_t>(stack.size()));
    for (const SParamStackFactor& parameters : stack) {
        plain.Write(static_cast<std::int32_t>(parameters.size()));
        for (const SParamItem& item : parameters) {
            plain.Write(item.type);
            if (item.type == ParamType::Text) {
                plain.Write(static_cast<std::int32_t>(item.text.size()));
                plain.WriteText(item.text);
            } else if (HasNumber(item.type)) {
                plain.Write(item.value);
            }
        }
    }
    std::uint16_t crc = 0;
    TRY(LogHr(CdWriteScrambled(file, plain.Data(), crc)));
    const std::array<std::uint8_t, 2> stored{static_cast<std::uint8_t>(crc >> 8), static_cast<std::uint8_t>(crc)};
    return file.Write(stored.data(), stored.size());
}

HRESULT CParamAccess3::Read(File& file, ScriptParamStack& stack) {
    SavedStackReader reader(file);
    ScriptParamStack read(reader.ReadCount(sizeof(std::int32_t)));
    for (SParamStackFactor& parameters : read) {
        parameters.resize(reader.ReadCount(sizeof(std::int32_t)));
        for (SParamItem& item : parameters) {
            reader.ReadItem(item);
            if (Failed(reader.Result())) {
                return LogHr(reader.Result());
            }
        }
    }
    TRY(LogHr(reader.CheckCrc()));
    stack.insert(stack.end(), std::make_move_iterator(read.begin()), std::make_move_iterator(read.end()));
    return S_OK;
}

namespace {

HRESULT ReadParamStack(ScriptParamStack& stack, File& file) {
    stack.clear();
    return CParamAccess3::Read(file, stack);
}

}  // namespace

void JoinParamStackSavePart() {
    SavePartJoin(ParamStackSavePart,
                 {.write = [](ScriptParamStack& stack, File& file) { return CParamAccess3::Write(file, stack); },
                  .read = &ReadParamStack,
                  .clear = &CParamAccess3::ClearParamStack,
                  .copy = &CParamAccess3::CopyParamStackSafe,
                  .startStory = &CParamAccess3::ClearParamStack});
}
