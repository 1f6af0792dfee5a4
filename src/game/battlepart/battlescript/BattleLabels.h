#pragma once

#include <span>
#include <string_view>

/// What a battle can't do without. It asks for more labels, which may be missing.
inline std::span<const std::string_view> GetNeededBattleLabels(std::string_view script) {
    static constexpr std::string_view common[] = {"EM_Start_BG"};
    static constexpr std::string_view character[] = {"WaitESO",           "InESO",     "ActiveSkillESO",
                                                     "ActiveSkillFinESO", "DamageESO", "DeadESO"};
    if (script == "BtlCom") {
        return common;
    }
    return script.starts_with("BtlAI_") ? std::span<const std::string_view>() : character;
}
