// One running program for each settings store.
#pragma once

#include <string>
#include <string_view>

/// Held by the first start for as long as it runs; it falls free with the process, however that ends.
class SingleInstance {
public:
    explicit SingleInstance(std::u16string_view name);
    ~SingleInstance();
    SingleInstance(const SingleInstance&) = delete;
    SingleInstance& operator=(const SingleInstance&) = delete;

    bool IsFirst() const { return m_first; }

    /// For a second start: asks the running program to bring its window to the front.
    void AskToFront() const;
    /// For the first: whether a second start has asked since the last call. Never blocks.
    bool TakeFrontRequest() const;

private:
    std::string m_address;
    int m_socket = -1;
    bool m_first = false;
};
