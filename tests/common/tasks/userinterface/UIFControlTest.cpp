#include "userinterface/UIFControl.h"

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <utility>

#include "app/InputPlus.h"
#include "threads/Clock.h"

using namespace GsUIF;

namespace {

constexpr std::uint64_t MouseLeft = Button::MouseLeft;

/// A screen with its items: it writes down what they tell it.
class Screen : public IItemHandler {
public:
    bool OnNotify(CItem& /*item*/, const SItemNotify& notify) override {
        if (notify.event != ItemEvent::ChildGetsFocus && notify.event != ItemEvent::ChildLosesFocus) {
            heard += std::to_string(notify.item->GetId()) + ":" +
                     std::to_string(static_cast<std::int32_t>(notify.event)) + " ";
        }
        return answer && answer(notify);
    }
    void OnNavigate(CItem& item, SItemNavigation& navigation) override {
        navigate ? navigate(navigation) : IItemHandler::OnNavigate(item, navigation);
    }

    void OnFocusEntry(CItem& /*item*/, SItemFocusEntry& entry) override {
        if (enter) {
            enter(entry);
        }
    }

    std::string heard;
    std::function<bool(const SItemNotify&)> answer;
    std::function<void(SItemNavigation&)> navigate;
    std::function<void(SItemFocusEntry&)> enter;
    CItemOwner items;
};

class UIFControl : public testing::Test {
protected:
    UIFControl() {
        control.ResetRoot();
        control.CreateItem(screen.items, nullptr, {.id = 50}, screen);
        input.SetClientSize(800, 600);
        Clock::StartStepping();
        input.UpdateIdleTime();
    }
    ~UIFControl() override { Clock::StopStepping(); }

    /// Buttons stand side by side, 100 pixels wide: the n-th begins at n * 100.
    CItem* AddButton(std::uint16_t id, std::uint32_t flags = ItemFlag::Selectable, const SButtonOptions& options = {}) {
        CItem* item = nullptr;
        const SItemParam param{.id = id, .flags = flags, .x = id * 100, .width = 100, .height = 100};
        EXPECT_EQ(control.CreateButton(screen.items.Get(), param, options, &item), S_OK);
        return item;
    }

    void Frame(std::uint64_t held, std::uint64_t pushed = 0, bool mouseMoved = false) {
        if (!mouseMoved) {
            Clock::Advance(16);
            input.UpdateIdleTime();
        }
        input.ClearState();
        input.Update({.keys = std::array<std::uint8_t, 256>{}});
        input.AddButtons(held, pushed, pushed, m_heldBefore & ~held);
        m_heldBefore = held;
        control.Update(input, 0, false);
    }
    void Point(std::int32_t x, std::uint64_t held = 0, std::uint64_t pushed = 0) {
        const POINT before = input.GetMousePos();
        input.SetMousePos({x, 50});
        Frame(held, pushed, before != input.GetMousePos());
    }
    std::string TakeHeard() { return std::exchange(screen.heard, {}); }

    CControl control;
    Screen screen;
    CInputPlus input;

private:
    std::uint64_t m_heldBefore = 0;
};

}  // namespace

