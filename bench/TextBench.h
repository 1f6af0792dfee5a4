#pragma once

#include <string>

/// A page of 400 Chinese characters: laid out and drawn for the first time, and in each frame afterwards.
std::string MeasureTextPage();
