// A run that plays itself: a text file takes the player's place, on a clock that only frames move, so that the same
// script gives the same run each time. CONTRIBUTING.md says how to write one.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "DialogScript.h"
#include "Program.h"

class CScriptedRun {
public:
    /// The script that KESTROVA_SCRIPT names, with the clock stepped and message boxes answered from here on. Null
    /// without the variable; a faulty script ends the process.
    static std::unique_ptr<CScriptedRun> FromEnvironment();

    /// Does what is due before this turn of the loop; false when there was nothing.
    bool Act(SProgram& program);
    /// A frame has run, or the wait of an inactive game.
    void EndTurn() { ++m_turn; }

private:
    using Action = std::function<void(SProgram&)>;
    using Words = std::vector<std::string>;

    /// What follows an "until" line: its actions, and what the run waits for before them.
    struct Stretch {
        std::string awaited;  ///< As the script names it; empty for the first stretch.
        std::function<bool()> hasCome{};
        std::multimap<std::uint32_t, Action> actions{};  ///< By turns since it began.
        std::uint32_t round = 0;                         ///< After so many turns they happen again.
        std::multimap<std::uint32_t, Action> again{};
    };

    bool Parse(std::istream& script);
    bool ParseLine(const Words& words);
    bool ParseUntil(const Words& words);
    bool ParseCommand(std::uint32_t turn, const Words& words);
    bool ParseKey(std::uint32_t turn, const Words& words);
    bool ParseMouse(std::uint32_t turn, const Words& words);
    bool ParsePad(std::uint32_t turn, const Words& words);
    void Add(std::uint32_t turn, Action action) { m_stretches.back().actions.emplace(turn, std::move(action)); }
    void AddEnd();
    void GiveUpWaiting(SProgram& program);

    std::deque<Stretch> m_stretches;
    std::vector<int> m_answers;
    std::shared_ptr<CDialogScript> m_dialogs = std::make_shared<CDialogScript>();
    std::uint32_t m_turn = 0;  ///< Since the first stretch that is left began.
    std::uint32_t m_lastActionTurn = 0;
    std::uint32_t m_rounds = 0;
    std::uint32_t m_lastLineTurn = 0;  ///< Turn of the line read last.
    bool m_ends = false;               ///< The script closes the game itself.
    bool m_drawsEverything = false;
};
