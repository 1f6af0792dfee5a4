#include "movie/MoviePlayer.h"

#include <algorithm>
#include <bit>
#include <cstdlib>

#include "movie/MovieReader.h"
#include "movie/MovieSound.h"
#include "threads/Clock.h"

namespace {

constexpr std::int64_t Millisecond = 1000;
constexpr std::int64_t SoundAhead = MovieSound::BufferTime;  // beyond what the output holds already
constexpr std::int64_t PicturesAhead = 4000 * Millisecond;   // decoded ahead at most, when the sound ends before them
// How many ms it may decode before it starts, and in each frame: a large film can take longer to decode than to play.
constexpr std::uint32_t LongestStart = 1000, LongestRead = 20;
constexpr std::int64_t Drift = 60 * Millisecond;  // between clock and sound, before the picture follows the sound

}  // namespace

/// Positions inside are in microseconds.
class MoviePlayer::Movie {
public:
    HRESULT Open(const Path& path, bool withSound) {
        const HRESULT hr = m_reader.Open(path, withSound);
        if (Succeeded(hr)) {
            PrepareSound();
        }
        return hr;
    }

    bool HasSound() const { return m_reader.HasSound(); }
    bool IsRunning() const { return m_running; }
    bool IsFinished() const { return m_atEnd && GetPosition() >= m_reader.GetEnd(); }
    SIZE GetFrameSize() const { return m_reader.GetFrameSize(); }

    void Run() {
        if (m_running) {
            return;
        }
        ReadAhead(LongestStart);
        m_runningSince = Clock::Now();
        m_running = true;
        if (m_sound) {
            m_sound->Run();
        }
        Update();
    }
    void Stop() {
        m_position = GetPosition();
        m_running = false;
        if (m_sound) {
            m_sound->Stop();
        }
    }

    std::int64_t GetPosition() const {
        return m_running ? m_position + std::int64_t{Clock::Now() - m_runningSince} * Millisecond : m_position;
    }
    HRESULT SetPosition(std::int64_t position) {
        const bool wasRunning = m_running;
        Stop();
        const HRESULT hr = m_reader.Seek(position);
        if (Succeeded(hr)) {
            m_pictures.clear();
            m_atEnd = false;
            m_position = m_soundStart = position;
            PrepareSound();
        }
        if (wasRunning) {
            Run();
        }
        return hr;
    }
    void SetVolume(std::int32_t volume) {
        m_volume = volume;
        if (m_sound) {
            m_sound->SetVolume(volume);
        }
    }

    void Update() {
        FollowSound();
        ReadAhead(LongestRead);
        const std::int64_t now = GetPosition();
        while (!m_pictures.empty() && (m_pictures.front().time <= now || !m_current)) {
            m_current = std::move(m_pictures.front().frame);
            m_pictures.pop_front();
            m_isDrawn = false;
        }
    }

    HRESULT GetFrame(IDirect3DDevice9& device, MovieFrame& frame) {
        if (!m_current) {
            return E_PENDING;
        }
        const SIZE size = GetFrameSize();
        const std::uint32_t edge = std::bit_ceil(static_cast<std::uint32_t>(std::max(size.cx, size.cy)));
        if (!m_texture) {
            TRY(device.CreateTexture(edge, edge, 1, 0, D3DFMT_A8R8G8B8, D3DPOOL_MANAGED, m_texture));
            m_isDrawn = false;
        }
        TRY(m_isDrawn ? S_OK : Draw(size));
        frame = {m_texture, edge, size};
        return S_OK;
    }
    void OnLostDevice() { m_texture.reset(); }

private:
    void PrepareSound() {
        m_sound.reset();
        if (m_reader.HasSound()) {
            m_sound = MovieSound::Create();
        }
        if (m_sound) {
            m_sound->SetVolume(m_volume);
        }
    }

    /// Sets the picture's clock by the sound. Two clocks never run alike, and ears notice corrections sooner than eyes.
    void FollowSound() {
        if (!m_sound || !m_running) {
            return;
        }
        const std::int64_t heard = m_soundStart + m_sound->GetPlayed();
        if (std::abs(heard - GetPosition()) > Drift) {
            m_position = heard;
            m_runningSince = Clock::Now();
        }
    }

