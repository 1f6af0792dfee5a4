#pragma once

#include <string>

std::string MeasurePngDecoding();
std::string MeasureJpegDecoding();
