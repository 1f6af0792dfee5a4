#include "SettingDialog.h"

#include <gtest/gtest.h>

#include "AppFolders.h"
#include "SettingGroups.h"
#include "TestFiles.h"
#include "dialogs/DialogRun.h"
#include "dialogs/MessageBox.h"
#include "soundcontrol/SoundControl.h"
#include "systemoption/AnalogKeySetting.h"
#include "systemoption/KeyAssignInfo.h"
#include "window/KeyCodes.h"

namespace {

constexpr std::int32_t PageTree = 1142, ResetAll = 1118, ResetPage = 1119;

/// Items of the tree, from above.
enum Page {
    Sound,
    Characters,
    Text,
    Mouse,
    Controller,
    Joystick,
    JoystickAnalog,
    Pad,
    PadAnalog,
    Keys,
    Keyboard,
    JoystickKeys,
    PadKeys,
    Screen,
    Confirmations,
    Other
};

class SettingDialog : public testing::Test {
protected:
    SettingDialog() {
        SystemInfResetAll();
        AppFolders().save = m_folder.Root();
        SoundInitialize();  // without sound its controls are disabled
        ScriptMessageBoxAnswers({IDYES, IDYES});
    }
    ~SettingDialog() override {
        SoundShutdown();
        SystemInfResetAll();
        AppFolders() = {};
    }

    /// Goes to the page, plays there, and leaves the dialog with the answer.
    static void Play(Page page, const std::function<void(Dialog& page)>& edit, std::int32_t answer = IDOK) {
        ScriptDialogs([&](Dialog& dialog) {
            if (dialog.GetId() == 170) {
                ASSERT_TRUE(dialog.Choose(PageTree, page));
                edit(*dialog.GetPage());
                dialog.Click(answer);
                EXPECT_FALSE(dialog.IsOpen());
            } else if (dialog.GetId() == 217) {
                dialog.Scroll(1324, 100);
            }
        });
        ASSERT_TRUE(SettingDialogOpenModeless());
    }

    TempFolder m_folder;
};

struct Edit {
    const char* what;
    Page page;
    std::function<void(Dialog& page)> edit;
    std::function<bool()> holds;
};

const Edit Edits[] = {
    {"music off", Sound, [](Dialog& page) { page.Click(1059); }, [] { return !TheSystemInf.IsBgmEnabled(); }},
    {"music volume", Sound, [](Dialog& page) { page.Scroll(1026, 55); },
     [] { return TheSystemInf.GetVolume(SoundChannel::Bgm) == 200; }},
    {"voice stops at a new page", Sound, [](Dialog& page) { page.Click(1273); },
     [] { return TheSystemInf.IsVoiceKeptOnPageTurn() == 1; }},
    {"a speaker's colour", Characters, [](Dialog& page) { page.Click(1267); },
     [] { return TheSystemInf.GetCharacterTextColor(3, true) == 0x102030; }},
    {"a colour for a speaker who had none", Characters,
     [](Dialog& page) { page.ClickCell(1266, {.row = 4, .column = 1, .place = {}}); },
     [] { return TheSystemInf.IsCharacterColorOn(0); }},
    {"a speaker's voice", Characters, [](Dialog& page) { page.Scroll(1028, 100); },
     [] { return TheSystemInf.GetCharacterVoiceVolume(3) == 100; }},
    {"a volume for a voice that was off", Characters,
     [](Dialog& page) {
         page.Click(1269);
         page.ClickCell(1266, {.row = 0, .column = 2, .place = {}});
     },
     [] { return TheSystemInf.GetCharacterVoiceVolume(3) == 100 && TheSystemInf.IsCharacterVoiceEnabled(3); }},
    {"opacity", Text, [](Dialog& page) { page.Scroll(1032, 256); },
     [] { return TheSystemInf.GetWindowOpacity() == 255; }},
    {"text speed", Text, [](Dialog& page) { page.Scroll(1034, 7); }, [] { return TheSystemInf.GetTextSpeed() == 70; }},
    {"cursor hides", Mouse,
     [](Dialog& page) {
         EXPECT_FALSE(page.Scroll(1093, 8)) << "while the cursor stays";
         page.Click(1058);
         page.Scroll(1093, 8);
         EXPECT_EQ(page.Control(1159).GetText(), u"9.0 秒");
     },
     [] { return TheSystemInf.GetCursorHideDelay(false) == 9000; }},
    {"cursor shape", Mouse, [](Dialog& page) { page.Click(1277); }, [] { return TheSystemInf.GetCursorShape() == 1; }},
    {"controller", Controller, [](Dialog& page) { page.Click(1320); },
     [] { return TheSystemInf.GetControllerType() == CSystemInf::PadController; }},
    {"joystick that vibrates", Joystick,
     [](Dialog& page) {
         EXPECT_FALSE(page.Click(1341)) << "nothing to test yet";
         page.Choose(1182, 3);
         page.Choose(1180, 2);
         page.Scroll(1337, 4);
         EXPECT_TRUE(page.Click(1341));
     },
     [] {
         return TheSystemInf.GetDiVibrationEffect() == 3 && TheSystemInf.GetDiHighFreqMode() == 2 &&
                TheSystemInf.GetDiHighFreqStrength() == 40;
     }},
    {"joystick threshold", JoystickAnalog,
     [](Dialog& page) {
         page.Choose(1180, 1);
         page.Scroll(1346, 1000);
         page.Scroll(1347, 4096 - 500);
     },
     [] {
         const CAnalogKeySetting& joystick = TheAnalogSettings.GetJoystick(1);
         return joystick.GetDeadZone(CAnalogKeySetting::Y, true) == 1000 &&
                joystick.GetDeadZone(CAnalogKeySetting::Y, false) == 500;
     }},
    {"pad vibration", Pad,
     [](Dialog& page) {
         page.Click(1321);
         page.Scroll(1343, 5);
     },
     [] { return TheSystemInf.IsXiVibration() && TheSystemInf.GetXiVibrationStrength() == 50; }},
    {"frame rate", Screen, [](Dialog& page) { page.Click(1118); },
     [] { return TheSystemInf.GetFrameRateIndex() == 1; }},
    {"question", Confirmations, [](Dialog& page) { page.Click(1059); },
     [] { return !TheSystemInf.IsConfirmEnabled(Confirm::Quit); }},
    {"save comment", Other, [](Dialog& page) { page.Click(1123); },
     [] { return !TheSystemInf.IsSaveCommentEnabled(); }},
};

}  // namespace

