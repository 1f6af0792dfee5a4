// A window skin as the message window uses it: the looks of its message, name and face windows, how the latter two lie
// relative to the first, and the images of the wait icon. Skins stay in memory for the whole run, and everybody who
// shows one reads it in place.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "base/Geometry.h"
#include "base/Result.h"
#include "windowcontrol/PolyWindowPart.h"

enum class SkinAlign : std::int32_t { Begin = 0, Center = 1, End = 2 };

/// Where an edge or a point lies in one direction: `offset` pixels from the beginning, the middle or the end.
struct SSkinAnchor {
    SkinAlign mode = SkinAlign::Begin;
    std::int32_t offset = 0;
    bool operator==(const SSkinAnchor&) const = default;
};

/// `start` and `end` are two sides of a rectangle. For a point in an image they are 0 and its width or height.
std::int32_t SkinResolveAlign(std::int32_t start, std::int32_t end, const SSkinAnchor& anchor);

struct SSkinTextStyle {
    static constexpr std::int16_t FromSettings = -1;
    static constexpr std::int16_t OwnLineHeight = -1;  ///< That of the text engine.

    RECT margins;
    std::int32_t face = 0;
    std::int16_t size = 1;
    std::int16_t weight = 0;
    std::int16_t rubySize = 1;
    std::int16_t rubyWeight = 0;
    std::int16_t lineSpace = 0;
    std::int16_t lineHeight = 0;
    std::int16_t charSpace = 0;
    std::int16_t charAlign = 0;  ///< A TextPlacement, 56 to 59: start, centre, end, spread.
    // In ms:
    std::int16_t charWait = FromSettings;
    std::int16_t pageWaitBase = FromSettings;
    std::int16_t pageWaitPerChar = FromSettings;
    bool operator==(const SSkinTextStyle&) const = default;
};

/// Opacities of layers and icons are one of the first two, or FixedOpacity plus a value from 0 to 255.
namespace SkinOpacity {
inline constexpr std::int32_t Base = 0;   ///< As the player has set it for windows.
inline constexpr std::int32_t Frame = 1;  ///< Opaque, whatever the player has set.
inline constexpr std::int32_t FixedOpacity = 2;
inline constexpr std::int32_t Count = FixedOpacity + 256;
}  // namespace SkinOpacity

/// How far the pieces for each state lie from the first ones in the image: Ready, Select, Hold, Disable, and the same
/// four for what is checked. Windows are always drawn as Ready.
using SkinStatusOffsets = std::array<POINT, 8>;

/// An image in nine parts that takes the size of the window.
struct SSkinVariableLayer {
    SSkinAnchor left, top, right, bottom;
    SIZE maxSize, minSize;  ///< -1: not given.
    std::int32_t opacity = 0;
    std::int32_t blend = 0;
    std::int32_t image = 0;
    SkinStatusOffsets statusOffsets{};
    RECT borders;
    SIZE centre;
    PolyWindowParts parts{};
    bool operator==(const SSkinVariableLayer&) const = default;
};

struct SSkinFixedLayer {
    SSkinAnchor left, top;
    std::int32_t opacity = 0;
    std::int32_t blend = 0;
    SkinStatusOffsets statusOffsets{};
    std::int32_t image = 0;
    POINT source;
    SIZE size;
    bool operator==(const SSkinFixedLayer&) const = default;
};

using SkinLayer = std::variant<SSkinVariableLayer, SSkinFixedLayer>;

enum class WaitIconState : std::uint8_t { Push, Break, PageEnd, Auto, Skip, Fast, Voice, Count };

struct SWaitIconImage {
    static constexpr std::int32_t BlendCount = 7;

    /// Where the icon stands: on the screen (0), at the window (1), or to the right of the text's last character (2).
    /// There at the top, in the middle (+ 0x10) or at the bottom (+ 0x20). On the screen and at the window also on the
    /// left, in the middle (+ 0x100) or on the right (+ 0x200).
    std::int32_t placement = 0;
    SSkinAnchor left{}, top{};
    std::int32_t opacity = 0;
    std::int32_t blend = 0;
    std::int32_t image = 0;
    POINT source{};  ///< Of the first cell.
    SIZE size{};
    std::int16_t cellCount = 0;
    std::int16_t interval = 0;  ///< Ms.
    POINT step{};               ///< From one cell to the next.
    bool operator==(const SWaitIconImage&) const = default;
};

namespace AdvWindow {

/// The looks of one window.
class CWindowSkinInfo {
public:
    // Without a size there is no limit.
    void SetMaxSize(std::optional<SIZE> size) { m_maxSize = size.value_or(NoLimit); }
    void SetMinSize(std::optional<SIZE> size) { m_minSize = size.value_or(NoLimit); }
    /// E_INVALIDARG for a negative size. Without a size it is 100 x 100.
    HRESULT SetDefaultSize(std::optional<SIZE> size);
    SIZE GetDefaultSize() const { return m_defaultSize; }

    /// From the lowest to the highest.
    std::vector<SkinLayer> layers;
    SSkinTextStyle textStyle;

    /// How long automatic reading lets a page of so many characters stand, in ms.
    std::int32_t CalcAutoWait(std::int32_t characters) const;

private:
    static constexpr SIZE NoLimit{-1, -1};

    SIZE m_maxSize;
    SIZE m_minSize;
    SIZE m_defaultSize;
};

struct SSkinNameLayout {
    SSkinAnchor x, y;  ///< The name window's corner in the message window.
    std::int32_t leftMargin = 0;
    std::int32_t rightMargin = 0;
    std::int32_t minWidth = 0;
    std::int32_t maxWidth = 0;
    std::int32_t height = 0;
};

struct SSkinFaceLayout {
    SSkinAnchor x, y;            ///< The face window's corner in the message window.
    SSkinAnchor imageX, imageY;  ///< The point of the face's picture that lies there.
};

class CSkinInfo {
public:
    static constexpr std::size_t MaxImageSetName = 260;
    static constexpr std::int32_t NameExists = 1;
    static constexpr std::int32_t FaceExists = 2;

    HRESULT SetImageSetName(std::u16string_view name);
    const std::u16string& GetImageSetName() const { return m_imageSetName; }

    /// `shown` is true for the icon beside a visible window, false for the one that stays when the window is hidden.
    /// E_INVALIDARG for an image that could not be drawn.
    HRESULT SetWaitIconImage(bool shown, WaitIconState state, const SWaitIconImage& image);
    /// Without cells when the skin has none for the state.
    const SWaitIconImage& GetWaitIconImage(bool shown, WaitIconState state) const {
        return m_waitIcons[shown ? 0 : 1].at(static_cast<std::size_t>(state));
    }

    CWindowSkinInfo messageWindow;
    CWindowSkinInfo nameWindow;
    CWindowSkinInfo faceWindow;
    SSkinNameLayout nameLayout;
    SSkinFaceLayout faceLayout;
    POINT defaultPosition;
    std::int32_t optionFlags = 0;  ///< NameExists, FaceExists.

private:
    std::u16string m_imageSetName;
    std::array<std::array<SWaitIconImage, static_cast<std::size_t>(WaitIconState::Count)>, 2> m_waitIcons{};
};

}  // namespace AdvWindow
