#include "user/wag/JpegLoader.h"

#include <cstdio>  // the library's headers need it first

#include <jpeglib.h>

#include <jerror.h>

#include <array>
#include <csetjmp>

#include "app/Log.h"
#include "text/Text.h"
#include "user/wag/RowWriter.h"

/// The library reports errors by a long jump. Each call of it goes through Try, so that the jump never leaves a frame
/// whose objects have destructors.
class CJpegLoader::Decompressor {
public:
    explicit Decompressor(IImageSource& source) : m_source(source) {
        m_jpeg.err = jpeg_std_error(&m_errors);
        m_errors.output_message = ShowMessage;
        m_errors.error_exit = [](j_common_ptr jpeg) {
            ShowMessage(jpeg);
            std::longjmp(Self(jpeg)->m_recovery, 1);
        };
        m_jpeg.client_data = this;
        m_manager.init_source = StartSource;
        m_manager.fill_input_buffer = FillBuffer;
        m_manager.skip_input_data = SkipBytes;
        m_manager.resync_to_restart = jpeg_resync_to_restart;
        m_manager.term_source = [](j_decompress_ptr) {};
    }
    ~Decompressor() { jpeg_destroy_decompress(&m_jpeg); }
    Decompressor(const Decompressor&) = delete;
    Decompressor& operator=(const Decompressor&) = delete;

    bool ReadHeader() {
        return Try([this] {
            jpeg_create_decompress(&m_jpeg);
            m_jpeg.src = &m_manager;
            jpeg_read_header(&m_jpeg, TRUE);
        });
    }
    /// With `asArgb` rows come as 0xAARRGGBB pixels, opaque.
    bool Start(bool asArgb) {
        return Try([this, asArgb] {
            if (asArgb) {
                m_jpeg.out_color_space = JCS_EXT_BGRA;  // the order of the bytes
            }
            jpeg_start_decompress(&m_jpeg);
        });
    }
    bool ReadRow(std::uint8_t* row) {
        return Try([this, row] {
            JSAMPROW rows[] = {row};
            jpeg_read_scanlines(&m_jpeg, rows, 1);
        });
    }
    bool Finish() {
        return Try([this] { jpeg_finish_decompress(&m_jpeg); });
    }

    const jpeg_decompress_struct& State() const { return m_jpeg; }

private:
    static Decompressor* Self(j_common_ptr jpeg) { return static_cast<Decompressor*>(jpeg->client_data); }
    static Decompressor* Self(j_decompress_ptr jpeg) { return static_cast<Decompressor*>(jpeg->client_data); }

    template <typename Call>
    [[gnu::noinline]] bool Try(Call call) {
        if (setjmp(m_recovery) != 0) {
            return false;
        }
        call();
        return true;
    }

    [[gnu::noinline]] static void ShowMessage(j_common_ptr jpeg) {
        char message[JMSG_LENGTH_MAX];
        jpeg->err->format_message(jpeg, message);
        LogPrint(Here(), LogType::HookOnly, u"libjpeg : %s\n", MbToWide(message));
    }

    static void StartSource(j_decompress_ptr jpeg) {
        if (Self(jpeg)->m_source.Rewind() != ImageResult::Ok) {
            ERREXIT(jpeg, JERR_FILE_READ);
        }
    }

    static boolean FillBuffer(j_decompress_ptr jpeg) {
        Decompressor& self = *Self(jpeg);
        std::size_t got = 0;
        if (self.m_source.Read(self.m_buffer.data(), self.m_buffer.size(), got) != ImageResult::Ok) {
            ERREXIT(jpeg, JERR_FILE_READ);
        }
        if (got == 0) {
            if (!self.m_anythingRead) {
                ERREXIT(jpeg, JERR_INPUT_EMPTY);
            }
            // A cut stream is shown as far as it goes.
            WARNMS(jpeg, JWRN_JPEG_EOF);
            self.m_buffer[0] = 0xFF;
            self.m_buffer[1] = JPEG_EOI;
            got = 2;
        }
        self.m_anythingRead = true;
        self.m_manager.next_input_byte = self.m_buffer.data();
        self.m_manager.bytes_in_buffer = got;
        return TRUE;
    }