TEST_F(UIFControl, ButtonTellsWhatTheMouseDoes) {
    const struct {
        const char* name;
        SButtonOptions options;
        std::vector<std::array<std::uint64_t, 3>> frames;  // x, held, pushed
        const char* heard;
    } cases[] = {
        {"click", {}, {{150, 0, 0}, {150, 1, 1}, {150, 0, 0}}, "1:2 1:4 1:10 "},
        {"dragged off", {}, {{150, 0, 0}, {150, 1, 1}, {500, 1, 0}, {500, 0, 0}, {500, 0, 0}}, "1:2 1:4 1:6 1:7 "},
        {"and back", {}, {{150, 1, 1}, {500, 1, 0}, {150, 1, 0}, {150, 0, 0}}, "1:2 1:4 1:6 1:4 1:10 "},
        {"held moves in", {}, {{500, 1, 1}, {150, 1, 0}, {150, 0, 0}}, "1:2 "},
        {"press on hold", {.pressOnHold = true}, {{500, 1, 1}, {150, 1, 0}, {150, 0, 0}}, "1:2 1:4 1:10 "},
        {"right button", {.rightButton = true}, {{150, 2, 2}, {150, 0, 0}}, "1:2 1:4 1:10 "},
        {"not the right one", {}, {{150, 2, 2}, {150, 0, 0}}, "1:2 "},
        {"repeats", {}, {{150, 1, 1}, {150, 1, 1}, {150, 0, 0}}, "1:2 1:4 1:5 1:10 "},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        CItem* const button = AddButton(1, ItemFlag::Selectable, c.options);
        for (const auto& [x, held, pushed] : c.frames) {
            Point(static_cast<std::int32_t>(x), held, pushed);
        }
        EXPECT_EQ(TakeHeard(), c.heard);
        control.DestroyItem(button);
        TakeHeard();
        Point(700);
    }
}

TEST_F(UIFControl, ButtonTellsWhatKeysDo) {
    CItem* const button = AddButton(1);
    ASSERT_TRUE(button->SetFocus(false));
    Frame(Button::Confirm, Button::Confirm);
    Frame(Button::Cancel, Button::Cancel);
    EXPECT_TRUE(button->HasFocus());
    EXPECT_EQ(TakeHeard(), "1:3 1:11 1:15 ");

    screen.answer = [](const SItemNotify& notify) { return notify.event == ItemEvent::Cancelled; };
    Frame(Button::Cancel, Button::Cancel);
    EXPECT_FALSE(button->HasFocus());
    EXPECT_EQ(TakeHeard(), "1:15 1:7 ");
}

TEST_F(UIFControl, AContainerKeepsTheFocusBesideItsButtons) {
    control.CreateItem(screen.items, nullptr, {.id = 50, .flags = ItemFlag::KeepsFocus}, screen);
    CItem* const button = AddButton(1);
    AddButton(2);
    Point(150);
    Point(500);
    Point(500, MouseLeft, MouseLeft);
    Point(500);
    EXPECT_TRUE(button->HasFocus());
    Frame(Button::Confirm, Button::Confirm);
    Point(250);
    EXPECT_EQ(TakeHeard(), "1:2 1:11 1:7 2:2 ");

    Point(250, MouseLeft, MouseLeft);
    Point(500, MouseLeft);
    Point(500);
    Frame(Button::Confirm, Button::Confirm);
    EXPECT_EQ(TakeHeard(), "2:4 2:6 2:7 2:3 2:11 ") << "let go beside it";
}

