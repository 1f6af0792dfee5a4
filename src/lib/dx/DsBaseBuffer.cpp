#include "dx/DsBaseBuffer.h"

#include <algorithm>

#include "app/Log.h"

namespace {

constexpr std::uint64_t StreamSeconds = 2;
constexpr std::uint64_t MinBufferSize = 4;

}  // namespace

CDsBaseBuffer::~CDsBaseBuffer() {
    Release();
}

void CDsBaseBuffer::Release() {
    if (m_buffer) {
        m_buffer->Stop();
        m_buffer->SetPositions({}, nullptr);  // OnPassed, which uses the buffer, runs no more
        m_buffer.reset();
    }
    m_ended = false;
    m_loop = false;
    m_volume = SoundBuffer::FullVolume;
    m_pan = 0;
}

HRESULT CDsBaseBuffer::Create(const SoundFormat& format, bool isStatic, std::uint32_t total) {
    Release();
    if (total == 0) {
        return LogFail(E_INVALIDARG);
    }
    if (!SoundDevice::IsOpen()) {
        return LogFail(E_PENDING);
    }
    const std::uint64_t seconds = StreamSeconds * format.rate;
    const std::uint64_t size = std::max(MinBufferSize, (isStatic ? total : seconds) * format.BlockSize());
    if (size > SoundBuffer::MaxSize) {
        return LogFail(E_OUTOFMEMORY);
    }
    m_buffer = SoundBuffer::Create(format, static_cast<std::size_t>(size));
    if (!m_buffer) {
        return LogFail(E_FAIL);
    }
    m_total = total;
    m_isStream = !isStatic;
    if (m_isStream) {
        DivideIntoSegments();
        return S_OK;
    }
    const HRESULT hr = FillWhole();
    if (Failed(hr)) {
        Release();
    }
    return hr;
}

HRESULT CDsBaseBuffer::FillWhole() {
    std::vector<std::byte> samples(m_buffer->GetSize());
    TRY(LogHr(FillBuffer(samples, false)));
    m_buffer->Write(0, samples);
    return S_OK;
}

/// The segments are filled by the first Play, which knows whether the data begin again at their end.
void CDsBaseBuffer::DivideIntoSegments() {
    const std::size_t block = m_buffer->GetFormat().BlockSize();
    const auto boundary = [&](std::size_t index) { return m_buffer->GetSize() / block * index / SegmentCount * block; };
    for (std::size_t index = 0; index < SegmentCount; ++index) {
        m_segments[index] = {boundary(index), boundary(index + 1) - boundary(index), 0};
    }
    m_ended = true;
}

HRESULT CDsBaseBuffer::FillSegments(std::uint32_t sample) {
    m_buffer->ForgetPassed();
    m_lastSegment.reset();
    m_ended = false;
    TRY(LogHr(SeekSample(sample)));
    for (std::size_t index = 0; index < SegmentCount; ++index) {
        TRY(FillSegment(index));
    }
    m_buffer->SetCursor(0);
    return S_OK;
}

HRESULT CDsBaseBuffer::FillSegment(std::size_t index) {
    Segment& segment = m_segments[index];
    segment.source = TellSample();
    std::vector<std::byte> samples(segment.length);
    const HRESULT hr = FillBuffer(samples, m_loop);
    TRY(LogHr(hr));
    if (hr == S_FALSE && m_loop && !m_lastSegment) {
        m_lastSegment = index;
    }
    m_buffer->Write(segment.offset, samples);
    return S_OK;
}

void CDsBaseBuffer::FillSilence(std::span<std::byte> to) const {
    std::ranges::fill(to, std::byte(m_buffer && m_buffer->GetFormat().bits == 8 ? 128 : 0));
}

HRESULT CDsBaseBuffer::Play(bool loop) {
    if (!m_buffer) {
        return E_PENDING;
    }
    TRY(m_isStream ? PrepareStream(loop) : S_OK);
    m_buffer->SetVolume(m_volume);
    m_buffer->SetPan(m_pan);
    m_buffer->Play(m_isStream || loop);  // of a stream, the data decide the end
    return S_OK;
}

