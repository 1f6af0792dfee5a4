// The field map while it is open: it leads the player from the list of places to one of a place's events.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <vector>

#include "FieldMap.h"
#include "FieldMapPlaceInfoDraw.h"
#include "FieldMapScene.h"
#include "StatusMenu.h"
#include "SystemCommonFunctions.h"
#include "animationcontrol/CircularBlinkMotion.h"
#include "directgraphics/Surface.h"
#include "pictures/STextureArray.h"
#include "windowcontrol/PolyWindow.h"

class CTWork_FieldMap final : public ITaskWork, public GsUIF::IItemHandler {
public:
    CTWork_FieldMap(bool& byMouse, std::uint32_t flags);
    ~CTWork_FieldMap() override;

    HRESULT Init(CTaskInfo& task);

    /// It can be seen.
    bool HasOpened() const { return m_hasOpened; }
    bool HasPlaces() const { return !m_places.empty(); }
    void SetInputEnable(bool enable);
    /// Null before there is one.
    CFieldMapScene* GetScene() { return m_isSceneActive ? &m_scene : nullptr; }

    bool OnNotify(GsUIF::CItem& root, const GsUIF::SItemNotify& notify) override;
    void OnFocusEntry(GsUIF::CItem& root, GsUIF::SItemFocusEntry& entry) override;

private:
    using Mode = CFieldMapPlaceInfoDraw::Mode;

    // The list's rows.
    static constexpr POINT ListCorner{582, 111};
    static constexpr std::int32_t ListRowHeight = 28;
    static constexpr SIZE ListLabelSize{210, 26};
    /// Greater than the ids of the faces. What lies below the mouse is looked for in the order of the ids, and a face
    /// lies above its plate.
    static constexpr std::uint16_t FirstPlateButton = 1000;

    enum class State : std::uint8_t {
        Idle,
        // The map appears.
        WaitForScene,
        FadeIn,
        MakeThumbnail,
        CountGauge,
        // The player chooses a place, ...
        SlideListIn,
        EnterList,
        ChoosePlace,
        // ... one of its events, ...
        SlideListOut,
        EnterPlace,
        ChooseEvent,
        // ... and the story goes on.
        FadeOut,
        Launch,
        // Over the map.
        RunFunction,
        OpenMenu,
        MenuClosed
    };

    /// An event of a place, and its face in the atlas.
    struct SEntry {
        SFieldMapEvent event;
        std::optional<POINT> face;
    };
    /// A place that the map shows. Its number is the id of its button.
    struct SPlace {
        std::u16string name;
        CTextField largeLabel, smallLabel;
        GsUIF::CItem* button = nullptr;
        /// Its marker on the map. It does what `button` does, or for a single event what that event's face does.
        GsUIF::CItem* plate = nullptr;
        FieldMapLook look = FieldMapLook::Calm;
        CFieldMapPlaceInfoDraw marker;
    };

    STaskResult Step(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);
    int OnMessage(CTaskInfo& task, int message, std::intptr_t param);

    // Opening (FieldMapSetup.cpp).
    HRESULT LoadImages();
    HRESULT CollectEvents();
    std::optional<POINT> PasteFace(const SFieldMapEvent& event);
    HRESULT LoadFace(std::int32_t face, POINT place);
    HRESULT CreateRootItem();
    HRESULT BuildPlaceList();
    HRESULT AddPlace(const SFieldMapPlace& place, const std::vector<SEntry>& events);
    HRESULT SetLabel(CTextField& label, std::u16string_view name, std::uint16_t size);
    void LinkPlaces();

    // What happens in each frame (FieldMapWork.cpp).
    void SetState(State state);
    HRESULT RunState();
    HRESULT Show();
    HRESULT FadeIn();
    HRESULT MakeThumbnail();
    void CountGauge();
    void SlideList();
    HRESULT EnterList();
    HRESULT ChoosePlace();
    HRESULT EnterPlace();
    void ChooseEvent();
    HRESULT FadeOut();
    HRESULT Launch();
    HRESULT StartFunction(SystemFunction function);
    HRESULT OpenMenu();
    HRESULT LeaveMenu();
    void EndPlay(FieldMapParentRequest::Code code, std::int32_t slot = 0);
    int OnFunctionEvent(const STaskEvent& event);

    // The buttons (FieldMapItems.cpp).
    void EnableItems(bool enable);
    void ShowMarkers(std::size_t place, Mode mode, Mode others);
    void Highlight(std::optional<std::size_t> place);
    void FocusList();
    void OnPlaceButton(std::size_t number, const GsUIF::SItemNotify& notify);
    void OnEventButton(std::size_t number, CFieldMapPlaceInfoDraw::SIcon& icon, const GsUIF::SItemNotify& notify);
    void OpenPlace(std::size_t number);
    void ClosePlace();

    // The picture (FieldMapDraw.cpp).
    HRESULT DrawAll();
    HRESULT DrawMarkers();
    HRESULT DrawPlaceList();

    CTaskInfo* m_task = nullptr;
    bool& m_byMouse;
    const std::uint32_t m_flags;
    const CFieldMapDefData& m_definition;
    CFieldMapSaveData& m_record;

    State m_state = State::WaitForScene;
    std::uint32_t m_time = 0;  ///< In this state.
    bool m_hasOpened = false;
    bool m_isSceneActive = false;
    TaskSlot m_cover, m_fade, m_function, m_menu;
    SStatusMenuResult m_menuResult;
    CSSurface m_thumbnail;  ///< For the save before an event.

    CSTextureArray m_images;
    std::unique_ptr<CVTexture> m_atlas;
    std::size_t m_faceCount = 0;
    std::vector<std::vector<SEntry>> m_events;  ///< By the definition's places.

    CFieldMapScene m_scene;
    CGsSprite m_sprites;
    CPolyWindow m_listFrame;
    float m_listShare = 0;     ///< How much of the list has come.
    std::int32_t m_gauge = 0;  ///< As it is shown now.
    CCircularBlinkMotion m_iconBlink, m_gaugeBlink;

    bool m_isInputEnabled = false, m_areItemsEnabled = false;
    bool m_isPlaceOpen = false;               ///< Its events are offered.
    std::size_t m_place = 0;                  ///< The chosen one.
    const SFieldMapEvent* m_event = nullptr;  ///< The chosen one.

    CTextFieldCharTextureBuffer m_labelGlyphs, m_titleGlyphs;
    std::deque<SPlace> m_places;
    std::uint16_t m_iconCount = 0;  ///< How many faces the markers have in all.
    GsUIF::CItemOwner m_root;       ///< The last member, to be destroyed first: its buttons still notify us.
};
