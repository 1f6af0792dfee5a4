#include "scenariocontrol/ScriptTextLine.h"

#include "app/DataKeys.h"
#include "app/Log.h"
#include "gameres/GameRes.h"
#include "soundcontrol/SoundControl.h"
#include "text/Text.h"
#include "textcontrol/TextField.h"

namespace {

/// How a script stores ruby. Lines and columns count from 1.
struct SScriptRuby {
    std::uint16_t line, column, baseLength, placement;
    std::uint32_t size;
};

/// How a script stores a line's number and voice.
struct SScriptLine {
    std::uint32_t number, voice;
};

HRESULT ReadRuby(CCdReader31& cursor, const SParamItem& argument, CTextRubyInfoBuffer& ruby) {
    if (!cursor.SeekPool(static_cast<std::uint32_t>(argument.value))) {
        return E_FILE_CORRUPT;
    }
    const auto record = cursor.ReadPoolRecord<SScriptRuby>();
    if (!record || record->line == 0 || record->column == 0 || record->baseLength == 0) {
        return E_FILE_CORRUPT;
    }
    const std::uint32_t size = record->size ^ DataKeys::ScenarioTextLength;
    if (size == 0 || size > CTextRubyInfoBuffer::MaxTextSize) {
        return E_FILE_CORRUPT;
    }
    std::optional<std::string> text = cursor.ReadPoolString(size);
    if (!text) {
        return E_FILE_CORRUPT;
    }
    return ruby.Add({.line = static_cast<std::uint16_t>(record->line - 1),
                     .column = static_cast<std::uint16_t>(record->column - 1),
                     .baseLength = record->baseLength,
                     .placement = std::min<std::uint16_t>(record->placement, TextRubyMode::Spread),
                     .text = std::move(*text)});
}

HRESULT AddRecord(CTbtsStream& text, const std::string* record, bool isFirst) {
    if (!record) {
        return E_FILE_CORRUPT;
    }
    if (!isFirst) {
        TRY(text.AppendLineBreak());
        text.SetMark();
    }
    TRY(text.SetPendingString(*record));
    text.SetMark();
    return S_OK;
}

}  // namespace

HRESULT SScriptTextLine::Read(CParamAccess3& access, std::uint32_t counts, const CParamCtrl3& arguments) {
    const std::size_t texts = counts & 0xFFFF, rubies = counts >> 16;
    const SParamItem* const head = arguments.GetItem(0);
    if (!head || texts == 0 || arguments.Count() != 1 + texts + rubies) {
        return LogFail(E_FILE_CORRUPT);
    }
    startsWithName = head->count != 0;
    CCdReader31& cursor = access.cursor;
    if (head->value != -1) {
        const bool found = cursor.SeekPool(static_cast<std::uint32_t>(head->value));
        const auto numbers = found ? cursor.ReadPoolRecord<SScriptLine>() : std::nullopt;
        if (!numbers) {
            return LogFail(E_FILE_CORRUPT);
        }
        number = numbers->number;
        voice = numbers->voice;
    }
    for (std::size_t i = 1; i <= texts; ++i) {
        TRY(LogHr(AddRecord(text, arguments.GetString(i), i == 1)));
    }
    for (std::size_t i = 1 + texts; i < arguments.Count(); ++i) {
        TRY(LogHr(ReadRuby(cursor, *arguments.GetItem(i), ruby)));
    }
    return S_OK;
}

std::int32_t SScriptTextLine::FindSpeaker(bool hasName) const {
    if (hasName) {
        const std::int32_t speaker = GameResFindSpeaker(MbToWide(text.GetRecords().front()));
        if (speaker >= 0) {
            return speaker;
        }
    }
    return voice != 0 ? static_cast<std::int32_t>(VoiceIdGetSpeaker(voice)) : -1;
}
