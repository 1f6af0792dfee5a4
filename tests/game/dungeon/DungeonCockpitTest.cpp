#include "DungeonCockpit.h"

#include "DungeonCutIns.h"
#include "DungeonFixture.h"
#include "DungeonSound.h"
#include "PictureWriter.h"
#include "TestGraphics.h"
#include "WagWriter.h"
#include "partylist/StdPartyInfo.h"

namespace {

class DungeonCockpit : public DungeonFixture, protected TestScreen {
protected:
    void SetUp() override {
        DungeonFixture::SetUp();
        OpenScreen();
        for (std::size_t i = 0; i < m_members.size(); ++i) {
            m_defines[i].number = static_cast<std::int16_t>(i + 1);
            m_members[i].define = &m_defines[i];
            m_members[i].hp = 1;
            m_members[i].status.maxHp = 100;
        }
    }
    void TearDown() override {
        m_cockpit.Release();
        TheStdParty.Clear();
        CloseScreen();
        DungeonFixture::TearDown();
    }

    /// All pieces are white.
    void PutAtlas() {
        const Picture white(512, 512, [](int, int) { return D3DCOLOR::From(White, 255); });
        const WagEntry atlas{.picture = EncodePng(white), .names = {std::u16string(CockpitImageNames[0])}};
        folder.Put("DG/cockpit.wag", MakeWag(CockpitPictures, {&atlas, 1}));
    }
    void SetParty(std::initializer_list<std::size_t> members) {
        TheStdParty.Clear();
        std::size_t place = 0;
        for (const std::size_t member : members) {
            ASSERT_EQ(TheStdParty.SetMember(place++, &m_members[member]), S_OK);
        }
    }
    Pixels Frame(std::uint32_t milliseconds = 20) {
        m_cockpit.Update({milliseconds, milliseconds});
        BeginOn(Black);
        m_cockpit.Draw(m_dungeon);
        return EndAndRead();
    }
    static bool IsLit(const Pixels& screen, std::int32_t x, std::int32_t y) {
        return (screen.At(x, y).value & 0xFF) != 0;
    }

    std::array<SCharDefineData, 4> m_defines;
    std::array<CCharInfo, 4> m_members;
    CDungeonSound m_sound;
    SDungeonState m_dungeon{DungeonRecord()};
    CDungeonCockpit m_cockpit;
};

}  // namespace

TEST_F(DungeonCockpit, ShowsThoseWhoAreThere) {
    PutAtlas();
    m_cockpit.Setup(1, m_sound);
    constexpr std::int32_t X = 612, Top = 165, Distance = 40;
    for (const std::initializer_list<std::size_t> party :
         {std::initializer_list<std::size_t>{}, {2}, {3, 0}, {0, 1, 2, 3}}) {
        SetParty(party);
        const Pixels screen = Frame();
        for (std::size_t member = 0; member < 4; ++member) {
            EXPECT_EQ(IsLit(screen, X, Top + Distance * static_cast<std::int32_t>(member)),
                      std::ranges::count(party, member) == 1)
                << member << " of " << party.size();
        }
    }
    m_cockpit.Hide();
    EXPECT_FALSE(IsLit(Frame(), X, Top));
    m_cockpit.Show();
    EXPECT_TRUE(IsLit(Frame(), X, Top));
}

TEST_F(DungeonCockpit, ShutterClosesAndOpens) {
    CVGSSVTexture picture;
    CCockpitShutter shutter;
    shutter.Setup(picture, picture);
    constexpr struct {
        CockpitShutter kind;
        std::uint32_t time;
        std::int32_t top;
        bool isDone, isVisible;
    } Cases[] = {{CockpitShutter::Fall0, 0, -489, false, true},  {CockpitShutter::Fall1, 125, -330, false, true},
                 {CockpitShutter::Fall2, 299, 138, false, true}, {CockpitShutter::Fall0, 300, 136, true, true},
                 {CockpitShutter::Rise3, 125, -18, false, true}, {CockpitShutter::Rise5, 300, -489, true, false}};
    for (const auto& [kind, time, top, isDone, isVisible] : Cases) {
        shutter.Start(kind);
        shutter.Update(time);
        shutter.Update(0);
        EXPECT_EQ(shutter.GetPosition().y, top) << static_cast<int>(kind) << " after " << time;
        EXPECT_EQ(shutter.IsDone(), isDone) << time;
        EXPECT_EQ(shutter.IsVisible(), isVisible) << time;
    }
}

TEST_F(DungeonCockpit, BannerComesStaysAndSinks) {
    CVGSSVTexture picture;
    CCockpitBanner banner;
    banner.Setup(picture);
    banner.Start();
    constexpr struct {
        std::uint32_t time;
        std::int32_t offset;
        int alpha;
    } Cases[] = {{0, -128, 0}, {125, -64, 127}, {250, 0, 255}, {1749, 0, 255}, {2000, 64, 127}};
    std::uint32_t now = 0;
    for (const auto& [time, offset, alpha] : Cases) {
        banner.Update(time - now);
        banner.Update(0);
        now = time;
        EXPECT_TRUE(banner.IsVisible());
        EXPECT_EQ(banner.GetOffset(), offset) << time;
        EXPECT_EQ(banner.GetAlpha(), alpha) << time;
    }
    banner.Update(250);
    banner.Update(0);
    EXPECT_FALSE(banner.IsVisible());
}

TEST_F(DungeonCockpit, NothingWaitsForAnAnimationThatIsMissing) {
    m_cockpit.Setup(1, m_sound);
    SetParty({0, 1});
    m_cockpit.StartCommentCutIn(1, CockpitComment::Falls);
    EXPECT_TRUE(m_cockpit.IsCommentRunning());
    for (int frame = 0; frame < 12; ++frame) {
        Frame(100);
    }
    EXPECT_FALSE(m_cockpit.IsCommentRunning());
    m_cockpit.StartCommentCutIn(2, CockpitComment::Falls);
    EXPECT_FALSE(m_cockpit.IsCommentRunning()) << "she isn't there";
    EXPECT_TRUE(DungeonCutinUpdate(m_cockpit.GetStagingPlayer(), 0));

    m_dungeon.encounter.isHyper = true;
    EXPECT_FALSE(HyperBattleCutin(m_dungeon, m_cockpit));
    EXPECT_TRUE(HyperBattleCutin(m_dungeon, m_cockpit));
    EXPECT_TRUE(m_cockpit.IsWarning());
    EXPECT_FALSE(m_dungeon.encounter.isHyper);
}

TEST_F(DungeonCockpit, GivesItsAnimationsAwayForABattle) {
    const std::size_t before = EsoCountObjects();
    m_cockpit.Setup(2, m_sound);
    m_cockpit.StartBanner(true);
    m_cockpit.ReleaseEsoPlayers();
    EXPECT_EQ(EsoCountObjects(), before);
    m_cockpit.OnLostDevice();
    m_cockpit.StopBanner();
    m_cockpit.AbortCommentCutIn();
    EXPECT_TRUE(Failed(AllDead(m_cockpit))) << "there is no picture of it";
    EXPECT_EQ(Value(u"nDungeonAllDead"), 1);
    m_cockpit.RebuildEsoParts();
    m_cockpit.OnResetDevice();
    Frame();
    m_cockpit.ReleaseEsoPlayers();
    m_cockpit.Release();
    EXPECT_EQ(EsoCountObjects(), before);
}
