// Vibration without knowing the device: whoever wants some keeps a request, and the manager sends the strongest.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "base/Result.h"

class C360Controller;
class CJoyStick;
class CPadVibManager;

/// One request for both motors.
class CPadVibration {
public:
    static constexpr std::uint32_t MotorCount = 2;  ///< 0 left, 1 right.
    static constexpr std::int32_t Forever = -1;

    CPadVibration() = default;
    ~CPadVibration() { MayFail(Unregister()); }
    CPadVibration(const CPadVibration&) = delete;
    CPadVibration& operator=(const CPadVibration&) = delete;

    /// For so many milliseconds; 0 switches the motor off.
    HRESULT Set(std::uint32_t motor, std::uint16_t strength, std::int32_t duration);
    /// Half a second at full strength, as for a blow or a wall.
    void Shake();
    void Reset() { m_motors = {}; }
    void Advance(std::uint32_t elapsed);
    std::uint16_t GetStrength(std::uint32_t motor) const { return m_motors[motor].strength; }
    HRESULT Unregister();  ///< S_FALSE when it wasn't registered.

private:
    friend class CPadVibManager;
    struct Motor {
        std::int32_t left = 0;  ///< ms; 0 and less don't count down.
        std::uint16_t strength = 0;
    };

    std::array<Motor, MotorCount> m_motors;
    CPadVibManager* m_manager = nullptr;
};

/// How strong each output vibrates, from 0 to 1.
struct SVibrationFactors {
    float pad = 0;
    float joystickFirst = 0;
    float joystickSecond = 0;
};

class CPadVibManager {
public:
    CPadVibManager() = default;
    ~CPadVibManager() { UnregisterAll(); }
    CPadVibManager(const CPadVibManager&) = delete;
    CPadVibManager& operator=(const CPadVibManager&) = delete;

    /// E_FAIL for a request that is registered already.
    HRESULT Register(CPadVibration& request);
    HRESULT Unregister(CPadVibration& request);
    void UnregisterAll();
    void ResetAll();

    // One output at a time; null for none. Another one begins without requests.
    void SetPad(C360Controller* pad) { SetOutput(pad, nullptr); }
    void SetJoyStick(CJoyStick* joystick) { SetOutput(nullptr, joystick); }
    /// Requests go on counting down while vibration is off.
    void Enable(bool on);

    /// Once per frame.
    void Update(std::uint32_t elapsed, const SVibrationFactors& factors);

private:
    void SetOutput(C360Controller* pad, CJoyStick* joystick);
    void Send();
    void Silence();

    std::vector<CPadVibration*> m_requests;
    C360Controller* m_pad = nullptr;
    CJoyStick* m_joystick = nullptr;
    SVibrationFactors m_factors;
    bool m_enabled = false;
};

extern CPadVibManager ThePadVibManager;
