#pragma once

#include <cstdint>

/// Black over the whole screen, which opens and closes by and by.
class CCurtain {
public:
    /// Closed at first.
    void Open() { m_opens = true; }
    void Close() { m_opens = false; }
    bool IsOpen() const { return m_opens && m_light == 1; }
    bool IsClosed() const { return !m_opens && m_light == 0; }

    void Advance(std::uint32_t elapsed);
    /// Last in a scene.
    void Draw() const;

private:
    bool m_opens = false;
    float m_light = 0;
};
