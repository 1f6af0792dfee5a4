#include "directgraphics/SpriteVertex.h"

#include <cmath>

namespace {

template <typename Vertex>
void RotateScale(std::span<Vertex, VerticesPerQuad> quad, const SGsTransform& transform) {
    if (transform.scaleX == 1 && transform.scaleY == 1 && transform.rotation == 0) {
        return;  // The sums below could round the position of a plain quad.
    }
    const float centreX = quad[0].x + transform.pivotX;
    const float centreY = quad[0].y + transform.pivotY;
    const float sine = std::sin(transform.rotation);
    const float cosine = std::cos(transform.rotation);
    for (Vertex& vertex : quad) {
        const float x = (vertex.x - centreX) * transform.scaleX;
        const float y = (vertex.y - centreY) * transform.scaleY;
        vertex.x = centreX + x * cosine - y * sine;
        vertex.y = centreY + x * sine + y * cosine;
    }
}

}  // namespace

SGsRectF GsPlaceSource(float x, float y, const SGsRectF& source, const SGsTransform& transform, bool snap) {
    const auto place = [snap](float value) { return snap ? std::floor(value) : value; };
    SGsRectF corners;
    corners.left = place(x - transform.pivotX);
    corners.top = place(y - transform.pivotY);
    corners.right = place(source.Width() + corners.left);
    corners.bottom = place(source.Height() + corners.top);
    return corners;
}

bool GsIsNonZeroScale(float value) {
    return std::fabs(value) >= 0.0001f;
}

void GsRotateScaleQuad(std::span<SGsSpriteVertex, VerticesPerQuad> quad, const SGsTransform& transform) {
    RotateScale(quad, transform);
}

void GsRotateScaleQuad(std::span<SGsColorVertex, VerticesPerQuad> quad, const SGsTransform& transform) {
    RotateScale(quad, transform);
}
