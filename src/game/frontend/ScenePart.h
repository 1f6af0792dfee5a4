#pragma once

#include "AdvPart.h"

/// A place of the story by itself, without a game around it: set it, then go to the part.
extern SPendingStart TheScene;
/// First step of the part. The title follows when the scene goes there.
STaskResult ScenePartEntry(CTaskInfo& root);
