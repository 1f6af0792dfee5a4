#pragma once

#include <span>
#include <vector>

#include "VGSKeyTrack.h"

struct SVGSVertex;

/// Plays the keys of materials: they move one set of texture coordinates, and fade.
class CVGSMaterialPlayer final : public IVGSKeyPlayer {
public:
    CVGSMaterialPlayer(std::vector<SVGSVertex>& vertices, const std::vector<SVGSVertex>& originals,
                       std::span<const std::uint16_t> moved, std::size_t set, SVGSMotion& motion)
        : m_vertices(vertices), m_originals(originals), m_moved(moved), m_set(set), m_motion(motion) {}

    bool Start(const SVGSKey& key) override;
    std::optional<std::int64_t> Step(const SVGSKey& key, std::int64_t elapsed) override;
    bool HasChangedVertices() const { return m_hasChanged; }

private:
    template <typename Change>
    void ForEachVertex(Change&& change);
    void Move(float u, float v);
    void StepArea(const SVGSKey& key);
    void Fade(std::int64_t change);

    std::vector<SVGSVertex>& m_vertices;
    const std::vector<SVGSVertex>& m_originals;
    std::span<const std::uint16_t> m_moved;
    std::size_t m_set;
    SVGSMotion& m_motion;
    bool m_hasChanged = false;
};
