#pragma once

#include <source_location>

/// Logs how much memory the program holds.
void SysMemLog(std::source_location where = std::source_location::current());
