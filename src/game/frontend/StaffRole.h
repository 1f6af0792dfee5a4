#pragma once

#include <cstdint>

#include "base/Result.h"

/// The names of those who made the game pass by, until the last one has gone or the player has seen enough; the game
/// stands still meanwhile. An unknown roll shows the first one.
HRESULT StaffRoleStart(std::int32_t roll);
