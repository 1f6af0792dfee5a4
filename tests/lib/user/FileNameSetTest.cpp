#include <gtest/gtest.h>

#include "user/FileNameSet.h"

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
