#pragma once

#include <string>

/// Starts the program itself on the sample game, without a screen.
std::string MeasureStart();
/// What a picture that stands still costs: the title, the story at a message, and bare OpenGL that draws and presents.
std::string MeasureStillScreens();
