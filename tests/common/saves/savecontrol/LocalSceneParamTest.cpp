#include "savecontrol/LocalSceneParam.h"

#include <gtest/gtest.h>

#include <cstring>

#include "RecordFile.h"

namespace {

std::vector<std::byte> Save(const CLocalSceneParam& scene) {
    return WriteRecord(scene, &CLocalSceneParam::WriteChunk);
}

HRESULT Load(CLocalSceneParam& scene, std::span<const std::byte> bytes) {
    return ReadRecord(scene, bytes, &CLocalSceneParam::ReadChunk);
}

}  // namespace

TEST(LocalSceneParam, KeepsLongTextsInMemoryAndTheirBeginningsInSaves) {
    const std::u16string title(30, u't'), name(100, u'n');
    CLocalSceneParam scene, loaded;
    scene.Reset();
    scene.SetSaveTitle(title);
    EXPECT_EQ(scene.SetScenarioName(name), S_OK);
    EXPECT_EQ(scene.SetLabelName(std::u16string(129, u'l')), E_INSUFFICIENT_BUFFER);
    EXPECT_EQ(scene.GetLabelName().size(), 128u);
    scene.SetCursor(7);
    scene.SetSceneValue(8);
    scene.SetTextFlags(0x19);
    ASSERT_EQ(scene.PushTitle(), S_OK);
    scene.PushScene({u"caller", u"back", 3, 1});
    const std::vector<std::byte> saved = Save(scene);
    EXPECT_EQ(saved.size(), 1114u + 14 + 263);
    ASSERT_EQ(Load(loaded, saved), S_OK);
    EXPECT_EQ(loaded.GetSaveTitle(), title.substr(0, 18));
    EXPECT_EQ(loaded.GetScenarioName(), name.substr(0, 64));
    EXPECT_EQ(loaded.GetCursor(), 7u);
    EXPECT_EQ(loaded.GetSceneValue(), 8u);
    EXPECT_EQ(loaded.GetTextFlags(), 9u);
    EXPECT_EQ(loaded.GetFontColor(), 0xFFFFFFu);
    ASSERT_EQ(loaded.PopTitle(), S_OK);
    EXPECT_EQ(loaded.GetSaveTitle(), title);
    SSceneRecord record;
    ASSERT_EQ(loaded.PopScene(record), S_OK);
    EXPECT_EQ(record, (SSceneRecord{u"caller", u"back", 3, 1}));
    EXPECT_EQ(loaded.PopScene(record), E_NO_MORE_ITEMS);
}

TEST(LocalSceneParam, RefusesWhatIsOutOfRange) {
    CLocalSceneParam scene;
    scene.Reset();
    EXPECT_EQ(scene.SetFontScale(9), E_INVALIDARG);
    EXPECT_EQ(scene.SetFontScale(1001), E_INVALIDARG);
    EXPECT_EQ(scene.SetFontScale(1000), S_OK);
    EXPECT_EQ(scene.SetCurrentWindow(1), E_INVALIDARG);
    EXPECT_EQ(scene.PopTitle(), E_NO_MORE_ITEMS);
    for (std::size_t depth = 0; depth < CLocalSceneParam::TitleStackSize; ++depth) {
        EXPECT_EQ(scene.PushTitle(), S_OK);
    }
    EXPECT_EQ(scene.PushTitle(), E_FAIL);
}

TEST(LocalSceneParam, MendsOrRefusesDamagedBlocks) {
    CLocalSceneParam scene;
    scene.Reset();
    scene.SetSaveTitle(std::u16string(36, u't'));
    scene.PushTitle();
    const std::vector<std::byte> good = Save(scene);
    const auto load = [&](std::size_t offset, std::uint32_t value) {
        std::vector<std::byte> bytes = good;
        std::memcpy(&bytes[offset], &value, sizeof(value));
        SealBlock(bytes, 0, 1112);
        return Load(scene, bytes);
    };
    EXPECT_EQ(load(0, 0), E_BAD_CHUNK) << "tag";
    EXPECT_EQ(load(4, 2), E_BAD_CHUNK) << "version";
    EXPECT_EQ(load(1108, 11), E_BAD_CHUNK) << "title stack too deep";
    EXPECT_EQ(load(360, 5), S_OK);
    EXPECT_EQ(scene.GetCurrentWindow(), 0u) << "there is no window 5";
    EXPECT_EQ(load(360, 0xFFFFFFFF), S_OK);
    EXPECT_EQ(scene.GetCurrentWindow(), CLocalSceneParam::NoWindow);
    EXPECT_EQ(load(368 + 72, 0x00780078), S_OK) << "a stored title without a terminator";
    ASSERT_EQ(scene.PopTitle(), S_OK);
    EXPECT_EQ(scene.GetSaveTitle().size(), 36u);
    std::vector<std::byte> bytes = good;
    bytes[1114 + 8] = std::byte{1};
    EXPECT_EQ(Load(scene, bytes), E_FILE_CORRUPT) << "scene count";
}
