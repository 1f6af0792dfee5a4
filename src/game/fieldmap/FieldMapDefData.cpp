#include "FieldMapDefData.h"

#include <algorithm>

#include "DataFile.h"
#include "FieldMapSaveData.h"
#include "app/Log.h"
#include "savecontrol/LocalSaveData.h"

CFieldMapDefData TheFieldMapDefinition;

namespace {

constexpr std::u16string_view Archive = u"fm.arc";
constexpr std::size_t LongestFileName = 259;

const std::u16string& Argument(const SDefStatement& statement) {
    return statement[1].text;
}
std::int32_t Number(const SDefStatement& statement, std::size_t n) {
    return static_cast<std::int32_t>(DefParseNumber(statement[n].text));
}
std::u16string_view Cut(std::u16string_view name) {
    return name.substr(0, CFieldMapSaveData::NameLength);
}

template <typename... Args>
HRESULT Refuse(std::u16string_view message, const Args&... args) {
    return LogPrintHr(E_FILE_CORRUPT, Here(), LogType::Error, message, args...);
}

/// Finds a place or an alias by its name; null when there is none.
template <typename Entry>
const Entry* FindName(const std::vector<Entry>& entries, std::u16string_view name) {
    const auto found = std::ranges::find(entries, Cut(name), &Entry::name);
    return found == entries.end() ? nullptr : &*found;
}

}  // namespace

struct CFieldMapDefData::SSchema {
    using Map = CFieldMapDefData;

    static constexpr SDefKeyword Camera[] = {
        {u"Position", u"nnn", DefMember<&Map::OnCameraPoint<&SFieldMapCamera::position>>},
        {u"Look", u"nnn", DefMember<&Map::OnCameraPoint<&SFieldMapCamera::look>>},
        {u"Up", u"nnn", DefIgnore},
        {DefEndBlock, u"", DefIgnore},
        {}};
    static constexpr SDefKeyword Place[] = {{u"Image", u"nnnnn", DefIgnore},
                                            {u"Position", u"nn", DefMember<&Map::OnPosition>},
                                            {DefEndBlock, u"", DefIgnore},
                                            {}};
    static constexpr SDefKeyword Alias[] = {
        {u"Place", u"s", DefMember<&Map::OnAliasPlace>}, {DefEndBlock, u"", DefMember<&Map::OnAliasEnd>}, {}};
    static constexpr SDefKeyword Top[] = {{u"Scene", u"s", DefMember<&Map::OnText<&Map::m_scene>>},
                                          {u"Bg", u"s", DefMember<&Map::OnText<&Map::m_background>>},
                                          {u"NameList", u"s", DefMember<&Map::OnNameList>},
                                          {u"Camera", u"", DefMember<&Map::OnCamera>, Camera},
                                          {u"Place", u"s", DefMember<&Map::OnPlace>, Place},
                                          {u"Alias", u"s", DefMember<&Map::OnAlias>, Alias},
                                          {}};
};

HRESULT CFieldMapDefData::Parse(const File& file, std::uint32_t size, bool isBinary) {
    Reset();
    return LogHr(DefFileFormRead(file, size, isBinary, SSchema::Top, nullptr, this));
}

const SFieldMapPlace* CFieldMapDefData::FindPlace(std::u16string_view name, bool followAlias) const {
    const SFieldMapPlace* const place = FindName(m_places, name);
    const SAlias* const alias = place || !followAlias ? nullptr : FindAlias(name);
    return alias && alias->place ? &m_places[*alias->place] : place;
}

const CFieldMapDefData::SAlias* CFieldMapDefData::FindAlias(std::u16string_view name) const {
    return FindName(m_aliases, name);
}

// What the keywords do.

template <std::u16string CFieldMapDefData::*Text>
HRESULT CFieldMapDefData::OnText(const SDefStatement& statement) {
    TRY(OnNameList(statement));
    this->*Text = Argument(statement);
    return S_OK;
}

