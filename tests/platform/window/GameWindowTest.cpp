#include "window/GameWindow.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <initializer_list>
#include <vector>

#include "threads/Clock.h"
#include "window/KeyCodes.h"
#include "window/KeyNames.h"

namespace {

using Type = WindowEvent::Type;

/// A shown window without a screen, on a clock that stands still.
class GameWindowTest : public testing::Test {
protected:
    void SetUp() override {
        Clock::StartStepping();
        m_window = GameWindow::Create(u"Test", {10, 20});
        ASSERT_NE(m_window, nullptr);
        m_window->Show(true);
        Frame();
        Clock::Advance(300);  // a click that comes with the focus isn't for the game
    }
    void TearDown() override { Clock::StopStepping(); }

    /// The next event that isn't a repaint.
    WindowEvent Next() {
        WindowEvent event;
        do {
            event = m_window->PollEvent();
        } while (event.type == Type::Exposed);
        return event;
    }

    struct Hand {
        SDL_EventType type;
        int what;  ///< A key's place or a mouse button.
        POINT mouse;
    };
    static void Push(std::initializer_list<Hand> hands) {
        for (const Hand& hand : hands) {
            SDL_Event event{};
            event.type = hand.type;
            if (hand.type == SDL_KEYDOWN || hand.type == SDL_KEYUP) {
                const auto place = static_cast<SDL_Scancode>(hand.what);
                event.key.keysym = {place, SDL_GetKeyFromScancode(place), 0, 0};
            } else if (hand.type == SDL_MOUSEMOTION) {
                event.motion.x = hand.mouse.x;
                event.motion.y = hand.mouse.y;
            } else {
                event.button.button = static_cast<Uint8>(hand.what);
                event.button.x = hand.mouse.x;
                event.button.y = hand.mouse.y;
            }
            SDL_PushEvent(&event);
        }
    }
    /// The keys that go down in the next frame.
    std::vector<int> Frame() {
        std::vector<int> pressed;
        for (WindowEvent event = Next(); event.type != Type::None; event = Next()) {
            if (event.type == Type::KeyDown || event.type == Type::MouseDown) {
                pressed.push_back(event.key);
            }
        }
        return pressed;
    }
    bool IsDown(std::uint8_t key) const { return m_window->GetKeyTable()[key] != 0; }

