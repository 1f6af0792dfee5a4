// How the rooms of this library hand a path to the system.
#pragma once

#include <string>

#include "files/File.h"

/// The path as the system knows it: '/' as separator, UTF-8, and each part in the case that the disk has. Parts that
/// don't exist stay as they are.
std::string NativePath(const Path& path);
