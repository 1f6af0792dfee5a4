// Scene files: a row of chunks, each with one record. A record names its fields once, in the file's order, for whoever
// reads or writes them.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <type_traits>
#include <vector>

#include "app/Tag.h"
#include "base/Result.h"

/// What a record hands its fields to.
class IVGSFields {
public:
    virtual ~IVGSFields() = default;

    virtual void Bytes(std::span<std::byte> field) = 0;
    virtual void Text(std::u16string& text) = 0;
    /// How many things of at least this many bytes follow.
    virtual void Count(std::uint32_t& count, std::size_t size) = 0;

    template <typename T>
    requires std::is_trivially_copyable_v<T>
    void Value(T& value) { Bytes(std::as_writable_bytes(std::span(&value, 1))); }

    /// Makes the list as long as the file says.
    template <typename T>
    void Size(std::vector<T>& list, std::size_t size = sizeof(T)) {
        auto count = static_cast<std::uint32_t>(list.size());
        Count(count, size);
        list.resize(count);
    }
    template <typename T>
    requires std::is_trivially_copyable_v<T>
    void List(std::vector<T>& list) {
        Size(list);
        Bytes(std::as_writable_bytes(std::span(list)));
    }
};

struct SVGSChunk {
    static constexpr std::size_t HeaderSize = 8;

    std::uint32_t kind = 0;  ///< Made by MakeTag.
    std::span<const std::byte> data;
    bool isCut = false;  ///< The file ends before the chunk does.
};

/// The chunks of a file that lies in memory. Kinds that nobody asks for are passed over.
std::vector<SVGSChunk> ListVGSChunks(std::span<const std::byte> file);

/// Longer texts are cut when they are read.
inline constexpr std::size_t VGSTextCapacity = 128;

/// What every record of a scene file has.
class CVGSIO {
public:
    virtual ~CVGSIO() = default;

    /// E_FAIL for a wrong checksum, E_END_OF_FILE for a file that ends too early, E_FILE_CORRUPT for what doesn't fit
    /// together.
    HRESULT Load(const SVGSChunk& chunk);
    void Exchange(IVGSFields& fields);

    /// Backgrounds, lights, fogs, cameras and glows: in use; materials, meshes and objects: visible.
    static constexpr std::uint32_t FlagOn = 1;
    bool IsOn() const { return (flags & FlagOn) != 0; }

    std::uint32_t id = 1;
    std::uint32_t flags = 0;
    std::u16string name;

protected:
    virtual void ExchangeOwn(IVGSFields& fields) = 0;
    virtual bool IsValid() const { return true; }
};
