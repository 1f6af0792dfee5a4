// A record that tables are made of names its columns once, in the order in which files hold them:
//
//     struct SSkillLevel {
//         TFixedText<24> name;
//         std::int16_t level = 1;
//
//         static void Columns(auto& self, auto&& column) {
//             column("name", self.name);
//             column("level", self.level);
//         }
//     };
//
// Readers, writers and the text form that people edit all go by this list. A column is a number, a text, an array, or a
// record with columns of its own. Files hold them one behind the other, without gaps. A third argument gives words for
// numbers: column("flags", self.flags, FlagWords).
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>
#include <type_traits>

#include "app/FixedText.h"

struct SColumnWord {
    std::string_view word;
    std::int64_t value;
};

template <typename T>
concept HasColumns = requires(T& record) {
    std::remove_const_t<T>::Columns(record, [](std::string_view, auto&&, auto&&...) {});
};

template <typename T>
inline constexpr bool IsFixedText = false;
template <std::size_t Size>
inline constexpr bool IsFixedText<TFixedText<Size>> = true;
template <typename T>
inline constexpr bool IsFixedText<const T> = IsFixedText<T>;

/// An array, or a span over some places of one.
template <typename T>
concept ColumnArray = !IsFixedText<T> && requires(T & column) {
    column[0];
    std::span(column);
};

/// Part of an array as a column, for files that hold the other places elsewhere or not at all.
template <std::size_t First, std::size_t Count>
constexpr auto Places(auto& array) {
    return std::span(array).template subspan<First, Count>();
}

/// Calls `visit` for each number and each text of a record, in the order of the file.
template <typename T>
void ForEachStored(T& value, const auto& visit) {
    if constexpr (HasColumns<T>) {
        std::remove_const_t<T>::Columns(
            value, [&](std::string_view, auto&& column, auto&&...) { ForEachStored(column, visit); });
    } else if constexpr (ColumnArray<T>) {
        for (auto& element : value) {
            ForEachStored(element, visit);
        }
    } else {
        visit(value);
    }
}
