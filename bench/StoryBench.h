#pragma once

#include <string>

/// The player fast-forwards through a story: its frames should cost the same to the end, and its memory stay.
std::string MeasureSkippedLines();
