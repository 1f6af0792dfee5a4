#pragma once

#include "advobject/module/TempMotion.h"

namespace AdvObject {

/// Swings the object to and fro.
class CModule_TempMotion_Shake final : public CModule_TempMotion {
public:
    enum class Wave : std::uint32_t { Triangle = 0, Sine = 1 };
    static constexpr std::uint32_t Endless = 0xFFFFFFFF;

    struct Param {
        std::uint32_t option = 0;
        Wave wave = Wave::Triangle;
        std::uint32_t interval = 0;  ///< Only kept.
        POINT range;
        std::uint32_t time = 0;   ///< Of a whole wave, in milliseconds.
        std::uint32_t count = 0;  ///< Half waves until the end, or Endless.
        bool half = false;        ///< Only kept.
    };

    void SetParam(const Param& param) { m_param = param; }
    const Param& GetParam() const { return m_param; }

    ModuleType GetType() const override { return ModuleType::Shake; }
    std::u16string Describe() const override;
    void WriteState(ByteWriter& out) const override;
    void ReadState(ByteReader& in) override;
    HRESULT Restart() override;
    bool Update(std::uint32_t elapsed) override;
    bool IsRunning() const override { return m_started && m_halfWaves < m_param.count; }

private:
    void Step(std::int64_t elapsed);
    double GetDisplacement() const;

    Param m_param;
    bool m_started = false;
    std::uint32_t m_halfWaves = 0;
    std::int64_t m_halfWave = 1;  ///< Its length in milliseconds.
    std::int64_t m_time = 0;      ///< Within the half wave.
    std::int64_t m_quarters = 0;  ///< Of the half wave's middles and ends that were passed.
};

}  // namespace AdvObject
