#pragma once

#include <memory>

#include "advobject/AdvObjectImageBuffer.h"
#include "app/Log.h"
#include "app/MosaicAreaEs.h"
#include "app/ThreadWorker.h"
#include "directgraphics/Texture.h"

namespace AdvObject {

/// What the job thread fills. It is read only after the job has reported its end.
struct SPictureLoad {
    std::unique_ptr<CSTexture> texture = std::make_unique<CSTexture>();
    SIZE size;
    CEsMosaicArea mosaic{1, CImageBuffer::PageSize, CImageBuffer::PageSize};
    JobId job = 0;  ///< 0 once the picture is there.

    SPictureLoad() = default;
    SPictureLoad(const SPictureLoad&) = delete;
    SPictureLoad& operator=(const SPictureLoad&) = delete;
    ~SPictureLoad() {
        if (job != 0) {
            LogPrint(Here(), LogType::HookOnly, u"cancel");
            MayFail(JobRemove(job));
        }
    }
};

}  // namespace AdvObject
