// make_sample <part> <sources> <target folder>: writes a part of the sample game. Each is made again when its own
// sources have changed (CMakeLists.txt).
#include <algorithm>
#include <array>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "Abilities.h"
#include "AnimationWriter.h"
#include "AppFolders.h"
#include "ArchiveWriter.h"
#include "BattlePictures.h"
#include "CockpitPictures.h"
#include "DataFileWriter.h"
#include "DefinitionCheck.h"
#include "DungeonMaps.h"
#include "DungeonScenes.h"
#include "Fighters.h"
#include "GameTables.h"
#include "KnownNames.h"
#include "Names.h"
#include "NeededNames.h"
#include "PicturePlaces.h"
#include "SampleMovie.h"
#include "SampleSounds.h"
#include "ScenarioAssembler.h"
#include "SceneAssembler.h"
#include "ScriptCommands.h"
#include "ScriptNames.h"
#include "SoundFiles.h"
#include "SourceText.h"
#include "StagePictures.h"
#include "TableNames.h"
#include "Tables.h"
#include "VariableWriter.h"
#include "WagWriter.h"
#include "app/Log.h"
#include "art/Pictures.h"
#include "battlescript/BattleCall.h"
#include "battlescript/BattleLabels.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "skillinfo/AbilityTrees.h"
#include "text/Text.h"
#include "theater/AdvTheaterScript.h"

namespace fs = std::filesystem;

