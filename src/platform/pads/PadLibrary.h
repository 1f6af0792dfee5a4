// SDL's part for controllers.
#pragma once

#include <SDL.h>

/// At the first call. It stays until the process ends, since instance numbers of controllers don't outlive a restart.
void StartPadLibrary();

/// Keeps other threads from reading or losing controllers.
class PadLock {
public:
    PadLock() { SDL_LockJoysticks(); }
    ~PadLock() { SDL_UnlockJoysticks(); }
    PadLock(const PadLock&) = delete;
    PadLock& operator=(const PadLock&) = delete;
};
