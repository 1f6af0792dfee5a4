#pragma once

#include <gtest/gtest.h>

#include "AppFolders.h"
#include "TableWriter.h"
#include "TestFiles.h"

/// Tables in an archive "dc.arc" of the test's own.
class DataCharFixture : public testing::Test {
protected:
    void SetUp() override { AppFolders().data = m_folder.Root(); }
    void TearDown() override { AppFolders() = {}; }

    template <typename Record>
    void Put(const std::string& entry, const std::vector<Record>& records) {
        m_folder.Put("dc/" + entry, MakeTable<Record>(records));
    }

    TempFolder m_folder;
};
