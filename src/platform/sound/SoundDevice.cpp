#include "sound/SoundDevice.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <cmath>
#include <condition_variable>
#include <cstring>
#include <deque>
#include <future>
#include <mutex>
#include <string>
#include <system_error>
#include <thread>
#include <utility>

#include "base/FailWithoutMemory.h"
#include "sound/Resampler.h"
#include "threads/Clock.h"

namespace {

struct Stereo {
    float left, right;
};

}  // namespace

/// A buffer as the mixer sees it. Everything but the format is guarded by the mixer's lock.
struct SoundVoice {
    SoundFormat format;
    std::shared_ptr<std::vector<std::byte>> samples;
    std::shared_ptr<const ResampleKernel> kernel;  // null at the output's own rate

    bool playing = false;
    bool loop = false;
    std::uint64_t cursor = 0;  // frames, as a fixed-point number with 32 fractional bits
    std::int32_t volume = SoundBuffer::FullVolume;
    std::int32_t pan = 0;
    std::optional<Stereo> gains;  // at the end of the last part; none before the first

    std::vector<std::size_t> positions;  // frames
    std::deque<std::size_t> passed;
    std::function<void()> onPassed;
    bool handling = false;  // onPassed runs
    bool asked = false;     // and has looked at what was passed

    std::size_t FrameCount() const { return samples->size() / format.BlockSize(); }
    std::size_t Frame() const { return static_cast<std::size_t>(cursor >> 32); }
};

namespace {

constexpr std::uint64_t OneFrame = std::uint64_t{1} << 32;
constexpr Uint16 OutputFrames = 1024;   ///< Asked for in one go by the sound card.
constexpr std::size_t MixFrames = 512;  ///< Mixed in one go; handlers of a stepped device run in between.

float GainOf(std::int32_t hundredthsOfDecibel) {
    return hundredthsOfDecibel <= SoundBuffer::Silence
               ? 0.0f
               : std::pow(10.0f, static_cast<float>(hundredthsOfDecibel) / 2000.0f);
}

float ToFloat(std::uint8_t sample) {
    return static_cast<float>((sample - 128) * 256);
}
float ToFloat(std::int16_t sample) {
    return sample;
}

template <typename Sample, std::size_t Channels>
struct FrameReader {
    Stereo operator()(const std::byte* at) const {
        std::array<Sample, Channels> frame;
        std::memcpy(frame.data(), at, sizeof(frame));
        return {ToFloat(frame.front()), ToFloat(frame.back())};
    }
};

/// Calls the function with the reader for the voice's kind of frames, so that loops need not ask for each frame.
template <typename Function>
auto WithReader(const SoundFormat& format, Function&& function) {
    if (format.bits == 8) {
        return format.channels == 1 ? function(FrameReader<std::uint8_t, 1>())
                                    : function(FrameReader<std::uint8_t, 2>());
    }
    return format.channels == 1 ? function(FrameReader<std::int16_t, 1>()) : function(FrameReader<std::int16_t, 2>());
}

/// Between two frames; reads from the cursor on only, since what lies behind it may be written anew.
Stereo ReadBetween(const SoundVoice& voice) {
    const auto& weights = voice.kernel->weights[(voice.cursor & (OneFrame - 1)) * ResampleKernel::Phases / OneFrame];
    const std::size_t count = voice.FrameCount();
    const std::size_t block = voice.format.BlockSize();
    const std::size_t taps = voice.loop ? weights.size() : std::min(weights.size(), count - voice.Frame());
    return WithReader(voice.format, [&](auto read) {
        Stereo sum{0, 0};
        for (std::size_t tap = 0; tap < taps; ++tap) {
            const Stereo value = read(voice.samples->data() + (voice.Frame() + tap) % count * block);
            sum.left += value.left * weights[tap];
            sum.right += value.right * weights[tap];
        }
        return sum;
    });
}

/// Notes the positions from the frame `from` up to before `to`, in their order.
void NotePassed(SoundVoice& voice, std::size_t from, std::size_t to) {
    const std::size_t known = voice.passed.size();
    for (std::size_t index = 0; index < voice.positions.size(); ++index) {
        if (voice.positions[index] >= from && voice.positions[index] < to) {
            voice.passed.push_back(index);
        }
    }
    std::stable_sort(voice.passed.begin() + static_cast<std::ptrdiff_t>(known), voice.passed.end(),
                     [&](std::size_t a, std::size_t b) { return voice.positions[a] < voice.positions[b]; });
}

/// Moves the cursor. At the end it begins again at the start, or the voice stops.
void Advance(SoundVoice& voice, std::uint64_t distance) {
    const std::size_t from = voice.Frame();
    const std::size_t count = voice.FrameCount();
    voice.cursor += distance;
    NotePassed(voice, from, std::min(voice.Frame(), count));
    if (voice.Frame() < count) {
        return;
    }
    if (!voice.loop) {
        voice.playing = false;
        voice.cursor = 0;
        return;
    }
    voice.cursor %= static_cast<std::uint64_t>(count) << 32;
    NotePassed(voice, 0, voice.Frame());
}

/// What each side of a voice is multiplied by.
Stereo GainsOf(const SoundVoice& voice) {
    const float volume = GainOf(voice.volume);
    return {volume * GainOf(std::min(0, -voice.pan)), volume * GainOf(std::min(0, voice.pan))};
}

/// Leads a voice to its volume and pan within one part, since a jump crackles.
class GainRamp {
public:
    GainRamp(SoundVoice& voice, std::size_t frames) {
        const Stereo target = GainsOf(voice);
        const auto count = static_cast<float>(frames);
        m_gains = voice.gains.value_or(target);
        m_step = {(target.left - m_gains.left) / count, (target.right - m_gains.right) / count};
        voice.gains = target;
    }

