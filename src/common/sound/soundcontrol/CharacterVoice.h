#pragma once

#include <cstdint>

#include "base/Result.h"

/// A line that a character speaks: also remembers that the player has heard him. S_FALSE when his voice is off.
HRESULT PlayCharacterVoice(std::uint32_t voiceId);
