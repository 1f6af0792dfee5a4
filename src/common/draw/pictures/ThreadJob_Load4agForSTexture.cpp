#include "pictures/ThreadJob_Load4agForSTexture.h"

#include "ExitErrorReport.h"
#include "app/Log.h"
#include "pictures/WagFrameLoad.h"

HRESULT CThreadJob_Load4agForSTexture::Run(IThreadJobHandlerInterface& handler) {
    CGaf004Loader reader;
    if (const HRESULT hr = WagOpen(reader, m_file, m_frame.fileName, m_frame.key); Failed(hr)) {
        return ExitErrorNameFile(reader.IsOpen() ? E_INVALID_DATA : hr,
                                 m_frame.fileName);  // open, but made for another product
    }
    const HRESULT hr = WagLoadFrame(
        reader, m_texture, m_size, m_frame, [&handler] { return handler.IsCancelRequested(); }, true);
    return ExitErrorNameFile(hr, m_frame.fileName);
}

std::u16string CThreadJob_Load4agForSTexture::GetInfo() const {
    return Format(u"file=\"%s\", index=%u", m_frame.fileName, m_frame.entry);
}
