// One line of text as its command holds it. "A line" is all that one command shows: several rows, perhaps, under one name.
#pragma once

#include <cstdint>

#include "scenariocontrol/ParamCtrl3.h"
#include "textcontrol/TextRuby.h"
#include "user/TevBinaryTextScript.h"

struct SScriptTextLine {
    std::uint32_t number = 0;     ///< By which the text counts as read.
    std::uint32_t voice = 0;      ///< 0 for none.
    bool startsWithName = false;  ///< The first record is the speaker's name.
    CTbtsStream text{CTbtsStream::MaxPendingString};
    CTextRubyInfoBuffer ruby;  ///< Its places count from the line's first record that isn't the name.

    /// `counts` holds how many texts there are, and how many rubies. E_FILE_CORRUPT when something is wrong.
    HRESULT Read(CParamAccess3& access, std::uint32_t counts, const CParamCtrl3& arguments);
    /// By the name, else by the voice; -1 for one without a colour of his own.
    std::int32_t FindSpeaker(bool hasName) const;
};