/// Another button has the focus for a while, and loses it in each of these ways.
TEST_F(UIFControl, AContainerThatKeepsTheFocusGetsItBack) {
    control.CreateItem(screen.items, nullptr, {.id = 50, .flags = ItemFlag::KeepsFocus}, screen);
    CItem* const button = AddButton(1);
    Screen others;
    control.CreateItem(others.items, nullptr, {.id = 51}, others);
    CItem* other = nullptr;
    control.CreateButton(others.items.Get(), {.flags = ItemFlag::Selectable, .x = 600, .width = 50}, {}, &other);
    others.answer = [&](const SItemNotify& notify) {
        return notify.event == ItemEvent::ChildGetsFocus && control.IsQuiet();
    };
    OwnerToken token = 0;
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"the pointer leaves", [&] { Point(500); }},
        {"he drops it", [&] { other->KillFocus(); }},
        {"he is disabled", [&] { other->Enable(false), other->Enable(true); }},
        {"a screen covers both", [&] { control.PushInputLayer(), Frame(0), control.PopInputLayer(); }},
        {"a question covers both",
         [&] {
             EXPECT_EQ(control.AcquireOwner(token), S_OK);
             Screen question;
             control.CreateItem(question.items, nullptr, {.id = 52, .flags = ItemFlag::KeepsFocus, .ownerLayer = true},
                                question);
             CItem* answer = nullptr;
             control.CreateButton(question.items.Get(), {.flags = ItemFlag::Selectable, .ownerLayer = true}, {},
                                  &answer);
             EXPECT_TRUE(answer->SetFocus(false));
             answer->KillFocus();
             Frame(0);
             EXPECT_EQ(control.ReleaseOwner(token), S_OK);
         }},
        {"he had it before the button was there again",
         [&] {
             button->SetFocus(false);
             screen.items->Enable(false);
             Point(620);
             screen.items->Enable(true);
             Point(500);
         }},
    };
    for (const auto& [name, leave] : ways) {
        SCOPED_TRACE(name);
        button->SetFocus(false);
        Point(500);
        Point(620);
        EXPECT_TRUE(other->HasFocus());
        leave();
        Frame(0);
        EXPECT_TRUE(button->HasFocus());
    }

    other->SetFocus(false);
    Point(510);
    EXPECT_TRUE(other->HasFocus()) << "keys have led there: Enter is meant for it";

    CItem* const arrow = AddButton(2, ItemFlag::Selectable | ItemFlag::SkippedByKeys);
    Point(250);
    EXPECT_TRUE(arrow->HasFocus());
    Point(500);
    EXPECT_TRUE(button->HasFocus()) << "keys never lead to the arrow";
    Point(250);
    control.PushInputLayer();
    control.PopInputLayer();
    Frame(0);
    EXPECT_TRUE(button->HasFocus()) << "nor does the end of a question";

    button->KillFocus();
    Point(620);
    Point(500);
    EXPECT_EQ(control.GetFocusItem(), nullptr) << "it gave the focus up itself";
}

TEST_F(UIFControl, ScreenMayCloseInAnyOfItsMessages) {
    for (const ItemEvent closing : {ItemEvent::FocusByMouse, ItemEvent::Pressed, ItemEvent::Clicked,
                                    ItemEvent::ChildGetsFocus, ItemEvent::ChildLosesFocus, ItemEvent::FocusLost}) {
        AddButton(1);
        AddButton(2);
        screen.answer = [&](const SItemNotify& notify) {
            if (notify.event == closing) {
                screen.items.Reset();
            }
            return false;
        };
        Point(150);
        Point(150, MouseLeft, MouseLeft);
        Point(150);
        Point(250);
        EXPECT_FALSE(screen.items);
        EXPECT_EQ(control.GetFocusItem(), nullptr);
        screen.answer = nullptr;
        control.CreateItem(screen.items, nullptr, {.id = 50}, screen);
    }
}

TEST_F(UIFControl, ScreenMayForbidAChangeOfFocusButNotKeepADeadItem) {
    CItem* const first = AddButton(1);
    CItem* const second = AddButton(2);
    first->SetFocus(false);
    screen.answer = [](const SItemNotify& notify) { return notify.event == ItemEvent::ChildLosesFocus; };
    EXPECT_FALSE(second->SetFocus(false));
    EXPECT_TRUE(first->HasFocus());
    first->BeginCapture();
    control.DestroyItem(first);
    EXPECT_EQ(control.GetFocusItem(), nullptr);
    Point(250);  // not captured any more
    EXPECT_TRUE(second->HasFocus());

    screen.answer = [](const SItemNotify& notify) { return notify.event == ItemEvent::ChildGetsFocus; };
    CItem* const third = AddButton(3);
    EXPECT_FALSE(third->SetFocus(false));
    EXPECT_EQ(control.GetFocusItem(), nullptr);
}

