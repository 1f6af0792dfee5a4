#include "SceneShapes.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

#include "direct3d/Direct3DX.h"

namespace {

D3DVECTOR Normalize(const D3DVECTOR& v) {
    return v * (1 / D3DXVec3Length(v));
}

/// Never 0: normals are divided by it, and flat shapes have normals, too.
float Thickness(float size) {
    return std::max(size, 0.001f);
}

/// Works in a cube from -1 to 1.
class ShapeMaker {
public:
    explicit ShapeMaker(const ScenePlace& place) : m_place(place) {}

    std::size_t Vertex(const D3DVECTOR& at, const D3DVECTOR& normal, float u, float v) {
        constexpr std::size_t Most = 0x10000;
        if (m_shape.vertices.size() == Most) {
            throw std::runtime_error("the shape has too many corners");
        }
        const D3DVECTOR& size = m_place.size;
        SVGSVertex vertex;
        vertex.position = m_place.at + D3DVECTOR{at.x * size.x / 2, at.y * size.y / 2, at.z * size.z / 2};
        vertex.normal =
            Normalize({normal.x / Thickness(size.x), normal.y / Thickness(size.y), normal.z / Thickness(size.z)});
        vertex.color = m_place.color;
        vertex.coordinates = {{{u * m_place.tilesAcross, v * m_place.tilesUp}, {u, v}}};
        m_shape.vertices.push_back(vertex);
        return m_shape.vertices.size() - 1;
    }
    void Triangle(std::size_t a, std::size_t b, std::size_t c) {
        m_shape.triangles.push_back(
            {static_cast<std::uint16_t>(a), static_cast<std::uint16_t>(b), static_cast<std::uint16_t>(c)});
    }
    void Quad(std::size_t topLeft, std::size_t topRight, std::size_t bottomLeft, std::size_t bottomRight) {
        Triangle(topLeft, topRight, bottomLeft);
        Triangle(bottomLeft, topRight, bottomRight);
    }

    /// A side of the cube, as seen from outside.
    void Side(const D3DVECTOR& normal, const D3DVECTOR& right, const D3DVECTOR& up) {
        const auto corner = [&](float x, float y) {
            return Vertex(normal + right * x + up * y, normal, (x + 1) / 2, (1 - y) / 2);
        };
        const std::size_t first = corner(-1, 1);
        corner(1, 1);
        corner(-1, -1);
        corner(1, -1);
        Quad(first, first + 1, first + 2, first + 3);
    }

    SceneShape Take() { return std::move(m_shape); }

private:
    const ScenePlace& m_place;
    SceneShape m_shape;
};

}  // namespace

SceneShape MakePlane(const ScenePlace& place) {
    ScenePlace flat = place;
    flat.at.y -= flat.size.y / 2;  // The box's upper side then lies at the plane's own height.
    ShapeMaker maker(flat);
    maker.Side({0, 1, 0}, {1, 0, 0}, {0, 0, 1});
    return maker.Take();
}

SceneShape MakeWall(const ScenePlace& place) {
    ScenePlace flat = place;
    flat.at.z += flat.size.z / 2;
    ShapeMaker maker(flat);
    maker.Side({0, 0, -1}, {1, 0, 0}, {0, 1, 0});
    return maker.Take();
}

SceneShape MakeBox(const ScenePlace& place) {
    ShapeMaker maker(place);
    maker.Side({0, 1, 0}, {1, 0, 0}, {0, 0, 1});
    maker.Side({0, -1, 0}, {1, 0, 0}, {0, 0, -1});
    maker.Side({0, 0, -1}, {1, 0, 0}, {0, 1, 0});
    maker.Side({0, 0, 1}, {-1, 0, 0}, {0, 1, 0});
    maker.Side({-1, 0, 0}, {0, 0, -1}, {0, 1, 0});
    maker.Side({1, 0, 0}, {0, 0, 1}, {0, 1, 0});
    return maker.Take();
}

SceneShape MakeCylinder(const ScenePlace& place, int sides) {
    if (sides < 3) {
        throw std::runtime_error("a cylinder has three sides or more");
    }
    ShapeMaker maker(place);
    const std::size_t top = maker.Vertex({0, 1, 0}, {0, 1, 0}, 0.5f, 0.5f);
    const std::size_t bottom = maker.Vertex({0, -1, 0}, {0, -1, 0}, 0.5f, 0.5f);
    for (int side = 0; side <= sides; ++side) {
        const float part = static_cast<float>(side) / static_cast<float>(sides);
        const float x = std::sin(part * 2 * std::numbers::pi_v<float>);
        const float z = -std::cos(part * 2 * std::numbers::pi_v<float>);
        // The wall's two corners and those of the lids, which have edges of their own.
        const std::size_t first = maker.Vertex({x, 1, z}, {x, 0, z}, part, 0);
        maker.Vertex({x, -1, z}, {x, 0, z}, part, 1);
        maker.Vertex({x, 1, z}, {0, 1, 0}, (x + 1) / 2, (1 - z) / 2);
        maker.Vertex({x, -1, z}, {0, -1, 0}, (x + 1) / 2, (1 + z) / 2);
        if (side > 0) {
            const std::size_t last = first - 4;
            maker.Quad(last, first, last + 1, first + 1);
            maker.Triangle(top, first + 2, last + 2);
            maker.Triangle(bottom, last + 3, first + 3);
        }
    }
    return maker.Take();
}

SceneShape MakeHeights(const ScenePlace& place, const std::vector<std::vector<float>>& rows) {
    const std::size_t depth = rows.size();
    const std::size_t width = rows.empty() ? 0 : rows.front().size();
    if (depth < 2 || width < 2) {
        throw std::runtime_error("heights need two rows and two columns or more");
    }
    if (std::any_of(rows.begin(), rows.end(), [width](const auto& row) { return row.size() != width; })) {
        throw std::runtime_error("rows of heights are of one length");
    }
    const float stepX = 2 / static_cast<float>(width - 1), stepZ = 2 / static_cast<float>(depth - 1);
    const auto height = [&](std::size_t row, std::size_t column) { return rows[row][column] * 2 - 1; };
    ShapeMaker maker(place);
    for (std::size_t row = 0; row < depth; ++row) {
        for (std::size_t column = 0; column < width; ++column) {
            const std::size_t left = column - (column > 0), right = column + (column + 1 < width);
            const std::size_t far = row - (row > 0), near = row + (row + 1 < depth);
            const float riseX = (height(row, right) - height(row, left)) / (static_cast<float>(right - left) * stepX);
            const float riseZ = (height(far, column) - height(near, column)) / (static_cast<float>(near - far) * stepZ);
            const float x = static_cast<float>(column) * stepX - 1, z = 1 - static_cast<float>(row) * stepZ;
            const std::size_t at =
                maker.Vertex({x, height(row, column), z}, {-riseX, 1, -riseZ}, (x + 1) / 2, (1 - z) / 2);
            if (row > 0 && column > 0) {
                maker.Quad(at - width - 1, at - width, at - 1, at);
            }
        }
    }
    return maker.Take();
}
