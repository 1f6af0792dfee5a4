// Pictures that a script puts on the stage, as the player sees them.
#include <gtest/gtest.h>

#include "Journey.h"
#include "PictureWriter.h"
#include "ScenarioAssembler.h"
#include "VariableWriter.h"
#include "WagWriter.h"
#include "advobject/AdvObjectScript.h"
#include "scenariocontrol/ScriptCommandTable.h"
#include "scenariocontrol/ScriptMath.h"
#include "scenariocontrol/ScriptStd.h"

namespace {

constexpr D3DCOLOR Sky{0xFF4070C0}, EveningSky{0xFF403860}, Coat{0xFFC03030}, Scarf{0xFF30A040};

std::vector<std::byte> Paint(std::uint32_t width, std::uint32_t height, D3DCOLOR color) {
    return EncodePng({width, height, [color](int, int) { return color; }});
}

std::vector<std::byte> Assemble(std::string_view source) {
    CScriptCommandTable commands;
    for (const std::span<const ScriptCommand> family :
         {ScriptStdCommands(), ScriptMathCommands(), ObjectCommands(), ObjectMotionCommands()}) {
        commands.Add(family);
    }
    return AssembleScenario(source, commands.Words(), ParseVariableSource("local rv\n"));
}

void Put(Journey& journey, const std::string& name, const std::vector<std::byte>& content) {
    journey.ChangeData("data/" + name, std::string(reinterpret_cast<const char*>(content.data()), content.size()));
}

TEST(Stage, FiguresComeMoveFadeAndGo) {
    Journey journey;
    const std::vector<WagEntry> backgrounds{{.picture = Paint(800, 600, Sky)}};
    const std::vector<WagEntry> figures{{.picture = Paint(200, 400, Coat)}, {.picture = Paint(200, 300, Scarf)}};
    Put(journey, "bg0000.wag", MakeWag(u"bg0000.wag", backgrounds));
    Put(journey, "bu0000.wag", MakeWag(u"bu0000.wag", figures));
    Put(journey, "tev/main2.bin", Assemble(R"(
        object-create 1, 1, 1, 0, 0, 0, 0, 0, 0, 255, 0xFFFFFF, 1
        object-image 1, 1, 1, 1, 0
        object-create 2, 1, 2, 2, 200, 600, 0, 0, 0, 255, 0xFFFFFF, 1
        object-align 2, 1, 1, 2
        object-image 2, 1, 2, 1, 0
        object-create 2, 2, 2, 1, 600, 600, 0, 0, 0, 255, 0xFFFFFF, 1
        object-align 2, 2, 1, 2
        object-image 2, 2, 2, 2, 0
        object-image-wait 0, 0, 0
        wait 1000, 0
        object-move 2, 1, 1, 3000, 0, 500, 600       # in front of the other
        object-fade 2, 2, 1, 3000, 0, 128
        object-motion-wait 2, 1, 1, 0
        object-color 1, 1, 0x8080FF                  # evening
        wait 1000, 0
        object-delete 2, 1
        wait 60000, 0
    )"));
    ASSERT_EQ(journey.Run(ToStory + "+50 screenshot there.png\n"
                                    "+125 screenshot moving.png\n"
                                    "+125 screenshot evening.png\n"
                                    "+63 screenshot alone.png\n"
                                    "+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());

    Screenshot screen = journey.GetScreenshot("there.png");
    EXPECT_EQ(screen.At(10, 10), Sky);
    EXPECT_EQ(screen.At(200, 500), Coat);
    EXPECT_EQ(screen.At(600, 500), Scarf);
    screen = journey.GetScreenshot("moving.png");
    EXPECT_EQ(screen.At(105, 500), Sky);
    EXPECT_EQ(screen.At(350, 500), Coat);
    EXPECT_NE(screen.At(680, 500), Scarf);
    EXPECT_NE(screen.At(680, 500), Sky);
    screen = journey.GetScreenshot("evening.png");
    EXPECT_EQ(screen.At(10, 10), EveningSky);
    EXPECT_EQ(screen.At(590, 500), Coat);
    screen = journey.GetScreenshot("alone.png");
    EXPECT_EQ(screen.At(450, 500), EveningSky);
    EXPECT_NE(screen.At(600, 500), EveningSky);
}

}  // namespace
