#include "AnimationWriter.h"

#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>

#include "EsoFile.h"
#include "ScenarioTokens.h"
#include "SourceText.h"
#include "app/ByteWriter.h"
#include "text/Text.h"

namespace {

constexpr std::size_t LayerNameUnits = 32, FileNameUnits = 130;

struct Object {
    std::string name;
    EsoObjectType type{};
    std::uint32_t flags = 0;
};

struct Layer {
    std::u16string name;
    std::int32_t width = 0, height = 0;
    float length = 0;
    std::vector<Object> objects;
    std::vector<std::u16string> nested;
    std::uint32_t commandCount = 0;
    ByteWriter commands;
};

struct Time {
    float start = 0, end = 0;
};

[[noreturn]] void Refuse(const std::string& why) {
    throw std::runtime_error(why);
}

std::u16string FixedName(const std::string& text, std::size_t units) {
    std::u16string name = FromUtf8(text);
    if (name.empty()) {
        Refuse("a name is missing");
    }
    if (name.size() >= units) {
        Refuse("\"" + text + "\" is too long");
    }
    return name;
}

struct ValueCommand {
    std::string_view word;
    EsoKind kind;
    std::size_t values;
};
constexpr ValueCommand ValueCommands[] = {
    {"move", EsoKind::Position, 3},
    {"scale", EsoKind::Scale, 3},
    {"pivot", EsoKind::Pivot, 3},
    {"turn", EsoKind::BaseRotation, 3},
    {"alpha", EsoKind::Alpha, 1},
    {"turnx", EsoKind::RotateX, 1},
    {"turny", EsoKind::RotateY, 1},
    {"turnz", EsoKind::RotateZ, 1},
    {"eye", EsoKind::CameraEye, 3},
    {"look", EsoKind::CameraAt, 3},
    {"angles", EsoKind::CameraBaseAngles, 3},
    {"roll", EsoKind::CameraRoll, 1},
    {"pitch", EsoKind::CameraPitch, 1},
    {"yaw", EsoKind::CameraYaw, 1},
    {"zoom", EsoKind::CameraZoom, 1},
};

struct FlagWord {
    std::string_view word;
    std::uint32_t flag;
};
constexpr FlagWord FlagWords[] = {
    {"shadow", EsoFlag::Shadow},    {"screen", EsoFlag::OnScreen},  {"below", EsoFlag::OnScreenInPass1},
    {"depth", EsoFlag::TestsDepth}, {"center", EsoFlag::Center},    {"marker1", EsoFlag::Marker1},
    {"marker2", EsoFlag::Marker2},  {"marker3", EsoFlag::Marker3},  {"noskip", EsoFlag::NoSkip},
    {"result", EsoFlag::Event11},   {"conclude", EsoFlag::Event18}, {"cover", EsoFlag::Event19},
    {"hidehud", EsoFlag::Event22},  {"showhud", EsoFlag::Event23},
};

class AnimationSource {
public:
    explicit AnimationSource(const AnimationNames& names) : m_names(names) {}

    void ReadLine(std::string_view text);
    std::vector<std::byte> Finish();

private:
    void ReadLayer();
    void ReadCommand(const std::string& word);
    bool ReadObject(const std::string& word);
    void ReadObjectWords(SEsoObjectSet& set);
    void ReadNested(std::u16string& nested, std::array<float, 2>& times);
    void ReadValues(const ValueCommand& command);
    void ReadCurve();
    void ReadSound();
    void ReadShake();
    Time ReadTime();
    std::array<float, 3> ReadVector();

    Layer& Current();
    std::int32_t FindObject(const std::string& name);
    std::int32_t AddObject(Object object);
    void BeginCommand(std::int32_t object, EsoKind kind, Time time);
    void WriteObjectSet(std::int32_t id, const SEsoObjectSet& set, const std::u16string& nested = {},
                        std::array<float, 2> times = {});
    void WriteKeys(std::span<const float> start, std::span<const float> end, std::size_t half);
    void CheckNested(const Layer& layer, std::vector<const Layer*> outer) const;

