#include "charinfo/CharInfoList.h"

#include <algorithm>

#include "app/Log.h"
#include "partylist/StdPartyInfo.h"

namespace {

constexpr std::int32_t FirstId = 0x10000;

std::u16string_view NameOf(const std::unique_ptr<CCharInfo>& character) {
    return character->define->name;
}

}  // namespace

HRESULT CCharInfoList::CreateChar(const SCharDefineData& definition, int level, const CCharGrowthTable& growth,
                                  CCharInfo*& character) {
    auto made = std::make_unique<CCharInfo>();
    TRY(made->Init(definition, growth, level));
    made->id = NextId();
    character = made.get();
    Add(std::move(made));
    return S_OK;
}

/// Once characters were deleted, the next number in the count may belong to somebody already.
std::int32_t CCharInfoList::NextId() const {
    std::int32_t id = FirstId + static_cast<std::int32_t>(m_characters.size());
    while (std::ranges::any_of(m_characters, [id](const auto& character) { return character->id == id; })) {
        ++id;
    }
    return id;
}

void CCharInfoList::Add(std::unique_ptr<CCharInfo> character) {
    const auto behind = std::ranges::upper_bound(m_characters, NameOf(character), {}, NameOf);
    m_characters.insert(behind, std::move(character));
}

CCharInfo* CCharInfoList::Find(std::u16string_view name, std::int32_t id) const {
    const auto find = [this](const auto& matches) -> CCharInfo* {
        const auto found = std::ranges::find_if(m_characters, matches);
        return found == m_characters.end() ? nullptr : found->get();
    };
    CCharInfo* const character =
        find([&](const auto& each) { return each->define->name == name && (id == 0 || each->id == id); });
    return character || id != 0 ? character : find([name](const auto& each) { return each->define->key == name; });
}

void CCharInfoList::RemoveChar(CCharInfo* character) {
    const auto found = std::ranges::find(m_characters, character, &std::unique_ptr<CCharInfo>::get);
    if (found == m_characters.end()) {
        return;
    }
    const std::unique_ptr<CCharInfo> removed = std::move(*found);
    m_characters.erase(found);
    TheStdParty.RemoveMember(character);
    for (const auto& other : m_characters) {
        other->Forget(*character);
    }
}

void CCharInfoList::ReleaseAll() {
    for (const auto& character : m_characters) {
        TheStdParty.RemoveMember(character.get());
    }
    m_characters.clear();
    m_defeats.clear();
}

void CCharInfoList::AddDefeatCount(std::u16string_view name) {
    ++m_defeats[std::u16string(name)];
}

void CCharInfoList::SetDefeatCount(std::u16string_view name, std::int32_t count) {
    m_defeats[std::u16string(name)] = count;
}

std::int32_t CCharInfoList::GetDefeatCount(std::u16string_view name) const {
    const auto found = m_defeats.find(name);
    return found == m_defeats.end() ? 0 : found->second;
}

void CCharInfoList::RemoveDefeatCount(std::u16string_view name) {
    m_defeats.erase(std::u16string(name));
}

void CCharInfoList::CopyFrom(const CCharInfoList& other, const CSkillInfoCtrl& skills, const CItemInfoCtrl& items) {
    ReleaseAll();
    for (const auto& character : other.m_characters) {
        m_characters.push_back(std::make_unique<CCharInfo>());
        m_characters.back()->CopyFrom(*character, skills, items);
    }
    m_defeats = other.m_defeats;
}

HRESULT CCharInfoList::Write(CLsBinary2& out) const {
    out.ResetCrc();
    TRY(LogHr(out.WriteNumbers(static_cast<std::int32_t>(m_characters.size()))));
    TRY(LogHr(out.WriteCrc()));
    for (const auto& character : m_characters) {
        TRY(LogHr(character->Write(out)));
    }
    return S_OK;
}

HRESULT CCharInfoList::Read(CLsBinary2& in, const CSkillInfoCtrl& skills, const CItemInfoCtrl& items) {
    ReleaseAll();
    const HRESULT hr = ReadCharacters(in, skills, items);
    if (Failed(hr)) {
        ReleaseAll();
    }
    return hr;
}

HRESULT CCharInfoList::ReadCharacters(CLsBinary2& in, const CSkillInfoCtrl& skills, const CItemInfoCtrl& items) {
    std::int32_t count = 0;
    in.ResetCrc();
    TRY(LogHr(in.ReadNumbers(count)));
    TRY(LogHr(in.CheckCrc()));
    for (; count > 0; --count) {
        auto character = std::make_unique<CCharInfo>();
        TRY(character->Read(in, skills, items));
        Add(std::move(character));
    }
    return S_OK;
}
