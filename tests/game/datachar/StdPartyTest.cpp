#include "partylist/StdPartyInfo.h"

#include "RecordFile.h"
#include "charinfo/CharInfo.h"
#include "partylist/StdPartySaveData.h"

TEST(StdParty, HasFourPlaces) {
    CCharInfo a, b;
    CStdPartyInfo party;
    EXPECT_EQ(party.SetMember(0, &a), S_OK);
    EXPECT_EQ(party.SetMember(3, &b), S_OK);
    EXPECT_EQ(party.SetMember(4, &b), E_INVALIDARG);
    EXPECT_EQ(party.GetMember(4), nullptr);
    EXPECT_EQ(party.SwapMembers(0, 4), E_INVALIDARG);
    EXPECT_EQ(party.SwapMembers(0, 1), S_OK);
    EXPECT_EQ(party.GetMember(0), nullptr);
    EXPECT_EQ(party.GetMember(1), &a);
}

TEST(StdParty, IsSavedByNamesAndIds) {
    const SCharDefineData define{.name = u"Mira"};
    CCharInfo member;
    member.define = &define;
    member.id = 0x10003;
    CStdPartyInfo party;
    party.SetMember(2, &member);
    CStdPartySaveData record, loaded;
    record.SetFromPartyInfo(party);
    EXPECT_EQ(record.entries[2].name, u"Mira");
    const std::vector<std::byte> bytes = WriteRecord(record);
    EXPECT_EQ(bytes.size(), 14u + 4 * 134);
    EXPECT_EQ(ReadRecord(loaded, bytes), S_OK);
    EXPECT_EQ(loaded, record);
    ExpectDamageIsNoticed<CStdPartySaveData>(bytes);
}
