// Reads the program's log back.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "app/Log.h"
#include "threads/Clock.h"

struct LogLine {
    LogType type = LogType::Error;
    SYSTEMTIME time{};
    std::string file;
    std::uint32_t line = 0;
    std::uint32_t thread = 0;
    std::u16string text;
};

/// Nothing when a record is damaged or cut.
std::optional<std::vector<LogLine>> ReadLog(std::span<const std::byte> bytes);
