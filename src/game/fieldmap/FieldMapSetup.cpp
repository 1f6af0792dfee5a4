// How the map is built: what waits where, the list of places, and the pictures for all of it.
#include <algorithm>

#include "DataFile.h"
#include "FieldMapArt.h"
#include "FieldMapDate.h"
#include "FieldMapWork.h"
#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "pictures/WagUtility.h"
#include "savecontrol/LocalSaveData.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskUtility.h"
#include "windowcontrol/ControlGuide.h"

namespace {

namespace Art = FieldMapArt;

constexpr std::u16string_view Archive = u"fm.arc", ImageFile = u"image.wag", FaceFile = u"face.wag";

constexpr std::uint16_t RootId = 2100, FirstEventButton = 32;
constexpr std::size_t EventsPerPlace = 9;
constexpr std::uint32_t GlyphEdge = 512;
constexpr std::uint32_t GaugeBlinkPeriod = 400;  // ms

SPolyWindowSkin ListSkin(const CTexture& texture) {
    SPolyWindowSkin skin = PolyWindowCutFrame(Art::ListFrame, {Art::ListBorder, Art::ListBorder},
                                              {Art::ListCentre, Art::ListCentre}, &texture);
    skin.minSize = Art::ListFrameLeast;
    return skin;
}

}  // namespace

CTWork_FieldMap::CTWork_FieldMap(bool& byMouse, std::uint32_t flags)
    : m_byMouse(byMouse),
      m_flags(flags),
      m_definition(TheFieldMapDefinition),
      m_record(*CurrentGameState().Find(FieldMapSavePart)),
      m_gauge(m_record.gaugeShown) {
    m_gaugeBlink.SetPeriod(GaugeBlinkPeriod);
}

CTWork_FieldMap::~CTWork_FieldMap() {
    for (TaskSlot* const slot : {&m_cover, &m_fade, &m_function}) {
        TaskKill(*slot);
    }
}

HRESULT CTWork_FieldMap::Init(CTaskInfo& task) {
    m_task = &task;
    task.SetStep(WorkProc<&CTWork_FieldMap::Step>);
    task.SetDrawProc(WorkProc<&CTWork_FieldMap::Draw>);
    task.SetMessageHandler(WorkProc<&CTWork_FieldMap::OnMessage>);
    TRY(LoadImages());
    CurrentGameState().GetSceneParam().SetSaveTitle(FieldMapFormatSaveTitle(m_record));
    TRY(CollectEvents());
    TRY(TheGraphics.CreateVTextureFromImage(m_atlas, *m_images.GetTexture(0), 1, false, ImageFile));
    TRY(m_sprites.Allocate(CGsSprite::MaxQuads));
    TRY(m_listFrame.SetSkin(ListSkin(*m_atlas)));
    TRY(m_labelGlyphs.Init(TheGraphics, {{GlyphEdge, GlyphEdge}}));
    TRY(m_titleGlyphs.Init(TheGraphics, {{GlyphEdge}}));
    TRY(CreateRootItem());
    TheControlGuide.ClearEntries();  // those of another screen
    m_scene.Load(m_definition, m_record);
    return S_OK;
}

HRESULT CTWork_FieldMap::LoadImages() {
    CPartialFile file;
    TRY(OpenDataFile(file, Archive, ImageFile));
    TRY(m_images.LoadFromOpenFile(file, ImageFile));
    return m_images.GetCount() > 0 ? S_OK : LogFail(NameDataFile(E_FILE_CORRUPT, Archive, ImageFile));
}

// Events.

/// A place's own event is left out when another one names the place itself. Those that name an alias don't count.
HRESULT CTWork_FieldMap::CollectEvents() {
    const std::vector<SFieldMapPlace>& places = m_definition.GetPlaces();
    m_events.resize(places.size());
    std::vector<bool> isNamed(places.size());
    const auto find = [&](const SFieldMapEvent& event) -> std::optional<std::size_t> {
        if (const SFieldMapPlace* const place = m_definition.FindPlace(event.place, true)) {
            return place - places.data();
        }
        LogPrint(Here(), LogType::Warning,
                 u"イベント \"%s\" で指定されている場所 \"%s\" はマップ \"%s\" に存在していません。", event.title,
                 event.place, m_record.mapName);
        return {};
    };
    for (const SFieldMapEvent& event : m_record.events) {
        const std::optional<std::size_t> place = find(event);
        if (!place || m_events[*place].size() == EventsPerPlace) {
            continue;
        }
        m_events[*place].push_back({event, PasteFace(event)});
        isNamed[*place] = isNamed[*place] || event.place == places[*place].name;
    }
    for (const SFieldMapEvent& event : m_record.placeEvents) {
        const std::optional<std::size_t> place = find(event);
        if (place && !isNamed[*place]) {
            m_events[*place].emplace_back(event);
        }
    }
    return S_OK;
}