    void AddTo(Stereo& out, const Stereo& value) {
        m_gains.left += m_step.left;
        m_gains.right += m_step.right;
        out.left += value.left * m_gains.left;
        out.right += value.right * m_gains.right;
    }

private:
    Stereo m_gains, m_step;
};

void MixResampled(SoundVoice& voice, std::span<Stereo> out) {
    GainRamp gains(voice, out.size());
    const std::uint64_t step = (std::uint64_t{voice.format.rate} << 32) / SoundDevice::Rate;
    for (std::size_t at = 0; at < out.size() && voice.playing; ++at) {
        gains.AddTo(out[at], ReadBetween(voice));
        Advance(voice, step);
    }
}

void MixVoice(SoundVoice& voice, std::span<Stereo> out) {
    if (voice.kernel) {
        MixResampled(voice, out);
        return;
    }
    GainRamp gains(voice, out.size());
    const std::size_t block = voice.format.BlockSize();
    while (!out.empty() && voice.playing) {
        const std::byte* from = voice.samples->data() + voice.Frame() * block;
        const std::size_t run = std::min(out.size(), voice.FrameCount() - voice.Frame());
        WithReader(voice.format, [&](auto read) {
            for (std::size_t at = 0; at < run; ++at) {
                gains.AddTo(out[at], read(from + at * block));
            }
        });
        Advance(voice, static_cast<std::uint64_t>(run) << 32);
        out = out.subspan(run);
    }
}

std::atomic<float> outputGain = 1;

/// Everything that plays, and the thread that tells owners about passed positions.
class Mixer {
public:
    ~Mixer() { StopFeeding(); }

    std::mutex lock;
    std::vector<std::shared_ptr<SoundVoice>> voices;

    /// Call it before a voice stops: what is heard of it fades away, since a cut clicks.
    void FadeRest(const SoundVoice& voice) {
        if (voice.playing && voice.gains) {
            SoundVoice rest = voice;
            rest.positions.clear();
            MixVoice(rest, m_rests);
        }
    }

    void Mix(std::span<std::int16_t> out) {
        std::array<Stereo, MixFrames> sum;
        for (std::size_t done = 0; done < out.size();) {
            const std::size_t frames = std::min(MixFrames, (out.size() - done) / 2);
            const std::span<Stereo> part = std::span(sum).first(frames);
            MixPart(part);
            const float gain = outputGain;
            for (const Stereo& frame : part) {
                out[done++] = ToSample(frame.left * gain);
                out[done++] = ToSample(frame.right * gain);
            }
        }
    }

    /// False when there is no thread for it.
    bool StartFeeding() {
        m_stopFeeding = false;
        try {
            m_feeder = std::thread([this] { Feed(); });
        } catch (const std::system_error&) {
            return false;
        }
        return true;
    }

    void StopFeeding() {
        if (!m_feeder.joinable()) {
            return;
        }
        {
            const std::lock_guard guard(lock);
            m_stopFeeding = true;
        }
        m_passed.notify_all();
        m_feeder.join();
    }

