// For readers whose data ends in pictures on the device.
#pragma once

#include "TestGraphics.h"

inline void OpenFuzzScreen() {
    static TestScreen* screen = nullptr;
    if (screen == nullptr) {
        screen = new TestScreen;  // stays up to the end of the process
        screen->OpenScreen();
    }
}
