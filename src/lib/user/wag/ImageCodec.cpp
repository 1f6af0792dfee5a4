#include "user/wag/ImageCodec.h"

#include "app/Log.h"

ImageResult LogFail(ImageResult code, std::source_location where) {
    if (code == ImageResult::Cancelled) {
        LogPrint(Here(where), LogType::HookOnly, u"cancel");
    } else {
        LogPrint(Here(where), LogType::Error, u"error");
    }
    return code;
}

ImageResult LogResult(ImageResult code, std::source_location where) {
    if (code == ImageResult::Cancelled) {
        LogPrint(Here(where), LogType::HookOnly, u"cancel");
    } else if (code != ImageResult::Ok) {
        LogPrint(Here(where), LogType::Error, u"gr=%u", code);
    }
    return code;
}

ImageResult FileImageSource::Read(void* to, std::size_t count, std::size_t& got) {
    return Failed(m_file.ReadSome(to, count, got)) ? LogFail(ImageResult::ReadFailed) : ImageResult::Ok;
}

ImageResult FileImageSource::Rewind() {
    return Failed(m_file.Seek(m_start, SeekFrom::Start)) ? LogFail(ImageResult::SeekFailed) : ImageResult::Ok;
}
