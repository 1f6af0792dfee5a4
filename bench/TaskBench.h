#pragma once

#include <string>

std::string MeasureTaskFrame();
