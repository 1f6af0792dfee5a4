// The quests that are being done pass along the top of the screen.
#pragma once

#include <array>

#include "textcontrol/TextField.h"
#include "textcontrol/TextFieldCharRender.h"

class CDungeonSaveData;

class CCockpitTicker {
public:
    HRESULT Setup();
    void Release();
    void SetVisible(bool visible) { m_isVisible = visible; }
    void Update(std::uint32_t elapsed) { m_time += elapsed; }
    HRESULT Draw(const CDungeonSaveData& record);

    /// The titles' letters. While another screen needs the video memory, the cockpit releases them.
    CTextFieldCharTextureBuffer& GetTextures() { return m_glyphs; }

private:
    struct Title {
        CTextField text;
        std::int32_t quest = 0;
    };

    CTextFieldCharTextureBuffer m_glyphs;
    std::array<Title, 3> m_titles;
    bool m_isVisible = false;
    std::uint32_t m_time = 0;
};
