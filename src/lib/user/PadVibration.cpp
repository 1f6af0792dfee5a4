#include "user/PadVibration.h"

#include <algorithm>

#include "app/Log.h"
#include "dx/360Controller.h"
#include "dx/JoyStick.h"

CPadVibManager ThePadVibManager;

namespace {

constexpr std::uint32_t MotorTime = 250;  // ms: each frame sends it anew, so the motors stop when the game stands still

}  // namespace

// One request.

HRESULT CPadVibration::Set(std::uint32_t motor, std::uint16_t strength, std::int32_t duration) {
    if (motor >= MotorCount) {
        return LogFail(E_INVALIDARG);
    }
    m_motors[motor] = {duration, duration != 0 ? strength : std::uint16_t{0}};
    return S_OK;
}

void CPadVibration::Shake() {
    constexpr std::uint16_t Strength = 0xFFFF;
    constexpr std::int32_t Duration = 500;
    for (std::uint32_t motor = 0; motor < MotorCount; ++motor) {
        MayFail(Set(motor, Strength, Duration));
    }
}

void CPadVibration::Advance(std::uint32_t elapsed) {
    constexpr std::uint32_t LongestStep = 0x10000000;
    for (Motor& motor : m_motors) {
        if (motor.left <= 0) {
            continue;
        }
        motor.left -= static_cast<std::int32_t>(std::min(elapsed, LongestStep));
        if (motor.left <= 0) {
            motor = {};
        }
    }
}

HRESULT CPadVibration::Unregister() {
    return m_manager ? m_manager->Unregister(*this) : S_FALSE;
}

// All requests.

HRESULT CPadVibManager::Register(CPadVibration& request) {
    if (request.m_manager) {
        return request.m_manager == this ? E_FAIL : LogFail(E_FAIL);
    }
    m_requests.push_back(&request);
    request.m_manager = this;
    return S_OK;
}

HRESULT CPadVibManager::Unregister(CPadVibration& request) {
    if (request.m_manager != this) {
        return LogFail(E_NOT_FOUND);
    }
    std::erase(m_requests, &request);
    request.m_manager = nullptr;
    return S_OK;
}

void CPadVibManager::UnregisterAll() {
    for (CPadVibration* request : m_requests) {
        request->m_manager = nullptr;
    }
    m_requests.clear();
}

void CPadVibManager::ResetAll() {
    for (CPadVibration* request : m_requests) {
        request->Reset();
    }
}

// The output.

void CPadVibManager::SetOutput(C360Controller* pad, CJoyStick* joystick) {
    if (pad != m_pad || joystick != m_joystick) {
        ResetAll();
        Silence();
        m_pad = pad;
        m_joystick = joystick;
    }
    Send();
}

void CPadVibManager::Enable(bool on) {
    m_enabled = on;
    if (on) {
        Send();
    } else {
        Silence();
    }
}

void CPadVibManager::Silence() {
    if (m_pad) {
        m_pad->SetVibration(0, 0, 0);
    } else if (m_joystick) {
        m_joystick->StopForce();
    }
}

void CPadVibManager::Update(std::uint32_t elapsed, const SVibrationFactors& factors) {
    for (CPadVibration* request : m_requests) {
        request->Advance(elapsed);
    }
    m_factors = factors;
    Send();
}

void CPadVibManager::Send() {
    if (!m_enabled) {
        return;
    }
    std::array<float, CPadVibration::MotorCount> mix{};
    for (const CPadVibration* request : m_requests) {
        for (std::uint32_t motor = 0; motor < CPadVibration::MotorCount; ++motor) {
            mix[motor] = std::max<float>(mix[motor], request->GetStrength(motor));
        }
    }
    if (m_pad) {
        m_pad->SetVibration(static_cast<std::uint16_t>(mix[0] * m_factors.pad),
                            static_cast<std::uint16_t>(mix[1] * m_factors.pad), MotorTime);
    } else if (m_joystick) {
        // A joystick's first motor is the fast one, which is the right one of pads.
        constexpr float Scale = static_cast<float>(CJoyStick::ForceLimit) / UINT16_MAX;
        m_joystick->SetVibration(static_cast<std::int32_t>(mix[1] * m_factors.joystickFirst * Scale),
                                 static_cast<std::int32_t>(mix[0] * m_factors.joystickSecond * Scale), MotorTime);
        m_joystick->UpdateForce();
    }
}
