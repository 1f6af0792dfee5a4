// What belongs to the next text: ruby, fonts, its speaker's colour, further voices, and how it comes.
#include <utility>

#include "AdvWork.h"
#include "ApsText.h"
#include "TextLine.h"
#include "app/Log.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScriptCommand.h"
#include "text/Text.h"
#include "textcontrol/AdvTextInfoPack.h"
#include "textcontrol/ScenarioUtility.h"
#include "textcontrol/TextField.h"

namespace {

/// Where something in the next text will stand on the page. The script counts from 1, and from the text's start.
STextCursor FindPlace(const CAdvTextInfoPack& page, std::int32_t line, std::int32_t column) {
    const std::uint32_t before = line <= 1 ? page.cursor.column : 0;
    return {.line = static_cast<std::uint16_t>(page.cursor.line + static_cast<std::uint32_t>(line) - 1),
            .column = static_cast<std::uint16_t>(before + static_cast<std::uint32_t>(column) - 1)};
}

bool IsRubyPlace(const ScriptCall& call, std::int32_t line, std::int32_t column, std::int32_t length) {
    constexpr std::int32_t Last = 30000;
    const struct {
        std::int32_t value;
        std::u16string_view mistake;
    } limits[] = {
        {line, u"開始行の範囲は 1 ～ 30000 の間にしてください。"},
        {column, u"開始列の範囲は 1 ～ 30000 の間にしてください。"},
        {length, u"ベース文字数は 1 ～ 30000 の間にしてください。"},
    };
    for (const auto& [value, mistake] : limits) {
        if (value < 1 || value > Last) {
            call.ReportMistake(Here(), mistake);
            return false;
        }
    }
    return true;
}

/// The number is for taking it away again.
HRESULT AddRuby(ScriptCall& call, std::int32_t line, std::int32_t column, std::int32_t length, std::int32_t placement,
                const std::u16string& text, std::int32_t number) {
    CAdvTextInfoPack* const page = ScenarioGetCurrentTextInfo();
    if (!page) {
        return E_FAIL;
    }
    if (!IsRubyPlace(call, line, column, length)) {
        return call.Next();
    }
    const STextCursor place = FindPlace(*page, line, column);
    const bool isKnown = placement >= 0 && placement <= static_cast<std::int32_t>(TextRubyMode::Spread);
    const HRESULT hr =
        page->commandRuby.Add({.id = static_cast<std::uint32_t>(number),
                               .line = place.line,
                               .column = place.column,
                               .baseLength = static_cast<std::uint16_t>(length),
                               .placement = static_cast<std::uint16_t>(isKnown ? placement : TextRubyMode::Spread),
                               .text = WideToMb(text)});
    if (Failed(hr)) {
        call.ReportMistake(Here(), u"ルビ追加に失敗しました。");
        return hr;
    }
    page->commandRuby.Commit();
    return call.Next();
}

/// 0 takes all away.
HRESULT RemoveRuby(ScriptCall& call, std::int32_t number) {
    CAdvTextInfoPack* const page = ScenarioGetCurrentTextInfo();
    if (!page) {
        return E_FAIL;
    }
    const auto id = static_cast<std::uint32_t>(number);
    id == 0 ? page->commandRuby.Clear() : page->commandRuby.RemoveById(id);
    if (Failed(page->commandRuby.Add({.id = id}))) {
        call.ReportMistake(Here(), u"削除情報の追加に失敗しました。");
    }
    page->commandRuby.Commit();
    return call.Next();
}

/// For all text from now on. TextFont.h has the codes.
HRESULT SetDefaultFont(ScriptCall& call, std::int32_t sizeCode, std::int32_t colorCode, std::int32_t shadowCode) {
    constexpr std::int32_t WholePercent = 100;
    CLocalSceneParam& scene = CurrentGameState().GetSceneParam();
    std::optional<std::int32_t> size;
    if (!TextFontResolveSize(size, WholePercent, WholePercent, static_cast<std::uint16_t>(sizeCode))) {
        call.ReportMistake(Here(), u"尺寸の指定が不正です。");
    } else if (size.value_or(0) > 0) {
        TRY(scene.SetFontScale(static_cast<std::uint32_t>(*size)));
    }
    std::optional<COLORREF> color;
    if (!TextFontResolveColour(color, White, White, static_cast<std::uint32_t>(colorCode))) {
        call.ReportMistake(Here(), u"フォントカラーの指定が不正です。");
    } else if (color) {
        scene.SetFontColor(color->value);
    }
    if (!TextFontResolveColour(color, Black, Black, static_cast<std::uint32_t>(shadowCode))) {
        call.ReportMistake(Here(), u"フォントサブカラーの指定が不正です。");
    } else if (color) {
        scene.SetFontSubColor(color->value);
        scene.SetFontSubColor2(color->value);
    }
    return call.Next();
}

HRESULT SetFontFace(ScriptCall& call, std::int32_t face) {
    constexpr std::int32_t StoryFace = 2;
    CAdvTextInfoPack* const page = ScenarioGetCurrentTextInfo();
    if (!page) {
        return E_FAIL;
    }
    if (face != 0) {
        call.ReportMistake(Here(), u"フォントFaceＩＤが不正です。");
    } else {
        page->textFace = StoryFace;
    }
    return call.Next();
}

/// Some characters of the next text look different.
HRESULT ChangeFont(ScriptCall& call, std::int32_t line, std::int32_t column, std::int32_t count, std::int32_t sizeCode,
                   std::int32_t colorCode, std::int32_t shadowCode) {
    CAdvTextInfoPack* const page = ScenarioGetCurrentTextInfo();
    if (!page) {
        return E_FAIL;
    }
    const STextCursor place = FindPlace(*page, line, column);
    const STextFontInfo font{.line = place.line,
                             .column = place.column,
                             .count = static_cast<std::uint16_t>(count),
                             .sizeCode = static_cast<std::uint16_t>(sizeCode),
                             .colorCode = static_cast<std::uint32_t>(colorCode),
                             .shadowColorCode = static_cast<std::uint32_t>(shadowCode)};
    std::optional<std::int32_t> size;
    std::optional<COLORREF> color;
    // The window refuses a page with codes that mean nothing.
    const bool isValid = TextFontResolveSize(size, 0, 0, font.sizeCode) &&
                         TextFontResolveColour(color, White, White, font.colorCode) &&
                         TextFontResolveColour(color, White, White, font.shadowColorCode);
    if (!isValid || Failed(page->fonts.Add(font))) {
        call.ReportMistake(Here(), u"フォント設定追加に失敗しました。");
    }
    return call.Next();
}

/// The next text has this speaker's colour and voice, whatever name stands above it.
HRESULT SetSpeaker(ScriptCall& call, std::int32_t speaker) {
    CAdvTextInfoPack* const page = ScenarioGetCurrentTextInfo();
    if (!page) {
        return E_FAIL;
    }
    page->textColorId = std::max(speaker, -1);
    return call.Next();
}

/// Somebody speaks together with the next text's own voice.
HRESULT AddSpeech(ScriptCall& call, RecordValue voice) {
    if (CAdvTextInfoPack* const page = ScenarioGetCurrentTextInfo(); page && voice.value > 0) {
        TextAddVoice(call, *page, static_cast<std::uint32_t>(voice.value));
    }
    return call.Next();
}

/// 0: the player turns the pages. 1: text waits neither for its feed nor for him.
HRESULT SetFeedMode(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t mode) {
    if (mode < 0 || mode > 1) {
        call.ReportMistake(Here(), u"%u は無効な文字送りモード番号です。", mode);
        return call.Next();
    }
    adventure.record.textFeedMode = static_cast<std::uint8_t>(mode);
    return call.Next();
}

/// In the dungeon text goes on by itself, unless this is on.
HRESULT SetDungeonText(ScriptCall& call, CTWork_Adventure& adventure, bool isNormal) {
    const bool wasNormal = std::exchange(adventure.dungeonNormalText, isNormal);
    if (isNormal && !wasNormal && adventure.record.dungeonActive) {
        SetAutoMode(false);  // the lines before have switched it on
    }
    return call.Next();
}

HRESULT Ignore(ScriptCall& call) {
    return call.Next();
}
HRESULT IgnoreOne(ScriptCall& call, std::int32_t /*value*/) {
    return call.Next();
}
HRESULT IgnoreTwo(ScriptCall& call, std::int32_t /*first*/, std::int32_t /*second*/) {
    return call.Next();
}

constexpr ScriptCommand Commands[] = {
    Command<AddRuby>(67, "ruby"),
    Command<RemoveRuby>(68, "ruby-remove"),
    Command<SetDefaultFont>(69, "font"),
    Command<SetFontFace>(70, "font-face"),
    Command<ChangeFont>(71, "font-change"),
    Command<IgnoreTwo>(74),
    Command<IgnoreOne>(75),
    Command<Ignore>(76),
    Command<SetSpeaker>(84, "speaker"),
    Command<AddSpeech>(340, "speak-together"),
    Command<SetFeedMode>(345, "text-feed"),
    Command<SetDungeonText>(445, "dungeon-text"),
};

}  // namespace

std::span<const ScriptCommand> ApsTextStyleCommands() {
    return Commands;
}