    /// On the calling thread, until nothing is left to tell.
    void RunHandlers() {
        std::unique_lock guard(lock);
        while (RunNextHandler(guard)) {
        }
    }

    void WaitForHandler(std::unique_lock<std::mutex>& guard, const SoundVoice& voice) {
        if (m_handlerThread != std::this_thread::get_id()) {
            m_handled.wait(guard, [&] { return !voice.handling; });
        }
    }

private:
    static std::int16_t ToSample(float value) {
        return static_cast<std::int16_t>(std::lrint(std::clamp(value, -32768.0f, 32767.0f)));
    }

    void MixPart(std::span<Stereo> out) {
        std::ranges::fill(out, Stereo{0, 0});
        bool anyPassed = false;
        {
            const std::lock_guard guard(lock);
            for (const std::shared_ptr<SoundVoice>& voice : voices) {
                MixVoice(*voice, out);
                anyPassed = anyPassed || !voice->passed.empty();
            }
            std::erase_if(voices, [](const auto& voice) { return !voice->playing && voice->passed.empty(); });
            MixRests(out);
        }
        if (anyPassed) {
            m_passed.notify_one();
        }
    }

    void MixRests(std::span<Stereo> out) {
        const float step = 1 / static_cast<float>(out.size());
        float gain = 1;
        for (std::size_t at = 0; at < out.size(); ++at) {
            gain -= step;
            out[at].left += m_rests[at].left * gain;
            out[at].right += m_rests[at].right * gain;
        }
        m_rests.fill({0, 0});
    }

    void Feed() {
        std::unique_lock guard(lock);
        while (!m_stopFeeding) {
            if (!RunNextHandler(guard)) {
                m_passed.wait(guard);
            }
        }
    }

    bool RunNextHandler(std::unique_lock<std::mutex>& guard) {
        const auto found = std::ranges::find_if(
            voices, [](const auto& voice) { return !voice->passed.empty() && voice->onPassed && !voice->handling; });
        if (found == voices.end()) {
            return false;
        }
        const std::shared_ptr<SoundVoice> voice = *found;
        const std::function<void()> handler = voice->onPassed;
        voice->handling = true;
        voice->asked = false;
        m_handlerThread = std::this_thread::get_id();
        guard.unlock();
        MayFail(FailWithoutMemory([&handler] {  // out of memory, it goes on without what was to be fetched
            handler();
            return S_OK;
        }));
        guard.lock();
        m_handlerThread = {};
        voice->handling = false;
        m_handled.notify_all();
        if (!voice->asked) {
            voice->passed.clear();  // an owner who doesn't ask is not told again and again
        }
        return true;
    }

