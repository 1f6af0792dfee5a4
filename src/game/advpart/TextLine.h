// One line of the story, as its command holds it, on its way to the player.
#pragma once

#include <cstdint>

#include "AdvWork.h"
#include "scenariocontrol/ScriptCall.h"
#include "scenariocontrol/ScriptParameters.h"
#include "textcontrol/TextRuby.h"
#include "user/TevBinaryTextScript.h"

class CAdvTextInfoPack;

/// What a page leaves on the interpreter until it has been read.
struct CTevWork_Page : IScriptCommandWork {
    std::uint32_t textNumber = 0;  ///< By which the text counts as read.
};

/// "A line" is all that one command shows: several rows, perhaps, under one name.
struct CTevWork_Text final : CTevWork_Page {
    std::uint32_t voice = 0;      ///< 0 for none.
    bool startsWithName = false;  ///< The first record is the speaker's name.
    bool isSuppressed = false;    ///< It passes without being shown.
    CTbtsStream text{CTbtsStream::MaxPendingString};
    CTextRubyInfoBuffer ruby;  ///< Its places count from the line's first record that isn't the name.

    /// `counts` holds how many texts there are, and how many rubies. E_FILE_CORRUPT when something is wrong.
    HRESULT Read(CParamAccess3& access, std::uint32_t counts, const CParamCtrl3& arguments);
};

/// The page speaks with this voice as well. 0 is no voice.
void TextAddVoice(const ScriptCall& call, CAdvTextInfoPack& page, std::uint32_t voice);

/// What the wait icon says about the text.
void ShowTextEnd(CTWork_Adventure& adventure, TextEndKind kind, bool alsoWhenEmpty = false);

/// By the name, else by the voice; -1 for one without a colour of his own.
std::int32_t TextFindSpeaker(const CTevWork_Text& line, bool hasName);
