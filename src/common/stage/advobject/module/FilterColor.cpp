#include "advobject/module/FilterColor.h"

#include "directgraphics/GsCopy.h"
#include "directgraphics/Texture.h"
#include "softcompositor/SoftBlendMode.h"
#include "text/Format.h"

namespace AdvObject {

std::u16string CModule_Filter_Color::Describe() const {
    return Format(u"Filter-Color Opacity=%u, Blend=%s, R=%u, G=%u, B=%u", m_param.opacity, BlendModeName(m_param.blend),
                  m_param.color.Red(), m_param.color.Green(), m_param.color.Blue());
}

void CModule_Filter_Color::WriteState(ByteWriter& out) const {
    out.Write(m_param.opacity);
    out.Write(m_param.blend);
    out.Write(m_param.color);
}

void CModule_Filter_Color::ReadState(ByteReader& in) {
    m_param.opacity = in.Read<std::uint16_t>();
    m_param.blend = in.Read<std::uint8_t>();
    m_param.color = in.Read<COLORREF>();
}

HRESULT CModule_Filter_Color::ApplyDraw(const CSTexture& page, const RECT& cell) {
    return GsFillTextureRect(page, m_param.color, 255, cell);
}

}  // namespace AdvObject
