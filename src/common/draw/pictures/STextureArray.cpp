#include "pictures/STextureArray.h"

#include "ExitErrorReport.h"
#include "app/File.h"
#include "app/Log.h"
#include "directgraphics/Texture.h"
#include "pictures/WagFrameLoad.h"

CSTextureArray::CSTextureArray() = default;
CSTextureArray::~CSTextureArray() = default;

HRESULT CSTextureArray::Create(std::uint32_t count) {
    if (count == 0) {
        return LogFail(E_INVALIDARG);
    }
    m_textures = std::make_unique<CSTexture[]>(count);
    m_count = count;
    return S_OK;
}

void CSTextureArray::Clear() {
    m_textures.reset();
    m_count = 0;
}

CSTexture* CSTextureArray::GetTexture(std::uint32_t index) const {
    if (index >= m_count) {
        LogPrint(Here(), LogType::Error, u"error");
        return nullptr;
    }
    return &m_textures[index];
}

HRESULT CSTextureArray::LoadAll(File& file, std::u16string_view fileName, const CancelPoll& cancelled) {
    Clear();
    CGaf004Loader reader;
    TRY(ExitErrorNameFile(WagOpen(reader, file, fileName), fileName));
    if (reader.GetEntryCount() == 0) {
        return S_OK;
    }
    HRESULT hr = Create(reader.GetEntryCount());
    WagFrame frame;
    for (; frame.entry < m_count && Succeeded(hr); ++frame.entry) {
        hr = WagLoadFrame(reader, m_textures[frame.entry], nullptr, frame, cancelled);
    }
    if (Failed(hr)) {
        Clear();
        return LogHr(ExitErrorNameFile(hr, fileName));
    }
    return S_OK;
}

HRESULT CSTextureArray::LoadFromOpenFile(IRFile& file, std::u16string_view fileName, const CancelPoll& cancelled) {
    return LoadAll(file.GetHandle(), fileName, cancelled);
}
