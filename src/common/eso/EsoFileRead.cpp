#include "EsoFileRead.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

#include "app/ByteReader.h"
#include "direct3d/Direct3DX.h"
#include "text/Format.h"
#include "text/Text.h"

namespace {

constexpr std::size_t LeadingBlock = 33, HeaderSize = 57;
constexpr std::size_t LayerNameUnits = 32, FileNameUnits = 130;

/// How many bytes follow a command's header. An object set has some more in files with wide names.
namespace Payload {
constexpr std::uint8_t None = 0, ObjectSet = 124, Keys6 = 56, Keys7 = 64, Keys8 = 72, Keys9 = 80, Path = 96;
constexpr std::uint8_t Integers = 56, SoundCue = 12, Visible = 8, Marker = 4, Shake = 24, Offset = 20;
constexpr std::uint16_t FileName = 260;

constexpr std::array<std::uint16_t, EsoKindCount> Sizes = {
    None,   ObjectSet, FileName, Keys8,    Path,     Keys8,    Keys6,    Keys6,   Keys6, Keys6,  // 0
    Keys8,  Keys8,     Path,     Keys8,    Path,     Keys6,    Keys6,    Keys6,   Keys8, Keys6,  // 10
    Keys6,  Keys6,     SoundCue, SoundCue, Keys7,    FileName, Keys6,    Keys6,   Keys6, Keys6,  // 20
    Keys9,  Keys9,     Keys9,    Keys9,    Keys8,    Path,     Keys8,    Path,    Keys8, Path,   // 30
    Keys8,  Path,      Keys8,    Path,     Keys6,    Keys6,    Keys6,    Keys8,   Keys6, Keys6,  // 40
    Keys8,  Path,      Keys6,    Integers, Integers, Integers, Integers, Visible, Keys8, Path,   // 50
    Marker, Shake,     Offset};
constexpr std::size_t WideObjectSetMore = 12;
}  // namespace Payload

std::uint8_t ByteOf(float part) {
    return static_cast<std::uint8_t>(part > 0 ? std::min(part, 1.0f) * 255 : 0);
}

bool IsObjectId(std::int32_t id) {
    return id >= -1 && id < EsoObjectIds;
}

class EsoReader {
public:
    EsoReader(std::span<const std::byte> bytes, const SEsoNameChange& change) : m_reader(bytes), m_change(change) {}

    EsoFileCode ReadHeader();
    std::vector<SEsoLayer> ReadLayers();
    /// After ReadLayers.
    std::u16string GetFault() const {
        const bool isCut = !m_reader.Ok() || m_readLayers < m_layerCount;
        return m_fault.empty() && isCut ? u"it ends early" : m_fault;
    }

private:
    void NoteFault(std::u16string fault) { m_fault = m_fault.empty() ? std::move(fault) : m_fault; }
    void ReadLayer();
    void ReadCommands(SEsoLayer& layer, std::uint32_t count);
    void ReadCommand(SEsoLayer& layer);
    bool ReadPayload(ByteReader payload, SEsoCommand& command);
    SEsoObjectSet ReadObjectSet(ByteReader& payload);
    std::u16string ReadName(ByteReader& reader, std::size_t wideUnits, std::size_t narrowBytes) const;
    void NumberObjects(SEsoLayer& layer);
    void FindNestedLayers();

