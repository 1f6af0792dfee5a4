#include "TextLine.h"

#include "app/Log.h"
#include "textcontrol/AdvTextInfoPack.h"

void TextAddVoice(const ScriptCall& call, CAdvTextInfoPack& page, std::uint32_t voice) {
    if (voice != 0 && page.GetVoices().size() == CAdvTextInfoPack::MaxVoices) {
        call.ReportMistake(Here(), u"これ以上音聲を追加するこ與はできません。");
        return;
    }
    MayFail(page.AddVoice(voice));
}

void ShowTextEnd(CTWork_Adventure& adventure, TextEndKind kind, bool alsoWhenEmpty) {
    adventure.SetWaitIconOnEmpty(alsoWhenEmpty);
    adventure.SetTextEndKind(kind);
    MayFail(adventure.UpdateWaitIcon());
}
