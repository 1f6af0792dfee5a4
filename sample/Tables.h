#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "NamedTable.h"
#include "TableText.h"

/// Throws SourceMistake for a kind that doesn't exist.
void CheckKind(const TextTable& table);

/// An archive of tables: every one that the texts describe, and the others empty.
void WriteTables(const std::filesystem::path& texts, const std::filesystem::path& archive,
                 const CTableNames& others = {});

/// "Floor{08..10}" stands for Floor08, Floor09 and Floor10, so that several files can hold the same.
std::vector<std::string> ExpandNames(const std::string& name);
