#include "textcontrol/FontTable.h"

#include "app/File.h"
#include "app/Log.h"
#include "textcontrol/Eudc.h"
#include "user/compiler/EudcDatabase.h"

CFontTable TheFontTable;

namespace {

struct SStandardFace {
    std::uint32_t id;
    const char16_t* name;
    const char16_t* file;
    bool fixedPitch;
    bool serif;
};

constexpr SStandardFace StandardFaceTable[] = {
    {0, u"ＭＳ ゴシック", u"", true, false},
    {1, u"ＭＳ Ｐゴシック", u"", false, false},
    {2, u"ＭＳ 明朝", u"", true, true},
    {3, u"ＭＳ Ｐ明朝", u"", false, true},
};

bool IsPrivate(std::uint32_t id) {
    return id >= PrivateSingleByteFace;
}

const Md5Digest* FindDigest(std::uint32_t id) {
    const EudcFontKind kind = id < PrivateDoubleByteFace ? EudcFontKind::SingleByte : EudcFontKind::DoubleByte;
    const SEudcFont* const font = TheEudcDatabase.FindFont(kind, id & 0xFFFFFF);
    return font != nullptr ? &font->digest : nullptr;
}

/// The font that serves must be the one asked for, unless it is one of the system's.
HRESULT CheckFace(const SFontTableRow& row) {
    constexpr std::int32_t anyHeight = 10;
    const auto font = Font::Create({row.name, anyHeight, 0, row.serif, row.fixedPitch});
    if (font == nullptr) {
        return LogFail(E_WRONG_STATE);
    }
    if (font->GetFaceName() == row.name) {
        return S_OK;
    }
    LogPrint(Here(), LogType::Information, u"異なるフォントが選択されました\nid=0x%08x\nrequest=\"%s\"\nresult =\"%s\"",
             row.id, row.name, font->GetFaceName());
    if (IsPrivate(row.id)) {
        return LogFail(E_WRONG_STATE);
    }
    LogPrint(Here(), LogType::Warning, u"標準フォントは代替フォントを使用します。");
    return S_OK;
}

}  // namespace

const SFontTableRow* CFontTable::Find(std::uint32_t id) const {
    const auto found = m_rows.find(id);
    return found != m_rows.end() ? &found->second : nullptr;
}

HRESULT CFontTable::Register(const SFontTableRow& row, const Md5Digest* digest) {
    const bool isPrivate = IsPrivate(row.id);
    if (row.id >= FirstInvalidFace || (isPrivate && digest == nullptr)) {
        return LogFail(E_INVALIDARG);
    }
    if (m_rows.contains(row.id)) {
        return LogFail(E_OBJECT_EXISTS);
    }
    if (isPrivate) {
        TRY(LogHr(FontFileCheckMd5(row.file, *digest)));
        if (const HRESULT hr = AddFontFile(row.file); Failed(hr)) {
            LogHrError(Here(), hr);
            return E_WRONG_STATE;
        }
    }
    if (const HRESULT hr = CheckFace(row); Failed(hr)) {
        if (isPrivate) {
            RemoveFontFile(row.file);
        }
        return hr;
    }
    m_rows.emplace(row.id, row);
    return S_OK;
}

void CFontTable::RemoveAll() {
    for (const auto& [id, row] : m_rows) {
        if (IsPrivate(id)) {
            RemoveFontFile(row.file);
        }
    }
    m_rows.clear();
}

HRESULT FontTableRegisterAll(const Path& dataFolder) {
    TheFontTable.RemoveAll();
    HRESULT result = S_OK;
    for (const SStandardFace& face : StandardFaceTable) {
        const SFontTableRow row{face.id, face.name, dataFolder + face.file, face.fixedPitch, face.serif};
        const Md5Digest* const digest = IsPrivate(face.id) ? FindDigest(face.id) : nullptr;
        const HRESULT hr = TheFontTable.Register(row, digest);
        if (Succeeded(hr)) {
            continue;
        }
        LogPrint(Here(), LogType::Error, u"フォントの登録に失敗 : id=0x%08x, face=\"%s\", code=0x%08x", row.id,
                 row.name, hr);
        if (hr != E_WRONG_STATE) {
            return LogHr(hr);
        }
        result = hr;
    }
    return result;
}

void FontTableRemoveAll() {
    TheFontTable.RemoveAll();
}

std::unique_ptr<Font> FontTableCreateFont(std::uint32_t face, std::int32_t height, std::uint32_t weight) {
    const SFontTableRow* const row = TheFontTable.Find(face);
    if (row == nullptr) {
        LogPrint(Here(), LogType::Error, u"not found : face=0x%08x", face);
        return nullptr;
    }
    auto font = Font::Create({row->name, height, weight, row->serif, row->fixedPitch});
    if (font == nullptr) {
        LogPrint(Here(), LogType::Error, u"font create failed : face=0x%08x", face);
    }
    return font;
}

HRESULT FontFileCheckMd5(const Path& path, const Md5Digest& expected) {
    CRWFile file;
    TRY(LogHr(file.Open(path, FileMode::Read)));
    Md5Digest digest;
    TRY(LogHr(file.CalcMd5(digest)));
    return digest == expected ? S_OK : E_FILE_CORRUPT;
}
