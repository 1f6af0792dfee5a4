// The page with a character's values.
#pragma once

#include "CharaInfoWindow.h"
#include "StatusMenuPage.h"
#include "textcontrol/TextField.h"

class CCharaStatusWindow final : public IStatusMenuPage {
public:
    /// Both must outlive the page. `byMouse` tells how the player left.
    CCharaStatusWindow(const StatusMenuMembers& members, bool& byMouse) : m_members(members), m_byMouse(byMouse) {}
    HRESULT Create(const CStatusMenuResource& resource);

    HRESULT Open(std::size_t member) override;
    void Close() override { m_window.Close(); }
    HRESULT HandleInput(bool& isLeft) override;
    void Update(std::uint32_t elapsed) override { m_window.Update(elapsed); }
    HRESULT Draw() override;

private:
    HRESULT Turn(std::size_t step);
    HRESULT ShowValues();

    const StatusMenuMembers& m_members;
    bool& m_byMouse;
    std::size_t m_member = 0;
    CSmBaseWindow m_window;
    CTextFieldCharTextureBuffer m_glyphs;
    CTextField m_name, m_labels, m_values;
};
