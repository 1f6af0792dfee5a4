#include "TitleBar.h"

#include "StatusMenuArt.h"

void DrawTitleLine(CGsSprite& sprites, POINT at, std::int32_t width, std::uint16_t alpha) {
    GsSpriteDrawHFrame(sprites, at.x, at.y, width, White, alpha, StatusMenuArt::Common::TitleLine);
}

void DrawTitleGlow(CGsSprite& sprites, POINT at, std::int32_t width, std::uint16_t alpha) {
    GsSpriteDrawHFrame(sprites, at.x, at.y, width, White, alpha, StatusMenuArt::Common::TitleGlow);
}
