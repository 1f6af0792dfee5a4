#pragma once

#include "VGSColor.h"
#include "VGSIO.h"

/// The colour behind everything.
class CVGSBackGround final : public CVGSIO {
public:
    static constexpr std::uint32_t Kind = MakeTag("BAGR");

    SVGSColor color;  ///< Always opaque.

private:
    void ExchangeOwn(IVGSFields& fields) override { fields.Value(color); }
};
