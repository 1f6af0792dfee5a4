#include "SceneKeys.h"

#include <algorithm>
#include <bit>

namespace {

constexpr std::string_view OfMaterials[] = {"wait",      "texMove",   "texMove2",    "texStep",
                                            "texStepEx", "UVRecover", "AlphaChange", "AlphaRecover"};
constexpr std::string_view OfObjects[] = {"wait",  "move",      "moveStep",   "rotate",     "rotateStep",
                                          "scale", "scaleStep", "recoverPos", "recoverRot", "recoverScale"};

/// A key's first parameter: the ms from step to step, or how the speed changes.
std::uint32_t ReadManner(SceneWords& words) {
    if (words.Take("every")) {
        return static_cast<std::uint32_t>(words.Number());
    }
    return words.Take("accelerating") ? 1 : words.Take("decelerating") ? 2 : 0;
}

}  // namespace

const std::span<const std::string_view> MaterialCommands = OfMaterials;
const std::span<const std::string_view> ObjectCommands = OfObjects;

SVGSKey ReadSceneKey(std::span<const std::string_view> commands, const std::string& command, SceneWords& words) {
    constexpr std::size_t FirstValue = 2;

    const auto found = std::find(commands.begin(), commands.end(), command);
    if (found == commands.end()) {
        SceneWords::Refuse(command);
    }
    SVGSKey key{.command = static_cast<std::uint32_t>(found - commands.begin())};
    key.duration = words.AtEnd() ? 0 : words.Number();
    key.parameters[0] = ReadManner(words);
    key.parameters[1] = words.Take("down");
    for (std::size_t value = FirstValue; words.IsNumber() && value < key.parameters.size(); ++value) {
        key.parameters[value] = std::bit_cast<std::uint32_t>(words.Number());
    }
    return key;
}
