// The names and texts that several rooms share.
#pragma once

#include <string_view>

inline constexpr std::u16string_view ProductTitle = u"Kestrova";  ///< Caption of the window and of message boxes.
inline constexpr std::u16string_view ProductInternalName = u"Sarvel";

/// The name by which a second start finds the running program.
inline constexpr std::u16string_view SingleInstanceName = u"Brex|Sarvel|{7C31D5A2-96E4-4b0d-A3F8-2E5B61C0D947}";
/// The section of store.ini that says where the game is installed.
inline constexpr std::u16string_view StoreSection = u"Software\\Brex\\Sarvel";

inline constexpr std::u16string_view SettingsFileName = u"SarvelSys.bin";
inline constexpr std::u16string_view GlobalSaveFileName = u"Sarvel000.bin";
inline constexpr std::u16string_view SlotSaveFilePattern = u"Sarvel%03u.bin";
