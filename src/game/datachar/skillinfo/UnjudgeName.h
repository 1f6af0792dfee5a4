#pragma once

#include <cstdint>

#include "app/Columns.h"

/// What is shown of an item or a skill until it is identified.
struct SUnjudgeName {
    TFixedText<16> name;
    std::int32_t price = 0;
    TFixedText<22> text;

    static void Columns(auto& self, auto&& column) {
        column("name", self.name);
        column("price", self.price);
        column("text", self.text);
    }
    bool operator==(const SUnjudgeName&) const = default;
};
