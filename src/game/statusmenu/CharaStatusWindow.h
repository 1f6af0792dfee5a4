// The page with a character's values.
#pragma once

#include <array>

#include "MemberValues.h"
#include "StatusMenuPage.h"
#include "StatusMenuWindow.h"
#include "textcontrol/TextField.h"

class CCharaStatusWindow final : public IStatusMenuPage {
public:
    explicit CCharaStatusWindow(SStatusMenuContext& menu) : m_menu(menu) {}

    HRESULT Open(std::size_t member) override;
    void Close() override { m_window.Close(); }
    HRESULT HandleInput(StatusMenuPageEnd& end) override;
    HRESULT Update(std::uint32_t elapsed) override;
    HRESULT Draw() override;

private:
    HRESULT Create();
    HRESULT Turn(bool backward);
    HRESULT ShowValues();

    SStatusMenuContext& m_menu;
    std::size_t m_member = 0;
    CGsSprite m_sprites;
    CSmBaseWindow m_window;
    CMemberValues m_graph;
    CTextFieldCharTextureBuffer m_glyphs;
    CTextField m_name, m_labels;
    std::array<CTextField, 8> m_values;  ///< The last three are what is worn.
};
