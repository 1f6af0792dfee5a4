// Writes definition files in the binary form. The text form is its own source.
#pragma once

#include <cstddef>
#include <string_view>
#include <vector>

#include "user/DefFileFormA.h"

struct DefinitionStatement {
    DefStatementKind kind;
    SDefStatement tokens;
};

std::vector<std::byte> MakeBinaryDefinition(const std::vector<DefinitionStatement>& statements);

/// From the text form, in code page 950 as the game reads it. Throws std::invalid_argument with the reader's message.
std::vector<std::byte> MakeBinaryDefinition(std::string_view text);
