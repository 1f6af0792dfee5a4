// The small animated sign beside a message window that tells what the game waits for. Its owner picks the image and
// shows and hides its task; see AdvWindowGetSkinImage.
#pragma once

#include <cstdint>
#include <memory>

#include "base/Geometry.h"
#include "base/Result.h"
#include "tasksystem/TaskInfo.h"
#include "windowcontrol/SkinInfo.h"

class CVTexture;

/// It starts hidden.
HRESULT WaitIconCreate(TaskSlot& slot, CTaskInfo* parent, std::uint32_t movePriority, std::uint32_t drawPriority);
/// The same image again only moves the icon.
HRESULT WaitIconSetImage(CTaskInfo* icon, const SWaitIconImage& image, std::shared_ptr<const CVTexture> texture,
                         POINT position);
HRESULT WaitIconSetPosition(CTaskInfo* icon, POINT position);

/// Where an image of this skin belongs: on the screen, at the window, or behind its text.
HRESULT WaitIconFindPosition(const SWaitIconImage& image, CTaskInfo* window, POINT& position);
