// What commands of text leave on the interpreter while the player reads.
#pragma once

#include <cstdint>

#include "scenariocontrol/ScriptCall.h"
#include "textcontrol/TextRuby.h"
#include "user/TevBinaryTextScript.h"

/// All that waits for a page knows its number: under it the text counts as read.
class CTevWork_Page : public IScriptCommandWork {
public:
    std::uint32_t textNumber = 0;
};

/// A line, from its command until its page is turned.
class CTevWork_Text final : public CTevWork_Page {
public:
    bool startsWithName = false;  ///< The first record is the speaker's.
    std::uint32_t voice = 0;      ///< 0 for none.
    bool isSuppressed = false;    ///< Passes without being shown.
    bool isAutomatic = false;     ///< In the dungeon, where pages turn by themselves.
    CTbtsStream text{1024};
    CTextRubyInfoBuffer ruby;
};

/// A break that the script sets itself.
class CTevWork_TextBreak final : public CTevWork_Page {};