namespace {

SampleNames ReadNames(const fs::path& sources) {
    return MakeFromSource(sources / "names.txt", [](std::string_view text) { return SampleNames(text); });
}

/// Commands answer in rv, and nothing can be saved without a variable of each kind.
CTevVariableDataBase ReadVariables(const fs::path& sources) {
    return MakeFromSource(sources / "variables.txt", [](std::string_view text) {
        CTevVariableDataBase variables = ParseVariableSource(text);
        const auto isGlobal = [](const auto& variable) { return variable.second < LocalVariableBit; };
        const auto result = variables.find(std::u16string(ScenarioResultName));
        if (result == variables.end() || isGlobal(*result) || std::ranges::none_of(variables, isGlobal)) {
            throw std::runtime_error("every game has \"local rv\" and a \"global\" variable, used or not");
        }
        return variables;
    });
}

/// The compiled story, as an archive.
void WriteStory(const fs::path& sources, const SampleNames& names, const CTevVariableDataBase& variables,
                const CheckScriptName& checkName, const fs::path& data) {
    CScriptCommandTable commands;
    FillScriptCommandTable(commands);
    std::vector<ArchiveEntry> entries{{u"sarvel.var", WriteVariableFile(variables)}};
    for (ArchiveEntry& script : AssembleScenarioFolder(sources / "story", commands.Words(), variables,
                                                       names.Constants(), nullptr, checkName)) {
        entries.push_back(std::move(script));
    }
    // The theater's scripts have words of their own, and none of the story's variables.
    for (ArchiveEntry& script : AssembleScenarioFolder(sources / "theater/scripts", GetTheaterCommandTable().Words(),
                                                       {}, {}, nullptr, checkName)) {
        entries.push_back(std::move(script));
    }
    WriteArchive(data / "tev.arc", entries);
}

void WriteBattleScripts(const fs::path& sources, const SampleNames& names, const CTevVariableDataBase& variables,
                        const CheckScriptName& checkName, const fs::path& data) {
    WriteArchive(data / "bscp.arc",
                 AssembleScenarioFolder(sources / "battles", GetBattleCommandTable().Words(), variables,
                                        names.Constants(), GetNeededBattleLabels, checkName));
}

/// Pictures of menus lie in plain folders, where they win over an archive's.
void WriteMenuPictures(const fs::path& folder) {
    WriteDataFile(folder / "logo.png", EncodePng(PaintLogo()));
    WriteDataFile(folder / "title.png", EncodePng(PaintTitle(false)));
    WriteDataFile(folder / "title2.png", EncodePng(PaintTitle(true)));
    WriteDataFile(folder / "titlelamps.png", EncodePng(PaintTitleLamps()));
    WriteDataFile(folder / "titlemenu.png", EncodePng(PaintTitleMenu()));
    WriteDataFile(folder / "ControlGuide.png", EncodePng(PaintControlGuide()));
    for (int number = 1; number <= 9; ++number) {
        WriteDataFile(folder / ("WaitScreen0" + std::to_string(number) + ".png"), EncodePng(PaintWaitScreen(number)));
    }
}

/// Lines of text become a picture that passes by.
void WriteStaffRole(const fs::path& sources, const fs::path& folder) {
    const Picture names = MakeFromSource(sources / "staff.txt", [](std::string_view text) {
        std::vector<std::u16string> lines;
        ReadSourceLines(text, [&lines](std::string_view line, std::size_t) {
            lines.push_back(FromUtf8(line.substr(0, line.find_last_not_of(" \t") + 1)));
        });
        return PaintStaffRole(lines);
    });
    WriteDataFile(folder / "staffrole01.png", EncodePng(names));
    WriteDataFile(folder / "staffground.png", EncodePng(PaintStaffGround()));
}

void WriteDialogArt(const fs::path& folder) {
    const WagEntry pictures[] = {{.picture = EncodePng(PaintDialogFrames())},
                                 {.picture = EncodePng(PaintDialogButtons())}};
    WriteDataFile(folder / "dialog.wag", MakeWag(u"dialog.wag", pictures));
    const WagEntry saveWindow[] = {{.picture = EncodePng(PaintSaveDataWindow())}};
    WriteDataFile(folder / "SaveDataWindow.wag", MakeWag(u"SaveDataWindow.wag", saveWindow));
}

/// What the panels of the story are cut from.
constexpr std::pair<std::u16string_view, Picture (*)()> PanelPictures[] = {{u"normal.wag", PaintSkin},
                                                                           {u"SystemTray.wag", PaintSystemTray},
                                                                           {u"Dest.wag", PaintChoices},
                                                                           {u"Log.wag", PaintBackLog}};

void WritePanelPictures(const fs::path& data) {
    for (const auto& [name, paint] : PanelPictures) {
        const WagEntry entry{.picture = EncodePng(paint())};
        WriteDataFile(data / "wnd" / name, MakeWag(name, {&entry, 1}));
    }
}

/// The program reads them in its own code page.
void WriteDefinition(const fs::path& source, const fs::path& file, void (*check)(std::string_view, const fs::path&)) {
    MakeFromSource(source, [&](std::string_view text) {
        const std::string content = WideToMb(FromUtf8(text));
        WriteDataFile(file, std::as_bytes(std::span(content)));
        check(text, file);
    });
}

void CheckSkinsAndPictures(std::string_view source, const fs::path& skins) {
    CheckSkins(source, skins, [](std::u16string_view picture) {
        return std::ranges::any_of(PanelPictures,
                                   [=](const auto& panel) { return CompareNoCase(panel.first, picture) == 0; });
    });
}

void WriteAnimation(const fs::path& source, const fs::path& folder, const AnimationNames& names) {
    WriteDataFile(folder / source.stem().concat(".eso"),
                  MakeFromSource(source, [&names](std::string_view text) { return MakeAnimation(text, names); }));
}

void WriteAnimations(const fs::path& sources, const fs::path& folder) {
    fs::remove_all(folder);  // also what has no source any more
    for (const fs::path& source : ListSources(sources)) {
        WriteAnimation(source, folder, {.sound = CheckAnimationSound});
    }
}

struct ScenePicture {
    std::string_view name;
    Picture (*paint)();
};
constexpr ScenePicture ScenePictures[] = {{"planks.png", PaintPlanks},
                                          {"water.png", PaintWater},
                                          {"grass.png", PaintGrass},
                                          {"night.png", PaintNightSky},
                                          {"foggy.png", PaintFoggyNight},
                                          {"fog.png", PaintFogBank},
                                          {"lighthouse.png", [] { return PaintLighthouse(true); }},
                                          {"dark-lighthouse.png", [] { return PaintLighthouse(false); }},
                                          {"island.png", PaintIsland},
                                          {"firs.png", PaintFirs},
                                          {"cottage.png", PaintSmallHouse},
                                          {"ship.png", PaintSmallShip}};

constexpr ScenePicture EffectPictures[] = {{"petal.png", PaintPetal}, {"light.png", PaintEveningLight}};

/// Animations over the screen, each with its pictures in a folder beside it.
void WriteEffects(const fs::path& sources, const fs::path& data) {
    const fs::path folder = data / "ef";
    fs::remove_all(folder);
    for (const fs::path& source : ListSources(sources)) {
        const auto writePicture = [&](const std::string& name) {
            const fs::path file = folder / source.stem() / name;
            const auto picture = std::ranges::find(EffectPictures, name, &ScenePicture::name);
            const bool isPainted = picture != std::end(EffectPictures);
            if (!isPainted && !fs::exists(data / "dgsg" / name)) {  // all animations can show those of the dungeon
                throw std::runtime_error("MakeSample.cpp paints no \"" + name + "\"");
            }
            if (isPainted && !fs::exists(file)) {
                WriteDataFile(file, EncodePng(picture->paint()));
            }
        };
        WriteAnimation(source, folder, {.picture = writePicture, .sound = CheckAnimationSound});
    }
}

/// A scene in space, and beside it the pictures that it names.
void WriteScene(const fs::path& source, const fs::path& folder) {
    const std::string text = ReadSource(source), name = source.stem().string();
    std::vector<std::u16string> names;
    std::vector<WagEntry> entries;
    for (const ScenePicture& picture : ScenePictures) {
        if (text.find(" " + std::string(picture.name)) != std::string::npos) {
            names.push_back(FromUtf8(picture.name));
            entries.push_back({.picture = EncodePng(picture.paint()), .names = {names.back()}});
        }
    }
    WriteDataFile(folder / (name + ".vgs"), InSource(source, [&] { return AssembleScene(text, names); }));
    WriteDataFile(folder / (name + ".wag"), MakeWag(FromUtf8(name) + u".wag", entries));
}

/// Beside the figures of names.txt.
constexpr const char* ActorPictures[] = {"alicia-lamp"};

/// Stages and actors, and what they look like.
void WriteTheater(const fs::path& sources, const fs::path& pictures, const fs::path& data) {
    WriteAnimations(sources / "actors", data / "atcp");
    for (const std::string name : ActorPictures) {
        WriteDataFile(data / "atsg" / (name + ".png"), EncodeFigure(FitFigure(GetFigure(pictures, name))));
    }
    for (const fs::path& stage : ListSources(sources / "stages")) {
        WriteScene(stage, data / "btf");
    }
}

/// Maps, each with a picture or a scene, and the faces that wait on them.
void WriteFieldMaps(const fs::path& sources, const fs::path& folder, const std::vector<Fighter>& fighters,
                    const Picture& keeper) {
    fs::remove_all(folder);  // also what has no source any more
    std::vector<WagEntry> faces;
    for (const Picture& figure : {fighters[0].look(Mood::Smiling), fighters[1].look(Mood::Calm), keeper}) {
        faces.push_back({.picture = EncodePng(PaintMapFace(figure))});
    }
    WriteDataFile(folder / "face.wag", MakeWag(u"face.wag", faces));
    const std::pair<const char*, Picture> pictures[] = {{"image.wag", PaintFieldMapPieces()},
                                                        {"town.wag", PaintTownMap(TownHour::Noon)},
                                                        {"night.wag", PaintTownMap(TownHour::FoggyNight)}};
    for (const auto& [name, picture] : pictures) {
        const WagEntry entry{.picture = EncodePng(picture)};
        WriteDataFile(folder / name, MakeWag(FromUtf8(name), {&entry, 1}));
    }
    for (const fs::path& scene : ListSources(sources)) {
        WriteScene(scene, folder);
    }
    for (const fs::path& map : ListSources(sources, ".dtax")) {
        WriteDefinition(map, folder / map.filename(), CheckMap);
    }
}

/// The sheets, and each heroine's name and picture.
void WriteStatusMenu(const fs::path& folder, const std::vector<Fighter>& fighters) {
    const WagEntry sheets[] = {{.picture = EncodePng(PaintStatusMenu(ListNames(fighters)))},
                               {.picture = EncodePng(PaintStatusMembers())}};
    WriteDataFile(folder / "StatusMenuCommon.wag", MakeWag(u"StatusMenuCommon.wag", sheets));
    const WagEntry transfer{.picture = EncodePng(PaintItemTransfer())};
    WriteDataFile(folder / "ItemTransfer.wag", MakeWag(u"ItemTransfer.wag", {&transfer, 1}));
    constexpr Mood Moods[SCharDefineData::Heroines] = {Mood::Smiling, Mood::Calm, Mood::Smiling, Mood::Calm};
    const RECT& smallName = StatusMenuArt::NameMid.place;
    std::vector<WagEntry> names, smallNames, pictures;
    for (std::size_t i = 0; i < std::size(Moods); ++i) {
        const SCharDefineData& heroine = fighters[i].character;
        smallNames.push_back(
            {.picture = EncodePng(PaintStatusWord(heroine.name, {smallName.Width(), smallName.Height()}, 22))});
        names.push_back({.picture = EncodePng(PaintMemberName(heroine.name))});
        pictures.push_back({.picture = EncodePng(PaintMember(fighters[i].look(Moods[i]))),
                            .names = {std::u16string(heroine.pictureName) + u".png"}});
    }
    WriteDataFile(folder / "StatusCharaName.wag", MakeWag(u"StatusCharaName.wag", names));
    WriteDataFile(folder / "StatusCharaNameMid.wag", MakeWag(u"StatusCharaNameMid.wag", smallNames));
    WriteDataFile(folder / "StatusCharaMini.wag", MakeWag(u"StatusCharaMini.wag", pictures));
}

/// Words about skills, each in the container that its place names.
void WriteSkillWords(const fs::path& folder) {
    constexpr std::int32_t SignWidth = 17;
    using namespace StatusMenuArt;
    const std::pair<SPicturePlace, std::vector<std::u16string_view>> kinds[] = {
        {SkillType, {u"一般", u"近戰", u"遠程", u"法術", u"歌唱", u"守護", u"治療", u"特殊"}},
        {StatusMenuArt::SkillTarget,
         {u"自身", u"敵方前排", u"敵方後排", u"敵方單體", u"敵方全體", u"我方前排", u"我方後排", u"我方單體",
          u"我方全體", u"全體", u"任選一人", u"無對象", u"反應對象"}},
        {SkillTiming, {u"使用時", u"命中時", u"反應時", u"免費", u"每回合", u"每階段", u"歌唱中"}},
        {SkillDuration, {u"持續", u"一次", u"無限", u"　　回合"}}};
    for (const auto& [place, words] : kinds) {
        std::vector<WagEntry> pictures;
        for (const std::u16string_view word : words) {
            const SIZE size{SignWidth * static_cast<std::int32_t>(word.size()), place.place.Height()};
            pictures.push_back({.picture = EncodePng(PaintStatusWord(word, size))});
        }
        WriteDataFile(folder / ToUtf8(place.container), MakeWag(place.container, pictures));
    }
}

/// An icon and a name for each ability.
void WriteAbilityPictures(const fs::path& tables, const fs::path& folder) {
    const RECT& place = StatusMenuArt::AbilityName.place;
    std::vector<WagEntry> icons, names;
    for (const SampleAbility& ability : ListAbilities(tables)) {
        icons.push_back({.picture = EncodePng(PaintAbilityIcon(ability.effect)), .names = {ability.picture}});
        names.push_back({.picture = EncodePng(PaintStatusWord(ability.name, {place.Width(), place.Height()}, 20)),
                         .names = {ability.picture}});
    }
    WriteDataFile(folder / "StatusAbilityIcon.wag", MakeWag(u"StatusAbilityIcon.wag", icons));
    WriteDataFile(folder / "StatusAbilityName.wag", MakeWag(u"StatusAbilityName.wag", names));
}

/// A store that points the program at the sample, with its saves inside the folder.
void WriteStore(const fs::path& file, const fs::path& game, const fs::path& folder) {
    std::ofstream store(file);
    const std::string root = fs::absolute(game).string();
    store << "[Software\\Brex\\Sarvel]\n"
          << "Install=" << fs::absolute(folder).string() << "/\n"
          << "Data=" << root << "/data/\n"
          << "Voice=" << root << "/voice/\n"
          << "Patch=0\n"
          << "MultiUser=0\n";
    if (!store.flush()) {
        throw std::runtime_error("the store can't be written");
    }
}

/// Scripts and floors that the program finds by a number in their names.
void AddNumbered(const fs::path& sources, KnownNames& known) {
    known.Add(NameKinds::BattleAi, "0");  // the player's own side has none
    for (const fs::path& script : ListSources(sources / "battles")) {
        constexpr std::string_view Ai = "BtlAI_";  // and three digits
        const std::string name = script.stem().string();
        if (name.starts_with(Ai) && name.size() == Ai.size() + 3) {
            known.Add(NameKinds::BattleAi, std::to_string(std::atoi(name.c_str() + Ai.size())));
        }
    }
    for (const fs::path& floor : ListSources(sources / "dungeon/maps")) {
        MakeFromSource(floor, [&known](std::string_view text) {
            AtSourceLine(1, [&] {
                for (const std::string& name : ExpandNames(std::string(Trim(text.substr(0, text.find('\n')))))) {
                    known.Add(NameKinds::Floor, name);
                }
            });
        });
    }
}

/// Of the sources, and of what is painted here.
KnownNames ReadKnownNames(const fs::path& sources, const SampleNames& names, std::span<const fs::path> tableFolders) {
    KnownNames known(sources, tableFolders);
    const std::pair<const NameKind&, const std::vector<std::string>&> lists[] = {
        {NameKinds::Background, names.Backgrounds()},
        {NameKinds::Figure, names.Figures()},
        {NameKinds::Music, names.Music()},
        {NameKinds::Sound, names.Sounds()},
        {NameKinds::Voice, names.Voices()}};
    for (const auto& [kind, list] : lists) {
        for (const std::string& name : list) {
            known.Add(kind, name);
        }
    }
    for (const std::string stage : DungeonStages) {
        known.Add(NameKinds::Battlefield, stage + ".vgs");
    }
    for (const Balloon& balloon : Balloons) {
        known.Add(NameKinds::BalloonPicture, ToUtf8(balloon.name));
    }
    for (const std::string picture : ActorPictures) {
        known.Add(NameKinds::ActorPicture, picture + ".png");
    }
    for (const std::string& figure : names.Figures()) {
        known.Add(NameKinds::ActorPicture, figure + ".png");
    }
    AddNumbered(sources, known);
    return known;
}

/// The program's own readers judge the tables: the game wouldn't start with what they refuse.
void CheckStart(const fs::path& tables, const fs::path& data) {
    static std::string mistake;
    AppFolders().data = FromUtf8(data.string() + "/");
    LogSetHandler([](LogType type, const char16_t* text) {
        if (type == LogType::Error && mistake.empty()) {  // what follows are consequences
            mistake = ToUtf8(text);
        }
        return 0;
    });
    const HRESULT hr = Succeeded(LoadDataChar()) ? LoadAbilityTrees() : E_FAIL;
    LogSetHandler(nullptr);
    if (Failed(hr)) {
        throw std::runtime_error(tables.string() + ": the game can't start with these tables: " + mistake);
    }
}

// The parts.

void WriteTexts(const fs::path& sources, const fs::path& game) {
    const fs::path data = game / "data";
    const SampleNames names = ReadNames(sources);
    const CTevVariableDataBase variables = ReadVariables(sources);
    const fs::path tables = sources / "tables", dungeon = sources / "dungeon/tables", shops = sources / "shops";
    const std::array tableFolders{tables, dungeon, shops};
    const KnownNames known = ReadKnownNames(sources, names, tableFolders);
    CheckTableNames(tableFolders, known);
    CheckNeededNames(sources, known);
    WriteStory(sources, names, variables, CheckScriptNames(known), data);
    WriteBattleScripts(sources, names, variables, CheckScriptNames(known), data);
    WriteDefinition(sources / "definitions/eudd.dtax", data / "eudd.dtax", CheckLetters);
    WriteDefinition(sources / "definitions/skin.dtax", data / "skin.dtax", CheckSkinsAndPictures);
    WriteTables(tables, data / "dc.arc", GameTableNames());
    WriteTables(dungeon, data / "DG.arc", QuestTableNames());
    WriteTables(shops, data / "shop.arc");
    CheckStart(tables, data);
    WriteDungeonMaps(sources / "dungeon/maps", data / "DG");
    WriteStore(game / "store.ini", game, game);
    WriteStore(game / "play.ini", game, fs::absolute(sources).parent_path());  // a player's saves outlive the build
}

/// Animations, scenes and maps, with the pictures that they show.
void WriteScenes(const fs::path& sources, const fs::path& game) {
    const fs::path data = game / "data", pictures = sources / "pictures";
    const std::vector<Fighter> fighters = ListFighters(sources);
    if (fs::exists(sources / "dungeon")) {  // not every game has one
        WriteCockpit(sources / "dungeon/animations", data, fighters);
        WriteDungeonScenes(sources / "dungeon/scenes", data);
    }
    WriteEffects(sources / "effects", data);
    WriteTheater(sources / "theater", pictures, data);
    WriteFieldMaps(sources / "maps", data / "fm", fighters, GetFigure(pictures, "Keeper"));
    WriteAnimations(sources / "fighters", data / "bscp");
}

void WritePictures(const fs::path& sources, const fs::path& game) {
    const fs::path data = game / "data";
    WriteMenuPictures(data / "gd");
    WriteStaffRole(sources, data / "gd");
    WriteStagePictures(ReadNames(sources), sources, data);
    WritePanelPictures(data);
    WriteDialogArt(data / "wnd");
    WriteSampleMovie(data);
    const std::vector<Fighter> fighters = ListFighters(sources);
    WriteBattlePictures(data, fighters);
    WriteStatusMenu(data / "gd", fighters);
    WriteSkillWords(data / "gd");
    if (const fs::path abilities = sources / "tables/abilities.txt"; fs::exists(abilities)) {
        WriteAbilityPictures(abilities, data / "gd");
    }
}

void WriteSounds(const fs::path& sources, const fs::path& game) {
    WriteSoundFiles(game / "data");
    WriteSampleSounds(ReadNames(sources), sources, game / "data", game / "voice");
}

struct Part {
    std::string_view name;
    void (*write)(const fs::path& sources, const fs::path& game);
};
constexpr Part Parts[] = {
    {"texts", WriteTexts}, {"scenes", WriteScenes}, {"pictures", WritePictures}, {"sounds", WriteSounds}};

}  // namespace

int main(int argc, char** argv) {
    const auto part = std::ranges::find(Parts, std::string_view(argc == 4 ? argv[1] : ""), &Part::name);
    if (part == std::end(Parts)) {
        std::fputs("make_sample texts|scenes|pictures|sounds <sources> <target folder>\n", stderr);
        return 2;
    }
    try {
        part->write(argv[2], argv[3]);
    } catch (const std::exception& mistake) {
        std::fprintf(stderr, "%s\n", mistake.what());
        return 1;
    }
    return 0;
}
