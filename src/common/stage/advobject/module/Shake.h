#pragma once

#include "advobject/module/TempMotion.h"
#include "animationcontrol/ShakeWave.h"

namespace AdvObject {

/// Swings the object to and fro.
class CModule_TempMotion_Shake final : public CModule_TempMotion {
public:
    using Wave = CShakeWave::Form;
    static constexpr std::uint32_t Endless = 0xFFFFFFFF;

    struct Param {
        std::uint32_t option = 0;
        Wave wave = Wave::Triangle;
        std::uint32_t interval = 0;  ///< Saved, but has no effect.
        POINT range;
        std::uint32_t time = 0;   ///< Of a whole wave, in milliseconds.
        std::uint32_t count = 0;  ///< Half waves until the end, or Endless.
        bool half = false;        ///< Saved, but has no effect.
    };

    void SetParam(const Param& param) { m_param = param; }
    const Param& GetParam() const { return m_param; }

    ModuleType GetType() const override { return ModuleType::Shake; }
    std::u16string Describe() const override;
    void WriteState(ByteWriter& out) const override;
    void ReadState(ByteReader& in) override;
    HRESULT Restart() override;
    bool Update(std::uint32_t elapsed) override;
    bool IsRunning() const override { return m_started && m_wave.GetHalfWaves() < m_param.count; }

private:
    Param m_param;
    bool m_started = false;
    CShakeWave m_wave;
};

}  // namespace AdvObject
