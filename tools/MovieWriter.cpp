#include "MovieWriter.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

#include <algorithm>
#include <memory>
#include <stdexcept>

namespace {

constexpr int SoundRate = 44100;

int Check(int result) {
    if (result < 0) {
        throw std::runtime_error("can't write a movie");
    }
    return result;
}

struct Deleter {
    void operator()(AVFormatContext* file) const {
        avio_closep(&file->pb);
        avformat_free_context(file);
    }
    void operator()(AVCodecContext* codec) const { avcodec_free_context(&codec); }
    void operator()(AVFrame* frame) const { av_frame_free(&frame); }
    void operator()(AVPacket* packet) const { av_packet_free(&packet); }
    void operator()(SwsContext* scaler) const { sws_freeContext(scaler); }
};
template <typename T>
using Pointer = std::unique_ptr<T, Deleter>;

class MovieFileWriter {
public:
    MovieFileWriter(const std::filesystem::path& path, const MovieSource& source) : m_source(source) {
        AVFormatContext* file = nullptr;
        Check(avformat_alloc_output_context2(&file, nullptr, "matroska", nullptr));
        m_file.reset(file);
        OpenPictures();
        if (source.sampleAt) {
            OpenSound();
        }
        std::filesystem::create_directories(path.parent_path());
        Check(avio_open(&file->pb, path.c_str(), AVIO_FLAG_WRITE));
        Check(avformat_write_header(file, nullptr));
    }

    void Write() {
        const auto pictures = static_cast<std::int64_t>(m_source.seconds * m_source.picturesPerSecond);
        for (std::int64_t number = 0; number < pictures; ++number) {
            WritePicture(number);
            WriteSoundUntil(static_cast<double>(number + 1) / m_source.picturesPerSecond);
        }
        Encode(*m_pictureCodec, nullptr, 0);
        if (m_soundCodec) {
            WriteSoundUntil(m_source.seconds);
            Encode(*m_soundCodec, nullptr, 1);
        }
        Check(av_write_trailer(m_file.get()));
    }

private:
    Pointer<AVCodecContext> MakeCodec(AVCodecID id) {
        const AVCodec* codec = avcodec_find_encoder(id);
        Check(codec ? 0 : -1);
        Pointer<AVCodecContext> context(avcodec_alloc_context3(codec));
        if ((m_file->oformat->flags & AVFMT_GLOBALHEADER) != 0) {
            context->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
        }
        return context;
    }
    void AddStream(AVCodecContext& codec) {
        Check(avcodec_open2(&codec, nullptr, nullptr));
        AVStream* stream = avformat_new_stream(m_file.get(), nullptr);
        stream->time_base = codec.time_base;
        Check(avcodec_parameters_from_context(stream->codecpar, &codec));
    }

    void OpenPictures() {
        m_pictureCodec = MakeCodec(AV_CODEC_ID_MPEG4);
        m_pictureCodec->width = m_source.size.cx;
        m_pictureCodec->height = m_source.size.cy;
        m_pictureCodec->pix_fmt = AV_PIX_FMT_YUV420P;
        m_pictureCodec->time_base = {1, m_source.picturesPerSecond};
        m_pictureCodec->framerate = {m_source.picturesPerSecond, 1};
        m_pictureCodec->flags |= AV_CODEC_FLAG_QSCALE;
        m_pictureCodec->global_quality = FF_QP2LAMBDA * 4;
        AddStream(*m_pictureCodec);
        m_file->streams[0]->avg_frame_rate = m_pictureCodec->framerate;
        m_scaler.reset(sws_getContext(m_source.size.cx, m_source.size.cy, AV_PIX_FMT_BGRA, m_source.size.cx,
                                      m_source.size.cy, AV_PIX_FMT_YUV420P, SWS_BILINEAR, nullptr, nullptr, nullptr));
    }
    void OpenSound() {
        m_soundCodec = MakeCodec(AV_CODEC_ID_FLAC);
        m_soundCodec->sample_fmt = AV_SAMPLE_FMT_S16;
        m_soundCodec->sample_rate = SoundRate;
        m_soundCodec->time_base = {1, SoundRate};
        av_channel_layout_default(&m_soundCodec->ch_layout, 1);
        AddStream(*m_soundCodec);
    }

    void WritePicture(std::int64_t number) {
        const Picture picture = m_source.pictureAt(static_cast<double>(number) / m_source.picturesPerSecond);
        const Pointer<AVFrame> frame(av_frame_alloc());
        frame->format = m_pictureCodec->pix_fmt;
        frame->width = m_source.size.cx;
        frame->height = m_source.size.cy;
        frame->pts = number;
        frame->quality = m_pictureCodec->global_quality;
        Check(av_frame_get_buffer(frame.get(), 0));
        const std::uint8_t* const planes[] = {reinterpret_cast<const std::uint8_t*>(picture.pixels.data())};
        const int pitches[] = {m_source.size.cx * 4};
        Check(sws_scale(m_scaler.get(), planes, pitches, 0, m_source.size.cy, frame->data, frame->linesize));
        Encode(*m_pictureCodec, frame.get(), 0);
    }

    void WriteSoundUntil(double time) {
        if (!m_soundCodec) {
            return;
        }
        const auto end = static_cast<std::int64_t>(time * SoundRate);
        const bool isLast = time >= m_source.seconds;
        while (m_samples < end) {
            const std::int64_t count = std::min<std::int64_t>(m_soundCodec->frame_size, end - m_samples);
            if (count < m_soundCodec->frame_size && !isLast) {
                return;  // only the last piece may be shorter
            }
            const Pointer<AVFrame> frame(av_frame_alloc());
            frame->format = m_soundCodec->sample_fmt;
            frame->sample_rate = SoundRate;
            frame->nb_samples = static_cast<int>(count);
            frame->pts = m_samples;
            av_channel_layout_default(&frame->ch_layout, 1);
            Check(av_frame_get_buffer(frame.get(), 0));
            auto* to = reinterpret_cast<std::int16_t*>(frame->data[0]);
            for (std::int64_t i = 0; i < count; ++i) {
                to[i] = m_source.sampleAt(static_cast<double>(m_samples + i) / SoundRate);
            }
            m_samples += count;
            Encode(*m_soundCodec, frame.get(), 1);
        }
    }

    void Encode(AVCodecContext& codec, const AVFrame* frame, int stream) {
        Check(avcodec_send_frame(&codec, frame));
        const Pointer<AVPacket> packet(av_packet_alloc());
        while (avcodec_receive_packet(&codec, packet.get()) >= 0) {
            packet->stream_index = stream;
            av_packet_rescale_ts(packet.get(), codec.time_base, m_file->streams[stream]->time_base);
            Check(av_interleaved_write_frame(m_file.get(), packet.get()));
        }
    }

    const MovieSource& m_source;
    Pointer<AVFormatContext> m_file;
    Pointer<AVCodecContext> m_pictureCodec;
    Pointer<AVCodecContext> m_soundCodec;
    Pointer<SwsContext> m_scaler;
    std::int64_t m_samples = 0;  // written so far
};

}  // namespace

void WriteMovie(const std::filesystem::path& path, const MovieSource& source) {
    av_log_set_level(AV_LOG_ERROR);
    MovieFileWriter(path, source).Write();
}
