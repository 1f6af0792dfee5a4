// Reads definition files as the program will. Each function throws what is wrong with the source.
#pragma once

#include <filesystem>
#include <string_view>

/// Also looks for the picture or scene that the field map shows, in the map's folder.
void CheckMap(std::string_view source, const std::filesystem::path& map);
/// The looks of the message window. Each is cut from a picture, and isPainted(name) tells whether it is there.
void CheckSkins(std::string_view source, const std::filesystem::path& skins, bool (*isPainted)(std::u16string_view));
/// Characters of the game's own.
void CheckLetters(std::string_view source, const std::filesystem::path& letters);
