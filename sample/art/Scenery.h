// What landscapes are made of.
#pragma once

#include "Canvas.h"

/// The same "random" numbers in every build.
class Scatter {
public:
    explicit Scatter(unsigned seed) : m_state(seed) {}
    float Next(float from, float to);

private:
    unsigned m_state;
};

void PaintStars(Canvas& canvas, unsigned seed, int count, float lowest);
/// Far hills; the phase makes their shape.
Outline Ridge(float baseY, float height, float phase);
void PaintCloud(Canvas& canvas, Spot at, float width, Ink ink);
/// The moon with the light around it.
void PaintMoon(Canvas& canvas, Spot centre, float radius);
/// Banks of it, one behind the other.
void PaintFog(Canvas& canvas, unsigned seed, float top, float bottom, Ink ink);
/// A sailing ship that comes towards us a little from the side, its keel on the spot.
void PaintShip(Canvas& canvas, Spot keel, float height, Ink hull, Ink sail);
/// A small paper lamp and its shine.
void PaintLantern(Canvas& canvas, Spot at, float size);

enum class Beam : unsigned char { Dark, Lit, Sweeping };
void PaintLighthouse(Canvas& canvas, Spot foot, float height, Beam beam, Ink night);
