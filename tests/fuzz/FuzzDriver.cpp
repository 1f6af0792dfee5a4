// What the fuzzer calls. Our argument chooses a reader, which then gets one input after the other.
#include <sys/mman.h>
#include <unistd.h>

#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <string>

#include "DataFileWriter.h"
#include "FuzzReader.h"
#include "dialogs/MessageBox.h"
#include "text/Text.h"

namespace {

struct Reader {
    FuzzReader::Function function;
    FuzzReader::Seeds seeds;
};
using Readers = std::map<std::string, Reader>;

Readers& TheReaders() {
    static Readers readers;
    return readers;
}

FuzzReader::Function chosen = nullptr;

/// The fuzzer starts processes of its own, with its own arguments only.
constexpr const char* ReaderVariable = "KESTROVA_FUZZ_READER";

void WriteSeeds(const std::filesystem::path& folder) {
    for (const auto& [name, reader] : TheReaders()) {
        int number = 0;
        for (const std::vector<std::byte>& seed : reader.seeds()) {
            WriteDataFile(folder / name / std::to_string(++number), seed);
        }
    }
}

[[noreturn]] void ExplainArguments() {
    std::fputs("The first argument is seeds=FOLDER or one of:", stderr);
    for (const auto& [name, reader] : TheReaders()) {
        std::fprintf(stderr, " reader=%s", name.c_str());
    }
    std::fputs("\n", stderr);
    std::exit(2);
}

}  // namespace

FuzzReader::FuzzReader(const char* name, Function function, Seeds seeds) {
    TheReaders()[name] = {function, seeds};
}

MemoryFile::MemoryFile(std::span<const std::byte> bytes) : m_descriptor(memfd_create("input", 0)), m_bytes(bytes) {
    if (write(m_descriptor, bytes.data(), bytes.size()) != static_cast<ssize_t>(bytes.size())) {
        std::abort();
    }
}

MemoryFile::~MemoryFile() {
    close(m_descriptor);
}

Path MemoryFile::GetPath() const {
    return FromUtf8("/proc/self/fd/" + std::to_string(m_descriptor));
}

File MemoryFile::Open() const {
    File file;
    file.Open(GetPath(), FileMode::Read);
    return file;
}

/// Takes our argument out; the rest is the fuzzer's.
extern "C" int LLVMFuzzerInitialize(int* argc, char*** argv) {
    constexpr std::string_view ReaderArgument = "reader=", SeedsArgument = "seeds=";
    const std::string_view argument = *argc > 1 ? (*argv)[1] : "";
    if (argument.starts_with(SeedsArgument)) {
        WriteSeeds(argument.substr(SeedsArgument.size()));
        std::exit(0);
    }
    if (argument.starts_with(ReaderArgument)) {
        setenv(ReaderVariable, argument.substr(ReaderArgument.size()).data(), 1);
        (*argv)[1] = (*argv)[0];
        ++*argv;
        --*argc;
    }
    const char* const name = std::getenv(ReaderVariable);
    const auto found = name ? TheReaders().find(name) : TheReaders().end();
    if (found == TheReaders().end()) {
        ExplainArguments();
    }
    chosen = found->second.function;
    ScriptMessageBoxAnswers({});
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    chosen(MemoryFile(std::as_bytes(std::span(data, size))));
    return 0;
}
