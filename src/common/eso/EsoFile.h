// An animation as it lies in memory: layers, each a time line of commands that create, move and show objects. Times are
// frames, names are resolved, and only commands that do something are left.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "direct3d/Direct3DTypes.h"

inline constexpr std::int32_t EsoFramesPerSecond = 30;
inline constexpr std::int32_t EsoObjectIds = 256;  ///< 0 to 255; -1 is no object.
inline constexpr std::int32_t EsoCameraLimit = 20;

/// Whole frames; nothing is ever longer than ten hours.
std::int32_t EsoFramesFromSeconds(float seconds);

enum class EsoKind : std::uint8_t {
    ObjectSet = 1,
    Texture = 2,
    Position = 3,
    PositionPath = 4,
    Scale = 5,
    RotateZ = 6,
    Alpha = 7,
    RotateX = 8,
    RotateY = 9,
    BaseRotation = 10,
    CameraAt = 11,
    CameraAtPath = 12,
    CameraEye = 13,
    CameraEyePath = 14,
    CameraRoll = 15,
    CameraPitch = 16,
    CameraYaw = 17,
    CameraBaseAngles = 18,
    CameraZoom = 19,
    SoundPlay = 22,
    SoundStopAll = 23,
    SoundLoad = 25,
    Visible = 57,
    Pivot = 58,
    PivotPath = 59,
    Marker = 60,
    CameraShake = 61,
    Offset = 62,
};
inline constexpr std::size_t EsoKindCount = 63;

/// What an object-set command creates. Any other number is a plain object with a picture.
enum class EsoObjectType : std::int32_t { ColoredQuad = 1, SoundSource = 3, Camera = 4, NestedLayer = 7 };

/// Of an object-set command. CTestESOPlay tells its owner which markers and events the last update came across;
/// CBattleClips::HasEvent shows what they mean in a battle. NeedsMode and the variants decide in EsoIsEnabled whether
/// the object takes part.
namespace EsoFlag {
inline constexpr std::uint32_t Shadow = 0x1;
inline constexpr std::uint32_t Split4 = 0x4, Split8 = 0x8, Split10 = 0x10, AnySplit = 0x1C;
inline constexpr std::uint32_t NeedsMode = 0x20;
inline constexpr std::uint32_t OnScreen = 0x40;
inline constexpr std::uint32_t QuadInPass1 = 0x80;
inline constexpr std::uint32_t Variant2 = 0x100, Variant1 = 0x200, Variant4 = 0x400, AnyVariant = 0x700;
inline constexpr std::uint32_t Event11 = 0x800;
inline constexpr std::uint32_t OnScreenInPass1 = 0x1000;
inline constexpr std::uint32_t Marker1 = 0x4000, Marker2 = 0x8000, Marker3 = 0x10000;
inline constexpr std::uint32_t Center = 0x20000;
inline constexpr std::uint32_t Event18 = 0x40000, Event19 = 0x80000, NoSkip = 0x100000;
inline constexpr std::uint32_t Event22 = 0x400000, Event23 = 0x800000;
inline constexpr std::uint32_t TestsDepth = 0x200000;
/// An object-set command without any of these runs in the first frame only.
inline constexpr std::uint32_t Lasting = AnySplit | 0xDDC800;
}  // namespace EsoFlag

struct SEsoObjectSet {
    std::int32_t appearFrame = 0, nestedStart = 0, nestedEnd = 0;  ///< Of a nested layer.
    std::int32_t nestedLayer = -1;
    std::int32_t width = 0, height = 0;
    EsoObjectType type{};
    std::uint32_t blendBits = 0;  ///< 1: additive. 4: a coloured quad lies in space, twice as large, not on the screen.
    D3DCOLOR color{};
    std::uint32_t flags = 0;
    std::int32_t parent = -1;
    std::int32_t camera = 0, cameraWeight = 0;  ///< A camera's number, and its chance in percent.
};

/// Values at the start and at the end of a command's time. Single numbers are in x.
struct SEsoKeys {
    D3DVECTOR start, end;
};

/// A cubic Bézier curve that is walked at an even pace.
struct SEsoPath {
    D3DVECTOR start, end, startControl, endControl;

    /// The point that is reached `frame` frames after the start of a command that lasts `length` frames.
    D3DVECTOR At(std::int32_t frame, std::int32_t length);

    std::vector<float> lengths{};  ///< How far the curve has come at each hundredth of it; made at first use.

private:
    void Measure();
};

struct SEsoShakeData {
    std::int32_t endFrame = 0, interval = 0, x = 0, y = 0, z = 0;
};

struct SEsoCommand {
    std::int32_t object = -1;
    std::int32_t startFrame = 0, endFrame = 0;
    EsoKind kind{};
    /// What the records above hold; the name of a picture file or of a sound; whether to show; an offset.
    std::variant<std::monostate, SEsoObjectSet, SEsoKeys, SEsoPath, std::u16string, bool, SEsoShakeData, D3DVECTOR>
        data;

    bool IsAt(std::int32_t frame) const { return startFrame <= frame && frame <= endFrame; }
};

struct SEsoLayer {
    std::u16string name;
    std::int32_t length = 0;  ///< Frames.
    std::int32_t width = 0, height = 0;
    std::vector<SEsoCommand> commands;
};

struct SEsoFileData {
    std::vector<SEsoLayer> layers;
    std::size_t played = 0;  ///< The layer that was asked for.
    /// How many marker commands the two kinds of split objects have; see SEsoSplit.
    std::int32_t markerCountA = 0, markerCountB = 0;
    std::u16string fault;  ///< The first thing that is wrong with the file, for the log. All else of it is here.

    const SEsoLayer& PlayedLayer() const { return layers[played]; }
    SEsoLayer& PlayedLayer() { return layers[played]; }
};