    std::unique_ptr<GameWindow> m_window;
};

TEST_F(GameWindowTest, KeysReachTheTableAndTheEvents) {
    InjectKey(VK_LMENU, true);
    InjectKey(VK_RETURN, true);
    EXPECT_EQ(Next().key, VK_MENU);
    const WindowEvent enter = Next();
    EXPECT_EQ(enter.type, Type::KeyDown);
    EXPECT_EQ(enter.key, VK_RETURN);
    EXPECT_TRUE(enter.alt);
    EXPECT_EQ(m_window->GetKeyTable()[VK_MENU], 0x80);
    InjectKey(VK_LMENU, false);
    EXPECT_EQ(m_window->GetKeyTable()[VK_MENU], 0);
    EXPECT_EQ(m_window->GetKeyTable()[VK_RETURN], 0x80);
}

using Keys = std::vector<int>;

TEST_F(GameWindowTest, AFrameSeesOnePressAndWhatWasHeldWithIt) {
    Push({{SDL_KEYDOWN, SDL_SCANCODE_LEFT, {}},
          {SDL_KEYDOWN, SDL_SCANCODE_LSHIFT, {}},  // both at once: a step aside, whichever came first
          {SDL_KEYUP, SDL_SCANCODE_LEFT, {}},
          {SDL_KEYUP, SDL_SCANCODE_LSHIFT, {}},
          {SDL_KEYDOWN, SDL_SCANCODE_DOWN, {}},
          {SDL_KEYUP, SDL_SCANCODE_DOWN, {}},
          {SDL_KEYDOWN, SDL_SCANCODE_RETURN, {}}});
    m_window->PostMessage(7);
    EXPECT_EQ(Next().key, VK_LEFT);
    EXPECT_EQ(Next().key, VK_SHIFT);
    EXPECT_EQ(Next().message, 7u);  // this never waits for the player
    EXPECT_EQ(Next().type, Type::None);
    EXPECT_TRUE(IsDown(VK_SHIFT));
    EXPECT_EQ(Frame(), Keys{VK_DOWN});
    EXPECT_FALSE(IsDown(VK_SHIFT));
    EXPECT_EQ(Frame(), Keys{VK_RETURN});
}

TEST_F(GameWindowTest, ImpatientTapsAreNotForTheScreensBehindALongPause) {
    Clock::Advance(1000);
    Push({{SDL_KEYDOWN, SDL_SCANCODE_RETURN, {}},
          {SDL_KEYUP, SDL_SCANCODE_RETURN, {}},
          {SDL_KEYDOWN, SDL_SCANCODE_ESCAPE, {}},
          {SDL_KEYUP, SDL_SCANCODE_ESCAPE, {}}});
    EXPECT_EQ(Frame(), (Keys{VK_RETURN, VK_ESCAPE}));
    EXPECT_EQ(Frame(), Keys{});
}

TEST_F(GameWindowTest, AHandRollsFromKeyToKey) {
    Push({{SDL_KEYDOWN, SDL_SCANCODE_RIGHT, {}}});
    EXPECT_EQ(Frame(), Keys{VK_RIGHT});
    Push({{SDL_KEYDOWN, SDL_SCANCODE_UP, {}}, {SDL_KEYUP, SDL_SCANCODE_RIGHT, {}}});
    EXPECT_EQ(Frame(), Keys{VK_UP});
    EXPECT_FALSE(IsDown(VK_RIGHT));  // or the party would turn once more
}

TEST_F(GameWindowTest, AKeyPressedAgainIsUpForAFrame) {
    Push({{SDL_KEYDOWN, SDL_SCANCODE_RETURN, {}}});
    EXPECT_EQ(Frame(), Keys{VK_RETURN});
    Push({{SDL_KEYUP, SDL_SCANCODE_RETURN, {}}, {SDL_KEYDOWN, SDL_SCANCODE_RETURN, {}}});
    EXPECT_EQ(Frame(), Keys{});
    EXPECT_FALSE(IsDown(VK_RETURN));
    EXPECT_EQ(Frame(), Keys{VK_RETURN});
}

TEST_F(GameWindowTest, AClickCountsWhereItWasMade) {
    constexpr POINT Place{30, 40}, Later{300, 400};
    Push({{SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, Place},
          {SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, Place},
          {SDL_MOUSEMOTION, 0, Later},
          {SDL_MOUSEBUTTONDOWN, SDL_BUTTON_RIGHT, Later},
          {SDL_MOUSEMOTION, 0, Place}});
    EXPECT_EQ(Frame(), Keys{VK_LBUTTON});
    EXPECT_EQ(m_window->GetCursor(), Place);
    EXPECT_EQ(Frame(), Keys{});  // it comes up
    EXPECT_EQ(m_window->GetCursor(), Place);
    EXPECT_EQ(Frame(), Keys{VK_RBUTTON});
    EXPECT_EQ(m_window->GetCursor(), Later);
}

TEST_F(GameWindowTest, QuickClicksOfATremblingHandDoNotPileUp) {
    for (int click = 0; click < 10; ++click) {
        Push({{SDL_MOUSEMOTION, 0, {30 + click % 2, 40}},
              {SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, {30 + click % 2, 40}},
              {SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, {30 + click % 2, 40}}});
    }
    EXPECT_EQ(Frame().size(), 10u);  // all count as one
    EXPECT_EQ(Frame(), Keys{});
}

TEST_F(GameWindowTest, WhereTheProgramPutsTheCursorIsReportedAtOnce) {
    constexpr POINT Place{300, 400};
    m_window->SetCursor(Place);
    Frame();
    Push({{SDL_KEYDOWN, SDL_SCANCODE_RETURN, {}}, {SDL_MOUSEMOTION, 0, Place}});
    EXPECT_EQ(Next().type, Type::KeyDown);
    EXPECT_EQ(Next().type, Type::MouseMove);
}

TEST_F(GameWindowTest, TheClickThatBringsTheWindowBackIsNotForTheGame) {
    const auto click = [this] {
        Push({{SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, {}}, {SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, {}}});
        return Frame();
    };
    m_window->Minimise();
    EXPECT_EQ(click(), Keys{});  // some window managers hand over the focus after it
    m_window->Restore();
    EXPECT_EQ(Frame(), Keys{});
    Clock::Advance(20);
    EXPECT_EQ(click(), Keys{});  // others before it
    EXPECT_EQ(Frame(), Keys{});
    Clock::Advance(300);
    EXPECT_EQ(click(), Keys{VK_LBUTTON});
}

TEST_F(GameWindowTest, AMouseButtonMayComeUpElsewhere) {
    InjectKey(VK_RBUTTON, true);
    m_window->Minimise();
    EXPECT_FALSE(IsDown(VK_RBUTTON));
}

TEST_F(GameWindowTest, TheTimerTicksOnlyWhenNothingElseWaits) {
    m_window->StartTimer();
    EXPECT_EQ(Next().type, Type::None);
    Clock::Advance(350);
    m_window->PostMessage(7, 9);
    const WindowEvent posted = Next();
    EXPECT_EQ(posted.type, Type::Posted);
    EXPECT_EQ(posted.message, 7u);
    EXPECT_EQ(posted.value, 9);
    EXPECT_EQ(Next().type, Type::Timer);
    EXPECT_EQ(Next().type, Type::None);
    m_window->WaitEvent(5000);  // wakes for the timer
    EXPECT_EQ(Next().type, Type::Timer);
}

TEST_F(GameWindowTest, FullScreenKeepsThePositionAndTheUnits) {
    ASSERT_TRUE(m_window->SetFullScreen(true));
    EXPECT_TRUE(m_window->IsFullScreen());
    for (const POINT point : {POINT{0, 0}, POINT{401, 299}, POINT{799, 599}, POINT{-1, 600}}) {
        m_window->SetCursor(point);
        EXPECT_EQ(m_window->GetCursor(), point);
    }
    ASSERT_TRUE(m_window->SetFullScreen(false));
    EXPECT_EQ(m_window->GetPosition(), (POINT{10, 20}));
    EXPECT_EQ(m_window->GetPictureArea(), (RECT{0, 0, 800, 600}));
}

TEST_F(GameWindowTest, TheFirstMoveByHandStays) {
    m_window->Show(false);
    m_window->Show(true);
    Frame();
    Clock::Advance(1000);
    SDL_Event move{};
    move.type = SDL_WINDOWEVENT;
    move.window.event = SDL_WINDOWEVENT_MOVED;
    move.window.data1 = 30;
    move.window.data2 = 40;
    SDL_PushEvent(&move);
    EXPECT_EQ(Next().type, Type::None);
    EXPECT_EQ(m_window->GetPosition(), (POINT{30, 40}));
}

TEST_F(GameWindowTest, ADialogTakesThePlayersInputAway) {
    SDL_Event click{};
    click.type = SDL_MOUSEBUTTONDOWN;
    click.button.button = SDL_BUTTON_LEFT;
    SDL_PushEvent(&click);
    m_window->PostMessage(1);
    ServeWindowBehindDialog();
    EXPECT_EQ(Next().type, Type::Posted);
    EXPECT_EQ(Next().type, Type::None);
}

TEST(KeyNames, FollowTheLayoutAndElseThePlace) {
    struct Case {
        SDL_Scancode place;
        SDL_Keycode character;
        Uint16 modifiers;
        std::uint8_t expected;
    };
    const Case cases[] = {
        {SDL_SCANCODE_A, 'q', 0, 'Q'},
        {SDL_SCANCODE_A, 0x444, 0, 'A'},  // a layout without Latin letters
        {SDL_SCANCODE_SEMICOLON, 'm', 0, 'M'},
        {SDL_SCANCODE_M, ',', 0, VK_OEM_COMMA},
        {SDL_SCANCODE_0, 0xE0, 0, '0'},
        {SDL_SCANCODE_CAPSLOCK, SDLK_ESCAPE, 0, VK_ESCAPE},
        {SDL_SCANCODE_CAPSLOCK, SDLK_LCTRL, 0, VK_LCONTROL},
        {SDL_SCANCODE_RALT, SDLK_MODE, 0, VK_RMENU},
        {SDL_SCANCODE_F1, SDLK_F1, 0, VK_F1},
        {SDL_SCANCODE_KP_4, SDLK_KP_4, 0, VK_LEFT},
        {SDL_SCANCODE_KP_4, SDLK_KP_4, KMOD_NUM, VK_NUMPAD0 + 4},
        {SDL_SCANCODE_APPLICATION, SDLK_APPLICATION, 0, VK_APPS},
        {SDL_SCANCODE_MUTE, SDLK_MUTE, 0, 0},
    };
    for (const Case& c : cases) {
        SDL_Keysym key{};
        key.scancode = c.place;
        key.sym = c.character;
        key.mod = c.modifiers;
        EXPECT_EQ(VirtualKeyFromSdl(key), c.expected) << c.place << ' ' << c.character;
    }
}

}  // namespace
