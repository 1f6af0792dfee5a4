// Small tables that battles calculate with.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "NamedTable.h"

/// A row of percentages for damage.
struct SCoefficient {
    std::array<std::int16_t, 15> values{};

    static void Columns(auto& self, auto&& column) { column("values", self.values); }
};
using CCoefficientLoader = TLsBinary2<SCoefficient>;

struct SExpMagnification {
    std::int16_t threshold = 0;  ///< The row is for level differences up to it.
    std::int16_t expRate = 100;  ///< In percent.
    std::int16_t fixedExp = 0;   ///< Counts instead of the rate when it is 1 or more.

    static void Columns(auto& self, auto&& column) {
        column("upTo", self.threshold);
        column("percent", self.expRate);
        column("fixedExp", self.fixedExp);
    }
};

class CExpMagnification {
public:
    HRESULT Load(std::u16string_view entry);
    void Release() { m_rows.clear(); }

    /// The row for a level difference; beyond the last one, the last. Without a table everything stays as it is.
    SExpMagnification GetRate(int difference) const;

private:
    std::vector<SExpMagnification> m_rows;  // by their threshold
};
