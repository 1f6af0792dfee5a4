#include "windowcontrol/AdvWindowWork.h"

#include "app/FrameTimer.h"
#include "app/Log.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Scene.h"
#include "directgraphics/ScreenCopy.h"
#include "pictures/WagUtility.h"
#include "savecontrol/LocalSaveData.h"
#include "systemoption/SystemInf.h"
#include "textcontrol/AdvTextInfoPack.h"
#include "window/GameWindow.h"
#include "windowcontrol/SkinDatabase.h"

namespace {

constexpr std::uint32_t FadeTime = 200;  // ms
constexpr std::uint32_t GlyphEdges[] = {512, 512};
constexpr std::uint16_t TextLinksId = 100;
constexpr std::uint16_t NameLinksId = 200;

/// Settings keep the colours of speakers as 0xRRGGBB.
std::optional<COLORREF> GetSpeakerColor(std::int32_t speaker) {
    if (!TheSystemInf.IsCharacterColorEnabled()) {
        return {};
    }
    const std::int32_t color = TheSystemInf.GetCharacterTextColor(static_cast<std::uint32_t>(speaker), false);
    if (color < 0) {
        return {};
    }
    return D3DCOLOR{static_cast<std::uint32_t>(color)}.WithoutAlpha();
}

/// What main text and name have in common.
void FillStyles(const SSkinTextStyle& skin, SAdvTextAltStyle& alternate, SAdvTextLineStyle& line) {
    alternate = {.size = skin.size, .color = White};
    line = {.face = static_cast<std::uint32_t>(skin.face),
            .size = skin.size,
            .rubySize = 0,
            .weight = static_cast<std::uint16_t>(skin.weight),
            .charSpace = skin.charSpace,
            .lineSpace = skin.lineSpace,
            .placement = static_cast<std::uint32_t>(skin.charAlign),
            .textColor = White,
            .shadowColor = Black,
            .quality = TheSystemInf.GetTextQuality(),
            .isDecorated = TheSystemInf.IsTextDecorationEnabled()};
}

HRESULT GetCharStyle(STextCharStyle& style, const SAdvTextAltStyle& /*alternate*/, const SAdvTextLineStyle& line) {
    style = {.color = line.textColor,
             .flags = line.isDecorated ? TextStyleFlag::Shadow | TextStyleFlag::Outline : 0,
             .quality = line.quality,
             .shadowX = 2,
             .shadowY = 2,
             .shadowColor = line.shadowColor,
             .shadowAlpha = 200,
             .outlineX = 1,
             .outlineY = 1,
             .outlineColor = line.shadowColor,
             .lineExtent = line.size};
    return S_OK;
}

}  // namespace

HRESULT CTWork_AdvWindow::Init(const SAdvWindowCreateParams& params) {
    m_pack = params.pack;
    TRY(m_skinTextures.Create({&params.textureEdge, 1}));
    if (params.faceEdge != 0) {
        TRY(LogHr(CreateFaceTextures(params.faceEdge)));
    }
    if (params.control) {
        using GsUIF::ItemLink::Next, GsUIF::ItemLink::Previous;
        const GsUIF::SItemLinks links{.up = Previous, .down = Next, .left = Previous, .right = Next};
        TRY(LogHr(params.control->CreateItem(m_links, nullptr, {.id = params.itemId, .links = links}, m_plainItem)));
        m_links->SetLayer(0);
    }
    TRY(LogHr(CreateTexts(params)));
    HideNow();
    return S_OK;
}

HRESULT CTWork_AdvWindow::CreateFaceTextures(std::uint32_t edge) {
    TRY(m_faceImage.CreateSystemMemory(TheGraphics, edge));
    return TheGraphics.CreateVTextureFromImage(m_faceTexture, m_faceImage, 1, false, u"face", false);
}

