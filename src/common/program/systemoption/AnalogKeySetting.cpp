#include "systemoption/AnalogKeySetting.h"

#include "app/ByteReader.h"
#include "app/Log.h"
#include "app/SaveDataChunk.h"

namespace {

constexpr SaveTag AnalogTag = MakeTag("AKSt");
constexpr std::int32_t JoystickThreshold = 819;
constexpr std::int32_t PadThreshold = 6553;

struct PadDirection {
    CAnalogKeySetting::Axis axis;
    bool positive;
};
/// In the order of the pad's levels: each stick to the left, right, up and down.
constexpr PadDirection PadDirections[] = {
    {CAnalogKeySetting::X, false},        {CAnalogKeySetting::X, true},          {CAnalogKeySetting::Y, true},
    {CAnalogKeySetting::Y, false},        {CAnalogKeySetting::RotationX, false}, {CAnalogKeySetting::RotationX, true},
    {CAnalogKeySetting::RotationY, true}, {CAnalogKeySetting::RotationY, false}, {CAnalogKeySetting::Trigger1, true},
    {CAnalogKeySetting::Trigger2, true},
};

}  // namespace

CAnalogKeySettingPack TheAnalogSettings;

void CAnalogKeySetting::Reset() {
    const std::int32_t threshold = m_kind == Kind::Pad ? PadThreshold : JoystickThreshold;
    m_axes.fill({threshold, threshold});
}

std::int32_t CAnalogKeySetting::GetDeadZone(std::uint32_t axis, bool positive) const {
    if (axis >= AxisCount) {
        LogFail(E_INVALIDARG);
        return 0;
    }
    return positive ? m_axes[axis].positive : m_axes[axis].negative;
}

HRESULT CAnalogKeySetting::SetDeadZone(std::uint32_t axis, bool positive, std::int32_t value) {
    if (axis >= AxisCount) {
        return LogFail(E_INVALIDARG);
    }
    (positive ? m_axes[axis].positive : m_axes[axis].negative) = value;
    return S_OK;
}

void CAnalogKeySetting::CopyFrom(const CAnalogKeySetting& other) {
    m_axes = other.m_axes;
}

HRESULT CAnalogKeySetting::WriteChunk(File& file) const {
    CSaveDataChunk chunk;
    TRY(chunk.Begin(file, AnalogTag, 0));
    ByteWriter block;
    block.Write(m_axes);
    TRY(WriteCheckedBlock(file, block));
    return chunk.End();
}

HRESULT CAnalogKeySetting::ReadChunk(File& file) {
    if (const HRESULT hr = SaveDataOpenChunk(file, AnalogTag); Failed(hr)) {
        return hr == E_FILE_CORRUPT ? E_BAD_CHUNK : hr;
    }
    std::array<std::byte, sizeof(m_axes)> block;
    TRY(ReadCheckedBlock(file, block, E_BAD_CHUNK));
    m_axes = ByteReader(block).Read<decltype(m_axes)>();
    return S_OK;
}

CAnalogKeySettingPack::CAnalogKeySettingPack() {
    GetPad() = CAnalogKeySetting(CAnalogKeySetting::Kind::Pad);
}

void CAnalogKeySettingPack::CopyFrom(const CAnalogKeySettingPack& other) {
    *this = other;
}

void CAnalogKeySettingPack::ResetAll() {
    *this = CAnalogKeySettingPack();
}

HRESULT CAnalogKeySettingPack::Write(File& file) const {
    for (const CAnalogKeySetting& setting : m_settings) {
        TRY(setting.WriteChunk(file));
    }
    return S_OK;
}

HRESULT CAnalogKeySettingPack::Read(File& file) {
    for (CAnalogKeySetting& setting : m_settings) {
        TRY(setting.ReadChunk(file));
    }
    return S_OK;
}

void AnalogSettingsApply(
    const CAnalogKeySettingPack& pack,
    const std::function<void(std::size_t joystick, std::uint32_t axis, bool positive, std::int32_t value)>& setJoystick,
    const std::function<void(std::uint32_t index, std::int32_t value)>& setPad) {
    using Setting = CAnalogKeySetting;
    for (std::size_t joystick = 0; joystick < CAnalogKeySettingPack::JoystickCount; ++joystick) {
        for (std::uint32_t axis = 0; axis < Setting::AxisCount; ++axis) {
            for (const bool positive : {true, false}) {
                setJoystick(joystick, axis, positive, pack.GetJoystick(joystick).GetDeadZone(axis, positive));
            }
        }
    }
    for (std::uint32_t index = 0; const auto& [axis, positive] : PadDirections) {
        setPad(index++, pack.GetPad().GetDeadZone(axis, positive));
    }
}
