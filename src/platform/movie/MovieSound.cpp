#include "movie/MovieSound.h"

#include <algorithm>

namespace {

constexpr SoundFormat Format{};
constexpr std::size_t BytesInSecond = std::size_t{4} * SoundDevice::Rate;
constexpr std::int64_t Second = 1000000;
constexpr std::size_t Parts = 4;  // of the buffer; each is filled again once it has been played
constexpr std::size_t LongestSilence = 5 * BytesInSecond;  // that waits
constexpr std::size_t PartSize = BytesInSecond * MovieSound::BufferTime / Second / Parts;

constexpr std::int64_t TimeOf(std::size_t bytes) {
    return static_cast<std::int64_t>(bytes) * Second / static_cast<std::int64_t>(BytesInSecond);
}

}  // namespace

std::unique_ptr<MovieSound> MovieSound::Create() {
    std::unique_ptr<SoundBuffer> buffer = SoundBuffer::Create(Format, Parts * PartSize);
    return buffer ? std::unique_ptr<MovieSound>(new MovieSound(std::move(buffer))) : nullptr;
}

MovieSound::~MovieSound() {
    m_buffer->Stop();
    m_buffer->SetPositions({}, {});  // from here on nobody asks for more
}

void MovieSound::Push(std::size_t silence, const std::vector<std::int16_t>& samples) {
    std::span<const std::byte> bytes = std::as_bytes(std::span(samples));
    const std::lock_guard lock(m_lock);
    silence *= sizeof(std::int16_t);
    const std::size_t passed = std::min(m_missing, silence);  // has been played already, in place of missing samples
    m_missing -= passed;
    m_waiting.insert(m_waiting.end(), std::min(silence - passed, LongestSilence), std::byte{0});
    const std::size_t late = std::min(m_missing, bytes.size());
    m_missing -= late;
    bytes = bytes.subspan(late);
    m_waiting.insert(m_waiting.end(), bytes.begin(), bytes.end());
}

std::int64_t MovieSound::GetWaiting() const {
    const std::lock_guard lock(m_lock);
    return TimeOf(m_waiting.size());
}

void MovieSound::Run() {
    if (!m_started) {
        m_started = true;
        for (std::size_t part = 0; part < Parts; ++part) {
            FillPart(part);
        }
        std::vector<std::size_t> lastFrames;
        for (std::size_t part = 1; part <= Parts; ++part) {
            lastFrames.push_back(part * PartSize - Format.BlockSize());
        }
        m_buffer->SetPositions(std::move(lastFrames), [this] { Refill(); });
    }
    m_buffer->Play(true);
}

void MovieSound::Stop() {
    m_buffer->Stop();
}

void MovieSound::Refill() {
    while (const std::optional<std::size_t> part = m_buffer->TakePassed()) {
        FillPart(*part);
        const std::lock_guard lock(m_lock);
        ++m_partsPlayed;
    }
}

void MovieSound::FillPart(std::size_t part) {
    std::vector<std::byte> samples(PartSize);
    {
        const std::lock_guard lock(m_lock);
        const auto count = static_cast<std::ptrdiff_t>(std::min(PartSize, m_waiting.size()));
        std::copy_n(m_waiting.begin(), count, samples.begin());
        m_waiting.erase(m_waiting.begin(), m_waiting.begin() + count);
        m_missing += PartSize - static_cast<std::size_t>(count);
    }
    m_buffer->Write(part * PartSize, samples);
}

std::int64_t MovieSound::GetPlayed() const {
    const std::lock_guard lock(m_lock);
    const std::size_t cursor = m_buffer->GetCursor();
    // The cursor may have left parts that Refill hasn't counted yet.
    const std::size_t ahead = (cursor / PartSize + Parts - m_partsPlayed % Parts) % Parts;
    return TimeOf((m_partsPlayed + ahead) * PartSize + cursor % PartSize);
}