    std::array<Stereo, MixFrames> m_rests{};  ///< What stopped voices would have played in the next part.
    std::condition_variable m_passed;
    std::condition_variable m_handled;
    std::thread m_feeder;
    std::thread::id m_handlerThread;
    bool m_stopFeeding = false;
};

Mixer& TheMixer() {
    static Mixer mixer;
    return mixer;
}

enum class DeviceState { Closed, Playing, Stepped };

std::atomic<DeviceState> state = DeviceState::Closed;
SDL_AudioDeviceID outputDevice = 0;
std::uint32_t followedTime = 0;  ///< The stepped clock at the last Update.

void SDLCALL FillOutput(void*, Uint8* stream, int bytes) {
    TheMixer().Mix({reinterpret_cast<std::int16_t*>(stream), static_cast<std::size_t>(bytes) / sizeof(std::int16_t)});
}

/// 0 where there is none.
SDL_AudioDeviceID OpenOutput(Uint16 frames) {
    SDL_AudioSpec wanted{};
    wanted.freq = static_cast<int>(SoundDevice::Rate);
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 2;
    wanted.samples = frames;
    wanted.callback = FillOutput;
    return SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
}

std::atomic<bool> isOutputLost = false;

int SDLCALL NoteGoneOutput(void*, SDL_Event* event) {
    if (event->type == SDL_AUDIODEVICEREMOVED && event->adevice.iscapture == 0) {
        isOutputLost = true;
    }
    return 0;
}

/// On newer systems SDL 2 is built upon SDL 3, and calls itself 2.x.50 or higher. When the sound server ends, its
/// driver for PipeWire reports nothing, and the one for PulseAudio, which PipeWire serves as well, only that some
/// output has gone: it may be ours.
void PrepareForSdl3() {
    constexpr Uint8 FirstPatch = 50;
    SDL_version version;
    SDL_GetVersion(&version);
    if (version.patch >= FirstPatch) {
        SDL_SetHint(SDL_HINT_AUDIODRIVER, "pulseaudio,pipewire,alsa,sndio");
        SDL_AddEventWatch(NoteGoneOutput, nullptr);
    }
}

/// A headset was unplugged, or the sound server has begun anew, which SDL notices only when it begins anew itself.
void ReplaceLostOutput() {
    // In ms, before each try. A sound server that is just beginning may leave whoever comes too early without an answer
    // for half a minute, and the game would stand still as long.
    constexpr std::uint32_t Wait = 2000;
    static std::uint32_t waitingSince = 0;
    static const std::string driver = SDL_GetCurrentAudioDriver();
    const bool isLost = isOutputLost || SDL_GetAudioDeviceStatus(outputDevice) == SDL_AUDIO_STOPPED;
    if (!isLost) {
        waitingSince = Clock::Now();
    }
    if (Clock::Now() - waitingSince < Wait) {
        return;
    }
    isOutputLost = false;
    SDL_CloseAudioDevice(outputDevice);
    outputDevice = SDL_AudioInit(driver.c_str()) == 0 ? OpenOutput(OutputFrames) : 0;
    if (outputDevice == 0) {
        isOutputLost = true;
        // Keeps all sounds in time until there is an output again. Closing it takes as long as two of its buffers: so
        // they are short.
        SDL_AudioInit("dummy");
        outputDevice = OpenOutput(OutputFrames / 4);
    }
    SDL_PauseAudioDevice(outputDevice, 0);
    waitingSince = Clock::Now();
}

/// While another program has taken the sound card, PulseAudio's output stands still, and SDL would wait for it without
/// end. It no longer asks for sound by then: the end of the process does the rest.
void CloseOutput() {
    constexpr std::chrono::seconds LongestWait{1};
    const auto close = [device = outputDevice] {
        SDL_CloseAudioDevice(device);
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    };
    try {
        std::packaged_task<void()> task(close);
        const std::future<void> closed = task.get_future();
        std::thread(std::move(task)).detach();
        closed.wait_for(LongestWait);
    } catch (const std::system_error&) {  // there is no thread for it
        close();
    }
}

bool IsKnownFormat(const SoundFormat& format) {
    return (format.channels == 1 || format.channels == 2) && (format.bits == 8 || format.bits == 16) &&
           format.rate != 0;
}

}  // namespace

std::unique_ptr<SoundBuffer> SoundBuffer::Create(const SoundFormat& format, std::size_t bytes) {
    if (!SoundDevice::IsOpen() || !IsKnownFormat(format) || bytes < format.BlockSize() || bytes > MaxSize) {
        return nullptr;
    }
    auto voice = std::make_shared<SoundVoice>();
    voice->format = format;
    voice->samples = std::make_shared<std::vector<std::byte>>(bytes, std::byte(format.bits == 8 ? 128 : 0));
    if (format.rate != SoundDevice::Rate) {
        voice->kernel = MakeResampleKernel(format.rate, SoundDevice::Rate);
    }
    return std::unique_ptr<SoundBuffer>(new SoundBuffer(std::move(voice)));
}

SoundBuffer::~SoundBuffer() {
    Stop();
    SetPositions({}, nullptr);
}

std::unique_ptr<SoundBuffer> SoundBuffer::Duplicate() const {
    auto voice = std::make_shared<SoundVoice>();
    const std::lock_guard guard(TheMixer().lock);
    voice->format = m_voice->format;
    voice->samples = m_voice->samples;
    voice->kernel = m_voice->kernel;
    voice->volume = m_voice->volume;
    voice->pan = m_voice->pan;
    return std::unique_ptr<SoundBuffer>(new SoundBuffer(std::move(voice)));
}

const SoundFormat& SoundBuffer::GetFormat() const {
    return m_voice->format;
}

std::size_t SoundBuffer::GetSize() const {
    return m_voice->samples->size();
}

void SoundBuffer::Write(std::size_t offset, std::span<const std::byte> samples) {
    const std::lock_guard guard(TheMixer().lock);
    std::vector<std::byte>& to = *m_voice->samples;
    while (!samples.empty()) {
        offset %= to.size();
        const std::size_t count = std::min(samples.size(), to.size() - offset);
        std::ranges::copy(samples.first(count), to.begin() + static_cast<std::ptrdiff_t>(offset));
        samples = samples.subspan(count);
        offset += count;
    }
}

