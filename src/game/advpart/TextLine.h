// One line of the story, as its command holds it, on its way to the player.
#pragma once

#include <cstdint>

#include "AdvWork.h"
#include "scenariocontrol/ScriptCall.h"
#include "scenariocontrol/ScriptTextLine.h"

class CAdvTextInfoPack;

/// What a page leaves on the interpreter until it has been read.
struct CTevWork_Page : IScriptCommandWork {
    std::uint32_t textNumber = 0;  ///< By which the text counts as read.
};

struct CTevWork_Text final : CTevWork_Page, SScriptTextLine {
    bool isSuppressed = false;  ///< It passes without being shown.
};

/// The page speaks with this voice as well. 0 is no voice.
void TextAddVoice(const ScriptCall& call, CAdvTextInfoPack& page, std::uint32_t voice);

/// What the wait icon says about the text.
void ShowTextEnd(CTWork_Adventure& adventure, TextEndKind kind, bool alsoWhenEmpty = false);
