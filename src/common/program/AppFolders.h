// Where this installation keeps its files. Set once at start-up, read everywhere afterwards.
#pragma once

#include "files/File.h"

struct SAppFolders {
    Path install;
    Path data;
    Path voice;
    Path save;
};

/// Each folder ends with a separator.
SAppFolders& AppFolders();
