// What the commands find out and choose, and whatever else damaged scripts make of them.
#include "BattleScriptTest.h"
#include "DataChar.h"
#include "Growth.h"
#include "ScenarioWriter.h"
#include "app/CrtRand.h"

namespace {

/// Two against one, with a few skills.
class BattleCommands : public BattleScriptTest {
protected:
    void SetUp() override {
        BattleScriptTest::SetUp();
        constexpr AudienceShares shares{10, 30, 0, 0, 0};
        param.SetupAudience(40, 1000, 100, &shares);
        param.SetAudience(60);
        EXPECT_EQ(Ctrl().Begin(BattleScripts::Leave), S_OK);

        const auto make = [](std::int32_t id, std::int32_t flags, std::int32_t power1, std::int32_t power2) {
            CSkillInfo skill;
            skill.data.id = id;
            skill.data.owner = 2;
            skill.data.charges = 3;
            skill.data.flags = flags;
            skill.data.atOnce.power1 = power1;
            skill.data.atOnce.power2 = power2;
            return skill;
        };
        m_cut = make(11, SkillFlag::Active | SkillFlag::Attack, 50, 10);
        m_cut.data.effects = SkillEffect::Breaks | 0x20;
        m_heal = make(12, SkillFlag::Active | SkillFlag::Recovery, 0, 5);
        m_heal.data.states = SkillState::ClearsEffects;
        m_dear = make(13, SkillFlag::Active | SkillFlag::Attack, 900, 0);
        m_dear.data.requiredApproval = 61;  // more than the audience allows

        SCharGrowth& values = m_growth.front();
        values.attack1 = 30, values.attack2 = 5, values.defence1 = 20, values.defence2 = 10;
        for (std::size_t i = 0; i < m_characters.size(); ++i) {
            CCharInfo& character = m_characters[i];
            ASSERT_EQ(character.Init(m_defines[i], m_growth, 1), S_OK);
            character.HealByPercent(100);
            character.SetSkill(1, &m_cut, true);
            character.SetSkill(2, &m_heal, true);
            character.SetSkill(4, &m_dear, true);
            character.SetSpecialSkill(0, &m_heal, true);
            character.SetBattleItem(1, &m_cut, true);
            const auto place = static_cast<std::int32_t>(i);
            ASSERT_EQ(Ctrl().SetupMembers(place / 2, place % 2, &character, false), S_OK);
        }
        Ctrl().GetChar(0, 0)->SelectSkill(1);
        Ctrl().GetChar(0, 1)->SelectSpecialSkill(0);
        Ctrl().currentSide = 1;
    }
    void TearDown() override {
        Ctrl().End();
        BattleScriptTest::TearDown();
    }

    /// What the command leaves in "a".
    std::int32_t Ask(const std::string& command) {
        Value(u"a") = -99;
        EXPECT_EQ(RunLines(command), S_OK) << command;
        return Value(u"a");
    }

    static CBattleCtrl& Ctrl() { return TheBattleCtrl(); }
    std::array<SCharDefineData, 3> m_defines{
        {{.number = 1, .charIndex = 0}, {.number = 2, .charIndex = 1}, {.number = 9}}};
    CCharGrowthTable m_growth = MakeGrowth({200});
    std::array<CCharInfo, 3> m_characters;
    CSkillInfo m_cut, m_heal, m_dear;
};

}  // namespace

TEST_F(BattleCommands, AnswerForEverybody) {
    m_characters[1].SetHp(50);
    const struct {
        const char* command;
        std::int32_t expected;
    } cases[] = {
        {"get-hp-percent-of a, 0, 1", 25},
        {"get-hp-percent-of a, 3, 1", 25},  // against the side whose phase runs
        {"get-hp-of a, 2, 0", 200},
        {"get-hp-of a, 0, 3", -1},
        {"get-character-of a, 1, 0", 4},
        {"get-skill-kinds-of a, 0, 0", 0x11},
        {"get-special-kinds-of a, 0, 1", 0x200},
        {"get-skill-flag-of a, 0, 0", 1},
        {"get-special-flag-of a, 0, 1", 3},
        {"get-skill-style-of a, 0, 0", 2},
        {"compare-skill-powers-of a, 0, 0", 1},
        {"compare-powers-of a, 0, 1, -1", 2},
        {"compare-powers-of a, 0, 2, 0", -1},
        {"find-skill-by-flag-of a, 0, 0, 3", 3},
        {"find-skill-by-kinds-of a, 0, 0, 0x200", 3},
        {"find-skill-by-powers-of a, 0, 0, 100, 0", 5},  // also one that can't be used
        {"find-item-by-flag-of a, 0, 0, 1", 2},
        {"has-ready-skill a, 0, 1", 1},
        {"has-ready-skill a, 1, 1", 0},
        {"has-ready-skill a, 1, 0", 1},
        {"compare-attack a, b, 0", 1},
        {"compare-defence a, b, 0", 1},
        {"find-character a, 0, 1", 1},
        {"get-largest-share a", 4},
        {"get-share a, 1", 30},
        {"get-share a, 5", 0},
        {"get-turn a", -1},
        {"get-actor a", -1},
        {"find-strongest a", 0},
        {"is-nobody a, 0, 0, 0, 0", 1},
        {"get-level a", -99},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Ask(c.command), c.expected) << c.command;
    }
}