    static void SkipBytes(j_decompress_ptr jpeg, long count) {
        jpeg_source_mgr& manager = Self(jpeg)->m_manager;
        while (count > 0 && static_cast<std::size_t>(count) > manager.bytes_in_buffer) {
            count -= static_cast<long>(manager.bytes_in_buffer);
            FillBuffer(jpeg);
        }
        if (count > 0) {
            manager.next_input_byte += count;
            manager.bytes_in_buffer -= static_cast<std::size_t>(count);
        }
    }

    IImageSource& m_source;
    jpeg_decompress_struct m_jpeg{};
    jpeg_error_mgr m_errors{};
    jpeg_source_mgr m_manager{};
    std::jmp_buf m_recovery;
    std::array<JOCTET, 4096> m_buffer;
    bool m_anythingRead = false;
};

ImageResult CJpegLoader::Init(IImageSource* source) {
    if (!source) {
        return LogFail(ImageResult::BadArgument);
    }
    m_source = source;
    return ImageResult::Ok;
}

ImageResult CJpegLoader::ReadHeader() {
    if (!m_source) {
        return LogFail(ImageResult::NotInitialised);
    }
    Decompressor jpeg(*m_source);
    if (!jpeg.ReadHeader()) {
        return LogFail(ImageResult::JpegError);
    }
    m_width = jpeg.State().image_width;
    m_height = jpeg.State().image_height;
    m_colorSpace = static_cast<JpegColorSpace>(jpeg.State().out_color_space);
    m_progressive = jpeg.State().progressive_mode != FALSE;
    return ImageResult::Ok;
}

ImageResult CJpegLoader::DecodeRows(const CancelPoll& cancelled, const RowWriter* direct, const RowHandler& onRow) {
    Decompressor jpeg(*m_source);
    if (!jpeg.ReadHeader()) {
        return LogFail(ImageResult::JpegError);
    }
    if (cancelled && cancelled()) {
        return LogFail(ImageResult::Cancelled);
    }
    const J_COLOR_SPACE colorSpace = jpeg.State().out_color_space;
    if (colorSpace != JCS_GRAYSCALE && colorSpace != JCS_RGB) {
        return LogFail(ImageResult::UnsupportedCodec);
    }
    if (!jpeg.Start(direct != nullptr)) {
        return LogFail(ImageResult::JpegError);
    }
    m_width = jpeg.State().output_width;
    m_height = jpeg.State().output_height;
    std::vector<std::uint8_t> samples(std::size_t{m_width} * static_cast<std::size_t>(jpeg.State().output_components));
    const ImageRow row{
        .kind = colorSpace == JCS_RGB ? RowKind::Rgb : RowKind::Grey, .samples = samples.data(), .count = m_width};
    for (std::uint32_t y = 0; y < m_height; ++y) {
        if (cancelled && cancelled()) {
            return LogFail(ImageResult::Cancelled);
        }
        if (!jpeg.ReadRow(direct ? direct->PlainRow(y) : samples.data())) {
            return LogFail(ImageResult::JpegError);
        }
        if (direct) {
            continue;
        }
        if (const ImageResult result = onRow(row, y); result != ImageResult::Ok) {
            return result;
        }
    }
    return jpeg.Finish() ? ImageResult::Ok : LogFail(ImageResult::JpegError);
}

ImageResult CJpegLoader::Decode(const PixelHandler& onPixel) {
    if (!m_source) {
        return LogFail(ImageResult::NotInitialised);
    }
    if (!onPixel) {
        return LogFail(ImageResult::BadArgument);
    }
    return DecodeRows({}, nullptr, [&](const ImageRow& row, std::uint32_t y) {
        ReadPixels(row, y, m_height, onPixel);
        return ImageResult::Ok;
    });
}

ImageResult CJpegLoader::DecodeToSurface(std::span<const SImageTarget> targets, const CancelPoll& cancelled) {
    if (!m_source) {
        return LogFail(ImageResult::NotInitialised);
    }
    std::vector<RowWriter> writers;
    if (const ImageResult result = RowWriter::Prepare(targets, RowWriter::Codec::Jpeg, writers);
        result != ImageResult::Ok) {
        return result;
    }
    // The usual case, a texture: the library itself writes the pixels, which saves a pass over them.
    const RowWriter* direct = writers.size() == 1 && writers[0].IsPlainArgb() ? &writers[0] : nullptr;
    return DecodeRows(cancelled, direct,
                      [&](const ImageRow& row, std::uint32_t y) { return WriteRow(writers, row, y); });
}
