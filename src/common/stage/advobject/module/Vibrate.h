#pragma once

#include <array>

#include "advobject/module/TempMotion.h"

namespace AdvObject {

/// Moves, scales and turns the object at random, from one strength to another.
class CModule_TempMotion_Vibrate final : public CModule_TempMotion {
public:
    static constexpr std::uint32_t UniformScale = 1;  ///< Option: both directions scale like y.

    /// How far each goes: x and y in pixels, the scales in percent, the angle in tenths of a degree.
    enum Channel : std::size_t { X, Y, ScaleX, ScaleY, Angle, ChannelCount };
    using Ranges = std::array<std::int32_t, ChannelCount>;

    struct Param {
        std::uint32_t option = 0;
        std::uint32_t time = 0;      ///< ms
        std::uint32_t interval = 0;  ///< ms between two movements.
        std::uint32_t speed = 0;     ///< From 125 on each movement reaches a new target; less takes several for one.
        Ranges begin{};
        Ranges end{};
    };

    void SetParam(const Param& param) { m_param = param; }
    const Param& GetParam() const { return m_param; }

    ModuleType GetType() const override { return ModuleType::Vibrate; }
    std::u16string Describe() const override;
    void WriteState(ByteWriter& out) const override { out.Write(m_param); }
    void ReadState(ByteReader& in) override;
    HRESULT Restart() override;
    bool Update(std::uint32_t elapsed) override;
    bool IsRunning() const override { return m_started && m_elapsed < m_param.time; }

private:
    static constexpr std::size_t Segments = 8;
    using Values = std::array<std::int64_t, ChannelCount>;  ///< Fixed-point, with 16 fractional bits.

    void ChooseTargets();
    void Step(std::uint32_t elapsed);
    std::int32_t GetOutput(Channel channel) const;

    Param m_param;
    bool m_started = false;
    std::uint32_t m_elapsed = 0;
    std::uint32_t m_sinceMovement = 0;
    std::uint64_t m_phase = 0;  ///< Part of the way from one target to the next; 0x10000 is all of it.
    std::size_t m_segment = 0;
    Values m_ranges{};
    std::array<Values, Segments + 1> m_targets{};
};

}  // namespace AdvObject
