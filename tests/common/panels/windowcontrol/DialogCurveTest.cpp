#include "windowcontrol/DialogCurve.h"

#include <gtest/gtest.h>

TEST(DialogCurve, OpensAndClosesTheSameWay) {
    const struct {
        std::uint32_t step;
        float scaleY;
        std::int32_t openAlpha, closeAlpha;
    } cases[] = {{0, 0.7f, 0, 255}, {36, 0.85f, 63, 192}, {144, 1.0f, 255, 0}};
    for (const auto& c : cases) {
        const SDialogCurve open = DialogOpenCurve(c.step, 144);
        const SDialogCurve close = DialogCloseCurve(c.step, 144);
        EXPECT_FLOAT_EQ(open.scaleX, 1);
        EXPECT_FLOAT_EQ(open.scaleY, c.scaleY);
        EXPECT_FLOAT_EQ(DialogCloseCurve(144 - c.step, 144).scaleY, c.scaleY);
        EXPECT_EQ(open.alpha, c.openAlpha);
        EXPECT_EQ(close.alpha, c.closeAlpha);
    }
}
