// How the folders of this room hand a path to the system.
#pragma once

#include <sys/stat.h>

#include <string>

#include "files/File.h"

/// The path as the system knows it: '/' as separator, UTF-8, and each part in the case that the disk has. Parts that
/// don't exist stay as they are.
std::string NativePath(const Path& path);
/// Also tells what stands there; all zero when nothing does.
std::string NativePath(const Path& path, struct stat& status);
