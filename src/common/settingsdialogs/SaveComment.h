// The comment that the player gives a save.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/Result.h"

/// Asks for the comment of the slot; `comment` goes in as it was and comes back as it is now. E_CANCELLED when the
/// player doesn't want to save after all, E_FAIL when nobody can be asked.
HRESULT AskSaveComment(std::uint32_t slot, std::u16string_view title, std::u16string& comment);
