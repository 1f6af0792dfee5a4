// The file that names all variables of the story.
#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <span>
#include <string>

#include "app/Tag.h"
#include "base/Result.h"

inline constexpr std::uint32_t VariableFileMagic = MakeTag("VAR\0");
inline constexpr std::uint32_t VariableFileVersion = 0x00010000;
inline constexpr std::uint16_t LocalVariableBit = 0x8000;  ///< In an id; the other bits are the place in the store.
inline constexpr std::uint32_t VariableNameBytes = 64;

/// Names with their ids.
using CTevVariableDataBase = std::map<std::u16string, std::uint16_t>;

/// On failure the database is empty.
HRESULT ScenarioVarFileParse(std::span<const std::byte> file, CTevVariableDataBase& variables);
