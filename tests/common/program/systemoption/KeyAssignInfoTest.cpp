#include "systemoption/KeyAssignInfo.h"

#include <gtest/gtest.h>

#include "TestFiles.h"
#include "app/InputPlus.h"
#include "systemoption/KeyAssignNames.h"
#include "window/KeyCodes.h"

namespace {

constexpr SKeyAssignKey Enter = SKeyAssignKey::Of(SKeyAssignKey::Keyboard, VK_RETURN);
constexpr SKeyAssignKey F7 = SKeyAssignKey::Of(SKeyAssignKey::Keyboard, VK_F7);

CKeyAssignInfo DefaultKeys() {
    CKeyAssignInfo keys;
    EXPECT_TRUE(SystemInfSetDefaultKeyMap(keys));
    return keys;
}

}  // namespace

TEST(KeyAssignInfo, AKeyBelongsToOneAction) {
    CKeyAssignInfo keys = DefaultKeys();
    EXPECT_EQ(keys.GetAll().size(), 54u);
    EXPECT_EQ(keys.Add(Button::Cancel, Enter), nullptr);
    SKeyAssignKey ctrlEnter = Enter;
    ctrlEnter.ctrl = true;
    ASSERT_NE(keys.Add(Button::Cancel, ctrlEnter), nullptr);
    EXPECT_EQ(keys.FindActionByKey(ctrlEnter), Button::Cancel);
    EXPECT_EQ(keys.FindActionByKey(Enter), Button::Confirm);
    EXPECT_EQ(keys.Add(Button::Cancel, {}), nullptr) << "a placeholder beside real keys";
    EXPECT_TRUE(keys.RemoveKey(Enter));
    EXPECT_EQ(keys.FindActionByKey(Enter), 0u);
    EXPECT_FALSE(keys.RemoveKey({}));
}

TEST(KeyAssignInfo, SearchGoesThroughOneActionInOrder) {
    CKeyAssignInfo keys = DefaultKeys();
    std::vector<std::uint32_t> codes;
    for (const SKeyAssign* assign = keys.FindFirst(Button::Menu); assign; assign = keys.FindNext()) {
        codes.push_back(assign->key.code);
    }
    EXPECT_EQ(codes, (std::vector<std::uint32_t>{VK_SPACE, VK_APPS, 0x100 + 35, 0x2100 + 13}));
    keys.FindFirst(0);
    keys.Add(Button::Menu, SKeyAssignKey::Of(0, 'M'));
    EXPECT_EQ(keys.FindNext(), nullptr) << "a change ends the search";
}

TEST(KeyAssignInfo, AKeyTakesThePlaceOfThePlaceholder) {
    const TempFolder folder;
    CKeyAssignInfo keys, loaded;
    keys.Add(Button::Skip, {});
    keys.Add(Button::Skip, F7);
    EXPECT_EQ(keys.GetAll().size(), 1u);
    File file;
    ASSERT_EQ(file.Open(folder.Root() + u"keys", FileMode::Create), S_OK);
    ASSERT_EQ(keys.Write(file), S_OK);
    ASSERT_EQ(file.Seek(0, SeekFrom::Start), S_OK);
    EXPECT_EQ(loaded.Read(file), S_OK);
    EXPECT_EQ(loaded, keys);
}

TEST(KeyAssignInfo, MergeReplacesPlaceholders) {
    CKeyAssignInfo keys, other;
    keys.Add(Button::Skip, {});
    other.Add(Button::Skip, F7);
    other.Add(Button::Auto, {});
    ASSERT_TRUE(keys.Merge(other));
    EXPECT_EQ(keys, other);
    EXPECT_FALSE(keys.Merge(other)) << "F7 is taken by now";
}

TEST(KeyAssignInfo, PagesListEveryActionAndMergeBackToTheWhole) {
    const CKeyAssignInfo all = DefaultKeys();
    KeyAssignPages pages;
    ASSERT_TRUE(KeyAssignSplitAll(pages, all));
    EXPECT_EQ(pages[2].GetAll().size(), 21u);
    EXPECT_TRUE(pages[2].FindFirst(Button::Up)->key.IsUnassigned());
    EXPECT_EQ(pages[17].FindFirst(Button::Confirm)->key, SKeyAssignKey::Of(33, 10));
    CKeyAssignInfo merged;
    for (const CKeyAssignInfo& page : pages) {
        ASSERT_TRUE(merged.Merge(page));
    }
    EXPECT_EQ(merged, all);
}

TEST(KeyAssignInfo, ReachesTheInput) {
    CKeyAssignInfo keys;
    keys.Add(Button::Confirm, SKeyAssignKey::Of(0, 'K'));
    keys.Add(Button::Confirm, SKeyAssignKey::Of(34, 10));
    keys.Add(Button::Cancel, {});
    CInputPlus input;
    std::vector<std::pair<std::uint64_t, std::uint32_t>> padKeys;
    keys.ApplyToInput(input, [&](std::uint64_t action, std::uint32_t button) { padKeys.emplace_back(action, button); });
    EXPECT_EQ(padKeys, (std::vector<std::pair<std::uint64_t, std::uint32_t>>{{Button::Confirm, 10}}));
    std::array<std::uint8_t, 256> down{};
    down['K'] = 0x80;
    input.Update({.keys = down});
    EXPECT_EQ(input.GetHeld(), Button::Confirm);
}

TEST(KeyAssignNames, NamesOfEveryKindOfKey) {
    const struct {
        SKeyAssignKey key;
        std::u16string_view name;
    } cases[]{
        {{.code = 'A', .ctrl = true, .alt = true}, u"Ctrl+Alt+A"},
        {{.code = VK_SHIFT, .shift = true}, u"Shift"},
        {{}, u"<未設定>"},
        {SKeyAssignKey::Of(0, VK_F24), u"F24"},
        {SKeyAssignKey::Of(0, VK_NUMPAD9), u"NumPad 9"},
        {SKeyAssignKey::Of(0, VK_OEM_7), u"'"},
        {SKeyAssignKey::Of(0, 0xFE), u"[@fe]"},
        {SKeyAssignKey::Of(1, 40), u"按鈕 9"},
        {SKeyAssignKey::Of(32, 28), u"Pov1 ←"},
        {SKeyAssignKey::Of(33, 14), u"LT"},
        {SKeyAssignKey::Of(33, 30), u"Button 30"},
        {SKeyAssignKey::Of(40, 1), u"no device"},
    };
    for (const auto& [key, expected] : cases) {
        std::u16string name;
        KeyAssignKeyName(name, key);
        EXPECT_EQ(name, expected);
    }
}
