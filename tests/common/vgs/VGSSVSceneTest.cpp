#include "VGSSVScene.h"

#include "AppFolders.h"
#include "ArchiveWriter.h"
#include "SceneTest.h"

namespace {

const std::string Textured = R"(
material paint picture folder\a.png unlit
mesh square
 box paint size 40 40 0
object square
)";
constexpr D3DCOLOR Orange = D3DCOLOR::Argb(255, 250, 120, 10);

std::vector<std::byte> MakePictures(const std::u16string& container, const std::u16string& name) {
    const WagEntry entry{.picture = EncodePng(Picture(16, 16, [](int, int) { return Orange; })), .names = {name}};
    return MakeWag(container, {&entry, 1});
}

/// Scenes in the archive "btf.arc", and the job thread.
class VGSSVScene : public SceneFixture {
protected:
    void SetUp() override {
        SceneFixture::SetUp();
        m_oldFolders = AppFolders();
        AppFolders().data = m_folder.Root();
        ASSERT_EQ(TheThreadWorker.Start(), WorkerCode::Success);
    }
    void TearDown() override {
        TheThreadWorker.Stop();
        AppFolders() = m_oldFolders;
        SceneFixture::TearDown();
    }

    /// The scene asks for "a.png".
    void PutArchive(const std::u16string& picture) {
        const std::u16string names[] = {u"folder\\a.png"};
        m_folder.Put("btf.arc", MakeArchive({{u"stage.vgs", AssembleScene(Textured, names)},
                                             {u"stage.wag", MakePictures(u"stage.wag", picture)}}));
    }
    static HRESULT WaitForTextures(CVGSSVScene& scene) {
        HRESULT failure = S_OK;
        while (!scene.IsTextureLoadFinished(failure) && Succeeded(failure)) {
            std::this_thread::yield();
        }
        return failure;
    }

    SAppFolders m_oldFolders;
};

}  // namespace

TEST_F(VGSSVScene, LoadsItsPicturesOnTheJobThread) {
    PutArchive(u"other\\A.PNG");
    CVGSSVScene scene;
    ASSERT_EQ(scene.Load(u"btf.arc", u"stage.vgs", false), S_OK);
    EXPECT_EQ(scene.CreateTextures(), S_OK);  // Too early, but no failure.
    EXPECT_EQ(Draw(scene).At(400, 300), D3DCOLOR::From(White, 255));
    ASSERT_EQ(WaitForTextures(scene), S_OK);
    ASSERT_EQ(scene.CreateTextures(), S_OK);
    EXPECT_EQ(Draw(scene).At(400, 300), Orange);

    ASSERT_EQ(scene.SurrenderTextures(), S_OK);
    EXPECT_EQ(Draw(scene).At(400, 300), D3DCOLOR::From(White, 255));
    ASSERT_EQ(scene.CreateTextures(), S_OK);
    ASSERT_EQ(TheGraphics.ChangeDisplayMode(DisplayMode::FullScreen, false), S_OK);
    EXPECT_EQ(Draw(scene).At(400, 300), Orange);
}

TEST_F(VGSSVScene, GoesOnWithoutAPictureThatIsMissingAtOnce) {
    PutArchive(u"b.png");
    CVGSSVScene scene;
    ASSERT_EQ(scene.Load(u"btf.arc", u"stage.vgs", true), S_OK);
    EXPECT_EQ(WaitForTextures(scene), S_OK);
    ASSERT_EQ(scene.CreateTextures(), S_OK);
    EXPECT_EQ(Draw(scene).At(400, 300), D3DCOLOR::From(White, 255));

    CVGSSVTexture texture;
    HRESULT failure = S_OK;
    EXPECT_FALSE(texture.CheckLoad(failure));
    EXPECT_EQ(failure, S_OK);
    ASSERT_EQ(texture.Load(u"btf.arc", u"stage.wag", u"a.png"), S_OK);
    EXPECT_FALSE(texture.CheckLoad(failure));
    EXPECT_EQ(failure, E_NOT_FOUND);
    EXPECT_TRUE(Failed(texture.Load(u"btf.arc", u"none.wag", u"a.png")));
}

TEST_F(VGSSVScene, TellsForeverThatAJobFailed) {
    std::vector<std::byte> pictures = MakePictures(u"scene.wag", u"a.png");
    pictures[pictures.size() - 60] ^= std::byte{0xFF};  // in the picture's data
    const std::u16string names[] = {u"folder\\a.png"};
    const Path path = m_folder.Put("scene.vgs", AssembleScene(Textured, names));
    m_folder.Put("scene.wag", pictures);
    CVGSSVScene scene;
    ASSERT_EQ(scene.Load(u"", path, false), S_OK);
    const HRESULT failure = WaitForTextures(scene);
    EXPECT_TRUE(Failed(failure));
    EXPECT_EQ(WaitForTextures(scene), failure);
}

TEST_F(VGSSVScene, NeedsNoContainerWithoutPictures) {
    const Path path = m_folder.Put("scene.vgs", AssembleScene("light sun\n", {}));
    CVGSSVScene scene;
    ASSERT_EQ(scene.Load(u"", path, false), S_OK);
    EXPECT_EQ(WaitForTextures(scene), S_OK);
}

TEST_F(VGSSVScene, LeavesAPausedJobThreadPaused) {
    PutArchive(u"a.png");
    ASSERT_EQ(TheThreadWorker.Pause(), WorkerCode::Success);
    CVGSSVScene scene;
    ASSERT_EQ(scene.Load(u"btf.arc", u"stage.vgs", false), S_OK);
    scene.Release();
    EXPECT_TRUE(TheThreadWorker.IsPaused());
    ASSERT_EQ(TheThreadWorker.Resume(), WorkerCode::Success);
}