TEST_F(UIFControl, AnItemThatGoesCantGetTheFocusBack) {
    for (const ItemEvent event : {ItemEvent::ChildLosesFocus, ItemEvent::FocusLost}) {
        CItem* const button = AddButton(1);
        button->SetFocus(false);
        screen.answer = [event](const SItemNotify& notify) {
            return notify.event == event && notify.item->SetFocus(false);
        };
        control.DestroyItem(button);
        EXPECT_EQ(control.GetFocusItem(), nullptr);
        screen.answer = nullptr;
    }
}

TEST_F(UIFControl, ItemsMayDieWhileTheyAreDisabledOrEntered) {
    CItem* const first = AddButton(1);
    first->SetFocus(false);
    screen.answer = [&](const SItemNotify& notify) {
        return notify.event == ItemEvent::FocusLost && control.DestroyItem(notify.item);
    };
    first->Enable(false);
    EXPECT_FALSE(control.ContainsItem(first));

    AddButton(2, ItemFlag::Selectable | ItemFlag::WalkStop);
    screen.enter = [&](SItemFocusEntry& /*entry*/) { screen.items.Reset(); };
    Frame(Button::Down, Button::Down);
    EXPECT_EQ(control.GetFocusItem(), nullptr);
}

TEST_F(UIFControl, DisabledContainerDisablesItsItems) {
    CItem* const plain = AddButton(1);
    CItem* const shielded = AddButton(2, ItemFlag::Selectable | ItemFlag::IgnoresParent);
    plain->SetFocus(false);
    screen.items->Enable(false);
    EXPECT_FALSE(plain->HasFocus());
    EXPECT_FALSE(plain->SetFocus(false) && plain->HasFocus());
    EXPECT_TRUE(shielded->IsUsable());
    screen.items->Enable(true);
    EXPECT_TRUE(plain->IsUsable());
}

/// Two covers at once, which go in either order.
TEST_F(UIFControl, WhatWasCoveredGetsItsFocusBackQuietly) {
    CItem* const button = AddButton(1);
    CItem* const other = AddButton(2);
    OwnerToken token = 0;
    const std::pair<std::function<void()>, std::function<void()>> covers[] = {
        {[&] { screen.items->Enable(false); }, [&] { screen.items->Enable(true); }},
        {[&] { control.PushInputLayer(); }, [&] { control.PopInputLayer(); }},
        {[&] { EXPECT_EQ(control.AcquireOwner(token), S_OK); }, [&] { EXPECT_EQ(control.ReleaseOwner(token), S_OK); }},
    };
    bool wasQuiet = false;
    screen.answer = [&](const SItemNotify& notify) {
        wasQuiet = notify.event == ItemEvent::FocusByKeys && control.IsQuiet();
        return false;
    };
    for (const auto& [cover, uncover] : covers) {
        for (const auto& [coverToo, uncoverToo] : covers) {
            button->SetFocus(false);
            EXPECT_FALSE(wasQuiet);
            cover();
            if (&cover != &coverToo) {
                coverToo();
            }
            EXPECT_EQ(control.GetFocusItem(), nullptr);
            uncover();
            if (&cover != &coverToo) {
                EXPECT_EQ(control.GetFocusItem(), nullptr);
                uncoverToo();
            }
            EXPECT_TRUE(button->HasFocus());
            EXPECT_TRUE(wasQuiet);
            button->KillFocus();
        }
    }

    button->SetFocus(false);
    screen.items->Enable(false);
    other->SetFocus(false);  // whoever was meant last
    screen.items->Enable(true);
    EXPECT_TRUE(other->HasFocus());

    screen.items->Enable(false);
    control.DestroyItem(other);
    screen.items->Enable(true);
    EXPECT_EQ(control.GetFocusItem(), nullptr);
}