TEST_F(SettingDialog, KeepsWhatIsAcceptedAndDropsWhatIsCancelledOrReset) {
    ScriptColorChoice(COLORREF::Rgb(0x10, 0x20, 0x30));
    TheSystemInf.SetCursorAutoHide(false);
    for (const Edit& edit : Edits) {
        SCOPED_TRACE(edit.what);
        ScriptMessageBoxAnswers({IDYES});
        const CSystemInf before = TheSystemInf;
        Play(edit.page, edit.edit, IDCANCEL);
        EXPECT_FALSE(edit.holds());
        TheSystemInf.SetLastSettingsPage(before.GetLastSettingsPage());
        EXPECT_EQ(TheSystemInf, before);

        ScriptMessageBoxAnswers({IDYES});
        Play(edit.page, edit.edit, IDOK);
        EXPECT_TRUE(edit.holds());
        const CSystemInf accepted = TheSystemInf;
        ASSERT_EQ(SystemInfLoad(), S_OK);
        EXPECT_EQ(TheSystemInf, accepted);
        EXPECT_TRUE(edit.holds()) << "after the next start";

        ScriptMessageBoxAnswers({IDYES, IDYES});
        Play(edit.page, [](Dialog& page) { page.GetArea()->GetOwner().Click(ResetPage); });
        EXPECT_FALSE(edit.holds()) << "after the page's reset";
    }
}

TEST_F(SettingDialog, ResetsThePageOrEverything) {
    for (const bool all : {false, true}) {
        SystemInfResetAll();
        TheSystemInf.SetTextSpeed(90);
        TheSystemInf.SetConfirmEnabled(Confirm::Quit, false);
        TheSystemInf.SetExtraOptionBits(0);
        TheSystemInf.SetWindowPos(12, 34);
        ScriptMessageBoxAnswers({IDYES, IDYES});
        ScriptDialogs([&](Dialog& dialog) {
            dialog.Choose(PageTree, Text);
            dialog.Click(all ? ResetAll : ResetPage);
            EXPECT_EQ(dialog.GetPage()->Control(1034).GetPosition(), 2);
            dialog.Click(IDOK);
        });
        ASSERT_TRUE(SettingDialogOpenModeless());
        EXPECT_EQ(TheSystemInf.GetTextSpeed(), 20);
        EXPECT_EQ(TheSystemInf.IsConfirmEnabled(Confirm::Quit), all);
        EXPECT_EQ(TheSystemInf.GetExtraOptionBits(), all ? 7u : 0u);
        EXPECT_EQ(TheSystemInf.GetWindowPos(), (POINT{12, 34}));
    }
}

TEST_F(SettingDialog, ClosedFromOutsideItChangesNothingAndAsksNothing) {
    const CSystemInf before = TheSystemInf;
    ScriptDialogs([](Dialog& dialog) {
        dialog.GetPage()->Scroll(1026, 0);
        EXPECT_EQ(TheSystemInf.GetVolume(SoundChannel::Bgm), 255u) << "heard at once";
    });
    ASSERT_TRUE(SettingDialogOpenModeless());
    EXPECT_TRUE(SettingDialogIsOpen());
    SettingDialogClose();
    EXPECT_FALSE(SettingDialogIsOpen());
    EXPECT_TRUE(ShownMessageBoxes().empty());
    EXPECT_EQ(TheSystemInf.GetVolume(SoundChannel::Bgm), before.GetVolume(SoundChannel::Bgm));
}

