// Writes the game's sounds: Ogg Vorbis streams, and the files and packs that carry them.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

/// Samples of 16 bits, left and right in turn when there are two channels.
struct SoundSamples {
    std::uint32_t channels = 2;
    std::uint32_t rate = 44100;
    std::vector<std::int16_t> samples{};

    std::uint32_t FrameCount() const { return static_cast<std::uint32_t>(samples.size() / channels); }
};

/// Throws std::runtime_error for what the encoder refuses. Quality is -0.1 to 1.
std::vector<std::byte> EncodeVorbis(const SoundSamples& sound, float quality = 0.8f);

/// Corrects the checksums of an Ogg stream that was changed.
void SealOggPages(std::span<std::byte> stream);

/// In sample frames. An end of 0 means the end of the sound; without either the sound has no loop points.
struct LoopPoints {
    std::uint32_t start = 0;
    std::uint32_t end = 0;
};

/// Wraps an Ogg Vorbis stream as the game reads it. `total` is its length in sample frames.
std::vector<std::byte> MakePelariStream(std::span<const std::byte> ogg, std::uint32_t total, LoopPoints loop = {});
/// Encodes and wraps.
std::vector<std::byte> MakePelariStream(const SoundSamples& sound, LoopPoints loop = {});
/// Entries are whole streams, as above.
std::vector<std::byte> MakePelariPack(std::span<const std::vector<std::byte>> entries);
