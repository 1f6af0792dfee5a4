#include "skillinfo/UnjudgeName.h"

HRESULT CUnjudgeNameCtrl::Load(std::u16string_view skillEntry, std::u16string_view itemEntry) {
    Release();
    HRESULT hr = LoadTable(m_skills, DataCharArchive, skillEntry);
    if (Succeeded(hr)) {
        hr = LoadTable(m_items, DataCharArchive, itemEntry);
    }
    if (Failed(hr)) {
        Release();
    }
    return hr;
}

void CUnjudgeNameCtrl::Release() {
    m_skills.Clear();
    m_items.Clear();
}
