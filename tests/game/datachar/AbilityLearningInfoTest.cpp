#include "charinfo/AbilityLearningInfo.h"

#include "RecordFile.h"

namespace {

struct Record {
    HRESULT Write(File& file) const {
        CLsBinary2 out(file);
        return learning.Write(out);
    }
    HRESULT Read(File& file) {
        CLsBinary2 in(file);
        return learning.Read(in);
    }
    CAbilityLearningInfo learning;
};

}  // namespace

TEST(AbilityLearningInfo, LevelsOnlyRise) {
    CAbilityLearningInfo learning;
    SAbilityLearning& ability = learning.GetOrAdd(u"a name that is far too long");
    for (const auto& [level, expected] : {std::pair{0u, 0u}, {2u, 2u}, {1u, 2u}}) {
        SetAbilityLearned(ability, level);
        EXPECT_EQ(ability.learnedLevel, expected);
        EXPECT_EQ(ability.flags, 3u);
    }
    EXPECT_EQ(learning.Find(u"a name that is far too "), &ability);
    EXPECT_EQ(learning.Levels()(u"a name that is far too long"), 2u);
    EXPECT_FALSE(learning.Remove(u"b"));
    EXPECT_TRUE(learning.Remove(u"a name that is far too long"));
}

TEST(AbilityLearningInfo, ComesBackFromSaves) {
    constexpr std::size_t Head = 14 + 10, Ability = 66;
    Record record, loaded;
    EXPECT_EQ(WriteRecord(record).size(), Head);
    SetAbilityLearned(record.learning.GetOrAdd(u"b"), 3);
    record.learning.GetOrAdd(u"a").reserved = 7;
    const std::vector<std::byte> bytes = WriteRecord(record);
    EXPECT_EQ(bytes.size(), Head + 2 * Ability);
    EXPECT_EQ(ReadRecord(loaded, bytes), S_OK);
    EXPECT_EQ(loaded.learning, record.learning);
    ExpectDamageIsNoticed<Record>(bytes);
}
