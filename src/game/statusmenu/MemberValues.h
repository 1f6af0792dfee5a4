// A character's values, as bars and in numbers, beside those that a change would bring.
#pragma once

#include "StatusParamGraph.h"
#include "textcontrol/TextField.h"

struct SCharGrowth;

class CMemberValues {
public:
    static constexpr SIZE Size = CStatusParamGraphWindowA::Size;

    HRESULT Create(const CVTexture& common, POINT corner);
    /// `changed` may be null.
    HRESULT Show(const StatusMenuMembers& party, const SCharGrowth& now, const SCharGrowth* changed = nullptr,
                 bool isHpHidden = false);
    void Update(std::uint32_t elapsed) { m_graphs.Update(elapsed); }
    HRESULT Draw(CGsSprite& sprites);

private:
    CStatusParamGraphWindowA m_graphs;
    CTextFieldCharTextureBuffer m_glyphs;
    CTextField m_labels, m_now, m_changed;
};
