#include "DungeonAreas.h"

#include <algorithm>
#include <array>

#include "DungeonQuests.h"
#include "DungeonVariables.h"
#include "savecontrol/LocalSave.h"
#include "text/Format.h"

namespace {

constexpr std::int32_t LastPlace = 4;
constexpr std::int32_t AreaCount = CDungeonSaveData::AreaCount;
constexpr std::int32_t StoryEnd = 9;
constexpr std::size_t DifficultyCount = 3;  // the game's fourth difficulty counts as the third

constexpr std::array<std::u16string_view, DifficultyCount> ProgressVariables{
    u"gcnDgnAreaOpen_N_Cp", u"gcnDgnAreaOpen_H_Cp", u"gcnDgnAreaOpen_SH_Cp"};

/// By difficulty, progress and place.
constexpr std::int32_t AreaLimits[DifficultyCount][8][3] = {
    {{0, 0, 0}, {1, 1, 0}, {2, 1, 0}, {2, 2, 0}, {2, 2, 0}, {2, 2, 1}, {3, 3, 2}, {3, 3, 3}},
    {{3, 3, 3}, {4, 3, 3}, {4, 4, 4}, {5, 5, 4}, {5, 5, 4}, {5, 5, 5}, {6, 6, 5}, {6, 6, 6}},
    {{6, 6, 6}, {7, 7, 6}, {7, 7, 7}, {8, 8, 7}, {8, 8, 7}, {8, 8, 8}, {9, 8, 8}, {9, 9, 9}},
};

std::size_t Difficulty() {
    return std::min<std::size_t>(LocalSaveGetDifficulty(), DifficultyCount - 1);
}

bool HasSeenStoryEnd() {
    return std::ranges::any_of(ProgressVariables,
                               [](std::u16string_view name) { return DungeonGetVariable(name) >= StoryEnd; });
}

/// Draws one of the first rows by its weight. -1, with a line in the log, when their weights leave a gap.
int PickAnswer(const CDraws& draws, std::size_t rowCount, const auto& weightOf,
               std::source_location where = std::source_location::current()) {
    const std::vector<SEnterTalkTable>& rows = TheQuestTables().enterTalks;
    const int answer = FindWeighted(draws() % Percent, std::min(rows.size(), rowCount),
                                    [&](std::size_t i) { return int{weightOf(rows[i])}; });
    if (answer < 0) {
        LogFail(E_FAIL, where);
    }
    return answer;
}

struct SEnterTalk {
    std::array<int, 3> talks{-1, -1, -1};
    std::array<int, 3> characters{-1, -1, -1};
};

HRESULT ChoiceEnterTalk(std::int32_t setting, SEnterTalk& chosen, const CDraws& draws) {
    constexpr std::int32_t SettingCount = 3;
    constexpr std::size_t Answers = 4;
    using Row = SEnterTalkTable;
    if (setting < 0 || setting >= SettingCount) {
        LogFail(E_INVALIDARG);
        return S_FALSE;
    }
    auto& [talks, characters] = chosen;
    characters[0] = PickAnswer(draws, Answers, [](const Row& row) { return row.character1; });
    talks[0] = characters[0] < 0 ? -1 : PickAnswer(draws, Answers, [](const Row& row) { return row.talk1; });
    if (talks[0] < 0) {
        return S_FALSE;
    }
    const std::size_t column = static_cast<std::size_t>(setting) * Answers + static_cast<std::size_t>(talks[0]);
    characters[1] = PickAnswer(draws, Answers, [](const Row& row) { return row.character2; });
    talks[1] = characters[1] < 0 ? -1 : PickAnswer(draws, Answers, [&](const Row& row) { return row.talk2[column]; });
    const int isOther = talks[1] < 0 ? -1 : PickAnswer(draws, 2, [&](const Row& row) { return row.isOther[column]; });
    if (isOther < 0) {
        return S_FALSE;
    }
    do {
        characters[2] = isOther ? draws() % static_cast<int>(Answers) : characters[1];
    } while (isOther && characters[2] == characters[1]);
    talks[2] = PickAnswer(draws, Answers,
                          [&](const Row& row) { return isOther ? row.talk3Other[column] : row.talk3Same[column]; });
    return talks[2] < 0 ? S_FALSE : S_OK;
}

/// The number of the first talk, which is about the place.
int TalkOfPlace(int talk) {
    constexpr int Special = 5, SpecialTalk = 12, TalksOfAPlace = 3;
    const std::int32_t asked = DungeonGetVariable(DungeonVariable::Place);
    const std::int32_t place = std::clamp(asked == 0 ? DungeonRecord().place : asked, 1, LastPlace);
    return talk == Special ? SpecialTalk : talk + TalksOfAPlace * (place - 1);
}

}  // namespace