TEST_F(UIFControl, HitsTheShallowestSelectableItem) {
    Screen panel;
    ASSERT_EQ(
        control.CreateItem(panel.items, screen.items.Get(),
                           {.id = 9, .flags = ItemFlag::Selectable, .x = 100, .width = 100, .height = 100}, panel),
        S_OK);
    CItem* inner = nullptr;
    ASSERT_EQ(control.CreateButton(panel.items.Get(), {.id = 1, .flags = ItemFlag::Selectable}, {}, &inner), S_OK);
    EXPECT_EQ(control.CreateButton(panel.items.Get(), {.id = 1}), E_ALREADY_EXISTS);
    EXPECT_EQ(control.HitTest({150, 50}), panel.items.Get());
    panel.items->SetPosition(300, 0);
    EXPECT_EQ(control.HitTest({150, 50}), nullptr);
    EXPECT_EQ(inner->GetScreenPosition(), (POINT{300, 0}));
}

TEST_F(UIFControl, ModalScreenMakesOthersDeaf) {
    CItem* const below = AddButton(1);
    CItem* const always = AddButton(2);
    always->SetLayer(AllLayers);
    below->SetFocus(false);
    ASSERT_TRUE(control.PushInputLayer());
    EXPECT_EQ(control.GetFocusItem(), nullptr);
    EXPECT_TRUE(always->IsUsable());
    EXPECT_FALSE(below->IsUsable());

    OwnerToken token = 0, second = 0;
    ASSERT_EQ(control.AcquireOwner(token), S_OK);
    EXPECT_EQ(control.AcquireOwner(second), E_PENDING);
    Screen question;
    control.CreateItem(question.items, nullptr, {.id = 51, .flags = ItemFlag::Selectable, .ownerLayer = true},
                       question);
    EXPECT_TRUE(question.items->IsUsable());
    EXPECT_FALSE(control.PushInputLayer(token + 1));
    EXPECT_EQ(control.ReleaseOwner(token), S_OK);
    EXPECT_FALSE(question.items->IsUsable());

    EXPECT_TRUE(control.PopInputLayer());
    EXPECT_FALSE(control.PopInputLayer());
    EXPECT_TRUE(below->IsUsable());
}

namespace {

/// Seven items: 3 is disabled, 4 not selectable, 5 skipped by keys. Each case sets links and tells where a key leads.
struct NavigationCase {
    const char* name;
    std::vector<std::pair<std::uint16_t, std::uint32_t>> links;  // item, its link down
    std::uint16_t from;
    int to;  // -1: the focus goes
};

}  // namespace

TEST_F(UIFControl, DirectionKeysFollowTheLinks) {
    const NavigationCase cases[] = {
        {"by id", {{1, 6}}, 1, 6},
        {"over those that can't take it", {{1, 3}, {3, 4}, {4, 5}, {5, 7}}, 1, 7},
        {"chain without an end", {{1, 3}, {3, ItemLink::Next}}, 1, 1},
        {"chain back to the start", {{1, 3}, {3, 1}}, 1, 1},
        {"circle without the start", {{1, 3}, {3, 4}, {4, 3}}, 1, -1},
        {"missing sibling", {{1, 99}}, 1, -1},
        {"next", {{2, ItemLink::Next}}, 2, 6},
        {"next from the last", {{7, ItemLink::Next}}, 7, 1},
        {"previous", {{6, ItemLink::Previous}}, 6, 2},
        {"previous from the first", {{1, ItemLink::Previous}}, 1, 7},
        {"stay", {{1, ItemLink::Stay}}, 1, 1},
        {"stay, too", {{1, 0x3FFFF}}, 1, 1},
        {"none", {{1, ItemLink::None}}, 1, -1},
        {"invalid", {{1, 0x20002}}, 1, -1},
    };
    for (std::uint16_t id = 1; id <= 7; ++id) {
        AddButton(id, id == 3   ? ItemFlag::Selectable | ItemFlag::Disabled
                      : id == 4 ? 0
                      : id == 5 ? ItemFlag::Selectable | ItemFlag::SkippedByKeys
                                : ItemFlag::Selectable);
    }
    for (const NavigationCase& c : cases) {
        SCOPED_TRACE(c.name);
        for (std::uint16_t id = 1; id <= 7; ++id) {
            screen.items->FindChild(id)->SetLinks({});
        }
        for (const auto& [id, link] : c.links) {
            screen.items->FindChild(id)->SetLink(Direction::Down, link);
        }
        screen.items->FindChild(c.from)->SetFocus(false);
        Frame(Button::Down, Button::Down);
        const CItem* const focus = control.GetFocusItem();
        EXPECT_EQ(focus ? focus->GetId() : -1, c.to);
    }
}

