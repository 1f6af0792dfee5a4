#pragma once

#include "advobject/AdvObjectModule.h"

namespace AdvObject {

/// Does nothing. Saves may hold it.
class CModule_Null final : public CModule {
public:
    ModuleType GetType() const override { return ModuleType::Null; }
    std::u16string Describe() const override { return u"null"; }
    void WriteState(ByteWriter& /*out*/) const override {}
    void ReadState(ByteReader& /*in*/) override {}
};

/// Paints what the first module of a shared set paints; see CManager::FindPresetSet.
class CModule_Preset final : public CModule {
public:
    ModuleType GetType() const override { return ModuleType::Preset; }
    std::u16string Describe() const override;
    void WriteState(ByteWriter& out) const override { out.Write(m_setId); }
    void ReadState(ByteReader& in) override { m_setId = in.Read<std::uint32_t>(); }
    HRESULT Restart() override;
    bool Update(std::uint32_t elapsed) override;
    bool PaintsPicture() const override { return FindSet() != nullptr; }
    HRESULT ApplyDraw(const CSTexture& page, const RECT& cell) override;

private:
    CObject* FindSet() const;

    std::uint32_t m_setId = 0;
    bool m_hadSet = false;
};

}  // namespace AdvObject
