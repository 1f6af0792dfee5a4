// The parts of a game state whose rooms a test doesn't join: without them nothing is saved.
#pragma once

#include "savecontrol/LocalSaveData.h"

/// What such a room keeps here.
struct TestPlace {
    std::int32_t number = 0;
    bool isRecovery = false;
};

/// After the test has joined its own. For good: the running game's state keeps its parts from one test to the next.
inline void JoinRoomSaveParts() {
    const SavePartFunctions<TestPlace> functions{
        .write = [](TestPlace& place, File& file) { return file.Write(&place.number, sizeof(place.number)); },
        .read = [](TestPlace& place, File& file) { return file.Read(&place.number, sizeof(place.number)); },
        .clear = [](TestPlace& place) { place = {}; },
        .copy =
            [](TestPlace& to, const TestPlace& from) {
                to = from;
                return S_OK;
            },
        .becomeRecovery = [](TestPlace& place) { place.isRecovery = true; }};
    for (int index = 0; index < static_cast<int>(SavePart::Count); ++index) {
        const SavePartKey<TestPlace> key{static_cast<SavePart>(index)};
        if (!CLocalSavePrivateData().Find(key)) {
            SavePartJoin(key, functions);
        }
    }
}
