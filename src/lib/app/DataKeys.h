// The constants of the data formats that only have to be the same for whoever writes the data and whoever reads it.
// Changing one makes all existing data and saves of its format unreadable.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace DataKeys {

inline constexpr std::uint8_t LogText = 0x5A;           ///< Texts in the log file.
inline constexpr std::uint8_t ArchiveName = 0xA7;       ///< Entry names of archives.
inline constexpr std::uint8_t DefinitionString = 0x3C;  ///< Tokens of binary definition files.
inline constexpr int TableTextRotation = 1;             ///< Table files store text bytes rotated right by this.
inline constexpr std::uint8_t TableSaveString = 0x6B;   ///< UTF-16 texts in save records.

// Names in saves.
inline constexpr std::uint8_t SavedPartyName = 0x5A;    ///< Of the party's members.
inline constexpr std::uint8_t SavedAbilityName = 0xC5;  ///< Of what characters have learned.

// Compiled scenarios.
inline constexpr std::uint8_t ScenarioContainer = 0x95;  ///< Label names, pool texts, variables, parameter stacks.
inline constexpr std::uint8_t ScenarioVariables = 0x4E;  ///< Names of the saved variables.
inline constexpr std::uint32_t ScenarioTextLength = 0x2F6D91C3;  ///< Lengths of texts in the pool.

// The words of battles.
inline constexpr std::uint32_t BattleWordLength = 0x6C31A5E7;  ///< Lengths of texts.
inline constexpr std::uint8_t BattleWordText = 0xD3;

// Picture containers: the owner names that this game accepts, and how padding and key follow from a name.
inline constexpr std::string_view PictureOwner = "KESTRO";
inline constexpr std::string_view PictureOwnerAny = "COMMON";
inline constexpr std::uint32_t PicturePaddingStart = 0x1D872B41;
inline constexpr int PicturePaddingRotation = 7;
inline constexpr std::uint32_t PicturePaddingModulus = 61;
inline constexpr std::uint8_t PictureKeyLengthOffset = 0x2B;
inline constexpr std::uint8_t PictureKeyFirstByteMask = 0x1F;
inline constexpr std::array<std::uint8_t, 2> PictureKeyFixedBytes{0x71, 0x1E};

}  // namespace DataKeys
