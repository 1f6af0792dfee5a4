#include "KeyEditBox.h"

#include <gtest/gtest.h>

#include "VirtualJoystick.h"
#include "window/KeyCodes.h"

namespace {

constexpr std::int32_t FieldId = 1;

class KeyEditBox : public testing::Test {
protected:
    KeyEditBox() : m_dialog(Template(), m_handler), m_field(m_dialog.Control(FieldId)) {
        m_dialog.Open();
        m_field.SetFocus();
    }
    static const DialogTemplate& Template() {
        static const DialogTemplate source{
            1, {}, DialogParts::Row({DialogParts::Control(PartKind::KeyField, FieldId)})};
        return source;
    }

    DialogHandler m_handler;
    Dialog m_dialog;
    DialogControl& m_field;
};

}  // namespace

TEST_F(KeyEditBox, ModifiersAreKeysUnlessTheyAreHeldForAnother) {
    constexpr DialogKey CtrlDown{VK_LCONTROL}, CtrlUp{VK_LCONTROL, false}, ShiftDown{VK_RSHIFT}, Enter{VK_RETURN};
    struct Case {
        std::uint32_t modifiers;
        std::vector<DialogKey> keys;
        std::u16string_view shown;
    };
    const Case cases[] = {
        {CKeyEditBox::None, {ShiftDown}, u"Shift"},
        {CKeyEditBox::None, {ShiftDown, {'A'}}, u"A"},
        {CKeyEditBox::None, {{'A'}, {0x07}}, u"A"},  // the last one has no name
        {CKeyEditBox::Ctrl, {CtrlDown, Enter}, u"Ctrl+Enter"},
        {CKeyEditBox::Ctrl, {CtrlDown, CtrlUp, Enter}, u"Enter"},
        {CKeyEditBox::Ctrl, {ShiftDown, Enter}, u"Enter"},
        {CKeyEditBox::Ctrl, {Enter, {'A', true, true}}, u"Enter"},  // held since before
    };
    for (const Case& c : cases) {
        m_field.SetText({});
        CKeyEditBox box;
        box.Attach(m_field, SettingDevice::Keyboard, c.modifiers, {});
        for (const DialogKey& key : c.keys) {
            box.OnKey(key);
        }
        EXPECT_EQ(m_field.GetText(), c.shown);
    }
}

TEST_F(KeyEditBox, JoysticksCountWhileTheFieldHasTheFocus) {
    VirtualJoystick plugged(VirtualJoystick::Kind::Other);
    CDI list;
    ASSERT_EQ(list.Create(), S_OK);
    std::array<CJoyStick, 2> joysticks;
    CKeyEditBox box;
    ASSERT_TRUE(joysticks[1].Setup(*list.GetDevice(0)));
    box.Attach(m_field, SettingDevice::Joystick, CKeyEditBox::None, joysticks);
    plugged.SetButton(2, true);
    box.Poll();
    EXPECT_TRUE(box.GetKey().IsUnassigned()) << "it listens to another one";
    box.SetJoystick(1);
    m_dialog.MoveFocus(nullptr);
    box.Poll();
    EXPECT_TRUE(box.GetKey().IsUnassigned());
    m_field.SetFocus();
    box.Poll();
    EXPECT_FALSE(box.GetKey().IsUnassigned());
    EXPECT_NE(m_field.GetText(), u"");
    box.OnKey({'A'});
    EXPECT_NE(m_field.GetText(), u"A");

    plugged.SetAxis(1, INT16_MAX);  // a lever that rests at its end
    box.Poll();
    plugged.SetButton(3, true);
    box.Poll();
    EXPECT_EQ(m_field.GetText(), u"按鈕 4");
}