void SoundBuffer::Play(bool loop) {
    Mixer& mixer = TheMixer();
    const std::lock_guard guard(mixer.lock);
    if (!m_voice->playing) {
        m_voice->gains.reset();
    }
    m_voice->loop = loop;
    m_voice->playing = true;
    if (std::ranges::find(mixer.voices, m_voice) == mixer.voices.end()) {
        mixer.voices.push_back(m_voice);
    }
}

void SoundBuffer::Stop() {
    const std::lock_guard guard(TheMixer().lock);
    TheMixer().FadeRest(*m_voice);
    m_voice->playing = false;
}

bool SoundBuffer::IsPlaying() const {
    const std::lock_guard guard(TheMixer().lock);
    return m_voice->playing;
}

std::size_t SoundBuffer::GetCursor() const {
    const std::lock_guard guard(TheMixer().lock);
    return m_voice->Frame() * m_voice->format.BlockSize();
}

void SoundBuffer::SetCursor(std::size_t offset) {
    const std::lock_guard guard(TheMixer().lock);
    m_voice->cursor = std::uint64_t{offset / m_voice->format.BlockSize() % m_voice->FrameCount()} << 32;
}

void SoundBuffer::SetVolume(std::int32_t volume) {
    const std::lock_guard guard(TheMixer().lock);
    m_voice->volume = std::clamp(volume, Silence, FullVolume);
}

void SoundBuffer::SetPan(std::int32_t pan) {
    const std::lock_guard guard(TheMixer().lock);
    m_voice->pan = std::clamp(pan, Silence, -Silence);
}

void SoundBuffer::SetPositions(std::vector<std::size_t> offsets, std::function<void()> onPassed) {
    for (std::size_t& offset : offsets) {
        offset /= m_voice->format.BlockSize();
    }
    std::unique_lock guard(TheMixer().lock);
    m_voice->passed.clear();
    m_voice->positions = std::move(offsets);
    m_voice->onPassed = std::move(onPassed);
    TheMixer().WaitForHandler(guard, *m_voice);
}

std::optional<std::size_t> SoundBuffer::TakePassed() {
    const std::lock_guard guard(TheMixer().lock);
    m_voice->asked = true;
    if (m_voice->passed.empty()) {
        return std::nullopt;
    }
    const std::size_t index = m_voice->passed.front();
    m_voice->passed.pop_front();
    return index;
}

void SoundBuffer::ForgetPassed() {
    const std::lock_guard guard(TheMixer().lock);
    m_voice->passed.clear();
}

void SoundDevice::SetOutputGain(float gain) {
    outputGain = gain;
}

unsigned SoundDevice::CountOutputs() {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
        return 0;
    }
    const int count = SDL_GetNumAudioDevices(0);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return static_cast<unsigned>(std::max(count, 0));
}

bool SoundDevice::Open() {
    if (IsOpen()) {
        return true;
    }
    PrepareForSdl3();
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
        return false;
    }
    outputDevice = OpenOutput(OutputFrames);
    if (outputDevice == 0) {
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return false;
    }
    state = DeviceState::Playing;
    if (!TheMixer().StartFeeding()) {  // nobody would fetch what is to be heard next
        Close();
        return false;
    }
    SDL_PauseAudioDevice(outputDevice, 0);
    return true;
}

void SoundDevice::Close() {
    if (state == DeviceState::Playing) {
        CloseOutput();
        TheMixer().StopFeeding();
    }
    state = DeviceState::Closed;
}

bool SoundDevice::IsOpen() {
    return state != DeviceState::Closed;
}

void SoundDevice::OpenStepped() {
    Close();
    state = DeviceState::Stepped;
    followedTime = Clock::Now();
}

std::vector<std::int16_t> SoundDevice::Step(std::size_t frames) {
    std::vector<std::int16_t> mixed(frames * 2);
    for (std::size_t done = 0; done < mixed.size();) {
        const std::size_t part = std::min(MixFrames * 2, mixed.size() - done);
        TheMixer().Mix(std::span(mixed).subspan(done, part));
        TheMixer().RunHandlers();
        done += part;
    }
    return mixed;
}

void SoundDevice::Update() {
    if (state == DeviceState::Playing) {
        return ReplaceLostOutput();
    }
    if (state != DeviceState::Stepped) {
        return;
    }
    const std::uint32_t now = Clock::Now();
    const std::uint32_t elapsed = now - followedTime;
    followedTime = now;
    Step(std::size_t{elapsed} * Rate / 1000);
}
