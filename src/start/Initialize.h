// Second stage of start-up: settings and saves, the desktop, the window and the drawing interface.
#pragma once

#include "Program.h"
#include "base/Result.h"

/// E_CANCELLED when the player chose not to go on.
HRESULT AppInitialize(SProgram& program);
/// The program was started only for its settings.
void AppSettingsOnly();

/// Loads settings or saves from their file, makes new ones when there is no file, and asks before it replaces a damaged
/// one. `isNew` says that they are new.
struct StoredState {
    std::u16string_view fileName;
    HRESULT (*load)();
    void (*reset)();
    HRESULT (*save)();
    std::u16string_view made;     ///< For the log.
    std::u16string_view damaged;  ///< The question.
};
HRESULT LoadOrMake(const StoredState& state, bool& isNew);
