// How far a stick or trigger must move before it counts as pressed, for every controller.
#pragma once

#include <array>
#include <cstdint>
#include <functional>

#include "base/Result.h"
#include "files/File.h"

class CAnalogKeySetting {
public:
    enum class Kind : std::uint32_t { Joystick, Pad };
    enum Axis : std::uint32_t { X, Y, Z, RotationX, RotationY, RotationZ, Trigger1, Trigger2, AxisCount };

    explicit CAnalogKeySetting(Kind kind = Kind::Joystick) : m_kind(kind) { Reset(); }
    Kind GetKind() const { return m_kind; }
    void Reset();

    /// Each axis has a threshold for either direction; 0 for an unknown axis.
    std::int32_t GetDeadZone(std::uint32_t axis, bool positive) const;
    HRESULT SetDeadZone(std::uint32_t axis, bool positive, std::int32_t value);
    void CopyFrom(const CAnalogKeySetting& other);  ///< The thresholds, not the kind.
    bool operator==(const CAnalogKeySetting&) const = default;

    HRESULT WriteChunk(File& file) const;
    HRESULT ReadChunk(File& file);

private:
    struct Thresholds {
        std::int32_t positive = 0, negative = 0;
        bool operator==(const Thresholds&) const = default;
    };
    Kind m_kind;
    std::array<Thresholds, AxisCount> m_axes{};
};

/// Sixteen joysticks and the pad, which comes last.
class CAnalogKeySettingPack {
public:
    static constexpr std::size_t JoystickCount = 16;

    CAnalogKeySettingPack();
    CAnalogKeySetting& GetJoystick(std::size_t index) { return m_settings.at(index); }
    const CAnalogKeySetting& GetJoystick(std::size_t index) const { return m_settings.at(index); }
    CAnalogKeySetting& GetPad() { return m_settings.back(); }
    const CAnalogKeySetting& GetPad() const { return m_settings.back(); }
    void CopyFrom(const CAnalogKeySettingPack& other);
    void ResetAll();
    bool operator==(const CAnalogKeySettingPack&) const = default;

    HRESULT Write(File& file) const;
    HRESULT Read(File& file);

private:
    std::array<CAnalogKeySetting, JoystickCount + 1> m_settings;
};

/// The thresholds in force.
extern CAnalogKeySettingPack TheAnalogSettings;

/// Hands the thresholds to the devices: for each joystick every axis in both directions, for the pad its ten levels.
void AnalogSettingsApply(
    const CAnalogKeySettingPack& pack,
    const std::function<void(std::size_t joystick, std::uint32_t axis, bool positive, std::int32_t value)>& setJoystick,
    const std::function<void(std::uint32_t index, std::int32_t value)>& setPad);
