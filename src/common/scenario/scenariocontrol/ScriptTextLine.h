// One line of text as its command holds it. "A line" is all that one command shows, even if it has several rows.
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

    /// `counts` holds the number of texts in its low word and that of rubies in its high one. E_FILE_CORRUPT when
    /// something is wrong.
    HRESULT Read(CParamAccess3& access, std::uint32_t counts, const CParamCtrl3& arguments);
    /// By the name, else by the voice; -1 when neither tells.
    std::int32_t FindSpeaker(bool hasName) const;
};