std::int32_t DungeonGetChapterProgress() {
    return std::max(DungeonGetVariable(ProgressVariables[Difficulty()]), 0);
}

std::int32_t GetOpenArea(std::int32_t place) {
    if (place < 1 || place > LastPlace) {
        return LogPrint(Here(), LogType::Error, u" GetOpenArea : 地下城の番号が不正です ");
    }
    const std::int32_t progress = DungeonGetChapterProgress();
    if (place == LastPlace || (progress >= StoryEnd - 1 && HasSeenStoryEnd())) {
        return AreaCount;
    }
    const auto& rows = AreaLimits[Difficulty()];
    return rows[std::min<std::size_t>(static_cast<std::size_t>(progress), std::size(rows) - 1)][place - 1];
}

std::uint32_t DungeonUpdateOpenAreas() {
    CDungeonSaveData& record = DungeonRecord();
    std::uint32_t changed = 0;
    for (std::int32_t place = 1; place < LastPlace; ++place) {
        const auto i = static_cast<std::size_t>(place - 1);
        const std::int32_t limit = GetOpenArea(place);
        if (std::exchange(record.areaLimits[i], limit) == limit) {
            continue;
        }
        const std::int32_t open = std::min(limit, record.reachedAreas[i]);
        if (std::exchange(record.openAreas[i], open) != open) {
            changed |= 1u << i;
        }
    }
    return changed;
}

void DungeonUpdatePlace4OpenArea() {
    constexpr std::int32_t LastStep = 8;
    CDungeonSaveData& record = DungeonRecord();
    std::int32_t& open = record.openAreas[LastPlace - 1];
    const std::int32_t reached = std::min(record.reachedAreas[LastPlace - 1], AreaCount);
    if (open >= AreaCount) {
        return;
    }
    open = std::max(open, 0);
    // The other places take turns at opening the next area of this one: each does when the party gets past its third
    // area, past its sixth, and past its ninth.
    while (open <= LastStep && reached > open &&
           record.reachedAreas[static_cast<std::size_t>(open % 3)] > 3 * (open / 3 + 1)) {
        ++open;
    }
    if (open <= reached && HasSeenStoryEnd()) {
        open = reached;
    }
}

void RecordFloorReached(std::int32_t place, std::int32_t floor) {
    if (place < 1 || place > LastPlace || floor < 1 || floor > CDungeonSaveData::FloorCount) {
        LogHr(E_FAIL);
        return;
    }
    CDungeonSaveData& record = DungeonRecord();
    const auto i = static_cast<std::size_t>(place - 1);
    record.floors[i] = std::max(record.floors[i], floor);
    record.deepestFloors[i] = std::max(record.deepestFloors[i], floor);
    const std::int32_t area = std::min(floor / CDungeonSaveData::FloorsOfAnArea + 1, AreaCount);
    if (area <= record.reachedAreas[i]) {
        return;
    }
    record.reachedAreas[i] = area;
    if (area <= GetOpenArea(place)) {
        record.openAreas[i] = std::max(record.openAreas[i], area);  // a script may have opened more
    }
}

HRESULT DungeonChooseEnterTalk(std::int32_t setting, const CDraws& draws) {
    SEnterTalk chosen;
    if (const HRESULT hr = ChoiceEnterTalk(setting, chosen, draws); hr != S_OK) {
        return hr;
    }
    chosen.talks[0] = TalkOfPlace(chosen.talks[0]);
    for (std::size_t i = 0; i < chosen.talks.size(); ++i) {
        DungeonSetVariable(Format(u"nDungeonEnterTalk%d", i + 1), chosen.talks[i] + 1);
        DungeonSetVariable(Format(u"nDungeonEnterChara%d", i + 1), chosen.characters[i] + 1);
    }
    return S_OK;
}
