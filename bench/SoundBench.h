#pragma once

#include <string>

std::string MeasureSoundMixing();
std::string MeasureSoundMixingOnly();
