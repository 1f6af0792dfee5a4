// Floors that were drawn by hand. The first character of a cell says what it holds, the second one more about it.
#include <algorithm>
#include <optional>
#include <string_view>

#include "DungeonFloors.h"

namespace {

constexpr std::u16string_view KindCharacters = u"外敵階箱快希";  // in the order of MazeObjectKind
constexpr std::u16string_view GradeCharacters = u"不普良";       // of treasures: poor, ordinary, good

std::optional<std::int32_t> Find(std::u16string_view characters, char16_t character) {
    const std::size_t found = characters.find(character);
    return found == characters.npos ? std::nullopt : std::optional(static_cast<std::int32_t>(found));
}

/// From A to P: a capital for a switch or an entrance, the same letter small for its wall or its exit.
std::optional<std::uint8_t> LetterMarker(char16_t letter, std::uint8_t capital, std::uint8_t small) {
    constexpr char16_t Letters = 16;
    for (const auto& [first, marker] : {std::pair(u'A', capital), std::pair(u'a', small)}) {
        if (letter >= first && letter < first + Letters) {
            return static_cast<std::uint8_t>(marker + letter - first);
        }
    }
    return std::nullopt;
}

HRESULT SetMessage(CMaze& maze, POINT cell, char16_t number) {
    constexpr int FirstLetter = 10, None = MazeMarker::LastMessage + 1;
    const int message = number >= u'0' && number <= u'9'   ? number - u'0'
                        : number >= u'A' && number <= u'Z' ? number - u'A' + FirstLetter
                        : number >= u'a' && number <= u'z' ? number - u'a' + FirstLetter
                                                           : None;
    if (message > MazeMarker::LastMessage) {
        LogFail(E_FILE_CORRUPT);
        return S_FALSE;
    }
    maze.SetMarker(cell, static_cast<std::uint8_t>(message));
    return S_OK;
}

HRESULT SetSwitch(CMaze& maze, POINT cell, char16_t letter) {
    const auto marker = LetterMarker(letter, MazeMarker::WallSwitch, MazeMarker::SwitchedWall);
    if (!marker) {
        LogPrint(Here(), LogType::Error, u"壁解放指定被除了alphabet所使用");
    }
    if (marker.value_or(0) >= MazeMarker::SwitchedWall || (letter >= u'a' && letter <= u'z')) {
        maze.SetCell(cell, CMaze::Wall);
    }
    maze.SetMarker(cell, marker.value_or(0));
    return marker ? S_OK : S_FALSE;
}

HRESULT SetWarp(CMaze& maze, POINT cell, char16_t letter) {
    const auto marker = LetterMarker(letter, MazeMarker::WarpEntrance, MazeMarker::WarpExit);
    if (!marker) {
        LogPrint(Here(), LogType::Error, u"扭曲指定被除了alphabet所使用");
    }
    maze.SetMarker(cell, marker.value_or(0));
    return marker ? S_OK : S_FALSE;
}

HRESULT SetObject(CMaze& maze, POINT cell, MazeObjectKind kind, std::u16string_view more) {
    SMazeObject object{.kind = kind, .shownKind = kind, .cell = cell};
    if (!more.empty()) {
        const std::optional<std::int32_t> shown = Find(KindCharacters, more[0]);
        const std::optional<std::int32_t> grade = Find(GradeCharacters, more[0]);
        if (!shown && !(grade && kind == MazeObjectKind::Treasure)) {
            return LogHr(E_FAIL);
        }
        object.shownKind = shown ? static_cast<MazeObjectKind>(*shown) : kind;
        object.grade = grade.value_or(-1);
    }
    return maze.PlaceFixedObject(object) ? S_OK : S_FALSE;
}

/// S_FALSE for a sign without a meaning, and for an object of which there are enough; a failure for an object whose
/// second character means nothing.
HRESULT SetContent(CMaze& maze, POINT cell, std::u16string_view code, POINT& start) {
    const char16_t first = code.empty() ? u'\0' : code[0];
    const std::u16string_view more = code.substr(std::min<std::size_t>(code.size(), 1));
    const char16_t second = more.empty() ? u'\0' : more[0];
    if (first == u'1') {  // a wall, like all cells at first
        return S_OK;
    }
    maze.SetCell(cell, 0);
    switch (first) {
        case u'0':
        case u'事':  // of quests, which maps don't place
            return S_OK;
        case u'M':
            return SetMessage(maze, cell, second);
        case u'壁':
            return SetSwitch(maze, cell, second);
        case u'送':
            return SetWarp(maze, cell, second);
        case u'始':
            start = cell;
            return S_OK;
        default:
            break;
    }
    const std::optional<std::int32_t> kind = Find(KindCharacters, first);
    return kind ? SetObject(maze, cell, static_cast<MazeObjectKind>(*kind), more) : S_FALSE;
}

}  // namespace

bool IsFixedMapSign(std::u16string_view code) {
    CMaze maze;
    maze.Alloc(1, 1);
    POINT start;
    return SetContent(maze, {0, 0}, code, start) == S_OK;
}

HRESULT ParseFixedMap(const std::vector<SKoteiMapData>& lines, CMaze& maze, POINT& start) {
    constexpr std::int32_t Size = SKoteiMapData::Size;
    if (std::ssize(lines) < Size) {
        return LogFail(E_FILE_CORRUPT);
    }
    maze.Alloc(Size, Size);
    HRESULT hr = S_OK;
    for (std::int32_t y = 0; y < Size; ++y) {
        for (std::int32_t x = 0; x < Size; ++x) {
            const TFixedText<3>& code = lines[static_cast<std::size_t>(y)].cells[static_cast<std::size_t>(x)];
            const HRESULT content = SetContent(maze, {x, y}, code, start);
            TRY(content);
            hr = content == S_FALSE ? S_FALSE : hr;
        }
    }
    return hr;
}
