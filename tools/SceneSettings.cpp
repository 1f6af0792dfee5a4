#include "SceneSettings.h"

#include <numbers>

#include "VGSBackGround.h"
#include "VGSBloom.h"
#include "VGSCamera.h"
#include "VGSFog.h"
#include "VGSLight.h"

template <typename Record, typename ReadOption>
void SceneSettings::Add(SceneWords& words, ReadOption&& readOption) {
    Record record;
    record.name = words.Name();
    record.flags = m_kinds.insert(Record::Kind).second ? CVGSIO::FlagOn : 0;
    while (!words.AtEnd()) {
        const std::string word = words.Next();
        if (!readOption(record, word)) {
            SceneWords::Refuse(word);
        }
    }
    m_writer.Add(record);
}

void SceneSettings::Read(const std::string& kind, SceneWords& words) {
    const auto set = [](bool isMeant, auto& field, auto value) {
        if (isMeant) {
            field = value();
        }
        return isMeant;
    };
    const auto number = [&] { return words.Number(); };
    const auto byte = [&] { return words.Byte(); };
    const auto color = [&] { return words.Color(); };
    if (kind == "background") {
        Add<CVGSBackGround>(
            words, [&](auto& ground, const std::string& word) { return set(word == "color", ground.color, color); });
    } else if (kind == "light") {
        Add<CVGSLight>(words, [&](auto& light, const std::string& word) {
            return set(word == "direction", light.direction, [&] { return words.Vector(); }) ||
                   set(word == "diffuse", light.diffuse, color) || set(word == "ambient", light.ambient, color) ||
                   set(word == "specular", light.specular, color);
        });
    } else if (kind == "fog") {
        Add<CVGSFog>(words, [&](auto& fog, const std::string& word) {
            return set(word == "start", fog.start, number) || set(word == "end", fog.end, number) ||
                   set(word == "color", fog.color, color);
        });
    } else if (kind == "camera") {
        const auto angle = [&] { return words.Number() * std::numbers::pi_v<float> / 180; };
        Add<CVGSCamera>(words, [&](auto& camera, const std::string& word) {
            return set(word == "view", camera.lens.fieldOfView, angle) ||
                   set(word == "near", camera.lens.nearPlane, number) ||
                   set(word == "far", camera.lens.farPlane, number);
        });
    } else if (kind == "glow") {
        Add<CVGSBloom>(words, [&](auto& glow, const std::string& word) {
            return set(word == "blur", glow.blur, byte) || set(word == "power", glow.power, byte) ||
                   set(word == "shade", glow.shade, byte);
        });
    } else {
        SceneWords::Refuse(kind);
    }
}
