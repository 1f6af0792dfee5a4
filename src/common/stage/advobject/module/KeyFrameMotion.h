#pragma once

#include <array>
#include <vector>

#include "advobject/AdvObjectModule.h"
#include "animationcontrol/KeyFrameSequencer.h"

namespace AdvObject {

/// Moves, scales, turns and fades the object along keys. The object stays where the last key leaves it.
class CModule_Animation_KeyFrameMotion final : public CModule {
public:
    enum Option : std::uint32_t {
        PlayMask = 0x3,  ///< KeyFramePlay
        MovesPart = 0x10,
        MovesOffset = 0x20,
        MovesPosition = 0x40,
        MovesZoom = 0x80,
        MovesRotation = 0x100,
        MovesOpacity = 0x200,
        HasStarted = 0x1000,  ///< The first key and Param::base are filled in.
        IsRelative = 0x2000,  ///< The keys are added to how the object was at the start.
    };

    /// How a value gets from one key to the next. The key at the end of the way says it.
    enum class Curve : std::uint8_t { Hold = 0, Step = 1, Linear = 2, Spline = 3 };

    enum Value : std::size_t { OffsetX, OffsetY, PositionX, PositionY, ZoomX, ZoomY, Rotation, Opacity, ValueCount };
    using Values = std::array<std::int32_t, ValueCount>;
    /// Values that go together have one curve.
    enum Channel : std::size_t {
        OffsetChannel,
        PositionChannel,
        ZoomChannel,
        RotationChannel,
        OpacityChannel,
        ChannelCount
    };

    struct Key {
        std::int32_t time = 0;  ///< Milliseconds from the start.
        std::uint8_t part = 0;  ///< Of the picture.
        std::array<Curve, ChannelCount> curves{};
        Values values{};
    };
    static constexpr std::size_t MaxKeys = 30000;

    struct Param {
        std::uint32_t option = 0;
        std::vector<Key> keys;  ///< The first one is filled in at the start.
        Values base{};          ///< Added to all keys. Filled in at the start, too.
    };

    /// False for no keys or too many.
    bool SetParam(Param param);
    const Param& GetParam() const { return m_param; }

    ModuleType GetType() const override { return ModuleType::KeyFrameMotion; }
    std::u16string Describe() const override;
    void WriteState(ByteWriter& out) const override;
    void ReadState(ByteReader& in) override;
    HRESULT Restart() override;
    bool Update(std::uint32_t elapsed) override;
    bool IsRunning() const override { return m_sequencer.IsRunning() && !m_sequencer.IsAtEnd(); }
    void Finish() override;

private:
    void TakeStart();
    void Advance(std::int32_t elapsed);
    Values Interpolate(const SKeyFrameWindow& window) const;
    void Apply();

    Param m_param;
    CKeyFrameSequence m_sequence;
    CKeyFrameSequencer m_sequencer;
};

}  // namespace AdvObject
