#pragma once

#include <span>
#include <string_view>

/// What the dungeon asks the story's scripts for.
inline std::span<const std::string_view> GetNeededDungeonLabels(std::string_view script) {
    static constexpr std::string_view start[] = {"start"};
    static constexpr std::string_view quiet[] = {"StopOnly"};
    static constexpr std::string_view talks[] = {"VoiceSelect"};
    static constexpr std::string_view floors[] = {"FloorSelectStart", "FloorSelectStart_AutoOnly",
                                                  "FloorSelectStart_PointOnly", "FloorSelectEnd"};
    if (script == "QuestExec" || script == "QuestMessageSelect") {
        return start;
    }
    if (script == "DungeonSelect") {
        return floors;
    }
    return script == "DungeonKaiwa"             ? quiet
           : script.starts_with("DungeonKaiwa") ? talks
                                                : std::span<const std::string_view>();
}
