#include "AppFolders.h"

SAppFolders& AppFolders() {
    static SAppFolders folders;
    return folders;
}
