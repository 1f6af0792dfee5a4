#include "CockpitPictures.h"

#include "AnimationWriter.h"
#include "CockpitArt.h"
#include "DataFileWriter.h"
#include "FloorSelectArt.h"
#include "SoundFiles.h"
#include "SourceText.h"
#include "StagePictures.h"
#include "WagWriter.h"
#include "art/Pictures.h"
#include "text/Format.h"

namespace fs = std::filesystem;

namespace {

constexpr Ink People[] = {Ink::Hex(0xD8404A), Ink::Hex(0x3CB45A), Ink::Hex(0x30B4C0), Ink::Hex(0x9A62A8)};

struct Member {
    std::string walk, remarks;         ///< What her animations are called.
    std::string side, turned;          ///< And her pictures for them.
    std::u16string_view falls, sinks;  ///< What she says.
    Picture calm{}, smiling{};
};

std::vector<Member> PaintMembers(const std::vector<Fighter>& fighters) {
    std::vector<Member> members{
        {"dlv", "dlw", "D_歩き_Dalva_横.png", "D_歩き_Dalva_振り向き.png", u"哇啊啊——！", u"我去看看！"},
        {"svl", "svl", "D_歩き_Sarvel_横.png", "D_歩き_Sarvel_振り向き.png", u"這裡有洞！？", u"地板好冷……"},
        {"mrl", "mrl", "D_歩き_Mirel_横.png", "D_歩き_Mirel_振り向き.png", u"我沒事——！", u"噓，安靜。"},
        {"otr", "otr", "D_歩き_Ottra_横.png", "D_歩き_Ottra_頭正面.png", u"接住我！", u"後面交給我。"}};
    for (std::size_t i = 0; i < members.size(); ++i) {
        members[i].calm = fighters[i].look(Mood::Calm);
        members[i].smiling = fighters[i].look(Mood::Smiling);
    }
    return members;
}

void WriteContainer(const fs::path& folder, const std::vector<Member>& members,
                    const std::vector<std::u16string_view>& names) {
    std::vector<WagEntry> pictures;
    const auto add = [&](std::u16string_view name, const Picture& picture) {
        pictures.push_back({.picture = EncodePng(picture), .names = {std::u16string(name)}});
    };
    const auto name = [](CockpitImage image) { return CockpitImageNames[static_cast<std::size_t>(image)]; };
    add(name(CockpitImage::Atlas), PaintCockpit(names));
    add(name(CockpitImage::Subtitles), PaintCockpitSubtitles());
    add(name(CockpitImage::Shutter), PaintCockpitShutter(false));
    add(name(CockpitImage::OmenShutter), PaintCockpitShutter(true));
    add(name(CockpitImage::Hints), PaintCockpitHints());
    add(name(CockpitImage::Exclamation), PaintExclamation());
    for (std::size_t i = 0; i < members.size(); ++i) {
        add(CockpitImageNames[static_cast<std::size_t>(CockpitImage::Portrait1) + i],
            PaintRarePortrait(members[i].smiling, People[i]));
    }
    for (int place = 1; place <= 4; ++place) {
        for (const bool isExtra : {false, true}) {
            const char16_t* const suffix = isExtra ? u"a" : u"";
            add(Format(name(CockpitImage::Wall), place, suffix), PaintCockpitWall(place, isExtra));
            add(Format(name(CockpitImage::Passer), place, suffix), PaintCockpitPasser(place, isExtra));
        }
    }
    add(FloorSelectArt::Picture, PaintFloorSelect());
    add(DefeatPicture, PaintDefeat());
    WriteDataFile(folder / "cockpit.wag", MakeWag(CockpitPictures, pictures));
}

std::vector<std::byte> MakeCheckedAnimation(std::string_view source) {
    return MakeAnimation(source, {.sound = CheckAnimationSound});
}

std::string Replaced(std::string text, std::string_view word, std::string_view meaning) {
    for (std::size_t at = text.find(word); at != std::string::npos; at = text.find(word, at + meaning.size())) {
        text.replace(at, word.size(), meaning);
    }
    return text;
}

/// The same in all four places.
std::string ForAllPlaces(const std::string& layer) {
    std::string text;
    for (const char* const place : {"演出１", "演出２", "演出３", "演出４"}) {
        text += Replaced(layer, "LAYER", place) + "\n";
    }
    return text;
}

void WriteMembers(const fs::path& sources, const fs::path& data, const std::vector<Member>& members) {
    const std::string steps = ReadSource(sources / "steps.txt"), walker = ReadSource(sources / "walker.txt");
    const std::string falls = ForAllPlaces(ReadSource(sources / "falls.txt"));
    const std::string sinks = ForAllPlaces(ReadSource(sources / "sinks.txt"));
    for (const Member& member : members) {
        const auto write = [&](const std::string& name, const char* source, const std::string& text,
                               std::string_view picture) {
            WriteDataFile(data / "dgcp" / (name + ".eso"), InSource(sources / source, [&] {
                              return MakeCheckedAnimation(Replaced(text, "PICTURE", picture));
                          }));
        };
        const auto paint = [&](const std::string& name, const Picture& picture) {
            WriteDataFile(data / "dgsg" / name, EncodePng(picture));
        };
        write("walk_" + member.walk + "_null", "steps.txt", steps, {});
        write("walk_" + member.walk + "_img", "walker.txt", walker, member.side);
        write("12_fall_" + member.remarks, "falls.txt", falls, "falls_" + member.remarks + ".png");
        write("11_under_" + member.remarks, "sinks.txt", sinks, "sinks_" + member.remarks + ".png");
        paint(member.side, PaintWalker(member.calm, false));
        paint(member.turned, PaintWalker(member.smiling, true));
        paint("falls_" + member.remarks + ".png", PaintRemark(member.smiling, member.falls));
        paint("sinks_" + member.remarks + ".png", PaintRemark(member.calm, member.sinks));
    }
}

void WriteStagings(const fs::path& sources, const fs::path& data) {
    for (const char* const name : {"found", "prowl", "cheer", "omen", "hyper_battle", "extra_floor"}) {
        const std::string file = name;
        WriteDataFile(data / "dgcp" / (file + ".eso"), MakeFromSource(sources / (file + ".txt"), MakeCheckedAnimation));
    }
    constexpr Ink Warm = Ink::Hex(0xFFE070), Red = Ink::Hex(0xFF8070), Violet = Ink::Hex(0xD0A8F0);
    const std::pair<const char*, Picture> pictures[] = {{"chest.png", PaintChest()},
                                                        {"shade.png", PaintShade(PaintDrownedGuard())},
                                                        {"strong.png", PaintCutInBand(u"強敵！", Red)},
                                                        {"cheer.png", PaintCutInBand(u"勝利！", Warm)},
                                                        {"again.png", PaintCutInBand(u"連戰！", Red)},
                                                        {"omen.png", PaintCutInBand(u"……！？", Violet)},
                                                        {"extra.png", PaintCutInBand(u"寶藏樓層！", Warm)}};
    for (const auto& [name, picture] : pictures) {
        WriteDataFile(data / "dgsg" / name, EncodePng(picture));
    }
}

}  // namespace

void WriteCockpit(const fs::path& sources, const fs::path& data, const std::vector<Fighter>& fighters) {
    const std::vector<Member> members = PaintMembers(fighters);
    WriteContainer(data / "DG", members, ListNames(fighters));
    WriteMembers(sources, data, members);
    WriteStagings(sources, data);
}
