// The panel that tells about an ability of the tree: at the top or at the bottom of the page, where it doesn't cover
// the ability. The panel that isn't needed fades.
#pragma once

#include <array>
#include <optional>

#include "AbilityNodes.h"
#include "StatusMenuResource.h"
#include "StatusMenuWindow.h"
#include "textcontrol/TextField.h"

class CAbilityDetails {
public:
    HRESULT Create(CStatusMenuResource& resource);
    /// `y` is where the ability lies on the screen.
    HRESULT Show(const CAbilityNodes& nodes, std::size_t node, std::int32_t y);
    void Hide() { m_node.reset(); }
    /// Once a frame.
    void Update();

    HRESULT DrawContents(CGsSprite& sprites);
    HRESULT DrawFrames(CGsSprite& sprites);

private:
    struct SNeeded {
        std::size_t icon = 0;
        std::int32_t level = 0;
        CTextField name;
    };
    enum Side : std::uint8_t { Top, Bottom };

    HRESULT PrepareText(CTextField& field, SIZE size);
    HRESULT ShowNeeds(const CAbilityNodes& nodes, const CAbilityAcquisitionData& ability);
    HRESULT DrawUnlocked(CGsSprite& sprites, std::int32_t top) const;
    HRESULT DrawNeeds(CGsSprite& sprites, std::int32_t top);

    CStatusMenuResource* m_resource = nullptr;
    CBgRenderer m_ground;
    CSmBaseWindowB m_frame;
    std::array<float, 2> m_alphas{};
    Side m_side = Top;

    std::size_t m_icon = 0;
    std::optional<SAbilityNode> m_node;  ///< As it was when it was shown.
    CTextFieldCharTextureBuffer m_glyphs;
    CTextField m_text;
    std::array<SNeeded, 6> m_needs;
    std::size_t m_needCount = 0;
};
