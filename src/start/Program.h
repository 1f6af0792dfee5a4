// The top room: start-up, the loop and shutdown, in the order in which they happen.
#pragma once

#include <memory>

class GameWindow;
class IDirect3D9;

/// What lives from start-up to shutdown and belongs to no room below.
struct SProgram {
    std::unique_ptr<GameWindow> window;
    std::shared_ptr<IDirect3D9> direct3D;
    bool failed = false;  ///< The player was told about an error.
};

/// The whole life of the application; the process's exit code.
int GameMain(int argc, char** argv);