TEST_F(BattleCommands, AnswerForTheOneWhoseScriptRuns) {
    CBattleChar& self = *Ctrl().GetChar(0, 0);
    work.labelChar = &self;
    self.currentSkill = self.GetSelectedSkill();
    self.predictedDamage = 150;
    self.rankCounter = 4;
    self.linked = Ctrl().GetChar(1, 0);
    const struct {
        const char* command;
        std::int32_t expected;
    } cases[] = {
        {"get-skill a", 11},
        {"get-special a", -1},
        {"get-prepared-skill a", 11},
        {"get-rank-position a", 1},
        {"get-hp-percent-left a", 25},
        {"get-kinds a", 0x11},
        {"find-by-flag a, 3", 3},
        {"find-skill-by-flag a, 1", 2},
        {"find-strongest a", 2},
        {"get-number a", 1},
        {"get-number-of-other a", 9},
        {"is-front a", 1},
        {"is-nobody a, 0, 0, 0, 0", -99},
        {"does-own-skill a", 0},
        {"choose 3, 2, 9\nget-skill a", 12},
        {"choose-skill 1\nget-skill a", 12},  // there is no skill
        {"idle 1\ncompare-powers-of a, 2, 0, 0", -1},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Ask(c.command), c.expected) << c.command;
    }
    EXPECT_EQ(self.chosen.item, 1);
}

TEST_F(BattleCommands, ChangeTheBattle) {
    param.SetField(1);
    EXPECT_EQ(RunLines("field -1, \"\", 0, \"a\", \"\", 1, \"b\", \"c\"\n"
                       "song 7\n"
                       "audience 0, 5, 0, 0, 0\n"
                       "wait-for-voice 1\n"
                       "to-front 0, 1\n"
                       "swap 1, 0, 3\n"
                       "abort"),
              S_OK);
    EXPECT_EQ(param.fieldName, u"b");
    EXPECT_EQ(param.fieldSubName, u"c");
    EXPECT_EQ(param.song, (std::array<std::int32_t, 2>{0, 7}));
    EXPECT_EQ(param.audience.shares[0], 15);
    EXPECT_EQ(Ctrl().flags, BattleFlag::ForcedEnd | BattleFlag::WaitsForVoice);
    EXPECT_EQ(Ctrl().GetChar(0, 0)->data, &m_characters[1]);
    EXPECT_EQ(Ctrl().GetChar(1, 0), nullptr);
}

TEST_F(BattleCommands, LabelsThatRunEachOtherComeToAnEnd) {
    Put("Echo", "label again\nadd a, 1\nrun-for-other \"again\"\nadd b, 1\nfinish\n");
    CBattleChar &own = *Ctrl().GetChar(0, 0), &other = *Ctrl().GetChar(1, 0);
    own.linked = &other;
    other.linked = &own;
    Value(u"a") = Value(u"b") = 0;
    ASSERT_EQ(own.script.Load(u"Echo"), S_OK);
    ASSERT_EQ(other.script.Load(u"Echo"), S_OK);
    own.RunLabelToEnd(*task, work, u"again");
    EXPECT_GT(Value(u"a"), 2);
    EXPECT_EQ(Value(u"a"), Value(u"b"));
    EXPECT_EQ(work.labelChar, nullptr);
}

