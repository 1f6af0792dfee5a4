// Frames of ours against the same frames in bare OpenGL.
#pragma once

#include <functional>
#include <memory>
#include <string>

class GameWindow;
struct SDL_Window;

/// Something that draws a frame, and then shows it.
class IBenchFrame {
public:
    virtual ~IBenchFrame() = default;
    virtual void Draw() = 0;
    virtual void Present() = 0;
};

/// The CPU time of drawing against bare OpenGL's, and what it makes when nothing changes. The bare frame gets a context
/// of its own.
std::string CompareWithOpenGl(GameWindow& window, IBenchFrame& ours,
                              const std::function<std::unique_ptr<IBenchFrame>(SDL_Window*)>& makeBare);
