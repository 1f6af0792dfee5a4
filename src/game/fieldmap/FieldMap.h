// The map between the places of the story.
#pragma once

#include <cstdint>
#include <string_view>

#include "tasksystem/TaskInfo.h"

namespace FieldMapFlag {
inline constexpr std::uint32_t NoSave = 1, NoQuickSave = 2;
}

/// What the field map tells the story, its parent.
struct FieldMapParentRequest : STaskEvent {
    enum Code : std::int32_t { EventChosen = 0, EndPlayWith = 1, EndPlay = 2 };

    // With EventChosen: the title that saves have from then on, and where the story goes on. Without a file it does so
    // in the running one.
    std::u16string_view title{};
    std::u16string_view file{};
    std::u16string_view label{};
    std::int32_t slot = 0;  ///< With EndPlayWith: the one to be loaded.
};

/// It is over when the slot is empty again. `byMouse` tells whether the player uses the mouse, before and afterwards.
HRESULT FieldMapTaskCreate(TaskSlot& slot, CTaskInfo& parent, bool& byMouse, std::uint32_t flags);
/// Whether it has finished opening, and is seen: from then on the story's scripts run beside it.
bool FieldMapIsFinished(const CTaskInfo* map);
/// Whether it shows a place that the player can choose. Scripts can't add any while it is open.
bool FieldMapHasPlaces(const CTaskInfo* map);
/// The player can't choose anything until it is enabled.
HRESULT FieldMapSetInputEnable(CTaskInfo* map, bool enable);

// The scene's cameras, lights and so on by their numbers; a negative one keeps what is in use. S_FALSE before the map
// is shown, E_NOT_FOUND when the scene has none of that number.
HRESULT FieldMapSelectCamera(CTaskInfo* map, std::int32_t index);
HRESULT FieldMapSelectLight(CTaskInfo* map, std::int32_t index);
HRESULT FieldMapSelectFog(CTaskInfo* map, std::int32_t index);
HRESULT FieldMapSelectBloom(CTaskInfo* map, std::int32_t index);
