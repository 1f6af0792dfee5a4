#include "DefinitionCheck.h"

#include <algorithm>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <utility>

#include "FieldMapDefData.h"
#include "SourceText.h"
#include "app/Log.h"
#include "text/Text.h"
#include "user/compiler/EudcDatabase.h"
#include "windowcontrol/SkinDatabase.h"

namespace fs = std::filesystem;

namespace {

/// What the program logs about a file that it can't read, and what that means for its author.
constexpr std::pair<std::string_view, std::string_view> Meanings[] = {
    {"同名の場所", "there is a place of this name already"},
    {"同名のエイリアス", "there is an alias of this name already"},
    {"最大定義数", "a map has room for 32 places and 32 aliases"},
    {"は定義されていません", "there is no such place above"},
    {"エイリアス対象", "the alias names no place"},
    {"既に", "this is there already"},
    {"重複", "this is there already"},
    {"は無効な", "this word isn't known here"},
    {"範囲", "this number is too small or too large"},
    {"不の値", "this number can't be below 0"},
    {"MD5", "a font is named by the MD5 of its file"},
    {"引数が足りません", "something is missing behind the word"},
    {"引数が多すぎます", "too much stands behind the word, or a ; is missing"},
    {"文字列でなければ", "a text in quotation marks is missing"},
    {"数値でなければ", "a number is missing"},
    {"使用できない文字", "this is neither a word nor a number"},
    {"區域開始 '{'", "a { can't stand here, or a ; is missing before it"},
    {"ステートメント終端", "a ; is missing at the end"},
    {"區域終端", "a } is missing at the end"},
    {"対応する區域開始", "there is a } too many"},
};

constexpr std::string_view BehindLine = " 行目";  // and before it stands the number
std::string TheLog;

/// Up to the first line that has a mistake: what follows can be its consequence.
int KeepLog(LogType /*type*/, const char16_t* text) {
    if (TheLog.find(BehindLine) == TheLog.npos) {
        TheLog += ToUtf8(text);
    }
    return 0;
}

/// The line without its comment. Names stand in quotation marks, each in one line.
std::string_view ReadLine(std::string_view line) {
    bool isQuoted = false;
    for (std::size_t i = 0; i < line.size(); ++i) {
        if (line[i] == '#' && !isQuoted) {
            return line.substr(0, i);
        }
        isQuoted ^= line[i] == '"';
        if (!isQuoted && static_cast<unsigned char>(line[i]) > 0x7F) {
            throw std::runtime_error("a name stands in quotation marks");
        }
    }
    if (isQuoted) {
        throw std::runtime_error("a quotation mark is missing");
    }
    return line;
}

/// In the first line that names it.
[[noreturn]] void ThrowAt(std::string_view source, const std::string& name, const std::string& mistake) {
    ReadSourceLines(source, [&](std::string_view line, std::size_t /*number*/) {
        if (ReadLine(line).find('"' + name + '"') != line.npos) {
            throw std::runtime_error(mistake);
        }
    });
    throw std::runtime_error(mistake);
}

[[noreturn]] void ThrowLogged() {
    const auto meaning =
        std::ranges::find_if(Meanings, [](const auto& row) { return TheLog.find(row.first) != TheLog.npos; });
    const std::string mistake(meaning == std::end(Meanings) ? "the program can't read this" : meaning->second);
    const std::size_t behindLine = TheLog.find(BehindLine);
    if (behindLine == TheLog.npos) {
        throw std::runtime_error(mistake);
    }
    const std::size_t beforeLine = TheLog.find_last_not_of("0123456789", behindLine - 1);
    throw SourceMistake(std::stoul(TheLog.substr(beforeLine + 1)), mistake);
}

/// read(file, size) is the program's own reader.
void CheckDefinition(std::string_view source, const fs::path& definition, const auto& read) {
    if (source.empty()) {
        throw std::runtime_error("the file is empty, and the program wants at least a comment");
    }
    ReadSourceLines(source, [](std::string_view line, std::size_t /*number*/) { ReadLine(line); });
    TheLog.clear();
    LogSetHandler(KeepLog);
    LogSetDebugHandler(KeepLog);
    File file;
    std::uint64_t size = 0;
    const bool isRead = Succeeded(file.Open(FromUtf8(definition.string()), FileMode::Read)) &&
                        Succeeded(file.GetSize(size)) && Succeeded(read(file, static_cast<std::uint32_t>(size)));
    LogSetHandler(nullptr);
    LogSetDebugHandler(nullptr);
    if (!isRead || !TheLog.empty()) {
        ThrowLogged();
    }
}

}  // namespace

void CheckSkins(std::string_view source, const fs::path& skins, bool (*isPainted)(std::u16string_view)) {
    AdvWindow::CSkinDatabase database;
    CheckDefinition(source, skins,
                    [&](const File& file, std::uint32_t size) { return database.ParseDefinition(file, size, false); });
    for (const AdvWindow::CSkinData& skin : database.GetSkins()) {
        const std::string picture = ToUtf8(skin.GetImageSetName());
        if (picture.empty()) {
            ThrowAt(source, ToUtf8(skin.name), "an ImageSet with the picture of the windows is missing");
        }
        if (!isPainted(skin.GetImageSetName())) {
            ThrowAt(source, picture, "MakeSample.cpp paints no \"" + picture + "\"");
        }
    }
}

void CheckLetters(std::string_view source, const fs::path& letters) {
    CheckDefinition(source, letters, [&](const File& /*file*/, std::uint32_t /*size*/) {
        return CEudcDatabase().Load(FromUtf8(letters.string()), false);
    });
}

void CheckMap(std::string_view source, const fs::path& map) {
    CFieldMapDefData definition;
    CheckDefinition(source, map,
                    [&](const File& file, std::uint32_t size) { return definition.Parse(file, size, false); });
    for (const std::u16string& shown : {definition.GetBackground(), definition.GetScene()}) {
        const std::string name = ToUtf8(shown);
        if (!name.empty() && !fs::exists(map.parent_path() / name)) {
            ThrowAt(source, name, "there is no \"" + name + "\"");
        }
    }
}