HRESULT CTWork_AdvWindow::CreateTexts(const SAdvWindowCreateParams& params) {
    TRY(m_glyphs.Init(TheGraphics, GlyphEdges));
    SAdvTextParam text{.maxLines = params.maxLines,
                       .control = params.control,
                       .parent = m_links.Get(),
                       .itemId = TextLinksId,
                       .glyphs = &m_glyphs,
                       .getLineStyle = [this](auto& alternate, auto& line) { return GetTextStyle(alternate, line); },
                       .getCharStyle = GetCharStyle,
                       .getColor = GetSpeakerColor};
    TRY(m_text.Init(TheGraphics, text));
    text.maxLines = 1;
    text.itemId = NameLinksId;
    text.getLineStyle = [this](auto& alternate, auto& line) { return GetNameStyle(alternate, line); };
    TRY(m_name.Init(TheGraphics, text));
    TRY(m_text.SetSize(GameWindow::ClientWidth, GameWindow::ClientHeight));
    return m_name.SetSize(GameWindow::ClientWidth, GameWindow::ClientHeight);
}

HRESULT CTWork_AdvWindow::GetTextStyle(SAdvTextAltStyle& alternate, SAdvTextLineStyle& line) const {
    if (!m_skin) {
        return LogFail(E_NOT_INITIALISED);
    }
    const SSkinTextStyle& skin = m_skin->messageWindow.textStyle;
    FillStyles(skin, alternate, line);
    if (m_pack->textFace != CAdvTextInfoPack::FromSkin) {
        line.face = static_cast<std::uint32_t>(m_pack->textFace);
    }
    const CLocalSceneParam& scene = CurrentGameState().GetSceneParam();
    constexpr std::uint32_t Percent = 100;
    line.size = static_cast<std::int16_t>(scene.GetFontScale() * static_cast<std::uint32_t>(skin.size) / Percent);
    line.rubySize = static_cast<std::uint16_t>(skin.rubySize);
    line.textColor = {scene.GetFontColor()};
    line.shadowColor = {scene.GetFontSubColor()};
    return S_OK;
}

HRESULT CTWork_AdvWindow::GetNameStyle(SAdvTextAltStyle& alternate, SAdvTextLineStyle& line) const {
    if (!m_skin) {
        return LogFail(E_NOT_INITIALISED);
    }
    FillStyles(m_skin->nameWindow.textStyle, alternate, line);
    return S_OK;
}

HRESULT CTWork_AdvWindow::SetSkin(const AdvWindow::CSkinData& skin) {
    const CSTextureArray* const images = WindowSkinGetImageList(skin.GetImageSetName());
    if (!images) {
        return E_FAIL;
    }
    TRY(m_skinTextures.SetSources(*images));
    TRY(m_messageRender.Build(skin.messageWindow, m_skinTextures));
    TRY(m_nameRender.Build(skin.nameWindow, m_skinTextures));
    TRY(m_faceRender.Build(skin.faceWindow, m_skinTextures));
    m_skin = &skin;
    return S_OK;
}

const AdvWindow::CSkinInfo* CTWork_AdvWindow::GetSkin() const {
    return m_skin;
}

void CTWork_AdvWindow::SetPosition(POINT position) {
    m_position = position;
    Layout();
}

HRESULT CTWork_AdvWindow::SetSize(SIZE size) {
    if (size.cx < 0 || size.cy < 0) {
        if (!m_skin) {
            return LogFail(E_FAIL);
        }
        size = m_skin->messageWindow.GetDefaultSize();
    }
    m_size = size;
    Layout();
    return S_OK;
}

