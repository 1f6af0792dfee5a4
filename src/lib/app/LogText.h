// Text as the log file holds it: code page 950 with kana at the places that its widespread extension gives them.
#pragma once

#include <string>
#include <string_view>

std::string LogTextToBytes(std::u16string_view text);
std::u16string LogTextFromBytes(std::string_view bytes);