    void ReadAhead(std::uint32_t longest) {
        const auto hasEnough = [this] {
            const std::int64_t pictures = m_pictures.empty() ? 0 : m_pictures.back().time - GetPosition();
            const bool enoughSound = !m_sound || m_sound->GetWaiting() >= SoundAhead;
            return pictures > (enoughSound ? 0 : PicturesAhead);
        };
        const std::uint32_t start = Clock::Now();
        while (!m_atEnd && !hasEnough() && Clock::Now() - start < longest) {
            MovieSamples sound;
            m_atEnd = !m_reader.Read(m_pictures, sound, m_running ? GetPosition() : 0);
            if (m_sound) {
                m_sound->Push(sound.silence, sound.samples);
            }
        }
    }

    HRESULT Draw(SIZE size) {
        const RECT area{0, 0, size.cx, size.cy};
        D3DLOCKED_RECT locked;
        TRY(m_texture->LockRect(0, locked, &area, 0));
        m_isDrawn = m_reader.Convert(*m_current, static_cast<std::byte*>(locked.pBits), locked.Pitch);
        TRY(m_texture->UnlockRect(0));
        return m_isDrawn ? S_OK : E_FAIL;
    }

    MovieReader m_reader;
    std::unique_ptr<MovieSound> m_sound;
    std::int64_t m_soundStart = 0;  // where in the movie the sound began to play
    std::int32_t m_volume = 0;

    bool m_running = false;
    bool m_atEnd = false;
    std::int64_t m_position = 0;  // when it was last started or stopped
    std::uint32_t m_runningSince = 0;

    std::deque<MoviePicture> m_pictures;  // to come
    MoviePointer<AVFrame> m_current;
    std::shared_ptr<IDirect3DTexture9> m_texture;
    bool m_isDrawn = false;  // the current picture is in the texture
};

MoviePlayer::MoviePlayer() = default;
MoviePlayer::~MoviePlayer() = default;

HRESULT MoviePlayer::Open(const Path& path, bool withSound) {
    Close();
    auto movie = std::make_unique<Movie>();
    const HRESULT hr = movie->Open(path, withSound);
    if (Succeeded(hr)) {
        m_movie = std::move(movie);
    }
    return hr;
}

void MoviePlayer::Close() {
    m_movie.reset();
}

bool MoviePlayer::HasSound() const {
    return m_movie && m_movie->HasSound();
}

HRESULT MoviePlayer::Run() {
    if (!m_movie) {
        return S_FALSE;
    }
    m_movie->Run();
    return S_OK;
}

void MoviePlayer::Stop() {
    if (m_movie) {
        m_movie->Stop();
    }
}

bool MoviePlayer::IsRunning() const {
    return m_movie && m_movie->IsRunning();
}

bool MoviePlayer::IsFinished() const {
    return m_movie && m_movie->IsFinished();
}

std::uint32_t MoviePlayer::GetPosition() const {
    return m_movie ? static_cast<std::uint32_t>(m_movie->GetPosition() / Millisecond) : 0;
}

HRESULT MoviePlayer::SetPosition(std::uint32_t position) {
    return m_movie ? m_movie->SetPosition(std::int64_t{position} * Millisecond) : S_FALSE;
}

void MoviePlayer::SetVolume(std::int32_t volume) {
    if (m_movie) {
        m_movie->SetVolume(volume);
    }
}

void MoviePlayer::Update() {
    if (m_movie) {
        m_movie->Update();
    }
}

SIZE MoviePlayer::GetFrameSize() const {
    return m_movie ? m_movie->GetFrameSize() : SIZE{};
}

HRESULT MoviePlayer::GetFrame(IDirect3DDevice9& device, MovieFrame& frame) {
    return m_movie ? m_movie->GetFrame(device, frame) : E_PENDING;
}

void MoviePlayer::OnLostDevice() {
    if (m_movie) {
        m_movie->OnLostDevice();
    }
}