/// Name and face lie where the skin wants them in the message window.
void CTWork_AdvWindow::Layout() {
    m_messageRender.SetPosition(m_position);
    MayFail(m_messageRender.SetSize(m_size));
    if (!m_skin) {
        return;
    }
    const auto place = [this](const auto& layout) {
        return POINT{SkinResolveAlign(m_position.x, m_position.x + m_size.cx, layout.x),
                     SkinResolveAlign(m_position.y, m_position.y + m_size.cy, layout.y)};
    };
    const RECT& textMargins = m_skin->messageWindow.textStyle.margins;
    m_text.SetPosition(m_position.x + textMargins.left, m_position.y + textMargins.top);
    MayFail(m_text.SetSize(std::max(m_size.cx - textMargins.left - textMargins.right, 1), GameWindow::ClientHeight));

    const AdvWindow::SSkinNameLayout& layout = m_skin->nameLayout;
    const POINT name = place(layout);
    const RECT& nameMargins = m_skin->nameWindow.textStyle.margins;
    m_nameRender.SetPosition(name);
    MayFail(m_nameRender.SetSize(m_size));  // any size: the skin measures the name's frames from their corner
    m_name.SetPosition(name.x + nameMargins.left, name.y + nameMargins.top);
    MayFail(m_name.SetSize(std::max(layout.maxWidth - nameMargins.left - nameMargins.right, 1),
                           std::max(layout.height - nameMargins.top - nameMargins.bottom, 1)));

    m_faceRender.SetPosition(place(m_skin->faceLayout));
}

void CTWork_AdvWindow::SetAlpha(std::uint32_t alpha) {
    for (AdvWindow::CWindowRender* const render : {&m_messageRender, &m_nameRender, &m_faceRender}) {
        render->SetAlpha(static_cast<std::int32_t>(alpha));
    }
    m_text.SetAlpha(alpha);
    m_name.SetAlpha(alpha);
}

void CTWork_AdvWindow::SetLinksEnabled(bool enable) {
    m_text.SetLinksEnabled(enable);
    m_name.SetLinksEnabled(enable);
}

void CTWork_AdvWindow::ShowNow() {
    m_fade.reset();
    SetAlpha(CAdvText::MaxAlpha);
    Layout();
    SetLinksEnabled(true);
    m_isShown = true;
}

void CTWork_AdvWindow::HideNow() {
    m_fade.reset();
    SetAlpha(0);
    SetLinksEnabled(false);
    m_isShown = false;
}

void CTWork_AdvWindow::StartFade(bool fadeIn) {
    m_fade.emplace(fadeIn, FadeTime);
    m_isShown = fadeIn;
    SetAlpha(m_fade->GetAlpha());
    SetLinksEnabled(false);
}

HRESULT CTWork_AdvWindow::StopMotion() {
    if (!m_fade) {
        return S_FALSE;
    }
    m_isShown ? ShowNow() : HideNow();
    return S_OK;
}

HRESULT CTWork_AdvWindow::SetText(const SAdvWindowPage& page) {
    if (m_clearRequested) {
        ClearText();
    }
    std::span<const std::string> records = page.records;
    m_hasName = page.startsWithName && !records.empty();
    if (m_hasName) {
        TRY(LogHr(ShowName(page)));
        records = records.subspan(1);
    }
    TRY(m_text.SetFeedMode(page.feedMode));
    if (records.empty()) {
        return S_OK;
    }
    TRY(m_text.SetDrawFlags(0));
    const std::int32_t skinWait = m_skin ? m_skin->messageWindow.textStyle.charWait : SSkinTextStyle::FromSettings;
    const std::int32_t wait = skinWait >= 0 ? skinWait : TheSystemInf.GetTextSpeed();
    return LogHr(m_text.SetText({.records = records,
                                 .startRecord = page.startRecord,
                                 .startOffset = page.startOffset,
                                 .charWait = static_cast<std::uint32_t>(std::max(wait, 0)),
                                 .fonts = page.fonts,
                                 .ruby = page.ruby,
                                 .hyperlinks = page.hyperlinks,
                                 .indents = page.indents,
                                 .defaultColors = page.defaultColors}));
}

