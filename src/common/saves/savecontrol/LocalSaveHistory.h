// Earlier game states inside a save. The game adds none itself; those of a file are kept.
#pragma once

#include <memory>
#include <vector>

#include "savecontrol/ILocalSaveData.h"

class CLocalSavePrivateDataSet;

class CLocalSaveHistory final : public ILocalSaveHistory {
public:
    CLocalSaveHistory();
    ~CLocalSaveHistory() override;

    HRESULT CopyFrom(const ILocalSaveHistory& other) override;
    HRESULT Read(File& file) override;
    HRESULT Write(File& file) override;
    void Trim() override;
    HRESULT Append(const ILocalSavePrivateDataSet& states) override;
    HRESULT Restore(ILocalSavePrivateDataSet& states, std::uint32_t index) override;
    void Clear() override;
    std::uint32_t GetCount() const override { return static_cast<std::uint32_t>(m_entries.size()); }
    std::uint32_t GetPosition() const override { return m_position == 0 ? 0 : m_position - 1; }
    ILocalSavePrivateDataSet* GetEntry(std::uint32_t index) const override;

private:
    HRESULT AddEntry();

    std::vector<std::unique_ptr<CLocalSavePrivateDataSet>> m_entries;  ///< The oldest first.
    std::uint32_t m_position = 0;
};
