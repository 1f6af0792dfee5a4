#pragma once

#include <cstdint>

#include "NamedTable.h"

/// What is shown of an item or a skill until it is identified.
struct SUnjudgeName {
    TFixedText<16> name{};
    std::int32_t price = 0;
    TFixedText<22> text{};

    static void Columns(auto& self, auto&& column) {
        column("name", self.name);
        column("price", self.price);
        column("text", self.text);
    }
    bool operator==(const SUnjudgeName&) const = default;
};

class CUnjudgeNameCtrl {
public:
    /// A failure leaves both tables empty.
    HRESULT Load(std::u16string_view skillEntry, std::u16string_view itemEntry);
    void Release();

    // By the `unjudgeIndex` of a skill or an item. Null for one that can never be unidentified; row 0 is never used.
    const SUnjudgeName* FindSkill(std::int32_t index) const { return Find(m_skills, index); }
    const SUnjudgeName* FindItem(std::int32_t index) const { return Find(m_items, index); }

private:
    using Table = TLsBinary2<SUnjudgeName>;
    static const SUnjudgeName* Find(const Table& table, std::int32_t index) {
        const bool exists = index > 0 && static_cast<std::size_t>(index) < table.Elements().size();
        return exists ? &table.Elements()[static_cast<std::size_t>(index)] : nullptr;
    }

    Table m_skills;
    Table m_items;
};
