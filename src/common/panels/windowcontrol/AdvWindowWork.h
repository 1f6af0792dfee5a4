// The work behind a message window's task. Others reach it through AdvWindow.h.
#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <optional>

#include "directgraphics/Texture.h"
#include "textcontrol/TextFieldCharRender.h"
#include "userinterface/UIFControl.h"
#include "windowcontrol/AdvWindow.h"
#include "windowcontrol/SkinTextures.h"
#include "windowcontrol/WindowRender.h"

namespace AdvWindow {
struct CSkinData;
}

/// How far the window has faded in or out.
class CAdvWindowMotion_Fade {
public:
    CAdvWindowMotion_Fade(bool fadeIn, std::uint32_t duration) : m_fadeIn(fadeIn), m_duration(duration) {}

    /// The frame that begins the fade doesn't count.
    void Update(std::uint32_t elapsed) {
        if (m_begun) {
            m_elapsed = std::min(m_elapsed + elapsed, m_duration);
        }
        m_begun = true;
    }
    void Finish() { m_elapsed = m_duration; }
    bool IsFinished() const { return m_elapsed == m_duration; }
    std::uint32_t GetAlpha() const {
        const std::uint32_t alpha = m_elapsed * CAdvText::MaxAlpha / m_duration;
        return m_fadeIn ? alpha : CAdvText::MaxAlpha - alpha;
    }

private:
    bool m_fadeIn;
    std::uint32_t m_duration;
    std::uint32_t m_elapsed = 0;
    bool m_begun = false;
};

class CTWork_AdvWindow : public ITaskWork {
public:
    HRESULT Init(const SAdvWindowCreateParams& params);
    STaskResult Step(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);

    HRESULT SetSkin(const AdvWindow::CSkinData& skin);
    const AdvWindow::CSkinInfo* GetSkin() const;
    HRESULT GetSkinTexture(std::int32_t image, std::shared_ptr<const CVTexture>& texture) const {
        return m_skinTextures.GetTexture(image, texture);
    }

    void SetPosition(POINT position);
    HRESULT SetSize(SIZE size);
    POINT GetPosition() const { return m_position; }
    SIZE GetSize() const { return m_size; }

    void ShowNow();
    void HideNow();
    void StartFade(bool fadeIn);
    HRESULT StopMotion();
    bool IsMoving() const { return m_fade && !m_fade->IsFinished(); }
    bool IsShown() const { return m_isShown; }

    HRESULT SetText(const SAdvWindowPage& page);
    void ClearText();
    void RequestClear() { m_clearRequested = true; }
    CAdvText& GetText() { return m_text; }
    const CAdvText& GetText() const { return m_text; }
    HRESULT Restyle();
    HRESULT SetPlain(bool plain);
    HRESULT SetFace(std::uint32_t face);
    const CAdvTextInfoPack& GetPack() const { return *m_pack; }

    HRESULT SaveTextures();
    HRESULT RestoreTextures();

private:
    HRESULT CreateFaceTextures(std::uint32_t edge);
    HRESULT CreateTexts(const SAdvWindowCreateParams& params);
    HRESULT GetTextStyle(SAdvTextAltStyle& alternate, SAdvTextLineStyle& line) const;
    HRESULT GetNameStyle(SAdvTextAltStyle& alternate, SAdvTextLineStyle& line) const;

    void Layout();
    void SetAlpha(std::uint32_t alpha);
    void SetLinksEnabled(bool enable);
    HRESULT ShowName(const SAdvWindowPage& page);
    HRESULT DrawWindows();
    HRESULT DrawFace() const;

    const CAdvTextInfoPack* m_pack = nullptr;
    const AdvWindow::CSkinData* m_skin = nullptr;
    POINT m_position;
    SIZE m_size;
    bool m_isShown = false;
    bool m_hasName = false;
    bool m_clearRequested = false;
    std::optional<CAdvWindowMotion_Fade> m_fade;

    AdvWindow::CSkinVTextureList m_skinTextures;
    AdvWindow::CWindowRender m_messageRender, m_nameRender, m_faceRender;

    GsUIF::IItemHandler m_plainItem;
    GsUIF::CItemOwner m_links;  ///< Holds the texts' links.
    CTextFieldCharTextureBuffer m_glyphs;
    CAdvText m_text, m_name;

    CSTexture m_faceImage;
    std::unique_ptr<CVTexture> m_faceTexture;
    SIZE m_faceSize;
    std::uint32_t m_face = 0;  ///< The one that the image holds; 0 for none.
    bool m_hasFace = false;
};