TEST_F(BattleCommands, EachIdHasOneAndNoWordHasTwo) {
    std::set<std::string_view> names;
    const BattleCommandTable& table = GetBattleCommandTable();
    EXPECT_GE(table.Size(), 182u);
    for (const ScriptWord& word : table.Words()) {
        EXPECT_NE(table.GetHandler(word.id), nullptr) << word.id;
        EXPECT_TRUE(word.name.empty() || names.insert(word.name).second) << word.name;
    }
}

namespace {

/// A script of any commands with any arguments. Most of them are what the command asks for.
std::vector<std::byte> MakeDamagedScript(std::uint32_t seed) {
    CrtRandom random(seed);
    const auto draw = [&](int limit) { return random.Next() % limit; };
    ScenarioWriter script;
    constexpr int commandCount = 20, idLimit = 184;
    const auto write = [&](ScriptArgument shape) {
        constexpr std::int32_t numbers[] = {0, 1, 2, 3, -1, 4, 50, 100, 0x10000, INT32_MAX, INT32_MIN};
        const std::string names[] = {"", "a", "b", "Other", "OutESO"};
        const bool isText = shape == ScriptArgument::Text || shape == ScriptArgument::JapaneseText;
        switch (draw(8) == 0 ? draw(6) : shape == ScriptArgument::Variable ? 0 : isText ? 1 : 2) {
            case 0:
                return script.Variable(static_cast<std::uint16_t>(draw(40) == 0 ? draw(0x7FFF) : 0x8000 + draw(4)));
            case 1:
                return script.Text(names[draw(std::size(names))]);
            case 3:
                return script.Storage(draw(100));
            case 4:
                return script.Pool(static_cast<std::uint32_t>(draw(64)), static_cast<std::uint16_t>(draw(2)));
            case 5:
                return script.Parameter(draw(3));
            default:
                return script.Number(numbers[draw(std::size(numbers))]);
        }
    };
    for (int i = 0; i < commandCount; ++i) {
        if (draw(4) == 0) {
            script.Label(ScenarioLabelKind::Entry, draw(2) == 0 ? u"a" : u"b", script.Offset());
            script.Label(ScenarioLabelKind::Return, draw(2) == 0 ? u"a" : u"b", script.Offset());
        }
        const auto id = static_cast<std::uint16_t>(draw(idLimit));
        script.Command(id);
        auto value = static_cast<std::uint32_t>(draw(20) == 0 ? draw(0x7FFF) : 1 + draw(2));
        const std::span<const ScriptWord> words = GetBattleCommandTable().Words();
        for (const ScriptArgument shape : id < words.size() ? words[id].arguments : std::span<const ScriptArgument>()) {
            switch (shape) {
                case ScriptArgument::Form:
                    if (value == static_cast<std::uint32_t>(ScriptBranch::Call)) {
                        write(ScriptArgument::Text);
                    }
                    break;
                case ScriptArgument::Place:
                    write(ScriptArgument::Text);
                    write(draw(4) == 0 ? ScriptArgument::Text : ScriptArgument::Number);
                    break;
                case ScriptArgument::Any:  // a line of text
                    value = 1;
                    script.Pool(0);
                    write(ScriptArgument::Text);
                    break;
                case ScriptArgument::Groups:
                case ScriptArgument::RecordValue:
                    break;
                default:
                    write(shape);
            }
        }
        const int lost = draw(10) == 0 ? draw(3) - 1 : 0;
        const auto count = static_cast<int>(script.ArgumentCount()) - lost;
        script.CompleteCommand(static_cast<std::size_t>(std::max(count, 0)), value);
    }
    script.Label(ScenarioLabelKind::Entry, u"a", 0);
    return script.File();
}

}  // namespace

TEST_F(BattleCommands, DamagedScriptsEndInSomeWay) {
    constexpr std::uint32_t count = 200;
    folder.Put("data/bscp/Other.bin", MakeDamagedScript(0));
    for (std::uint32_t seed = 1; seed <= count; ++seed) {
        const std::string name = "Damaged" + std::to_string(seed);
        folder.Put("data/bscp/" + name + ".bin", MakeDamagedScript(seed));
        ASSERT_EQ(script.Load(FromUtf8(name)), S_OK);
        work.labelChar = Ctrl().GetChar(0, static_cast<std::int32_t>(seed % 2));
        if (work.labelChar) {
            work.labelChar->linked = Ctrl().GetChar(1, 0);
        }
        Run(u"a");
        for (int frame = 0; frame < 3; ++frame) {
            Run();
        }
        script.RunToEnd(*task, work, u"b");
    }
}
