#pragma once

#include "AdvPart.h"

/// The scene of the story that the part plays, by itself and without a game around it. To be set before the part
/// begins.
extern SPendingStart TheScene;
/// First step of the part. The title follows when the scene goes there.
STaskResult ScenePartEntry(CTaskInfo& root);
