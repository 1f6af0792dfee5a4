#include "scenariocontrol/ScenarioFile.h"

#include "DataFile.h"
#include "app/Log.h"
#include "text/Text.h"

HRESULT LoadScenarioContainer(std::u16string_view archive, std::u16string_view name, CCdReader3Factor& out,
                              Md5Digest* digest) {
    CPartialFile file;
    std::vector<std::byte> bytes;
    const std::u16string entry = std::u16string(name) + u".bin";
    TRY(OpenDataFile(file, archive, entry));
    TRY(NameDataFile(file.ReadAll(bytes), archive, entry));
    TRY(NameDataFile(out.Load(bytes), archive, entry));
    if (digest) {
        CMD5 md5;
        md5.Update(bytes.data(), bytes.size());
        *digest = md5.GetDigest();
    }
    return S_OK;
}

HRESULT CScenarioFile::Get(std::u16string_view name, const SScenarioFileEntry*& out) {
    if (name.size() > ScenarioNameLimit) {
        return LogFail(E_INVALIDARG);
    }
    if (!m_entry || CompareNoCase(m_entry->name, name) != 0) {
        auto entry = std::make_shared<SScenarioFileEntry>();
        TRY(LogHr(LoadScenarioContainer(m_archive, name, entry->script, &entry->digest)));
        if (entry->script.Records().empty()) {
            return LogFail(E_FILE_CORRUPT);  // there is nothing to run
        }
        entry->name = name;
        m_entry = std::move(entry);
    }
    out = m_entry.get();
    return S_OK;
}
