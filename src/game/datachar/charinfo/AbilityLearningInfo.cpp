#include "charinfo/AbilityLearningInfo.h"

#include <algorithm>

#include "app/ByteReader.h"
#include "app/ByteWriter.h"
#include "app/DataKeys.h"
#include "app/Log.h"
#include "app/SaveDataChunk.h"

namespace {

constexpr SaveTag ChunkTag = MakeTag("ABLI");
constexpr SaveTag HeadTag = MakeTag("ABLH");
constexpr SaveTag AbilityTag = MakeTag("ABLD");
constexpr std::size_t NameUnits = CAbilityLearningInfo::Name::Capacity + 1;
using StoredName = std::array<std::uint8_t, NameUnits * sizeof(char16_t)>;
constexpr std::uint32_t HeadSize = sizeof(SaveTag) + sizeof(std::uint32_t) + sizeof(std::uint16_t);
constexpr std::uint32_t AbilitySize =
    sizeof(SaveTag) + sizeof(StoredName) + 3 * sizeof(std::uint32_t) + sizeof(std::uint16_t);

StoredName MaskName(StoredName name) {
    for (std::uint8_t& byte : name) {
        byte ^= DataKeys::SavedAbilityName;
    }
    return name;
}

StoredName StoreName(std::u16string_view name) {
    StoredName stored{};
    std::memcpy(stored.data(), name.data(), name.size() * sizeof(char16_t));
    return MaskName(stored);
}

/// Numbers and their CRC.
template <typename... T>
HRESULT WriteBlock(CLsBinary2& out, const T&... values) {
    out.ResetCrc();
    TRY(LogHr(out.WriteNumbers(values...)));
    return LogHr(out.WriteCrc());
}

template <typename... T>
HRESULT ReadBlock(CLsBinary2& in, T&... values) {
    in.ResetCrc();
    TRY(LogHr(in.ReadNumbers(values...)));
    const HRESULT hr = in.CheckCrc();
    return LogHr(hr == E_FILE_CORRUPT ? E_BAD_CHUNK : hr);
}

HRESULT ReadChunkHead(CLsBinary2& in) {
    SChunkHeader header;
    TRY(ReadBlock(in, header.tag, header.version, header.size));
    if (header.tag != ChunkTag) {
        return LogFail(E_FILE_CORRUPT);
    }
    return header.version == 0 ? S_OK : LogFail(E_BAD_VERSION);
}

HRESULT ReadAbility(CLsBinary2& in, std::u16string& name, SAbilityLearning& ability) {
    SaveTag tag = 0;
    StoredName stored;
    TRY(ReadBlock(in, tag, stored, ability.learnedLevel, ability.reserved, ability.flags));
    stored = MaskName(stored);
    name = ByteReader(std::as_bytes(std::span(stored))).ReadFixedText(NameUnits);
    return tag == AbilityTag && name.size() < NameUnits ? S_OK : LogFail(E_BAD_CHUNK);
}

std::u16string_view Cut(std::u16string_view name) {
    return name.substr(0, CAbilityLearningInfo::Name::Capacity);
}

}  // namespace

void SetAbilityLearned(SAbilityLearning& ability, std::uint32_t level) {
    if (!ability.IsUnlocked()) {
        ability.flags |= SAbilityLearning::Unlocked | SAbilityLearning::New;
    }
    ability.learnedLevel = std::max(ability.learnedLevel, level);
}

SAbilityLearning* CAbilityLearningInfo::Find(std::u16string_view ability) {
    const auto found = m_abilities.find(Cut(ability));
    return found == m_abilities.end() ? nullptr : &found->second;
}

const SAbilityLearning* CAbilityLearningInfo::Find(std::u16string_view ability) const {
    const auto found = m_abilities.find(Cut(ability));
    return found == m_abilities.end() ? nullptr : &found->second;
}

SAbilityLearning& CAbilityLearningInfo::GetOrAdd(std::u16string_view ability) {
    return m_abilities[std::u16string(Cut(ability))];
}

bool CAbilityLearningInfo::Remove(std::u16string_view ability) {
    return m_abilities.erase(std::u16string(Cut(ability))) > 0;
}

LearnedLevels CAbilityLearningInfo::Levels() const {
    return [this](std::u16string_view name) -> std::optional<std::uint32_t> {
        const SAbilityLearning* const ability = Find(name);
        return ability && ability->IsUnlocked() ? std::optional(ability->learnedLevel) : std::nullopt;
    };
}

HRESULT CAbilityLearningInfo::Write(CLsBinary2& out) const {
    const auto count = static_cast<std::uint32_t>(m_abilities.size());
    TRY(WriteBlock(out, ChunkTag, std::uint32_t{0}, HeadSize + count * AbilitySize));
    TRY(WriteBlock(out, HeadTag, count));
    for (const auto& [name, ability] : m_abilities) {
        TRY(WriteBlock(out, AbilityTag, StoreName(name), ability.learnedLevel, ability.reserved, ability.flags));
    }
    return S_OK;
}

HRESULT CAbilityLearningInfo::Read(CLsBinary2& in) {
    TRY(ReadChunkHead(in));
    SaveTag tag = 0;
    std::uint32_t count = 0;
    TRY(ReadBlock(in, tag, count));
    if (tag != HeadTag) {
        return LogFail(E_BAD_CHUNK);
    }
    CAbilityLearningInfo loaded;
    for (; count > 0; --count) {
        std::u16string name;
        SAbilityLearning ability;
        TRY(ReadAbility(in, name, ability));
        if (!loaded.m_abilities.emplace(std::move(name), ability).second) {
            return LogFail(E_OBJECT_EXISTS);
        }
    }
    *this = std::move(loaded);
    return S_OK;
}
