// The time of a save, as its file holds it: local time in steps of 100 ns since 1601.
#pragma once

#include <cstdint>

#include "threads/Clock.h"

std::uint64_t SaveTimeFrom(const SYSTEMTIME& time);
/// All 0 for what is no time that the game could have written.
SYSTEMTIME SaveTimeToSystemTime(std::uint64_t time);
