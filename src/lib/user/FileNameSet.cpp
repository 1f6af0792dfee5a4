#include "user/FileNameSet.h"

#include "app/Md5.h"

namespace {

constexpr std::size_t NameLimit = 260;

HRESULT Refuse(std::u16string_view message) {
    LogPrint(Here(), LogType::Error, message);
    return E_FILE_CORRUPT;
}

bool IsDigest(std::u16string_view text) {
    Md5Digest digest;
    return text.size() == digest.size() * 2 && Succeeded(Md5FromHex(digest, text));
}

}  // namespace

HRESULT CFileNameSet::Add(std::u16string_view name) {
    if (name.empty()) {
        return LogFail(E_INVALIDARG);
    }
    return m_names.emplace(name).second ? S_OK : LogFail(E_OBJECT_EXISTS);
}

HRESULT FileListLoad(const SDefStatement& statement, DefStatementKind, void* context) {
    const std::u16string& name = statement[1].text;
    CFileNameSet& names = *static_cast<CFileNameSet*>(context);
    if (name.size() >= NameLimit) {
        return Refuse(u"ファイル名の指定が不正です。");
    }
    if (!IsDigest(statement[2].text)) {
        return Refuse(u"MD5 の指定が不正です。");
    }
    if (names.Contains(name)) {
        return Refuse(u"既に同じファイルが定義されています。");
    }
    return names.Add(name);
}
