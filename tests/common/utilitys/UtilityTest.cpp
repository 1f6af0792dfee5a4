#include <gtest/gtest.h>

#include "utilitys/Curves.h"
#include "utilitys/FileNameSet.h"
#include "utilitys/MenuGrid.h"
#include "utilitys/PlayTime.h"

TEST(MenuGrid, WrapsWithinTheItems) {
    struct Case {
        GridStep step;
        int count, columns, index, expected;
        bool wrapped;
    };
    const Case cases[] = {
        {GridStep::Left, 7, 3, 6, 6, true},  {GridStep::Right, 7, 3, 5, 3, true}, {GridStep::Right, 7, 3, 3, 4, false},
        {GridStep::Down, 7, 3, 4, 1, true},  {GridStep::Up, 7, 3, 1, 4, true},    {GridStep::Up, 7, 3, 0, 6, true},
        {GridStep::Up, 7, 3, 6, 3, false},   {GridStep::Right, 6, 3, 5, 3, true}, {GridStep::Down, 10, 5, 7, 2, true},
        {GridStep::Left, 7, 3, 1, 0, false}, {GridStep::Down, 7, 3, 0, 3, false},
    };
    for (const Case& row : cases) {
        bool wrapped = !row.wrapped;
        EXPECT_EQ(GridMove(row.step, row.count, row.columns, row.index, &wrapped), row.expected) << row.index;
        EXPECT_EQ(wrapped, row.wrapped) << row.index;
    }
}

TEST(PlayTime, ShowsAtMost999Hours) {
    SPlayTime time = SplitPlayTime(3'723'004);
    EXPECT_EQ(std::tie(time.hours, time.minutes, time.seconds, time.milliseconds), std::tuple(1, 2, 3, 4));
    time = SplitPlayTime(3'599'999'999);
    EXPECT_EQ(std::tie(time.hours, time.minutes, time.seconds, time.milliseconds), std::tuple(999, 0, 0, 0));
}

TEST(Curves, PassThroughTheirPoints) {
    const SSplineSegment line{1, 1, 1, 0, 10, 20, 30};
    EXPECT_FLOAT_EQ(SplineInterpolate(line, 0), 10);
    EXPECT_FLOAT_EQ(SplineInterpolate(line, 0.25f), 12.5f);
    EXPECT_FLOAT_EQ(SplineInterpolate(line, 1), 20);
    const SSplineSegment uneven{3, 1, 1, 0, 0, 8, 8};
    EXPECT_FLOAT_EQ(SplineInterpolate(uneven, 0.5f), 4 + 0.125f * 2 - 0.125f * 4);
    EXPECT_NEAR(SineEaseInOut(0.25f), 0.1464, 0.0001);
    EXPECT_NEAR(CosineWave(0.25), 0.5, 1e-9);
    EXPECT_NEAR(CosineWave(3), 1, 1e-9);
}

TEST(FileNameSet, TakesNamesFromFileLists) {
    const SDefArg digest{u"d41d8cd98f00b204e9800998ecf8427e", DefArgKind::String};
    CFileNameSet set;
    const auto add = [&set](const std::u16string& name, const SDefArg& md5) {
        return FileListLoad({{u"file"}, {name}, md5}, DefStatementKind::Statement, &set);
    };
    EXPECT_EQ(add(u"a.arc", digest), S_OK);
    EXPECT_EQ(add(u"A.ARC", digest), E_FILE_CORRUPT);
    EXPECT_EQ(add(u"b.arc", {digest.text + u"0"}), E_FILE_CORRUPT);
    EXPECT_EQ(add(std::u16string(260, u'b'), digest), E_FILE_CORRUPT);
    EXPECT_EQ(set.Add(u"A.arc"), E_OBJECT_EXISTS);
    EXPECT_EQ(set.Add(u""), E_INVALIDARG);
}
