#pragma once

#include <string>
#include <typeinfo>

/// The class name as the source writes it, for log lines.
std::u16string TypeName(const std::type_info& type);
