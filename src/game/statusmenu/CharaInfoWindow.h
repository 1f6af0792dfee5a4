// The panel of a member: who it is, and how it fares.
#pragma once

#include "StatusMenuResource.h"
#include "StatusMenuWindow.h"
#include "textcontrol/TextField.h"

class CCharInfo;

struct SStatusMenuMember {
    CCharInfo* character = nullptr;  ///< Null for an empty place.
    std::size_t pictures = 0;        ///< The place that its pictures were loaded for.
};
using StatusMenuMembers = std::array<SStatusMenuMember, 4>;
/// The next place where somebody stands, or the same one.
std::size_t FindNextMember(const StatusMenuMembers& members, std::size_t current, bool backward = false);

class CCharaInfoWindow {
public:
    static constexpr SIZE Size{300, 300}, CompactSize{440, 140};

    HRESULT Create(const CStatusMenuResource& resource, std::size_t place);
    /// A lower panel, for dialogs. It is open at once.
    HRESULT CreateCompact(const CStatusMenuResource& resource, POINT corner);
    void Open() { m_window.Open(); }
    void Close() { m_window.Close(); }
    void Update(std::uint32_t elapsed) { m_window.Update(elapsed); }
    bool IsMoving() const { return m_window.IsMoving(); }
    /// `light` is how strongly it is lit.
    HRESULT Draw(CGsSprite& sprites, const SStatusMenuMember& member, std::uint16_t light);

    static POINT GetCorner(std::size_t place);

private:
    HRESULT Create(const CStatusMenuResource& resource, POINT corner, SIZE size);
    HRESULT DrawGround(CGsSprite& sprites) const;
    HRESULT DrawPicture(CGsSprite& sprites, const SStatusMenuMember& member, std::uint16_t light) const;
    HRESULT DrawNumbers(CGsSprite& sprites, const CCharInfo& character) const;
    HRESULT WriteName(const CCharInfo& character);

    const CStatusMenuResource* m_resource = nullptr;
    std::size_t m_place = 0;
    bool m_isCompact = false;
    POINT m_corner;
    CSmBaseWindow m_window;

    /// For whoever has no picture of its name.
    struct SName {
        CTextFieldCharTextureBuffer glyphs;
        CTextField field;
        const CCharInfo* of = nullptr;
    };
    std::unique_ptr<SName> m_name;
};