/// Only checked: the map has no use for it.
HRESULT CFieldMapDefData::OnNameList(const SDefStatement& statement) {
    return Argument(statement).size() > LongestFileName ? LogFail(E_INVALIDARG) : S_OK;
}

HRESULT CFieldMapDefData::OnCamera(const SDefStatement& /*statement*/) {
    m_camera.emplace();
    return S_OK;
}

template <D3DVECTOR SFieldMapCamera::*Point>
HRESULT CFieldMapDefData::OnCameraPoint(const SDefStatement& statement) {
    const auto coordinate = [&](std::size_t n) { return static_cast<float>(Number(statement, n)); };
    *m_camera.*Point = {coordinate(1), coordinate(2), coordinate(3)};
    return S_OK;
}

/// Neither a place nor an alias may have a name that one of them has already.
HRESULT CFieldMapDefData::CheckNewName(std::u16string_view keyword, std::u16string_view name, std::size_t count) const {
    if (count == Limit) {
        return Refuse(u"%s : 場所の最大定義数を超えています。", keyword);
    }
    if (name.empty()) {
        return Refuse(u"%s : the name is empty", keyword);
    }
    if (FindPlace(name, false)) {
        return Refuse(u"%s : 同名の場所が既に定義されています。", keyword);
    }
    if (FindAlias(name)) {
        return Refuse(u"%s : 同名のエイリアスが既に定義されています。", keyword);
    }
    return name == Cut(name) ? S_OK : LogFail(E_INSUFFICIENT_BUFFER);
}

HRESULT CFieldMapDefData::OnPlace(const SDefStatement& statement) {
    TRY(CheckNewName(u"Place", Argument(statement), m_places.size()));
    m_places.push_back({Argument(statement), {}});
    return S_OK;
}

HRESULT CFieldMapDefData::OnPosition(const SDefStatement& statement) {
    m_places.back().position = {Number(statement, 1), Number(statement, 2)};
    return S_OK;
}

HRESULT CFieldMapDefData::OnAlias(const SDefStatement& statement) {
    TRY(CheckNewName(u"Alias", Argument(statement), m_aliases.size()));
    m_aliases.push_back({Argument(statement), {}});
    return S_OK;
}

HRESULT CFieldMapDefData::OnAliasPlace(const SDefStatement& statement) {
    const SFieldMapPlace* const place = FindPlace(Argument(statement), false);
    if (!place) {
        return Refuse(u"Place : 指定された場所 \"%s\" は定義されていません。", Argument(statement));
    }
    m_aliases.back().place = place - m_places.data();
    return S_OK;
}

HRESULT CFieldMapDefData::OnAliasEnd(const SDefStatement& /*statement*/) {
    return m_aliases.back().place ? S_OK : Refuse(u"Alias : エイリアス対象が指定されていません。");
}

// The game state's map.

HRESULT FieldMapLoadDefData(CFieldMapDefData& definition) {
    const std::u16string& map = CurrentGameState().Find(FieldMapSavePart)->mapName;
    if (map.empty()) {
        return LogFail(E_NO_MORE_ITEMS);
    }
    std::u16string entry;
    bool isBinary = false;
    CPartialFile file;
    std::uint64_t size = 0;
    TRY(LogHr(ResolveDataExt2(Archive, entry, map, isBinary)));
    TRY(LogHr(OpenDataFile(file, Archive, entry)));
    TRY(LogHr(file.GetSize64(size)));
    return definition.Parse(file.GetHandle(), static_cast<std::uint32_t>(size), isBinary);
}

void FieldMapRestoreDefinition() {
    const std::u16string& map = CurrentGameState().Find(FieldMapSavePart)->mapName;
    TheFieldMapDefinition.Reset();
    if (!map.empty() && Failed(FieldMapLoadDefData(TheFieldMapDefinition))) {
        LogPrint(Here(), LogType::Error, u"the map \"%s\" can't be read: the game goes on with an empty one", map);
        TheFieldMapDefinition.Reset();
    }
}
