// The marker of a place: a plate with the place's name, and the faces of the events that wait there. Each face is a
// button, and so is all that lies around them. Whatever the marker changes into, it takes a tenth of a second.
#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <string_view>

#include "FieldMapSaveData.h"
#include "directgraphics/GsSprite.h"
#include "textcontrol/TextField.h"
#include "userinterface/UIFControl.h"

/// A button's state, which its colours follow.
enum class FieldMapLook : std::uint8_t { Calm, Focused, Pressed };

class CFieldMapPlaceInfoDraw {
public:
    enum class Mode : std::uint8_t {
        Normal,
        Focused,
        Expanded,  ///< In the middle, with its faces in full size: the player chooses one.
        Hidden
    };
    struct SIcon {
        SFieldMapEvent event;
        std::optional<POINT> face;  ///< Where it lies in the atlas. Without one there is a house.
        GsUIF::CItem* button = nullptr;
        FieldMapLook look = FieldMapLook::Calm;
        RECT area;
        CTextField title;
        std::int32_t titleWidth = 0;  ///< 0 until the title is needed.
        float glow = 0;               ///< 0 to 255. It follows the look, but gradually.
    };
    struct SParam {
        const CVTexture& atlas;
        POINT position;
        /// The place's name in both sizes.
        CTextField& largeLabel;
        CTextField& smallLabel;
        CTextFieldCharTextureBuffer& titleGlyphs;
        std::uint16_t placeButton = 0;  ///< Where the direction keys lead from the faces.
        GsUIF::CItem& plate;            ///< The button around the faces.
    };

    void Init(const SParam& param);
    HRESULT AddEvent(GsUIF::CItem& parent, const SFieldMapEvent& event, std::optional<POINT> face,
                     std::uint16_t buttonId);

    /// S_FALSE when it has the mode already.
    HRESULT SetMode(Mode mode);
    /// When the map opens: the marker grows where its place is.
    void Appear();
    void Update(std::uint32_t elapsed);
    /// `blink` is how bright the chosen face is, 0 to 255.
    HRESULT Draw(CGsSprite& sprites, std::uint16_t blink);

    Mode GetMode() const { return m_mode; }
    std::deque<SIcon>& GetIcons() { return m_icons; }
    /// The face with that button. The plate's button belongs to a face that is alone.
    SIcon* FindIcon(std::uint16_t buttonId);
    void EnableIcons(bool enable);

private:
    /// All that moves.
    struct SShape {
        POINT position;
        std::int32_t width = 0;
        std::int32_t plainAlpha = 0, litAlpha = 0;  ///< Of the two plates.
        POINT label;
        std::int32_t smallAlpha = 0, largeAlpha = 0;  ///< Of the name.
        POINT icons;
        std::int32_t iconAlpha = 0;
        float iconScale = 0;
    };

    SShape MakeShape(Mode mode) const;
    void MeasureWidths();
    void LinkIcons();
    void Interpolate();
    void PlaceIcons();

    HRESULT DrawPlate(CGsSprite& sprites);
    HRESULT DrawFaces(CGsSprite& sprites, std::uint16_t blink) const;
    HRESULT DrawTitle(CGsSprite& sprites, SIcon& icon);
    HRESULT MeasureTitle(SIcon& icon);

    const CVTexture* m_atlas = nullptr;
    CTextField* m_large = nullptr;
    CTextField* m_small = nullptr;
    POINT m_place;
    std::uint16_t m_placeButton = 0;
    GsUIF::CItem* m_plate = nullptr;
    std::int32_t m_normalWidth = 0, m_focusedWidth = 0, m_expandedWidth = 0;

    CTextFieldCharTextureBuffer* m_titleGlyphs = nullptr;
    std::deque<SIcon> m_icons;

    Mode m_mode = Mode::Hidden;
    std::uint32_t m_time = MoveTime;
    SShape m_from, m_to, m_now;

    static constexpr std::uint32_t MoveTime = 100;  // ms
};
