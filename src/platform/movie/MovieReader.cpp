#include "movie/MovieReader.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/imgutils.h>
#include <libavutil/opt.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

#include <algorithm>

#include "files/NativePath.h"

void MovieDeleter::operator()(AVFormatContext* context) const {
    avformat_close_input(&context);
}
void MovieDeleter::operator()(AVCodecContext* context) const {
    avcodec_free_context(&context);
}
void MovieDeleter::operator()(AVFrame* frame) const {
    av_frame_free(&frame);
}
void MovieDeleter::operator()(AVPacket* packet) const {
    av_packet_free(&packet);
}
void MovieDeleter::operator()(SwrContext* context) const {
    swr_free(&context);
}
void MovieDeleter::operator()(SwsContext* context) const {
    sws_freeContext(context);
}

namespace {

constexpr std::int64_t Second = 1000000;
constexpr std::int64_t UsualPictureTime = Second / 30;
constexpr int MaxEdge = 4096;
constexpr int MinSoundRate = 1000;
constexpr std::int64_t LongestDelay = 2 * Second;         ///< Of pictures that are still decoded.
constexpr std::int64_t LongestTime = 24 * 3600 * Second;  ///< Files can claim any.

constexpr std::int64_t SamplesIn(std::int64_t time) {
    return time * MovieReader::SoundRate / Second;
}

}  // namespace

HRESULT MovieReader::Open(const Path& path, bool withSound) {
    if (!FileExists(path)) {
        return E_FILE_NOT_FOUND;
    }
    av_log_set_level(AV_LOG_QUIET);
    // A movie can name other files and addresses to read on from. Ours never do.
    AVDictionary* options = nullptr;
    av_dict_set(&options, "protocol_whitelist", "file", 0);
    AVFormatContext* file = nullptr;
    const int opened = avformat_open_input(&file, ("file:" + NativePath(path)).c_str(), nullptr, &options);
    av_dict_free(&options);
    m_file.reset(file);
    if (opened < 0 || avformat_find_stream_info(file, nullptr) < 0) {
        return E_FILE_CORRUPT;
    }
    m_pictureCodec = OpenStream(AVMEDIA_TYPE_VIDEO, m_pictureStream);
    if (!m_pictureCodec || m_pictureCodec->width <= 0 || m_pictureCodec->height <= 0 ||
        std::max(m_pictureCodec->width, m_pictureCodec->height) > MaxEdge) {
        return E_FILE_CORRUPT;
    }
    m_size = {m_pictureCodec->width, m_pictureCodec->height};
    if (withSound && !OpenSound()) {
        m_soundCodec.reset();
        m_soundStream = -1;
    }
    m_frame.reset(av_frame_alloc());
    m_packet.reset(av_packet_alloc());
    return m_frame && m_packet ? S_OK : E_OUTOFMEMORY;
}

MoviePointer<AVCodecContext> MovieReader::OpenStream(int type, int& stream) {
    const AVCodec* codec = nullptr;
    stream = av_find_best_stream(m_file.get(), static_cast<AVMediaType>(type), -1, -1, &codec, 0);
    if (stream < 0 || !codec) {
        return nullptr;
    }
    MoviePointer<AVCodecContext> context(avcodec_alloc_context3(codec));
    if (!context || avcodec_parameters_to_context(context.get(), m_file->streams[stream]->codecpar) < 0) {
        return nullptr;
    }
    context->thread_count = 0;  // as many as there are cores
    return avcodec_open2(context.get(), codec, nullptr) < 0 ? nullptr : std::move(context);
}

bool MovieReader::OpenSound() {
    m_soundCodec = OpenStream(AVMEDIA_TYPE_AUDIO, m_soundStream);
    return m_soundCodec && m_soundCodec->sample_rate > 0;
}

bool MovieReader::PrepareResampler() {
    const SoundKind kind{m_frame->ch_layout.nb_channels, m_frame->format, m_frame->sample_rate};
    if (kind == m_soundKind) {
        return m_resampler != nullptr;
    }
    m_soundKind = kind;
    m_resampler.reset();
    if (kind.rate < MinSoundRate) {
        return false;
    }
    AVChannelLayout stereo;
    av_channel_layout_default(&stereo, 2);
    SwrContext* resampler = nullptr;
    const int made = swr_alloc_set_opts2(&resampler, &stereo, AV_SAMPLE_FMT_S16, SoundRate, &m_frame->ch_layout,
                                         static_cast<AVSampleFormat>(kind.format), kind.rate, 0, nullptr);
    m_resampler.reset(resampler);
    if (made < 0 || swr_init(resampler) < 0) {
        m_resampler.reset();
    }
    return m_resampler != nullptr;
}

std::int64_t MovieReader::GetStart() const {
    return m_file->start_time == AV_NOPTS_VALUE ? 0 : std::clamp(m_file->start_time, -LongestTime, LongestTime);
}

std::int64_t MovieReader::TimeOf(std::int64_t timestamp, int stream) const {
    const std::int64_t time = av_rescale_q(timestamp, m_file->streams[stream]->time_base, {1, Second});
    return std::clamp(time, -LongestTime, LongestTime) - GetStart();
}

bool MovieReader::IsWorthDecoding(const AVPacket& picture, std::int64_t now) {
    const std::int64_t time = picture.pts == AV_NOPTS_VALUE ? now : TimeOf(picture.pts, m_pictureStream);
    const bool isWhole = (picture.flags & AV_PKT_FLAG_KEY) != 0;
    m_skips = time + LongestDelay < now || (m_skips && !isWhole);
    m_end = std::max(m_end, time);
    return isWhole || !m_skips;
}

