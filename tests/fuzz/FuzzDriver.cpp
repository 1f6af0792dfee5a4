#include <sys/mman.h>
#include <unistd.h>

#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <string>

#include "FuzzReader.h"
#include "text/Text.h"

namespace {

using Readers = std::map<std::string, FuzzReader::Function>;

Readers& TheReaders() {
    static Readers readers;
    return readers;
}

FuzzReader::Function chosen = nullptr;

}  // namespace

FuzzReader::FuzzReader(const char* name, Function function) {
    TheReaders()[name] = function;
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

/// Takes "reader=..." out of the arguments; the rest is the fuzzer's.
extern "C" int LLVMFuzzerInitialize(int* argc, char*** argv) {
    const std::string argument = *argc > 1 ? (*argv)[1] : "";
    const auto found = argument.starts_with("reader=") ? TheReaders().find(argument.substr(7)) : TheReaders().end();
    if (found == TheReaders().end()) {
        std::fputs("The first argument is one of:", stderr);
        for (const auto& [name, function] : TheReaders()) {
            std::fprintf(stderr, " reader=%s", name.c_str());
        }
        std::fputs("\n", stderr);
        std::exit(2);
    }
    chosen = found->second;
    (*argv)[1] = (*argv)[0];
    ++*argv;
    --*argc;
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    chosen(MemoryFile(std::as_bytes(std::span(data, size))));
    return 0;
}