TEST_F(SettingDialog, OpensWhereItWasLeftAndAsksOnlyAboutChanges) {
    Play(JoystickKeys, [](Dialog&) {});
    EXPECT_EQ(TheSystemInf.GetLastSettingsPage(), SettingPageId::JoystickKeys);
    ScriptDialogs([](Dialog& dialog) {
        EXPECT_EQ(dialog.GetTitle(), u"環境設定 - [ 按鍵控制 > GameController(DI) ]");
        dialog.Choose(PageTree, Keys);
        EXPECT_FALSE(dialog.Click(ResetPage)) << "a heading";
        dialog.Click(IDCANCEL);
    });
    ASSERT_TRUE(SettingDialogOpenModeless());
    EXPECT_TRUE(ShownMessageBoxes().empty());

    TheSystemInf.SetLastSettingsPage(99);
    ScriptDialogs([](Dialog& dialog) {
        EXPECT_EQ(dialog.GetTitle(), u"環境設定 - [ Sound ]");
        dialog.Click(IDCANCEL);
    });
    ASSERT_TRUE(SettingDialogOpenModeless());
}

TEST_F(SettingDialog, ExplainsWhatLiesUnderTheMouse) {
    ScriptDialogs([](Dialog& dialog) {
        DialogControl& help = dialog.Control(1307);
        dialog.Choose(PageTree, Other);
        dialog.GetPage()->Hover(1123, true);
        EXPECT_EQ(help.GetText(), u"儲存的時候加入文字輸入的註解。");
        dialog.Hover(IDOK, true);
        dialog.GetPage()->Hover(1123, false);
        dialog.Advance(1000);
        EXPECT_EQ(help.GetText(), u"儲存變更的設定並關閉對話框。") << "another control's text stays";
        dialog.Hover(IDOK, false);
        dialog.Advance(499);
        EXPECT_NE(help.GetText(), u"");
        dialog.Advance(1);
        EXPECT_EQ(help.GetText(), u"");
        dialog.Click(IDCANCEL);
    });
    ASSERT_TRUE(SettingDialogOpenModeless());
}

TEST_F(SettingDialog, TextPreviewWritesAsFastAsTheSettingsSay) {
    Play(Text, [](Dialog& page) {
        page.Scroll(1034, 0);
        page.Advance(32);
        EXPECT_EQ(page.Control(1121).GetText(), u"");
        page.Advance(16);
        EXPECT_EQ(page.Control(1121).GetText(), std::u16string(37, u'■'));
        page.Scroll(1061, 1);
        page.Advance(16);
        EXPECT_EQ(page.Control(1121).GetText(), u"") << "it starts anew";
    });
}

TEST_F(SettingDialog, KeysAreAssignedAndTakenAway) {
    constexpr std::uint8_t NewKey = 'Q', OtherKey = 'Z';
    constexpr std::int32_t List = 1117, Field = 1153, Assign = 1120, TakenBy = 1157, Delete = 1154;
    Play(Keyboard, [&](Dialog& page) {
        EXPECT_FALSE(page.Press(Field, {.key = NewKey})) << "no action is selected";
        page.Choose(List, 0);
        const std::size_t rows = page.Control(List).GetRows().size();
        const std::u16string name = page.Control(List).GetRows()[0][0];

        page.Press(Field, {.key = VK_RETURN});
        EXPECT_FALSE(page.Click(Assign)) << "taken";
        EXPECT_NE(page.Control(TakenBy).GetText(), u"");
        page.Press(Field, {.key = NewKey});
        EXPECT_EQ(page.Control(Field).GetText(), u"Q");
        EXPECT_TRUE(page.Click(Assign));
        EXPECT_EQ(page.Control(List).GetRows().size(), rows + 1);
        EXPECT_EQ(page.Control(TakenBy).GetText(), name);

        // All keys of the action go; its row stays, and takes a new key.
        while (page.Choose(List, 0) && page.Click(Delete)) {
        }
        EXPECT_EQ(page.Control(List).GetRows()[0][0], name);
        EXPECT_FALSE(page.Click(Delete));
        page.Press(Field, {.key = OtherKey});
        EXPECT_TRUE(page.Click(Assign));
        EXPECT_EQ(page.Control(List).GetRows()[0][0], name);
        EXPECT_EQ(page.Control(List).GetRows()[0][1], u"Z");
    });
    const CKeyAssignInfo assigned = TheKeyAssign;
    EXPECT_NE(assigned.FindActionByKey(SKeyAssignKey::Of(SKeyAssignKey::Keyboard, OtherKey)), 0u);
    EXPECT_EQ(assigned.FindActionByKey(SKeyAssignKey::Of(SKeyAssignKey::Keyboard, NewKey)), 0u);
    ASSERT_EQ(SystemInfLoad(), S_OK);
    EXPECT_EQ(TheKeyAssign, assigned);
}
