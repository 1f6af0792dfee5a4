// show_log <Sarvel.log>: the program's log as text.
#include <cstdio>

#include "LogReader.h"
#include "files/File.h"
#include "text/Text.h"

int main(int argc, char** argv) {
    std::vector<std::byte> bytes;
    if (argc != 2 || Failed(ReadWholeFile(FromUtf8(argv[1]), bytes))) {
        std::fputs("show_log <Sarvel.log>\n", stderr);
        return 2;
    }
    const std::optional<std::vector<LogLine>> lines = ReadLog(bytes);
    if (!lines) {
        std::fputs("The log is damaged.\n", stderr);
        return 1;
    }
    for (const LogLine& line : *lines) {
        const char* const type = line.type == LogType::Error ? "ERROR" : line.type == LogType::Warning ? "warning" : "";
        std::printf("%02u:%02u:%02u.%03u %-7s %s:%u: %s\n", line.time.hour, line.time.minute, line.time.second,
                    line.time.milliseconds, type, line.file.c_str(), line.line, ToUtf8(line.text).c_str());
    }
    return 0;
}
