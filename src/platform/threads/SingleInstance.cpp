#include "threads/SingleInstance.h"

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <filesystem>

#include "files/SettingsStore.h"
#include "text/Text.h"

namespace {

constexpr char FrontRequest = 'F';

/// A short text for the user and the store in use.
std::string StoreId() {
    std::error_code error;
    const std::filesystem::path store = std::filesystem::weakly_canonical(ToUtf8(SettingsStore::Location()), error);
    std::uint64_t hash = 0xCBF29CE484222325;  // FNV-1a
    for (const char c : store.string()) {
        hash = (hash ^ static_cast<std::uint8_t>(c)) * 0x100000001B3;
    }
    return std::to_string(getuid()) + "|" + std::to_string(hash);
}

struct Address {
    sockaddr_un data{};
    socklen_t length = 0;

    /// A name that starts with a zero byte lives in no folder and goes with its socket.
    explicit Address(const std::string& name) {
        data.sun_family = AF_UNIX;
        const std::size_t count = std::min(name.size(), sizeof data.sun_path - 1);
        std::memcpy(data.sun_path + 1, name.data() + name.size() - count, count);
        length = static_cast<socklen_t>(offsetof(sockaddr_un, sun_path) + 1 + count);
    }
    const sockaddr* Get() const { return reinterpret_cast<const sockaddr*>(&data); }
};

}  // namespace

SingleInstance::SingleInstance(std::u16string_view name)
    : m_address(ToUtf8(name) + "|" + StoreId()),
      m_socket(socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0)) {
    const Address address(m_address);
    // Where the system allows no such socket, better two programs than none.
    m_first = bind(m_socket, address.Get(), address.length) == 0 || errno != EADDRINUSE;
}

SingleInstance::~SingleInstance() {
    if (m_socket >= 0) {
        close(m_socket);
    }
}

void SingleInstance::AskToFront() const {
    const Address address(m_address);
    // Lost only when the other program is just ending.
    [[maybe_unused]] const ssize_t sent = sendto(m_socket, &FrontRequest, 1, 0, address.Get(), address.length);
}

bool SingleInstance::TakeFrontRequest() const {
    bool asked = false;
    char request = 0;
    while (recv(m_socket, &request, 1, 0) == 1) {
        asked = asked || request == FrontRequest;
    }
    return asked;
}
