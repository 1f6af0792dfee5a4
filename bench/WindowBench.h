#pragma once

#include <string>

std::string MeasureMessageWindow();
