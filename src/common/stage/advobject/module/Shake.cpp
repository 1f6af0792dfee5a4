#include "advobject/module/Shake.h"

#include "advobject/AdvObject.h"
#include "app/Log.h"
#include "text/Format.h"

namespace AdvObject {

std::u16string CModule_TempMotion_Shake::Describe() const {
    const std::u16string count = m_param.count == Endless ? u"infinity" : Format(u"%u", m_param.count);
    return Format(
        u"TempMotion-Shake Option=0x%08x, Mode=%u, Interval=%u, RangeX=%d, RangeY=%d, Time=%u, Cycle=%s, +Half=%s",
        m_param.option, static_cast<std::uint32_t>(m_param.wave), m_param.interval, m_param.range.x, m_param.range.y,
        m_param.time, count, m_param.half ? u"yes" : u"no");
}

void CModule_TempMotion_Shake::WriteState(ByteWriter& out) const {
    out.Write(m_param.option);
    out.Write(m_param.wave);
    out.Write(m_param.interval);
    out.Write(m_param.range);
    out.Write(m_param.time);
    out.Write(m_param.count);
    out.Write(static_cast<std::uint8_t>(m_param.half));
}

void CModule_TempMotion_Shake::ReadState(ByteReader& in) {
    m_param.option = in.Read<std::uint32_t>();
    m_param.wave = in.Read<Wave>();
    m_param.interval = in.Read<std::uint32_t>();
    m_param.range = in.Read<POINT>();
    m_param.time = in.Read<std::uint32_t>();
    m_param.count = in.Read<std::uint32_t>();
    m_param.half = in.Read<std::uint8_t>() != 0;
}

/// An unknown wave counts as a shake that is over.
HRESULT CModule_TempMotion_Shake::Restart() {
    m_started = m_param.wave == Wave::Triangle || m_param.wave == Wave::Sine;
    if (!m_started) {
        LogPrint(Here(), LogType::Error, u"%s", Describe());
    }
    m_wave.Start(m_param.wave, m_param.time);
    return S_OK;
}

bool CModule_TempMotion_Shake::Update(std::uint32_t elapsed) {
    if (m_started) {
        m_wave.Advance(elapsed);
        const double displacement = m_wave.GetDisplacement();
        GetOwner()->GetMotion().position = {static_cast<std::int32_t>(displacement * m_param.range.x),
                                            static_cast<std::int32_t>(displacement * m_param.range.y)};
    }
    if (!IsRunning()) {
        ActOnEnd(m_param.option);
    }
    return true;
}

}  // namespace AdvObject
