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

/// 16 bits each, left and right in turn, behind a silence.
struct MovieSamples {
    std::size_t silence = 0;  ///< In samples.
    std::vector<std::int16_t> samples;
};

class MovieReader {
public:
    static constexpr std::uint32_t SoundRate = 44100;

    HRESULT Open(const Path& path, bool withSound);
    SIZE GetFrameSize() const { return m_size; }
    bool HasSound() const { return m_soundCodec != nullptr; }
    /// When the pictures and sounds read so far are over.
    std::int64_t GetEnd() const { return m_end; }

    /// Reads on and appends what it finds. False at the end of the file. Of pictures that were due long before `now`,
    /// only key frames are decoded, to catch up.
    bool Read(std::deque<MoviePicture>& pictures, MovieSamples& sound, std::int64_t now = 0);
    /// Sound goes on exactly there; pictures may come from a little before.
    HRESULT Seek(std::int64_t time);

    /// Writes the picture as 0xAARRGGBB pixels, in the size of the first one: a movie may change it on the way.
    bool Convert(const AVFrame& frame, std::byte* to, std::int32_t pitch);

private:
    struct SoundKind {
        int channels = 0, format = 0, rate = 0;
        bool operator==(const SoundKind&) const = default;
    };

    MoviePointer<AVCodecContext> OpenStream(int type, int& stream);
    bool OpenSound();
    /// For sound as the frame holds it, which may change on the way.
    bool PrepareResampler();
    void TakePicture(std::deque<MoviePicture>& pictures);
    void TakeSamples(MovieSamples& sound);
    std::int64_t GetStart() const;
    std::int64_t TimeOf(std::int64_t timestamp, int stream) const;
    bool IsWorthDecoding(const AVPacket& picture, std::int64_t now);

    MoviePointer<AVFormatContext> m_file;
    MoviePointer<AVCodecContext> m_pictureCodec;
    MoviePointer<AVCodecContext> m_soundCodec;
    MoviePointer<SwrContext> m_resampler;
    MoviePointer<SwsContext> m_scaler;
    MoviePointer<AVFrame> m_frame;
    MoviePointer<AVPacket> m_packet;
    SIZE m_size;
    SoundKind m_soundKind;  // that the resampler was made for
    int m_pictureStream = -1;
    int m_soundStream = -1;
    std::int64_t m_soundFrom = 0;  // samples before this time are dropped
    bool m_soundStarted = false;
    bool m_atEnd = false;
    bool m_skips = false;  // up to the next key frame
    std::int64_t m_nextPicture = 0;
    std::int64_t m_end = 0;
};
