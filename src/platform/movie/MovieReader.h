// Takes a movie file apart into pictures and samples.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <vector>

#include "base/Geometry.h"
#include "files/File.h"

struct AVCodecContext;
struct AVFormatContext;
struct AVFrame;
struct AVPacket;
struct SwrContext;
struct SwsContext;

/// Frees what the decoding library made.
struct MovieDeleter {
    void operator()(AVFormatContext* context) const;
    void operator()(AVCodecContext* context) const;
    void operator()(AVFrame* frame) const;
    void operator()(AVPacket* packet) const;
    void operator()(SwrContext* context) const;
    void operator()(SwsContext* context) const;
};
template <typename T>
using MoviePointer = std::unique_ptr<T, MovieDeleter>;

/// Times are in microseconds from the start of the movie.
struct MoviePicture {
    std::int64_t time = 0;
    MoviePointer<AVFrame> frame;
};

class MovieReader {
public:
    static constexpr std::uint32_t SoundRate = 44100;  ///< Samples come as 16 bits, left and right in turn.

    HRESULT Open(const Path& path, bool withSound);
    SIZE GetFrameSize() const;
    bool HasSound() const { return m_soundCodec != nullptr; }
    /// When the pictures and sounds read so far are over.
    std::int64_t GetEnd() const { return m_end; }

    /// Reads on and appends what it finds. False at the end of the file.
    bool Read(std::deque<MoviePicture>& pictures, std::vector<std::int16_t>& samples);
    /// Sound goes on exactly there; pictures may come from a little before.
    HRESULT Seek(std::int64_t time);

    /// Writes the picture as 0xAARRGGBB pixels.
    bool Convert(const AVFrame& frame, std::byte* to, std::int32_t pitch);

private:
    MoviePointer<AVCodecContext> OpenStream(int type, int& stream);
    bool OpenSound();
    void TakePicture(std::deque<MoviePicture>& pictures);
    void TakeSamples(std::vector<std::int16_t>& samples);
    std::int64_t TimeOf(std::int64_t timestamp, int stream) const;

    MoviePointer<AVFormatContext> m_file;
    MoviePointer<AVCodecContext> m_pictureCodec;
    MoviePointer<AVCodecContext> m_soundCodec;
    MoviePointer<SwrContext> m_resampler;
    MoviePointer<SwsContext> m_scaler;
    MoviePointer<AVFrame> m_frame;
    MoviePointer<AVPacket> m_packet;
    int m_pictureStream = -1;
    int m_soundStream = -1;
    std::int64_t m_soundFrom = 0;  // samples before this time are dropped
    bool m_soundStarted = false;
    bool m_atEnd = false;
    std::int64_t m_nextPicture = 0;
    std::int64_t m_end = 0;
};
