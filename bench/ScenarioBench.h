#pragma once

#include <string>

std::string MeasureScriptCommands();