HRESULT CTWork_AdvWindow::ShowName(const SAdvWindowPage& page) {
    m_name.Clear();
    TRY(m_name.SetDrawFlags(TextPlacement::Centre));
    return m_name.SetText({.records = page.records.first(1), .defaultColors = page.defaultColors});
}

void CTWork_AdvWindow::ClearText() {
    m_text.Clear();
    m_name.Clear();
    m_hasName = m_hasFace = false;
    m_clearRequested = false;
}

HRESULT CTWork_AdvWindow::Restyle() {
    TRY(m_text.Restyle(true));
    return m_hasName ? m_name.Restyle(true) : S_OK;
}

HRESULT CTWork_AdvWindow::SetPlain(bool plain) {
    for (CAdvText* const text : {&m_text, &m_name}) {
        text->SetPlain(plain);
        if (text->IsPlainApplied() != plain) {
            TRY(text->Restyle(false));
        }
    }
    return S_OK;
}

HRESULT CTWork_AdvWindow::SetFace(std::uint32_t face) {
    m_hasFace = false;
    if (face == 0 || !m_faceTexture) {
        return S_OK;
    }
    if (face != m_face) {
        m_face = 0;
        TRY(LogHr(WagLoadFace(m_faceImage, face, false, &m_faceSize)));
        TRY(LogHr(m_faceTexture->Update()));
        m_face = face;
    }
    m_hasFace = true;
    return S_OK;
}

HRESULT CTWork_AdvWindow::SaveTextures() {
    TRY(m_skinTextures.RequestTemporaryReleaseAll());
    return LogHr(m_glyphs.RequestReleaseTextures());
}

HRESULT CTWork_AdvWindow::RestoreTextures() {
    TRY(m_skinTextures.RestoreTemporaryReleaseAll());
    return LogHr(m_glyphs.RestoreTextures());
}

STaskResult CTWork_AdvWindow::Step(CTaskInfo& /*task*/) {
    const std::uint32_t elapsed = TheFrameTimer.GetElapsed();
    if (m_fade) {
        m_fade->Update(elapsed);
        SetAlpha(m_fade->GetAlpha());
        if (m_fade->IsFinished()) {
            MayFail(StopMotion());
        }
    }
    HRESULT hr = m_text.Update(elapsed);
    hr = Failed(hr) ? hr : m_name.Update(elapsed);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

STaskResult CTWork_AdvWindow::Draw(CTaskInfo& /*task*/) {
    if (m_messageRender.GetAlpha() != 0) {
        if (const CScene scene; scene) {
            MayFail(LogHr(DrawWindows()));
        }
    }
    return TaskResult_Yield;
}

HRESULT CTWork_AdvWindow::DrawWindows() {
    AdvWindow::SScreenMask mask;
    if (TheScreenCopyTexture && Succeeded(GsCaptureBackBufferHalf(*TheScreenCopyTexture, &mask.area))) {
        mask.texture = TheScreenCopyTexture.get();
    }
    TRY(m_messageRender.Draw(mask));
    TRY(m_text.Draw());
    if (m_hasName) {
        TRY(m_nameRender.Draw(mask));
        TRY(m_name.Draw());
    }
    if (m_hasFace && m_skin) {
        TRY(m_faceRender.Draw(mask));
        TRY(DrawFace());
    }
    return S_OK;
}

HRESULT CTWork_AdvWindow::DrawFace() const {
    const AdvWindow::SSkinFaceLayout& layout = m_skin->faceLayout;
    const POINT position = m_faceRender.GetPosition();
    return GsDrawTexture(TheGraphics, {}, position.x - SkinResolveAlign(0, m_faceSize.cx, layout.imageX),
                         position.y - SkinResolveAlign(0, m_faceSize.cy, layout.imageY), m_faceTexture.get(),
                         RECT{0, 0, m_faceSize.cx, m_faceSize.cy}, {}, White,
                         static_cast<std::uint16_t>(m_faceRender.GetAlpha()));
}
