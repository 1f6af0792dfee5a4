// Fuzzing of everything that reads bytes from outside. A reader plugs in with one function in a file of its own here:
//
//     static const FuzzReader archive("archive", [](const MemoryFile& input) { ...open input.GetPath()... },
//                                     [] { return FuzzSeeds{MakeArchive(...)}; });
//
// Build and run (needs the packages clang-16 and libclang-rt-16-dev of Debian 12):
//
//     cmake --preset fuzz && cmake --build --preset fuzz --target kestrova_fuzz
//     build/fuzz/bin/kestrova_fuzz seeds=build/seeds
//     build/fuzz/bin/kestrova_fuzz reader=archive -max_total_time=60 build/seeds/archive
//
// The reader "story" runs scripts in the whole program, on the sample game of the same build (target sample_game):
// KESTROVA_STORE=build/fuzz/game/store.ini.
//
// Builds of this preset accept wrong checksums, our own and those of PNG pictures; the readers of sounds set those of
// their input right.
//
// What it finds becomes a row in the table of damaged variants of the reader's test.
#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "files/File.h"

/// The input as a file.
class MemoryFile {
public:
    explicit MemoryFile(std::span<const std::byte> bytes);
    ~MemoryFile();
    MemoryFile(const MemoryFile&) = delete;
    MemoryFile& operator=(const MemoryFile&) = delete;

    Path GetPath() const;
    /// Opened anew, at its start.
    File Open() const;
    std::span<const std::byte> Bytes() const { return m_bytes; }

private:
    int m_descriptor;
    std::span<const std::byte> m_bytes;
};

/// Undamaged files, from which the fuzzer makes others.
using FuzzSeeds = std::vector<std::vector<std::byte>>;

class FuzzReader {
public:
    using Function = void (*)(const MemoryFile& input);
    using Seeds = FuzzSeeds (*)();
    FuzzReader(const char* name, Function function, Seeds seeds);
};
