#pragma once

#include <string>

std::string MeasureAnimationFrame();
std::string MeasurePlayerMemory();
