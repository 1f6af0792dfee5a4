// Who fights, and what they look like: the characters of tables/characters.txt.
#pragma once

#include <filesystem>
#include <functional>
#include <string_view>
#include <vector>

#include "PictureWriter.h"
#include "art/Pictures.h"
#include "charinfo/CharDefine.h"

struct Fighter {
    SCharDefineData character;
    std::function<Picture(Mood mood)> look;
    RECT eyes;       ///< As wide as the face.
    Picture figure;  ///< As it fights.
};

/// The heroines come first. Those without a file in the folder "pictures" are painted by the sample's code.
std::vector<Fighter> ListFighters(const std::filesystem::path& sources);
std::vector<std::u16string_view> ListNames(const std::vector<Fighter>& fighters);
