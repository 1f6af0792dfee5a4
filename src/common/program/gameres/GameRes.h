// Fixed names and colours: the speakers that have settings of their own, the actions that keys are assigned to, and the
// labels of the difficulties.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string_view>

/// Three general classes and the four heroines, 0xRRGGBB.
inline constexpr std::array<std::uint32_t, 7> GameResSpeakerColors{0xFFF0F0, 0xEEEFFF, 0xEEEEEE, 0xFFA89B,
                                                                   0xFFD19B, 0xFFF79B, 0xECFF9B};

/// "unknown" for an index beyond the table.
std::u16string_view GameResGetSpeakerName(std::uint32_t speaker);
/// The speaker of exactly this name; -1 for none.
std::int32_t GameResFindSpeaker(std::u16string_view name);
/// Whether the settings show the speaker.
bool GameResIsSpeakerListed(std::uint32_t speaker);
bool GameResHasSpeakerVoice(std::uint32_t speaker);
/// White for an index beyond the table.
std::uint32_t GameResGetSpeakerColor(std::uint32_t speaker);

/// By the exact mask of one action; "unknown" for any other.
std::u16string_view GameResGetActionName(std::uint64_t action);
std::u16string_view GameResGetActionHelp(std::uint64_t action);

std::u16string_view GameResGetDifficultyLabel(std::uint32_t difficulty);
