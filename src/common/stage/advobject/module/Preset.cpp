#include "advobject/module/Preset.h"

#include "advobject/AdvObjectManager.h"
#include "text/Format.h"

namespace AdvObject {

/// Null, too, when the owner is itself a set, which has no task: sets that use sets could go round in a circle.
CObject* CModule_Preset::FindSet() const {
    const CObject* const owner = GetOwner();
    return owner && owner->GetTask() ? owner->GetManager().FindPresetSet(m_setId) : nullptr;
}

std::u16string CModule_Preset::Describe() const {
    return Format(u"PresetModule Preset=%u(%s)", m_setId, FindSet() ? u"exist" : u"not found");
}

HRESULT CModule_Preset::Restart() {
    m_hadSet = FindSet() != nullptr;
    GetOwner()->Invalidate();
    return S_OK;
}

bool CModule_Preset::Update(std::uint32_t /*elapsed*/) {
    const CObject* const set = FindSet();
    if (set ? set->IsChanged() : m_hadSet) {
        GetOwner()->Invalidate();
    }
    m_hadSet = set != nullptr;
    return true;
}

HRESULT CModule_Preset::ApplyDraw(const CSTexture& page, const RECT& cell) {
    CObject* const set = FindSet();
    return set ? set->ApplyFirstModule(page, cell) : S_OK;
}

}  // namespace AdvObject