/// Copies the event's face into the atlas, so that a marker is drawn from one texture. None for an event without a
/// face.
std::optional<POINT> CTWork_FieldMap::PasteFace(const SFieldMapEvent& event) {
    constexpr std::int32_t Row = Art::FacesInRow;
    if (event.face < 0) {
        return {};
    }
    const auto cell = static_cast<std::int32_t>(m_faceCount);
    const POINT place{Art::FirstFace.x + cell % Row * Art::Face.cx, Art::FirstFace.y + cell / Row * Art::Face.cy};
    if (m_faceCount == Art::FaceLimit || Failed(LoadFace(event.face, place))) {
        LogPrint(Here(), LogType::Error,
                 u"the event \"%s\" has no face: there is no number %d, or too many faces on the map", event.title,
                 event.face);
        return {};
    }
    ++m_faceCount;
    return place;
}

HRESULT CTWork_FieldMap::LoadFace(std::int32_t face, POINT place) {
    CPartialFile file;
    TRY(OpenDataFile(file, Archive, FaceFile));
    WagFrame frame;
    frame.fileName = FaceFile;
    frame.entry = static_cast<std::uint32_t>(face);
    frame.create = false;
    frame.at = place;
    return LogHr(WagLoadFrameToTexture(*m_images.GetTexture(0), nullptr, file.GetHandle(), frame));
}

// Places.

HRESULT CTWork_FieldMap::CreateRootItem() {
    using namespace GsUIF;
    const SItemLinks links{
        .up = ItemLink::Previous, .down = ItemLink::Next, .left = ItemLink::Previous, .right = ItemLink::Next};
    return TheUIControl.CreateItem(m_root, nullptr, {.id = RootId, .flags = ItemFlag::KeepsFocus, .links = links},
                                   *this);
}

/// Only places where something waits.
HRESULT CTWork_FieldMap::BuildPlaceList() {
    for (std::size_t n = 0; n < m_events.size(); ++n) {
        const SFieldMapPlace& place = m_definition.GetPlaces()[n];
        if (!m_events[n].empty() && m_record.GetPlaceSwitch(place.name).shown) {
            TRY(AddPlace(place, m_events[n]));
        }
    }
    LinkPlaces();
    constexpr std::int32_t FrameHeight = 21;
    m_listFrame.SetSize({0, FrameHeight + ListRowHeight * static_cast<std::int32_t>(m_places.size())});
    EnableItems(false);
    return S_OK;
}

HRESULT CTWork_FieldMap::AddPlace(const SFieldMapPlace& place, const std::vector<SEntry>& events) {
    using namespace GsUIF;
    constexpr std::uint16_t LargeText = 22, SmallText = 18;
    const auto number = static_cast<std::uint16_t>(m_places.size());
    SPlace& shown = m_places.emplace_back();
    shown.name = place.name;
    TRY(SetLabel(shown.largeLabel, place.name, LargeText));
    TRY(SetLabel(shown.smallLabel, place.name, SmallText));
    TRY(TheUIControl.CreateButton(m_root.Get(),
                                  {.id = number,
                                   .flags = ItemFlag::Selectable | ItemFlag::WalkStopIfFirst,
                                   .x = ListCorner.x,
                                   .y = ListCorner.y + ListRowHeight * number,
                                   .width = ListLabelSize.cx,
                                   .height = ListLabelSize.cy},
                                  {}, &shown.button));
    TRY(TheUIControl.CreateButton(m_root.Get(),
                                  {.id = static_cast<std::uint16_t>(FirstPlateButton + number),
                                   .flags = ItemFlag::Selectable,
                                   .width = 0,
                                   .height = 0,
                                   .links = {.up = number, .down = number, .left = number, .right = number}},
                                  {}, &shown.plate));
    shown.marker.Init(
        {*m_atlas, place.position, shown.largeLabel, shown.smallLabel, m_titleGlyphs, number, *shown.plate});
    for (const SEntry& entry : events) {
        TRY(shown.marker.AddEvent(*m_root.Get(), entry.event, entry.face, FirstEventButton + m_iconCount++));
    }
    return S_OK;
}

HRESULT CTWork_FieldMap::SetLabel(CTextField& label, std::u16string_view name, std::uint16_t size) {
    constexpr std::int32_t Margins = 20;  // left and right together
    TRY(label.Init(TheGraphics));
    TRY(m_labelGlyphs.Attach(label));
    TRY(label.SetSize(ListLabelSize.cx - Margins, ListLabelSize.cy));
    TRY(label.SetText({.text = name, .size = size, .style = {.quality = TheSystemInf.GetTextQuality()}}));
    return label.KeepToOneLine();
}

/// The list is a ring.
void CTWork_FieldMap::LinkPlaces() {
    using GsUIF::ItemLink::Stay;
    const std::size_t count = m_places.size();
    for (std::size_t n = 0; n < count; ++n) {
        const std::uint16_t up = m_places[(n + count - 1) % count].button->GetId();
        const std::uint16_t down = m_places[(n + 1) % count].button->GetId();
        m_places[n].button->SetLinks({.up = up, .down = down, .left = Stay, .right = Stay});
    }
}
