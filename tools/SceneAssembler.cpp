#include "SceneAssembler.h"

#include <algorithm>
#include <map>
#include <memory>
#include <set>
#include <stdexcept>

#include "SceneKeys.h"
#include "SceneSettings.h"
#include "SceneShapes.h"
#include "SceneWriter.h"
#include "SourceText.h"
#include "VGSObject.h"
#include "text/Text.h"

namespace {

constexpr std::uint32_t UsualLooks = CVGSIO::FlagOn | CVGSMaterial::Smooth | CVGSMaterial::Solid |
                                     CVGSMaterial::HideCounterClockwise | CVGSMaterial::WritesDepth |
                                     CVGSMaterial::Lit | CVGSMaterial::Fogged | CVGSMaterial::Filtered;
constexpr SceneSwitch MaterialLooks[] = {
    {"hidden", 0, CVGSIO::FlagOn},
    {"flat", 0, CVGSMaterial::Smooth},
    {"wire", 0, CVGSMaterial::Solid},
    {"twosided", CVGSMaterial::TwoSided},
    {"inside", CVGSMaterial::HideClockwise, CVGSMaterial::HideCounterClockwise},
    {"nodepth", 0, CVGSMaterial::WritesDepth},
    {"unlit", 0, CVGSMaterial::Lit},
    {"nofog", 0, CVGSMaterial::Fogged},
    {"unfiltered", 0, CVGSMaterial::Filtered},
};
constexpr SceneSwitch MaterialBlends[] = {
    {"transparent", CVGSMaterial::Transparent},
    {"add", CVGSMaterial::Add},
    {"multiply", CVGSMaterial::Multiply},
    {"addcolor", CVGSMaterial::AddColor},
    {"point", CVGSMaterial::Point1},
    {"multiplycolor", CVGSMaterial::MultiplyColor},
    {"blend2", CVGSMaterial::Blend2},
    {"add2", CVGSMaterial::Add2},
    {"multiply2", CVGSMaterial::Multiply2},
    {"addcolor2", CVGSMaterial::AddColor2},
    {"point2", CVGSMaterial::Point2},
    {"multiplycolor2", CVGSMaterial::MultiplyColor2},
};
constexpr SceneSwitch ObjectLooks[] = {
    {"hidden", 0, CVGSIO::FlagOn},
    {"notextures", CVGSObject::NoTextures},
    {"nosecond", CVGSObject::NoSecondTexture},
    {"wire", CVGSObject::Wireframe},
    {"flat", CVGSObject::Flat},
    {"twosided", CVGSObject::NoCulling},
    {"unlit", CVGSObject::Unlit},
    {"nofog", CVGSObject::NoFog},
    {"unfiltered", CVGSObject::Unfiltered},
};

/// A name that something must have, and the line that says so.
struct Mention {
    std::size_t line;
    std::string kind;
    std::u16string name;
};

class SceneAssembler {
public:
    explicit SceneAssembler(std::span<const std::u16string> pictures) {
        m_names["picture"].insert(pictures.begin(), pictures.end());
    }

    void ReadLine(const std::string& line, std::size_t number) {
        m_line = number;
        SceneWords words(line);
        if (words.AtEnd()) {
            return;
        }
        const std::string first = words.Next();
        if (line.front() == ' ' || line.front() == '\t') {
            ReadPart(first, words);
        } else {
            ReadRecord(first, words);
        }
        if (!words.AtEnd()) {
            SceneWords::Refuse(words.Next());
        }
    }

    std::vector<std::byte> Finish() {
        for (const Mention& mention : m_mentions) {
            if (!m_names[mention.kind].contains(mention.name)) {
                throw SourceMistake(mention.line, "there is no " + mention.kind + " \"" + ToUtf8(mention.name) + "\"");
            }
        }
        AddAll(m_materials);
        AddAll(m_meshes);
        AddAll(m_objects);
        return m_writer.Take();
    }

private:
    template <typename Record>
    using Records = std::vector<std::unique_ptr<Record>>;

    template <typename Record>
    void AddAll(const Records<Record>& records) {
        for (const auto& record : records) {
            m_writer.Add(*record);
        }
    }

    template <typename Record>
    Record& AddRecord(Records<Record>& records, const std::string& kind, SceneWords& words) {
        Record& record = *records.emplace_back(std::make_unique<Record>());
        record.name = words.Name();
        if (!m_names[kind].insert(record.name).second) {
            throw std::runtime_error("there is another " + kind + " of this name");
        }
        return record;
    }

    void ReadRecord(const std::string& kind, SceneWords& words) {
        m_keys = {};
        m_track = 0;
        m_mesh = nullptr;
        if (kind == "material") {
            ReadMaterial(words);
        } else if (kind == "mesh") {
            m_mesh = &AddRecord(m_meshes, kind, words);
            m_mesh->flags = CVGSIO::FlagOn;
        } else if (kind == "object") {
            ReadObject(words);
        } else {
            m_settings.Read(kind, words);
        }
    }

    void ReadMaterial(SceneWords& words) {
        CVGSMaterial& material = AddRecord(m_materials, "material", words);
        material.flags = UsualLooks;
        while (!words.AtEnd()) {
            const std::string word = words.Next();
            if (word == "picture" || word == "second") {
                const std::size_t n = word == "second";
                material.textureNames[n] = words.Name();
                material.flags |= n == 0 ? CVGSMaterial::Texture1 : CVGSMaterial::Texture2;
                m_mentions.push_back({m_line, "picture", material.textureNames[n]});
            } else if (word == "alpha") {
                material.alphaReference = words.Byte();
            } else if (word == "power") {
                material.power = words.Number();
            } else if (SVGSColor* color = ColorOf(material, word)) {
                *color = words.Color();
            } else if (!ApplySceneSwitch(MaterialLooks, word, material.flags) &&
                       !ApplySceneSwitch(MaterialBlends, word, material.blend)) {
                SceneWords::Refuse(word);
            }
        }
        m_keys = material.keys;
        m_commands = MaterialCommands;
    }

