// Plain tones and noises, from which all sounds of the sample are made.
#pragma once

#include <array>
#include <vector>

#include "SoundWriter.h"

/// Notes count half tones from the A of 440 Hz.
double Pitch(int note);

/// A stretch of sound that notes are played into. What rings beyond the end is cut off. Times are in seconds,
/// pitches in Hz, and pan is -1 to 1.
class Tape {
public:
    explicit Tape(double seconds);

    /// Fades away over its length.
    void Play(double start, double length, double pitch, double level, double pan = 0) {
        Slide(start, length, pitch, pitch, level, pan);
    }
    /// The same from one pitch to the other.
    void Slide(double start, double length, double fromPitch, double toPitch, double level, double pan = 0);
    /// A hiss that fades away, as bright at its start and at its end: 0 is dull, 1 is white.
    void Hiss(double start, double length, double fromBrightness, double toBrightness, double level);
    /// A wave that rolls in and out again, over the whole tape. A brighter one hisses more. It begins after a share of
    /// the tape, and what is over its end comes at the tape's start.
    void Roll(double level, double brightness = 0.1, double start = 0);
    /// One syllable, gliding from one pitch to the other. The vowel's two formants (Hz) give it its colour.
    void Sing(double start, double length, double fromPitch, double toPitch, std::array<double, 2> vowel, double level);

    SoundSamples Take() const;

private:
    static std::size_t Frames(double seconds);
    void Add(std::size_t frame, double value, double pan);

    std::vector<double> m_left, m_right;
};
