#include "pictures/ThreadJob_LoadPngSetForSTexture.h"

#include "DataFile.h"
#include "app/Log.h"
#include "pictures/PngUtility.h"

HRESULT CThreadJob_LoadPngSetForSTexture::AddEntry(std::u16string_view archiveName, std::u16string_view fileName,
                                                   CSTexture& texture, SIZE* size, bool create) {
    if (archiveName.empty() || fileName.empty()) {
        return LogFail(E_INVALIDARG);
    }
    m_entries.push_back({std::u16string(archiveName), std::u16string(fileName), &texture, size, create});
    return S_OK;
}

HRESULT CThreadJob_LoadPngSetForSTexture::Run(IThreadJobHandlerInterface& handler) {
    const CancelPoll cancelled = [&handler] { return handler.IsCancelRequested(); };
    HRESULT result = S_OK;
    for (const Entry& entry : m_entries) {
        if (cancelled()) {
            return E_CANCELLED;
        }
        CArchiveReader file;
        if (const HRESULT hr = OpenDataFile(file, entry.archiveName, entry.fileName); Failed(hr)) {
            LogPrint(Here(), LogType::Error, u"hr=0x%08x : ファイル \"%s\" が存在していません。", hr, entry.fileName);
            result = NameDataFile(E_FILE_CORRUPT, entry.archiveName, entry.fileName);
            continue;
        }
        const HRESULT hr =
            PngLoadToTexture(*entry.texture, entry.size, file.GetHandle(), D3DFMT_UNKNOWN, entry.create, cancelled);
        if (hr == E_CANCELLED) {
            return hr;
        }
        if (Failed(hr)) {
            LogPrint(Here(), LogType::Error, u"hr=0x%08x : ファイル \"%s\" の讀取に失敗。", hr, entry.fileName);
            result = NameDataFile(E_FILE_CORRUPT, entry.archiveName, entry.fileName);
        }
    }
    return Failed(result) ? LogHr(result) : S_OK;
}

std::u16string CThreadJob_LoadPngSetForSTexture::GetInfo() const {
    return Format(u"count=%u", m_entries.size());
}
