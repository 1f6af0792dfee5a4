#pragma once

#include "VGSKeyTrack.h"

struct SVGSTransform;

/// Plays the keys of objects: they move, turn and scale.
class CVGSObjectPlayer final : public IVGSKeyPlayer {
public:
    CVGSObjectPlayer(SVGSTransform& transform, SVGSTransform& offset, const SVGSTransform& original, SVGSMotion& motion)
        : m_transform(transform), m_offset(offset), m_original(original), m_motion(motion) {}

    bool Start(const SVGSKey& key) override;
    std::optional<std::int64_t> Step(const SVGSKey& key, std::int64_t elapsed) override;

private:
    SVGSTransform& m_transform;
    SVGSTransform& m_offset;
    const SVGSTransform& m_original;
    SVGSMotion& m_motion;
};
