#include "VGSPictureFile.h"

#include "DataFile.h"
#include "ExitErrorReport.h"
#include "app/Log.h"
#include "app/StringUtility.h"

HRESULT CVGSPictureFile::Open(std::u16string_view archive, std::u16string_view fileName) {
    if (fileName.empty()) {
        return LogPrintHr(E_INVALIDARG, Here(), LogType::Error, u"%s - FAILED lpsz4agFileName = 0x00000000", u"");
    }
    m_name = fileName;
    if (archive.empty()) {
        if (const HRESULT hr = OpenLooseFile(m_name, m_file); Failed(hr)) {
            return LogPrintHr(hr, Here(), LogType::Error, u"%s - File Open Error. (%s)", u"", m_name);
        }
    } else if (const HRESULT hr = OpenDataFile(m_file, PathFileName(archive), PathFileName(fileName)); Failed(hr)) {
        return LogPrintHr(hr, Here(), LogType::Error, u"%s - File Open Error. (%s - %s)", u"", archive, m_name);
    }
    return ExitErrorNameFile(m_contents.Load(m_file.GetHandle(), m_name), m_name);
}

HRESULT CVGSPictureFile::Find(std::u16string_view picture, WagFrame& frame, File*& file) {
    const std::int32_t entry = m_contents.FindByName(PathFileName(picture), false);
    if (entry < 0) {
        return LogPrintHr(E_NOT_FOUND, Here(), LogType::Error, u"%s - FAILED. Index Search Errpr. %s - %s", u"", m_name,
                          picture);
    }
    frame.fileName = m_name;
    frame.entry = static_cast<std::uint32_t>(entry);
    if (const HRESULT hr = m_file.Seek64(0, SeekFrom::Start); Failed(hr)) {
        return LogPrintHr(hr, Here(), LogType::Error, u"%s - SetFilePointer is Failed. (%s)", u"", m_name);
    }
    file = &m_file.GetHandle();
    return S_OK;
}