TEST_F(UIFControl, WalksThroughTheTree) {
    // 50 { 1 { 0, 1 }, 2 { 0, 1 } }: groups whose first item is a stop.
    Screen groups[2];
    for (std::uint16_t group = 0; group < 2; ++group) {
        control.CreateItem(groups[group].items, screen.items.Get(), {.id = static_cast<std::uint16_t>(group + 1)},
                           groups[group]);
        for (std::uint16_t id = 0; id < 2; ++id) {
            control.CreateButton(groups[group].items.Get(),
                                 {.id = id,
                                  .flags = ItemFlag::Selectable | (id == 0 ? ItemFlag::WalkStop : 0),
                                  .links = {.up = ItemLink::PreviousInTree, .down = ItemLink::NextInTree}});
        }
    }
    CItem* const a0 = groups[0].items->FindChild(0);
    CItem* const b0 = groups[1].items->FindChild(0);
    CItem* const b1 = groups[1].items->FindChild(1);
    EXPECT_EQ(a0->FindNeighbor(Direction::Down), b0);
    EXPECT_EQ(b0->FindNeighbor(Direction::Down), nullptr);
    EXPECT_EQ(b1->FindNeighbor(Direction::Up), b0);
    EXPECT_EQ(b0->FindNeighbor(Direction::Up), a0);
}

TEST_F(UIFControl, KeysBringTheFocusIn) {
    CItem* const first = AddButton(1, ItemFlag::Selectable | ItemFlag::WalkStop);
    AddButton(2);
    CItem* const last = AddButton(3);
    Frame(Button::Down, Button::Down);
    EXPECT_TRUE(first->HasFocus());
    first->KillFocus();
    Frame(Button::Up, Button::Up);
    EXPECT_TRUE(last->HasFocus());

    screen.navigate = [first](SItemNavigation& navigation) { navigation.target = first; };
    Frame(Button::Up, Button::Up);
    EXPECT_TRUE(first->HasFocus());
    last->SetFocus(false);
    screen.navigate = [&](SItemNavigation& navigation) {
        navigation.target = first;
        control.DestroyItem(first);
    };
    Frame(Button::Up, Button::Up);
    EXPECT_EQ(control.GetFocusItem(), last);  // a target that died is none
}

TEST_F(UIFControl, ItemMayDieWhileItsChildrenAreDestroyed) {
    CItem* box = nullptr;
    ASSERT_EQ(control.CreateItem(screen.items.Get(), {.id = 1}, std::make_unique<IItemHandler>(), &box), S_OK);
    CItem* button = nullptr;
    for (std::uint16_t id = 0; id < 3; ++id) {
        ASSERT_EQ(control.CreateButton(box, {.id = id, .flags = ItemFlag::Selectable}, {}, &button), S_OK);
    }
    ASSERT_TRUE(button->SetFocus(false));
    EXPECT_FALSE(button->HasCapture());
    button->BeginCapture();
    EXPECT_TRUE(button->HasCapture());
    screen.answer = [&](const SItemNotify& notify) {
        return notify.event == ItemEvent::ChildLosesFocus && control.DestroyItem(box);
    };
    box->DestroyChildren();
    EXPECT_EQ(screen.items->GetChildCount(), 0u);
}
