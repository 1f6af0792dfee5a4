// How far the tray of the system buttons has faded away. Where the player wishes it, it only stays as long as it is
// used.
#pragma once

#include <algorithm>
#include <cstdint>

class CTrayHiding {
public:
    explicit CTrayHiding(bool hidden = false)
        : m_motion(hidden ? Motion::Hidden : Motion::Shown), m_hidden(hidden ? Fully : 0) {}

    std::uint8_t GetAlpha() const { return static_cast<std::uint8_t>(255 - 255 * m_hidden / Fully); }
    bool IsHidden() const { return m_motion == Motion::Hidden; }

    /// With `wanted` it waits for DelayTime before it hides. A hidden tray comes back for as long.
    void Delay(bool wanted) { m_delay = wanted ? DelayTime : 0; }

    /// `autoHide` is the player's setting. A tray that can't be used doesn't come back.
    void Advance(std::uint32_t elapsed, bool autoHide, bool isWanted, bool isUsable) {
        switch (m_motion) {
            case Motion::Showing:
                m_elapsed = std::min(m_elapsed + elapsed, ShowTime);
                m_hidden = Fully - m_elapsed * Fully / ShowTime;
                m_motion = m_hidden == 0 ? Motion::Shown : Motion::Showing;
                break;
            case Motion::Shown:
                if (autoHide && !isWanted) {
                    m_motion = Motion::Hiding;
                    m_elapsed = 0;
                }
                break;
            case Motion::Hiding:
                if (m_delay > 0) {
                    m_delay -= std::min(m_delay, elapsed);
                } else {
                    m_elapsed = std::min(m_elapsed + elapsed, HideTime);
                    m_hidden = m_elapsed * Fully / HideTime;
                }
                if (isWanted && isUsable) {
                    Show();
                } else if (m_hidden == Fully) {
                    m_motion = Motion::Hidden;
                }
                break;
            case Motion::Hidden:
                if (isUsable && (isWanted || m_delay > 0 || !autoHide)) {
                    Show();
                }
                break;
        }
    }

private:
    enum class Motion : std::uint8_t { Showing, Shown, Hiding, Hidden };
    static constexpr std::uint32_t ShowTime = 100, HideTime = 200, DelayTime = 2000;  // ms
    static constexpr std::uint32_t Fully = 256;

    /// From where it is now.
    void Show() {
        m_motion = Motion::Showing;
        m_elapsed = (Fully - m_hidden) * ShowTime / Fully;
    }

    Motion m_motion;
    std::uint32_t m_hidden;  ///< From 0 to Fully.
    std::uint32_t m_elapsed = 0;
    std::uint32_t m_delay = 0;
};