bool MovieReader::Read(std::deque<MoviePicture>& pictures, MovieSamples& sound, std::int64_t now) {
    if (m_atEnd) {
        return false;
    }
    m_atEnd = av_read_frame(m_file.get(), m_packet.get()) < 0;
    if (m_atEnd) {
        // The codecs still hold some back.
        for (AVCodecContext* codec : {m_pictureCodec.get(), m_soundCodec.get()}) {
            if (codec) {
                avcodec_send_packet(codec, nullptr);
            }
        }
    } else {
        if (m_packet->stream_index == m_pictureStream) {
            if (IsWorthDecoding(*m_packet, now)) {
                avcodec_send_packet(m_pictureCodec.get(), m_packet.get());
            }
        } else if (m_packet->stream_index == m_soundStream) {
            avcodec_send_packet(m_soundCodec.get(), m_packet.get());
        }
        av_packet_unref(m_packet.get());
    }
    while (avcodec_receive_frame(m_pictureCodec.get(), m_frame.get()) >= 0) {
        TakePicture(pictures);
    }
    while (m_soundCodec && avcodec_receive_frame(m_soundCodec.get(), m_frame.get()) >= 0) {
        TakeSamples(sound);
    }
    return true;
}

void MovieReader::TakePicture(std::deque<MoviePicture>& pictures) {
    const std::int64_t timestamp = m_frame->best_effort_timestamp;
    const std::int64_t time = timestamp == AV_NOPTS_VALUE ? m_nextPicture : TimeOf(timestamp, m_pictureStream);
    const AVRational rate = m_file->streams[m_pictureStream]->avg_frame_rate;
    m_nextPicture = time + (rate.num > 0 ? av_rescale(Second, rate.den, rate.num) : UsualPictureTime);
    m_end = std::max(m_end, m_nextPicture);
    pictures.push_back({time, MoviePointer<AVFrame>(av_frame_clone(m_frame.get()))});
}

void MovieReader::TakeSamples(MovieSamples& sound) {
    if (!PrepareResampler()) {
        return;
    }
    const std::int64_t timestamp = m_frame->best_effort_timestamp;
    const std::int64_t time = timestamp == AV_NOPTS_VALUE ? m_soundFrom : TimeOf(timestamp, m_soundStream);
    m_end = std::max(m_end, time + Second * m_frame->nb_samples / m_soundKind.rate);
    std::vector<std::int16_t> converted;
    const int room = swr_get_out_samples(m_resampler.get(), m_frame->nb_samples);
    converted.resize(static_cast<std::size_t>(std::max(room, 0)) * 2);
    auto* to = reinterpret_cast<std::uint8_t*>(converted.data());
    const int count = swr_convert(m_resampler.get(), &to, room,
                                  const_cast<const std::uint8_t**>(m_frame->extended_data), m_frame->nb_samples);
    converted.resize(static_cast<std::size_t>(std::max(count, 0)) * 2);
    if (!m_soundStarted && !converted.empty()) {
        // Sound that begins later than asked for gets a silence in front; what begins too early is cut off there.
        const std::int64_t late = SamplesIn(time - m_soundFrom);
        if (late >= 0) {
            sound.silence += static_cast<std::size_t>(late) * 2;
        } else {
            const std::size_t early = std::min(static_cast<std::size_t>(-late) * 2, converted.size());
            converted.erase(converted.begin(), converted.begin() + static_cast<std::ptrdiff_t>(early));
        }
    }
    m_soundStarted = m_soundStarted || !converted.empty();
    sound.samples.insert(sound.samples.end(), converted.begin(), converted.end());
}

HRESULT MovieReader::Seek(std::int64_t time) {
    if (av_seek_frame(m_file.get(), -1, GetStart() + time, AVSEEK_FLAG_BACKWARD) < 0) {
        return E_FAIL;
    }
    avcodec_flush_buffers(m_pictureCodec.get());
    if (m_soundCodec) {
        avcodec_flush_buffers(m_soundCodec.get());
    }
    m_soundFrom = time;
    m_soundStarted = false;
    m_atEnd = m_skips = false;
    return S_OK;
}

bool MovieReader::Convert(const AVFrame& frame, std::byte* to, std::int32_t pitch) {
    m_scaler.reset(sws_getCachedContext(m_scaler.release(), frame.width, frame.height,
                                        static_cast<AVPixelFormat>(frame.format), m_size.cx, m_size.cy, AV_PIX_FMT_BGRA,
                                        SWS_BILINEAR, nullptr, nullptr, nullptr));
    if (!m_scaler) {
        return false;
    }
    // How YUV becomes RGB differs between films, and each says which way is its own.
    constexpr int Unchanged = 1 << 16;
    sws_setColorspaceDetails(m_scaler.get(), sws_getCoefficients(frame.colorspace),
                             frame.color_range == AVCOL_RANGE_JPEG, sws_getCoefficients(SWS_CS_DEFAULT), 1, 0,
                             Unchanged, Unchanged);
    std::uint8_t* const planes[] = {reinterpret_cast<std::uint8_t*>(to)};
    const int pitches[] = {pitch};
    return sws_scale(m_scaler.get(), frame.data, frame.linesize, 0, frame.height, planes, pitches) > 0;
}