    ByteReader m_reader;
    const SEsoNameChange& m_change;
    bool m_isWide = false;
    std::uint32_t m_layerCount = 0, m_readLayers = 0;
    std::u16string m_fault;
    std::vector<SEsoLayer> m_layers;
    std::vector<std::u16string> m_nestedNames;         // until all layers are read, nestedLayer is an index here
    std::map<std::int32_t, std::int32_t> m_objectIds;  // of the layer that is read: from the file's to ours
};

float ReadFloat(ByteReader& reader) {
    const auto value = reader.Read<float>();
    return std::isfinite(value) ? value : 0;
}

D3DVECTOR ReadVector(ByteReader& reader) {
    const float x = ReadFloat(reader), y = ReadFloat(reader), z = ReadFloat(reader);
    return {x, y, z};
}

/// The file has so many floats: the start value begins their first half, the end value the second.
SEsoKeys ReadKeys(ByteReader& reader, std::size_t numbers) {
    const std::size_t start = reader.Position();
    const D3DVECTOR first = ReadVector(reader);
    reader.Seek(start + numbers / 2 * sizeof(float));
    const D3DVECTOR last = ReadVector(reader);
    reader.Seek(start + numbers * sizeof(float));
    return {first, last};
}

SEsoPath ReadPath(ByteReader& reader) {
    const SEsoKeys keys = ReadKeys(reader, 16);
    const D3DVECTOR startControl = ReadVector(reader), endControl = ReadVector(reader);
    return {keys.start, keys.end, keys.start + startControl, keys.end + endControl};
}

SEsoShakeData ReadShake(ByteReader& reader) {
    constexpr std::int32_t Strongest = 10000;
    reader.Read<std::uint32_t>();
    SEsoShakeData shake;
    shake.endFrame = EsoFramesFromSeconds(reader.Read<float>());
    shake.interval = reader.Read<std::int32_t>();
    for (std::int32_t* amplitude : {&shake.x, &shake.y, &shake.z}) {
        *amplitude = std::clamp(reader.Read<std::int32_t>(), -Strongest, Strongest);
    }
    return shake;
}

EsoFileCode EsoReader::ReadHeader() {
    if (m_reader.Left() < HeaderSize) {
        return EsoFileCode::TooShort;
    }
    m_reader.Seek(LeadingBlock);
    const std::string_view magic = m_reader.ReadText(4);
    m_isWide = magic == std::string_view("ES3", 4);
    if (!m_isWide && magic != std::string_view("ESO", 4)) {
        return EsoFileCode::WrongMagic;
    }
    m_reader.ReadBytes(8);
    if (m_reader.Read<std::uint32_t>() == 0) {
        return EsoFileCode::ReadFailed;
    }
    m_reader.ReadBytes(4);
    m_layerCount = m_reader.Read<std::uint32_t>();
    return EsoFileCode::Ok;
}

std::vector<SEsoLayer> EsoReader::ReadLayers() {
    for (; m_readLayers < m_layerCount && m_reader.Ok() && m_reader.Left() > 0; ++m_readLayers) {
        ReadLayer();
    }
    FindNestedLayers();
    return std::move(m_layers);
}

std::u16string EsoReader::ReadName(ByteReader& reader, std::size_t wideUnits, std::size_t narrowBytes) const {
    if (m_isWide) {
        return reader.ReadFixedText(wideUnits);
    }
    const std::string_view text = reader.ReadText(narrowBytes);
    return MbToWide(text.substr(0, text.find('\0')), CodePage::Japanese);
}

void EsoReader::ReadLayer() {
    constexpr float Rounding = 0.01f / EsoFramesPerSecond;
    SEsoLayer layer;
    layer.name = ReadName(m_reader, LayerNameUnits, LayerNameUnits * 2);
    m_reader.ReadBytes(4);
    const auto count = m_reader.Read<std::uint32_t>();
    m_reader.ReadBytes(12);
    layer.length = EsoFramesFromSeconds(m_reader.Read<float>() + Rounding);
    layer.width = m_reader.Read<std::int32_t>();
    layer.height = m_reader.Read<std::int32_t>();
    m_reader.ReadBytes(4);
    if (!m_reader.Ok()) {
        return;
    }
    m_objectIds.clear();
    ReadCommands(layer, count);
    NumberObjects(layer);
    m_layers.push_back(std::move(layer));
}

/// Commands lie in blocks. Each begins with its size in bytes, which counts the four bytes of that number, too.
void EsoReader::ReadCommands(SEsoLayer& layer, std::uint32_t count) {
    constexpr std::uint32_t EmptyBlock = 4;
    if (count == 0) {  // one empty block, or none
        ByteReader next = m_reader;
        m_reader.ReadBytes(next.Read<std::uint32_t>() == EmptyBlock ? EmptyBlock : 0);
        return;
    }
    while (count > 0 && m_reader.Ok() && m_reader.Left() > 0) {
        const std::size_t start = m_reader.Position();
        const std::size_t end = start + std::max(m_reader.Read<std::uint32_t>(), EmptyBlock);
        for (; count > 0 && m_reader.Ok() && m_reader.Position() < end; --count) {
            ReadCommand(layer);
        }
        const std::size_t rest = end - std::min(end, m_reader.Position());
        m_reader.ReadBytes(std::min(rest, m_reader.Left()));
    }
}

void EsoReader::ReadCommand(SEsoLayer& layer) {
    constexpr float Rounding = 0.001f;
    SEsoCommand command;
    command.object = m_reader.Read<std::int32_t>();
    command.startFrame = EsoFramesFromSeconds(m_reader.Read<float>() + Rounding);
    const auto kind = m_reader.Read<std::uint32_t>();
    command.endFrame = EsoFramesFromSeconds(m_reader.Read<float>() + Rounding);
    if (!m_reader.Ok()) {
        NoteFault(u"コマンドヘッダーの讀取に失敗しました");
        return;
    }
    if (kind == 0 || kind >= EsoKindCount) {
        NoteFault(Format(u"Layer Index = %d command = %d", command.object, kind));
        return;
    }
    command.kind = static_cast<EsoKind>(kind);
    const bool hasMore = m_isWide && command.kind == EsoKind::ObjectSet;
    const std::size_t size = Payload::Sizes[kind] + (hasMore ? Payload::WideObjectSetMore : 0);
    const std::span<const std::byte> payload = m_reader.ReadBytes(size);
    if (!m_reader.Ok()) {
        return;
    }
    if (command.object >= 0) {
        m_objectIds.try_emplace(command.object, static_cast<std::int32_t>(m_objectIds.size()));
    }
    if (ReadPayload(ByteReader(payload), command)) {
        layer.commands.push_back(std::move(command));
    }
}

/// False for a command that does nothing.
bool EsoReader::ReadPayload(ByteReader payload, SEsoCommand& command) {
    switch (command.kind) {
        case EsoKind::ObjectSet: {
            const SEsoObjectSet set = ReadObjectSet(payload);
            if ((set.flags & EsoFlag::Lasting) == 0) {
                command.startFrame = command.endFrame = 0;
            }
            command.data = set;
            return true;
        }
        case EsoKind::Texture:
        case EsoKind::SoundLoad: {
            const std::u16string name = EsoChangeName(ReadName(payload, FileNameUnits, Payload::FileName), m_change);
            command.data = command.kind == EsoKind::Texture ? name + u".png" : name;
            return true;
        }
        case EsoKind::Position:
        case EsoKind::Scale:
        case EsoKind::BaseRotation:
        case EsoKind::CameraAt:
        case EsoKind::CameraEye:
        case EsoKind::CameraBaseAngles:
        case EsoKind::Pivot:
        case EsoKind::CameraAtPath:  // cameras ignore the curve
        case EsoKind::CameraEyePath:
            command.data = ReadKeys(payload, 16);
            return true;
        case EsoKind::PositionPath:
        case EsoKind::PivotPath:
            command.data = ReadPath(payload);
            return true;
        case EsoKind::RotateX:
        case EsoKind::RotateY:
        case EsoKind::RotateZ:
        case EsoKind::Alpha:
        case EsoKind::CameraRoll:
        case EsoKind::CameraPitch:
        case EsoKind::CameraYaw:
        case EsoKind::CameraZoom:
            command.data = ReadKeys(payload, 12);
            return true;
        case EsoKind::Visible:
            payload.ReadBytes(4);
            command.data = payload.Read<std::int32_t>() != 0;
            return true;
        case EsoKind::CameraShake:
            command.data = ReadShake(payload);
            return true;
        case EsoKind::Offset: {
            payload.ReadBytes(8);
            std::array<float, 3> offset;
            for (float& value : offset) {
                value = static_cast<float>(payload.Read<std::int32_t>());
            }
            command.data = D3DVECTOR{offset[0], offset[1], offset[2]};
            return true;
        }
        case EsoKind::SoundPlay:
        case EsoKind::SoundStopAll:
        case EsoKind::Marker:
            return true;
    }
    return false;
}

SEsoObjectSet EsoReader::ReadObjectSet(ByteReader& payload) {
    SEsoObjectSet set;
    set.appearFrame = std::max(EsoFramesFromSeconds(payload.Read<float>()), 0);
    payload.ReadBytes(4);
    set.nestedStart = EsoFramesFromSeconds(payload.Read<float>());
    set.nestedEnd = EsoFramesFromSeconds(payload.Read<float>());
    payload.ReadBytes(4);
    set.width = payload.Read<std::int32_t>();
    set.height = payload.Read<std::int32_t>();
    set.type = static_cast<EsoObjectType>(payload.Read<std::int32_t>());
    payload.ReadBytes(4);
    const std::u16string nestedName = ReadName(payload, LayerNameUnits, LayerNameUnits * 2);
    if (set.type == EsoObjectType::NestedLayer) {
        set.nestedLayer = static_cast<std::int32_t>(m_nestedNames.size());
        m_nestedNames.push_back(nestedName);
    }
    set.blendBits = payload.Read<std::uint32_t>();
    std::array<std::uint8_t, 4> color;
    for (std::uint8_t& part : color) {
        part = ByteOf(payload.Read<float>());
    }
    set.color = D3DCOLOR::Argb(color[0], color[1], color[2], color[3]);
    set.flags = payload.Read<std::uint32_t>();
    if (m_isWide) {
        set.parent = payload.Read<std::int32_t>();
        set.camera = payload.Read<std::int32_t>();
        set.cameraWeight = payload.Read<std::int32_t>();
    }
    if (set.type == EsoObjectType::Camera && (set.camera < -1 || set.camera >= EsoCameraLimit)) {
        NoteFault(Format(u"ESO Play Object Set：カメラのインデックスが不正です Index = %d", set.camera));
        set.type = {};
    }
    set.camera = std::max(set.camera, 0);
    return set;
}

/// Narrow files number their objects freely; here they get numbers in the order in which they appear.
void EsoReader::NumberObjects(SEsoLayer& layer) {
    const auto number = [this](std::int32_t id) {
        const auto found = m_objectIds.find(id);
        return m_isWide || id < 0 ? id : found == m_objectIds.end() ? -1 : found->second;
    };
    std::erase_if(layer.commands, [&](SEsoCommand& command) {
        command.object = number(command.object);
        auto* const set = std::get_if<SEsoObjectSet>(&command.data);
        if (set) {
            set->parent = number(set->parent);
        }
        return !IsObjectId(command.object) || (set && !IsObjectId(set->parent));
    });
}

void EsoReader::FindNestedLayers() {
    for (SEsoLayer& layer : m_layers) {
        for (SEsoCommand& command : layer.commands) {
            auto* const set = std::get_if<SEsoObjectSet>(&command.data);
            if (!set || set->nestedLayer < 0) {
                continue;
            }
            const std::u16string& name = m_nestedNames[static_cast<std::size_t>(set->nestedLayer)];
            const auto found = std::ranges::find(m_layers, name, &SEsoLayer::name);
            set->nestedLayer = found == m_layers.end() ? -1 : static_cast<std::int32_t>(found - m_layers.begin());
        }
    }
}

/// The marker commands between the first object that splits in this way and the next object.
std::int32_t CountMarkers(const SEsoLayer& layer, std::uint32_t splitFlags) {
    std::int32_t count = 0;
    bool counts = false;
    for (const SEsoCommand& command : layer.commands) {
        if (const auto* const set = std::get_if<SEsoObjectSet>(&command.data)) {
            if (counts) {
                break;
            }
            counts = (set->flags & splitFlags) != 0;
        }
        count += counts && command.kind == EsoKind::Marker ? 1 : 0;
    }
    return count;
}

}  // namespace

EsoFileCode EsoFileRead(std::span<const std::byte> bytes, std::u16string_view layer, const SEsoNameChange& change,
                        SEsoFileData& data) {
    data = {};
    EsoReader reader(bytes, change);
    if (const EsoFileCode code = reader.ReadHeader(); code != EsoFileCode::Ok) {
        return code;
    }
    std::vector<SEsoLayer> layers = reader.ReadLayers();
    data.fault = reader.GetFault();
    const auto found =
        std::find_if(layers.rbegin(), layers.rend(), [&](const auto& each) { return each.name == layer; });
    if (found == layers.rend()) {
        return EsoFileCode::NoSuchLayer;
    }
    data.played = static_cast<std::size_t>(layers.rend() - found) - 1;
    data.markerCountA = CountMarkers(*found, EsoFlag::Split4 | EsoFlag::Split8);
    data.markerCountB = CountMarkers(*found, EsoFlag::Split10);
    data.layers = std::move(layers);
    return EsoFileCode::Ok;
}
