#include "scenariocontrol/ScenarioFlagInfo.h"

#include <algorithm>

#include "app/Log.h"

namespace {

constexpr std::size_t MaxText = 63;

std::u16string_view Cut(std::u16string_view text) {
    return text.substr(0, MaxText);
}

class CFlagReader {
public:
    explicit CFlagReader(CScenarioFlagInfo::Sets& sets) : m_sets(sets) {}

    HRESULT BeginSet(const SDefStatement& statement) {
        const std::u16string& name = statement[1].text;
        const std::u16string& file = statement[2].text;
        const std::u16string& number = statement[3].text;
        if (name.empty()) {
            return LogFail(E_INVALIDARG);
        }
        const auto [place, added] = m_sets.try_emplace(Format(u"\"%s\" @ %s[%s]", name, file, number));
        if (!added) {
            return LogFail(E_OBJECT_EXISTS);
        }
        m_set = &place->second;
        m_set->fileName = Cut(file);
        m_set->number = static_cast<std::int32_t>(DefParseNumber(number));
        m_nextIndex = 0;
        m_hasFlag = false;
        return S_OK;
    }
    HRESULT AddFlag(const SDefStatement& statement) {
        const HRESULT hr = m_set->Add(m_nextIndex, Cut(statement[1].text));
        m_hasFlag = Succeeded(hr);
        m_nextIndex += m_hasFlag ? 1 : 0;
        return hr;
    }
    HRESULT AddSeparator(const SDefStatement& statement) {
        m_hasFlag = false;
        return m_set->Add(SScenarioFlag::Separator, Cut(statement[1].text));
    }
    HRESULT SetIndex(const SDefStatement& statement) {
        if (!m_hasFlag) {
            return LogMissingFlag();
        }
        const std::uint32_t index = DefParseNumber(statement[1].text);
        m_set->GetLast().index = static_cast<std::int32_t>(index);
        m_nextIndex = static_cast<std::int32_t>(index + 1);
        return S_OK;
    }
    HRESULT SetComment(const SDefStatement& statement) {
        if (!m_hasFlag) {
            return LogMissingFlag();
        }
        m_set->GetLast().comment = Cut(statement[1].text);
        return S_OK;
    }

private:
    static HRESULT LogMissingFlag() {
        return LogPrintHr(E_FILE_CORRUPT, Here(), LogType::Error, u"flag が定義されていません。");
    }

    CScenarioFlagInfo::Sets& m_sets;
    CScenarioFlagInfoSet* m_set = nullptr;
    std::int32_t m_nextIndex = 0;
    bool m_hasFlag = false;  ///< The last row was a flag, whose index and comment may follow.
};

constexpr SDefKeyword SetSchema[] = {
    {u"flag", u"s", DefMember<&CFlagReader::AddFlag>},
    {u"index", u"n", DefMember<&CFlagReader::SetIndex>},
    {u"comment", u"s", DefMember<&CFlagReader::SetComment>},
    {u"separator", u"s", DefMember<&CFlagReader::AddSeparator>},
    {DefEndBlock, u"", DefIgnore},
    {},
};
constexpr SDefKeyword Schema[] = {
    {u"flags", u"ssn", DefMember<&CFlagReader::BeginSet>, SetSchema},
    {},
};

}  // namespace

const SScenarioFlag* CScenarioFlagInfoSet::Find(std::u16string_view name) const {
    const auto flag = std::ranges::find(m_flags, name, &SScenarioFlag::name);
    return flag != m_flags.end() ? &*flag : nullptr;
}

HRESULT CScenarioFlagInfoSet::Add(std::int32_t index, std::u16string_view name) {
    if (name.empty()) {
        return LogFail(E_INVALIDARG);
    }
    if (Find(name)) {
        return LogFail(E_OBJECT_EXISTS);
    }
    m_flags.push_back({index, std::u16string(name), {}});
    return S_OK;
}

HRESULT CScenarioFlagInfo::Load(const File& file, std::uint32_t size, bool isBinary) {
    CFlagReader reader(m_sets);
    return DefFileFormRead(file, size, isBinary, Schema, nullptr, &reader);
}
