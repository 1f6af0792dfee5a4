// Plays one movie and finds its place again when the display was torn down in between.
#pragma once

#include "movie/MoviePlayer.h"

class CDShowRender {
public:
    HRESULT Open(const Path& path, bool wantAudio);
    void Release() {
        m_player.Close();
        m_suspended = false;
    }
    HRESULT Run() { return m_player.Run(); }
    void Stop() { m_player.Stop(); }
    bool IsRunning() const { return m_player.IsRunning(); }
    /// In hundredths of a decibel. S_FALSE for a silent movie.
    HRESULT SetVolume(std::int32_t volume);

    /// Stops, and forgets everything but what Resume needs.
    void Suspend();
    /// Goes on where Suspend stopped.
    HRESULT Resume();

    /// For drawing the movie and keeping it going: GetFrame and Update.
    MoviePlayer& GetPlayer() { return m_player; }

private:
    MoviePlayer m_player;
    Path m_path;
    bool m_wantAudio = false;
    bool m_suspended = false;
    std::int32_t m_volume = 0;
    std::uint32_t m_position = 0;
};
