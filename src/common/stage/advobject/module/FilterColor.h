#pragma once

#include "advobject/AdvObjectModule.h"
#include "base/Color.h"

namespace AdvObject {

/// Fills the object with one colour. Opacity and blend mode are saved, but have no effect.
class CModule_Filter_Color final : public CModule {
public:
    struct Param {
        std::uint16_t opacity = 255;
        std::uint8_t blend = 0;
        COLORREF color;
    };

    void SetParam(const Param& param) { m_param = param; }
    const Param& GetParam() const { return m_param; }

    ModuleType GetType() const override { return ModuleType::FilterColor; }
    std::u16string Describe() const override;
    void WriteState(ByteWriter& out) const override;
    void ReadState(ByteReader& in) override;
    bool PaintsPicture() const override { return true; }
    HRESULT ApplyDraw(const CSTexture& page, const RECT& cell) override;

private:
    Param m_param;
};

}  // namespace AdvObject