    const AnimationNames& m_names;
    std::vector<Layer> m_layers;
    ScenarioTokens m_line;
    Time m_time;             // of the command that is read
    bool m_isTimed = false;  // it has a time of its own
};

Layer& AnimationSource::Current() {
    if (m_layers.empty()) {
        Refuse("a layer comes first");
    }
    return m_layers.back();
}

void AnimationSource::ReadLine(std::string_view text) {
    m_line = ScenarioTokens(text);
    if (m_line.AtEnd()) {
        return;
    }
    if (m_line.Take("layer")) {
        ReadLayer();
    } else {
        m_isTimed = m_line.IsNumber();
        m_time = m_isTimed ? ReadTime() : Time{0, Current().length};
        ReadCommand(m_line.Word());
    }
    m_line.ExpectEnd();
}

void AnimationSource::ReadLayer() {
    Layer layer;
    layer.name = FixedName(m_line.Name(), LayerNameUnits);
    if (std::ranges::find(m_layers, layer.name, &Layer::name) != m_layers.end()) {
        Refuse("there is a layer of this name");
    }
    if (MbToWide(WideToMb(layer.name, CodePage::Japanese), CodePage::Japanese) != layer.name) {
        Refuse("players ask for a layer in Japanese, and this name can't be said in it");
    }
    layer.width = m_line.Number();
    layer.height = m_line.Number();
    layer.length = m_line.Decimal();
    if (layer.width <= 0 || layer.height <= 0 || EsoFramesFromSeconds(layer.length) <= 0) {
        Refuse("the layer is empty");
    }
    m_layers.push_back(std::move(layer));
}

Time AnimationSource::ReadTime() {
    std::string word = m_line.Word();
    const std::size_t dots = word.find("..");
    Time time;
    time.start = time.end = ScenarioTokens(word.substr(0, dots)).Decimal();
    if (dots != word.npos) {
        time.end = ScenarioTokens(word.substr(dots + 2)).Decimal();
    }
    if (time.start < 0 || time.end < time.start || time.start >= Current().length) {
        Refuse("nothing happens at this time");
    }
    return time;
}

std::array<float, 3> AnimationSource::ReadVector() {
    const float x = m_line.Decimal(), y = m_line.Decimal(), z = m_line.Decimal();
    return {x, y, z};
}

std::int32_t AnimationSource::FindObject(const std::string& name) {
    const std::vector<Object>& objects = Current().objects;
    const auto found = std::ranges::find(objects, name, &Object::name);
    if (found == objects.end()) {
        Refuse("there is no object \"" + name + "\"");
    }
    return static_cast<std::int32_t>(found - objects.begin());
}

std::int32_t AnimationSource::AddObject(Object object) {
    std::vector<Object>& objects = Current().objects;
    if (!object.name.empty() && std::ranges::find(objects, object.name, &Object::name) != objects.end()) {
        Refuse("there is an object of this name");
    }
    if (objects.size() == EsoObjectIds) {
        Refuse("there are too many objects");
    }
    objects.push_back(std::move(object));
    return static_cast<std::int32_t>(objects.size()) - 1;
}

void AnimationSource::BeginCommand(std::int32_t object, EsoKind kind, Time time) {
    ByteWriter& commands = Current().commands;
    ++Current().commandCount;
    commands.Write(object);
    commands.Write(time.start);
    commands.Write(static_cast<std::uint32_t>(kind));
    commands.Write(time.end);
}

void AnimationSource::ReadCommand(const std::string& word) {
    if (ReadObject(word)) {
        return;
    }
    const auto values = std::ranges::find(ValueCommands, word, &ValueCommand::word);
    ByteWriter& commands = Current().commands;
    if (values != std::end(ValueCommands)) {
        ReadValues(*values);
    } else if (word == "texture") {
        const std::int32_t object = FindObject(m_line.Name());
        const std::string file = m_line.Name();
        if (!file.ends_with(".png")) {
            Refuse("pictures are PNG files");
        }
        m_names.picture(file);
        BeginCommand(object, EsoKind::Texture, m_time);
        commands.WriteFixedText(FixedName(file.substr(0, file.size() - 4), FileNameUnits), FileNameUnits);
    } else if (word == "show" || word == "hide") {
        BeginCommand(FindObject(m_line.Name()), EsoKind::Visible, m_time);
        commands.Write(std::uint32_t{0});
        commands.Write(std::int32_t{word == "show"});
    } else if (word == "marker") {
        const std::int32_t object = FindObject(m_line.Name());
        constexpr std::uint32_t Heard = EsoFlag::Marker1 | EsoFlag::Marker2 | EsoFlag::Marker3 | EsoFlag::AnySplit;
        const Object& owner = Current().objects[static_cast<std::size_t>(object)];
        if (!(owner.flags & Heard) && owner.type != EsoObjectType::Camera) {
            Refuse("nobody hears of this object's markers");
        }
        BeginCommand(object, EsoKind::Marker, m_time);
        commands.Write(std::uint32_t{0});
    } else if (word == "curve") {
        ReadCurve();
    } else if (word == "sound") {
        ReadSound();
    } else if (word == "silence") {
        BeginCommand(-1, EsoKind::SoundStopAll, m_time);
        commands.Fill(12);
    } else if (word == "shake") {
        ReadShake();
    } else if (word == "offset") {
        BeginCommand(-1, EsoKind::Offset, m_time);
        commands.Fill(8);
        for (int axis = 0; axis < 3; ++axis) {
            commands.Write(m_line.Number());
        }
    } else {
        Refuse("\"" + word + "\" is no command");
    }
}

bool AnimationSource::ReadObject(const std::string& word) {
    static const std::map<std::string_view, EsoObjectType> Types = {{"object", {}},
                                                                    {"quad", EsoObjectType::ColoredQuad},
                                                                    {"camera", EsoObjectType::Camera},
                                                                    {"nested", EsoObjectType::NestedLayer}};
    const auto type = Types.find(word);
    if (type == Types.end()) {
        return false;
    }
    SEsoObjectSet set{.type = type->second};
    const std::string name = m_line.Name();
    std::u16string nested;
    std::array<float, 2> times{};
    if (set.type == EsoObjectType::ColoredQuad) {
        set.width = m_line.Number();
        set.height = m_line.Number();
        std::array<std::uint8_t, 4> parts;
        for (std::uint8_t& part : parts) {
            part = static_cast<std::uint8_t>(std::clamp(m_line.Decimal(), 0.0f, 1.0f) * 255);
        }
        set.color = D3DCOLOR::Argb(parts[3], parts[0], parts[1], parts[2]);
    } else if (set.type == EsoObjectType::Camera) {
        set.camera = m_line.Number();
        set.cameraWeight = m_line.Number();
        if (set.camera < 0 || set.camera >= EsoCameraLimit) {
            Refuse("cameras are numbered from 0 to 19");
        }
    } else if (set.type == EsoObjectType::NestedLayer) {
        ReadNested(nested, times);
    }
    ReadObjectWords(set);
    WriteObjectSet(AddObject({name, set.type, set.flags}), set, nested, times);
    return true;
}

void AnimationSource::ReadNested(std::u16string& nested, std::array<float, 2>& times) {
    nested = FixedName(m_line.Name(), LayerNameUnits);
    m_line.Expect("from");
    times[0] = m_line.Decimal();
    m_line.Expect("to");
    times[1] = m_line.Decimal();
    if (times[0] < 0 || times[1] <= times[0] || times[0] >= Current().length) {
        Refuse("nothing happens at this time");
    }
    Current().nested.push_back(nested);
}

void AnimationSource::ReadObjectWords(SEsoObjectSet& set) {
    while (!m_line.AtEnd()) {
        const std::string word = m_line.Word();
        const auto flag = std::ranges::find(FlagWords, word, &FlagWord::word);
        if (flag != std::end(FlagWords)) {
            set.flags |= flag->flag;
        } else if (word == "add") {
            set.blendBits |= 1;
        } else if (word == "parent") {
            set.parent = FindObject(m_line.Name());
        } else if (word == "flags") {
            set.flags |= static_cast<std::uint32_t>(m_line.Number());
        } else {
            Refuse("\"" + word + "\" is nothing that an object can be");
        }
    }
}

void AnimationSource::WriteObjectSet(std::int32_t id, const SEsoObjectSet& set, const std::u16string& nested,
                                     std::array<float, 2> times) {
    BeginCommand(id, EsoKind::ObjectSet, m_time);
    ByteWriter& commands = Current().commands;
    commands.Write(times[0]);  // when it appears: at once, but for nested layers
    commands.Fill(4);
    commands.Write(times);
    commands.Fill(4);
    commands.Write(set.width);
    commands.Write(set.height);
    commands.Write(set.type);
    commands.Fill(4);
    commands.WriteFixedText(nested, LayerNameUnits);
    commands.Write(set.blendBits);
    for (const std::uint8_t part : {set.color.Alpha(), set.color.Red(), set.color.Green(), set.color.Blue()}) {
        commands.Write(static_cast<float>(part) / 255);
    }
    commands.Write(set.flags);
    commands.Write(set.parent);
    commands.Write(set.camera);
    commands.Write(set.cameraWeight);
}

/// Values at the start and at the end of a command's time. Each has room for `half` numbers, of which the last stay 0.
void AnimationSource::WriteKeys(std::span<const float> start, std::span<const float> end, std::size_t half) {
    ByteWriter& commands = Current().commands;
    for (const std::span<const float> values : {start, end}) {
        commands.WriteBytes(std::as_bytes(values));
        commands.Fill((half - values.size()) * sizeof(float));
    }
}

void AnimationSource::ReadValues(const ValueCommand& command) {
    const std::int32_t object = FindObject(m_line.Name());
    const bool isForCameras = command.kind >= EsoKind::CameraAt && command.kind <= EsoKind::CameraZoom;
    if (isForCameras && Current().objects[static_cast<std::size_t>(object)].type != EsoObjectType::Camera) {
        Refuse("this is no camera");
    }
    std::array<float, 3> start{}, end{};
    const auto read = [&](std::array<float, 3>& values) {
        std::generate_n(values.begin(), command.values, [&] { return m_line.Decimal(); });
    };
    read(start);
    end = start;
    if (m_line.Take("to")) {
        read(end);
    }
    BeginCommand(object, command.kind, m_time);
    const std::size_t half = command.values == 1 ? 6 : 8;
    WriteKeys(std::span(start).first(command.values), std::span(end).first(command.values), half);
    Current().commands.Fill(8);
}

void AnimationSource::ReadCurve() {
    const std::int32_t object = FindObject(m_line.Name());
    const std::array<float, 3> start = ReadVector();
    m_line.Expect("to");
    const std::array<float, 3> end = ReadVector();
    m_line.Expect("by");
    const std::array<float, 3> startControl = ReadVector();
    m_line.Expect("and");
    const std::array<float, 3> endControl = ReadVector();
    BeginCommand(object, EsoKind::PositionPath, m_time);
    WriteKeys(start, end, 8);
    Current().commands.Write(startControl);
    Current().commands.Write(endControl);
    Current().commands.Fill(8);
}

/// Each sound has an object of its own. One command makes this, one loads the sound, and one plays it.
void AnimationSource::ReadSound() {
    if (!m_isTimed) {
        Refuse("a sound begins at a time");
    }
    const std::string sound = m_line.Name();
    const std::u16string name = FixedName(sound, FileNameUnits);
    m_names.sound(sound);
    const std::int32_t object = AddObject({});
    const Time time{m_time.start, m_time.start};
    m_time = {};
    WriteObjectSet(object, {.type = EsoObjectType::SoundSource});
    BeginCommand(object, EsoKind::SoundLoad, {});
    Current().commands.WriteFixedText(name, FileNameUnits);
    BeginCommand(object, EsoKind::SoundPlay, time);
    Current().commands.Fill(12);
}

void AnimationSource::ReadShake() {
    BeginCommand(-1, EsoKind::CameraShake, m_time);
    ByteWriter& commands = Current().commands;
    commands.Fill(4);
    commands.Write(m_time.end);
    for (int number = 0; number < 4; ++number) {
        commands.Write(m_line.Number());
    }
}

/// What is nested must be there, must not contain itself, and shows nothing but pictures.
void AnimationSource::CheckNested(const Layer& layer, std::vector<const Layer*> outer) const {
    const auto refuse = [&](const char* why) { Refuse("layer \"" + ToUtf8(layer.name) + "\" " + why); };
    if (std::ranges::find(outer, &layer) != outer.end()) {
        refuse("contains itself");
    }
    const auto isPicture = [](const Object& object) {
        return object.type != EsoObjectType::ColoredQuad && object.type != EsoObjectType::Camera;
    };
    if (!outer.empty() && !std::ranges::all_of(layer.objects, isPicture)) {
        refuse("is nested and can only show pictures");
    }
    outer.push_back(&layer);
    for (const std::u16string& name : layer.nested) {
        const auto nested = std::ranges::find(m_layers, name, &Layer::name);
        if (nested == m_layers.end()) {
            refuse("contains a layer that isn't there");
        }
        CheckNested(*nested, outer);
    }
}

/// The bytes that EsoFileRead.cpp reads. What it passes over stays 0.
std::vector<std::byte> AnimationSource::Finish() {
    for (const Layer& layer : m_layers) {
        CheckNested(layer, {});
    }
    ByteWriter file;
    file.Fill(33);
    file.WriteText({"ES3", 4});
    for (const std::size_t number : {std::size_t{0}, std::size_t{0}, std::size_t{1}, std::size_t{0}, m_layers.size()}) {
        file.Write(static_cast<std::uint32_t>(number));
    }
    for (const Layer& layer : m_layers) {
        file.WriteFixedText(layer.name, LayerNameUnits);
        file.Fill(4);
        file.Write(layer.commandCount);
        file.Fill(12);
        file.Write(layer.length);
        file.Write(layer.width);
        file.Write(layer.height);
        file.Fill(4);
        file.Write(static_cast<std::uint32_t>(layer.commands.Size() + 4));
        file.WriteBytes(layer.commands.Data());
    }
    return file.Take();
}

}  // namespace

std::vector<std::byte> MakeAnimation(std::string_view source, const AnimationNames& names) {
    AnimationSource animation(names);
    ReadSourceLines(source, [&](std::string_view line, std::size_t /*number*/) { animation.ReadLine(line); });
    return animation.Finish();
}
