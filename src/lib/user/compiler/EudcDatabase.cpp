#include "user/compiler/EudcDatabase.h"

#include <algorithm>

#include "app/Log.h"

namespace {

constexpr std::uint32_t FontIdEnd = 256;
constexpr std::size_t DigestDigits = 32;
constexpr std::size_t PlaceholderLimit = 64;
constexpr std::uint32_t SingleByteEnd = 0x100;
constexpr std::uint32_t DoubleByteEnd = 0x10000;

constexpr SDefKeyword SingleByteBlock[] = {
    {u"char", u"snn", DefMember<&CEudcDatabase::EudcOnSingleByteChar>}, {DefEndBlock, u"", DefIgnore}, {}};
constexpr SDefKeyword DoubleByteBlock[] = {
    {u"char", u"sn*", DefMember<&CEudcDatabase::EudcOnDoubleByteChar>}, {DefEndBlock, u"", DefIgnore}, {}};
constexpr SDefKeyword Schema[] = {
    {u"ExternalSingleByteFont", u"ns", DefMember<&CEudcDatabase::EudcOnSingleByteFont>, SingleByteBlock},
    {u"ExternalDoubleByteFont", u"ns", DefMember<&CEudcDatabase::EudcOnDoubleByteFont>, DoubleByteBlock},
    {},
};

/// Tells the author of the file what is wrong.
HRESULT Refuse(std::u16string_view message, std::source_location where = std::source_location::current()) {
    LogPrint(Here(where), LogType::Error, u"%s", message);
    return E_FILE_CORRUPT;
}

}  // namespace

HRESULT CEudcDatabase::Load(const Path& path, bool isBinary) {
    File file;
    TRY(LogHr(file.Open(path, FileMode::Read)));
    std::uint64_t size = 0;
    TRY(LogHr(file.GetSize(size)));
    if (size > UINT32_MAX) {
        return LogFail(E_FILE_CORRUPT);
    }
    return LogHr(DefFileFormRead(file, static_cast<std::uint32_t>(size), isBinary, Schema, nullptr, this));
}

void CEudcDatabase::Clear() {
    *this = {};
}

const SEudcFont* CEudcDatabase::FindFont(EudcFontKind kind, std::uint32_t id) const {
    const auto found =
        std::ranges::find_if(m_fonts, [=](const SEudcFont& font) { return font.kind == kind && font.id == id; });
    return found != m_fonts.end() ? &*found : nullptr;
}

const SEudcChar* CEudcDatabase::FindChar(std::u16string_view placeholder) const {
    const auto found = m_chars.find(placeholder);
    return found != m_chars.end() ? &found->second : nullptr;
}

HRESULT CEudcDatabase::EudcOnSingleByteFont(const SDefStatement& statement) {
    return AddFont(EudcFontKind::SingleByte, statement);
}

HRESULT CEudcDatabase::EudcOnDoubleByteFont(const SDefStatement& statement) {
    return AddFont(EudcFontKind::DoubleByte, statement);
}

HRESULT CEudcDatabase::AddFont(EudcFontKind kind, const SDefStatement& statement) {
    const std::u16string& keyword = statement[0].text;
    const std::uint32_t id = DefParseNumber(statement[1].text);
    if (id >= FontIdEnd) {
        return Refuse(keyword + u" : フォントＩＤは 0 ～ 255 の範囲で指定してください。");
    }
    Md5Digest digest;
    if (statement[2].text.size() != DigestDigits || Failed(Md5FromHex(digest, statement[2].text))) {
        return Refuse(keyword + u" : MD5 の指定が不正です。");
    }
    m_current = {.kind = kind, .fontId = static_cast<std::uint8_t>(id)};
    if (FindFont(kind, id) != nullptr) {
        return Refuse(keyword + u" : 既に同じフォントが定義されています。");
    }
    m_fonts.push_back({kind, static_cast<std::uint8_t>(id), digest});
    return S_OK;
}

HRESULT CEudcDatabase::EudcOnSingleByteChar(const SDefStatement& statement) {
    const std::u16string& placeholder = statement[1].text;
    const std::uint32_t character = DefParseNumber(statement[2].text);
    m_current.code = DefParseNumber(statement[3].text);
    if (placeholder.empty()) {
        return Refuse(u"char : スクリプトプレースホルダに空の文字列は指定できません。");
    }
    if (character >= DoubleByteEnd) {
        return Refuse(u"char : 文字プレースホルダが２バイトの範囲を超えています。");
    }
    if (m_current.code >= SingleByteEnd) {
        return Refuse(u"char : 文字コードが１バイトの範囲を超えています。");
    }
    if (FindChar(placeholder) != nullptr) {
        return Refuse(u"char : スクリプトプレースホルダが重複しています。");
    }
    m_current.placeholder = static_cast<std::uint16_t>(character);
    return AddChar(placeholder);
}

HRESULT CEudcDatabase::EudcOnDoubleByteChar(const SDefStatement& statement) {
    const std::u16string& placeholder = statement[1].text;
    m_current.code = DefParseNumber(statement[2].text);
    if (placeholder.empty()) {
        return Refuse(u"char : プレースホルダに空の文字列は指定できません。");
    }
    if (m_current.code >= DoubleByteEnd) {
        return Refuse(u"char : 文字コードが２バイトの範囲を超えています。");
    }
    if (FindChar(placeholder) != nullptr) {
        return Refuse(u"char : プレースホルダが重複しています。");
    }
    return AddChar(placeholder);
}

HRESULT CEudcDatabase::AddChar(const std::u16string& placeholder) {
    if (placeholder.size() > PlaceholderLimit) {
        return LogFail(E_FILE_CORRUPT);
    }
    m_chars.emplace(placeholder, m_current);
    return S_OK;
}
