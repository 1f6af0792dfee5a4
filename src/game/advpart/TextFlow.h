// When a line of the story waits for the player, and when it goes on by itself. Only rules: what the player does goes
// in, what happens comes out.
#pragma once

struct STextFlow {
    bool skipMode = false;
    bool autoMode = false;
    bool skipKey = false;     ///< The fast-forward key is held down.
    bool isHurried = false;   ///< The player has cut the running wait short.
    bool input = false;       ///< In this frame, of the kinds that advance the story.
    bool trayTook = false;    ///< The input was meant for the system buttons.
    bool canSkip = true;      ///< The text was read before, or unread text may be skipped as well.
    bool isInstant = false;   ///< The settings show each text at once.
    bool inDungeon = false;   ///< Lines go on by themselves. Only the fast-forward key and skip mode hurry them.
    bool passes = false;      ///< Lines are gone through without being shown.
    bool neverWaits = false;  ///< The script has asked for text that waits neither for its feed nor for a click.
};

/// The rest of the text appears at once.
constexpr bool TextIsFinished(const STextFlow& flow) {
    if (flow.passes) {
        return true;
    }
    if (flow.inDungeon) {
        return !flow.trayTook && (flow.skipKey || (flow.skipMode && flow.canSkip));
    }
    return flow.isInstant || flow.skipMode || (!flow.trayTook && (flow.input || flow.skipKey || flow.isHurried));
}

/// Pages fly by: they ask neither the player nor the clock.
constexpr bool TextIsFlyingBy(const STextFlow& flow) {
    return flow.skipMode || flow.skipKey || flow.passes;
}

/// Text that is complete goes on without the player. Automatic reading comes here once its time is over.
constexpr bool TextGoesOn(const STextFlow& flow) {
    return TextIsFlyingBy(flow) || flow.autoMode || flow.inDungeon || flow.neverWaits;
}

/// Its voice is heard.
constexpr bool TextIsSpoken(const STextFlow& flow) {
    if (flow.passes) {
        return false;
    }
    return flow.skipMode ? !flow.canSkip : !flow.skipKey && !flow.isHurried;
}
