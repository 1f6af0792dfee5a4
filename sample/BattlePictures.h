// The pictures of battles, in the containers that the program looks for.
#pragma once

#include <filesystem>
#include <string_view>
#include <vector>

#include "Fighters.h"

/// What somebody calls out who interrupts others.
struct Balloon {
    std::u16string_view name, call;
    bool isEnemy = false;
};
inline constexpr Balloon Balloons[] = {
    {u"BalloonL_001.png", u"！", true},         {u"BalloonR_001.png", u"！"},
    {u"吹き出し味方ALI.png", u"等等！"},        {u"吹き出し味方VET.png", u"還沒完！"},
    {u"吹き出し味方NOE.png", u"聽我唱！"},      {u"吹き出し味方RUN.png", u"休想！"},
    {u"吹き出し_モンスター.png", u"吼！", true}};

void WriteBattlePictures(const std::filesystem::path& data, const std::vector<Fighter>& fighters);