HRESULT CDsBaseBuffer::PrepareStream(bool loop) {
    if (loop == m_loop && IsPlaying()) {
        return S_OK;
    }
    m_buffer->Stop();
    OnPassed();  // what was passed just before it stopped
    const bool atEnd = m_ended || (!m_loop && BytesLeft() <= 0);
    if (atEnd || loop != m_loop) {  // what is decoded already may follow the other rule for the end of the data
        m_loop = loop;
        TRY(Restart(atEnd ? 0 : GetPosition()));
    }
    WatchPositions();
    return S_OK;
}

void CDsBaseBuffer::Stop() {
    if (m_buffer) {
        m_buffer->Stop();
    }
}

bool CDsBaseBuffer::IsPlaying() const {
    return m_buffer && m_buffer->IsPlaying();
}

HRESULT CDsBaseBuffer::Restart(std::uint32_t sample) {
    if (!m_buffer) {
        return S_OK;
    }
    sample = std::min(sample, m_total);
    m_buffer->Stop();
    if (!m_isStream) {
        m_buffer->SetCursor(std::size_t{sample} * m_buffer->GetFormat().BlockSize());
        return S_OK;
    }
    const std::lock_guard guard(m_lock);
    return FillSegments(sample);
}

const CDsBaseBuffer::Segment& CDsBaseBuffer::SegmentAt(std::size_t cursor) const {
    const auto next = std::ranges::upper_bound(m_segments, cursor, {}, &Segment::offset);
    return *std::prev(next);
}

std::uint32_t CDsBaseBuffer::GetPosition() const {
    if (!m_buffer) {
        return 0;
    }
    if (!m_isStream) {
        return static_cast<std::uint32_t>(m_buffer->GetCursor() / m_buffer->GetFormat().BlockSize());
    }
    const std::lock_guard guard(m_lock);
    return SegmentAt(m_buffer->GetCursor()).source;
}

/// From the cursor to the end of the data.
std::int64_t CDsBaseBuffer::BytesLeft() const {
    const std::size_t cursor = m_buffer->GetCursor();
    const Segment& segment = SegmentAt(cursor);
    const std::int64_t fromSegment = (std::int64_t{m_total} - segment.source) * m_buffer->GetFormat().BlockSize();
    return fromSegment - static_cast<std::int64_t>(cursor - segment.offset);
}

void CDsBaseBuffer::WatchPositions() {
    std::vector<std::size_t> positions;
    for (const Segment& segment : m_segments) {
        positions.push_back(segment.offset + segment.length - 1);
    }
    if (!m_loop) {
        const auto lastByte = static_cast<std::uint64_t>(BytesLeft() - 1);
        m_roundsLeft = lastByte / m_buffer->GetSize();
        positions.push_back(static_cast<std::size_t>((m_buffer->GetCursor() + lastByte) % m_buffer->GetSize()));
    }
    m_buffer->SetPositions(std::move(positions), [this] { OnPassed(); });
}

void CDsBaseBuffer::OnPassed() {
    const std::lock_guard guard(m_lock);
    while (const std::optional<std::size_t> passed = m_buffer->TakePassed()) {
        if (*passed == EndOfData) {
            if (m_roundsLeft == 0) {
                EndPlay();
            } else {
                --m_roundsLeft;
            }
        } else if (passed == m_lastSegment) {
            EndPlay();
        } else if (Failed(FillSegment(*passed))) {
            EndPlay();
        }
    }
}

void CDsBaseBuffer::EndPlay() {
    m_buffer->Stop();
    m_buffer->ForgetPassed();
    m_ended = true;
}

void CDsBaseBuffer::SetVolume(std::int32_t volume) {
    m_volume = volume;
    if (m_buffer) {
        m_buffer->SetVolume(volume);
    }
}

void CDsBaseBuffer::SetPan(std::int32_t pan) {
    m_pan = pan;
    if (m_buffer) {
        m_buffer->SetPan(pan);
    }
}
