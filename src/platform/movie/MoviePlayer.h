// Plays a movie file: its picture into a texture, its sound through the sound output, both in step.
#pragma once

#include <cstdint>
#include <memory>

#include "base/Geometry.h"
#include "direct3d/Direct3D.h"
#include "files/File.h"

/// The picture of the moment, in the top left corner of a square texture.
struct MovieFrame {
    std::shared_ptr<IDirect3DTexture9> texture;
    std::uint32_t edge = 0;
    SIZE size;
};

/// Belongs to the main thread. Times are in milliseconds.
class MoviePlayer {
public:
    MoviePlayer();
    ~MoviePlayer();
    MoviePlayer(const MoviePlayer&) = delete;
    MoviePlayer& operator=(const MoviePlayer&) = delete;

    /// Ready to run from the start. E_FILE_CORRUPT for a file without pictures.
    HRESULT Open(const Path& path, bool withSound = true);
    void Close();
    bool IsOpen() const { return m_movie != nullptr; }
    bool HasSound() const;

    HRESULT Run();  ///< Starts, or goes on after Stop. S_FALSE without a movie.
    void Stop();    ///< The position stays.
    bool IsRunning() const;
    bool IsFinished() const;

    std::uint32_t GetPosition() const;
    HRESULT SetPosition(std::uint32_t position);
    /// In hundredths of a decibel, from -10000 to 0.
    void SetVolume(std::int32_t volume);

    /// Once per frame: keeps picture and sound ahead of the clock.
    void Update();
    SIZE GetFrameSize() const;
    /// E_PENDING before the first picture.
    HRESULT GetFrame(IDirect3DDevice9& device, MovieFrame& frame);

    // Around a device reset.
    void OnLostDevice();
    void OnResetDevice() {}  ///< The next GetFrame makes the texture again.

private:
    class Movie;
    std::unique_ptr<Movie> m_movie;
};