    static SVGSColor* ColorOf(CVGSMaterial& material, const std::string& word) {
        return word == "diffuse"    ? &material.diffuse
               : word == "specular" ? &material.specular
               : word == "ambient"  ? &material.ambient
               : word == "emissive" ? &material.emissive
                                    : nullptr;
    }

    void ReadObject(SceneWords& words) {
        CVGSObject& object = AddRecord(m_objects, "object", words);
        object.meshName = object.name;
        object.flags = CVGSIO::FlagOn;
        while (!words.AtEnd()) {
            const std::string word = words.Next();
            if (word == "mesh") {
                object.meshName = words.Name();
            } else if (word == "order") {
                object.drawOrder = static_cast<std::uint32_t>(words.Number());
            } else if (word == "at") {
                object.transform.position = words.Vector();
            } else if (word == "turn") {
                object.transform.rotation = words.Vector();
            } else if (word == "scale") {
                object.transform.scale = words.Vector();
            } else if (!ApplySceneSwitch(ObjectLooks, word, object.flags)) {
                SceneWords::Refuse(word);
            }
        }
        m_mentions.push_back({m_line, "mesh", object.meshName});
        m_keys = object.keys;
        m_commands = ObjectCommands;
    }

    /// A shape of a mesh, or a key.
    void ReadPart(const std::string& word, SceneWords& words) {
        if (m_mesh) {
            ReadShape(word, words);
        } else if (m_keys.empty()) {
            throw std::runtime_error("nothing stands above that has parts");
        } else if (word == "track") {
            m_track = static_cast<std::size_t>(words.Byte()) - 1;
            if (m_track >= m_keys.size()) {
                throw std::runtime_error("there are tracks from 1 to " + std::to_string(m_keys.size()));
            }
        } else {
            m_keys[m_track].push_back(ReadSceneKey(m_commands, word, words));
        }
    }

    void ReadShape(const std::string& shape, SceneWords& words) {
        const std::u16string material = words.Name();
        ScenePlace place;
        int sides = 16;
        std::vector<std::vector<float>> rows;
        while (!words.AtEnd()) {
            const std::string word = words.Next();
            if (word == "at") {
                place.at = words.Vector();
            } else if (word == "size") {
                place.size = words.Vector();
            } else if (word == "tiles") {
                place.tilesAcross = words.Number();
                place.tilesUp = words.Number();
            } else if (word == "color") {
                const SVGSColor color = words.Color();
                place.color = D3DCOLOR::Argb(color.a, color.r, color.g, color.b);
            } else if (word == "sides") {
                sides = static_cast<int>(words.Number());
            } else if (word == "rows") {
                rows = ReadRows(words);
            } else {
                SceneWords::Refuse(word);
            }
        }
        m_mentions.push_back({m_line, "material", material});
        if (shape == "plane") {
            AddShape(material, MakePlane(place));
        } else if (shape == "wall") {
            AddShape(material, MakeWall(place));
        } else if (shape == "box") {
            AddShape(material, MakeBox(place));
        } else if (shape == "cylinder") {
            AddShape(material, MakeCylinder(place, sides));
        } else if (shape == "heights") {
            AddShape(material, MakeHeights(place, rows));
        } else {
            SceneWords::Refuse(shape);
        }
    }

    static std::vector<std::vector<float>> ReadRows(SceneWords& words) {
        std::vector<std::vector<float>> rows(1);
        while (words.IsNumber()) {
            rows.back().push_back(words.Number());
            if (words.Take("/")) {
                rows.emplace_back();
            }
        }
        return rows;
    }

    /// Shapes of one material are drawn together.
    void AddShape(const std::u16string& material, const SceneShape& shape) {
        constexpr std::size_t Most = 0x10000;

        const std::size_t first = m_mesh->vertices.size();
        if (first + shape.vertices.size() > Most) {
            throw std::runtime_error("the mesh has too many corners");
        }
        m_mesh->vertices.insert(m_mesh->vertices.end(), shape.vertices.begin(), shape.vertices.end());
        auto subset = std::find_if(m_mesh->subsets.begin(), m_mesh->subsets.end(),
                                   [&](const SVGSSubset& other) { return other.materialName == material; });
        if (subset == m_mesh->subsets.end()) {
            subset = m_mesh->subsets.emplace(subset);
            subset->materialName = material;
        }
        for (SVGSSubset::Triangle triangle : shape.triangles) {
            for (std::uint16_t& vertex : triangle) {
                vertex = static_cast<std::uint16_t>(first + vertex);
            }
            subset->triangles.push_back(triangle);
        }
    }

    SceneWriter m_writer;
    SceneSettings m_settings{m_writer};
    std::size_t m_line = 0;
    Records<CVGSMaterial> m_materials;
    Records<CVGSMesh> m_meshes;
    Records<CVGSObject> m_objects;
    std::map<std::string, std::set<std::u16string>> m_names;  // by kind
    std::vector<Mention> m_mentions;

    // What the indented lines belong to.
    CVGSMesh* m_mesh = nullptr;
    std::span<std::vector<SVGSKey>> m_keys;
    std::size_t m_track = 0;
    std::span<const std::string_view> m_commands;
};

}  // namespace

std::vector<std::byte> AssembleScene(std::string_view text, std::span<const std::u16string> pictures) {
    SceneAssembler assembler(pictures);
    ReadSourceLines(text,
                    [&](std::string_view line, std::size_t number) { assembler.ReadLine(std::string(line), number); });
    return assembler.Finish();
}
