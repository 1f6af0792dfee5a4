#include "windowcontrol/ControlGuide.h"

#include <algorithm>
#include <bit>

#include "DataFile.h"
#include "InputSetup.h"
#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/GsCopy.h"
#include "pictures/PngUtility.h"

CUserControlGuide TheControlGuide;

namespace {

constexpr std::u16string_view Archive = u"gd.arc";
constexpr std::u16string_view ImageFile = u"ControlGuide.png";
constexpr std::int32_t EntryDistance = 10;

using Icons = std::vector<const SControlGuideIcon*>;

/// Of the first four actions. One without a key has no icon, but counts as one of the four.
Icons FindIcons(std::uint64_t actions) {
    Icons icons;
    for (std::size_t n = 0; actions != 0 && n < CUserControlGuide::MaxIcons; ++n) {
        const std::uint64_t lowest = actions & (~actions + 1);
        actions &= ~lowest;
        if (const SControlGuideIcon* const icon = ControlGuideFindActionIcon(lowest)) {
            icons.push_back(icon);
        }
    }
    return icons;
}

std::int32_t GetWidth(const Icons& icons) {
    std::int32_t width = 0;
    for (const SControlGuideIcon* const icon : icons) {
        width += icon->size.cx;
    }
    return width;
}

}  // namespace

HRESULT CUserControlGuide::Load() {
    Release();
    TRY(m_sprite.Allocate(MaxEntries * (MaxIcons + 1)));
    m_sprite.SetAutoReset(false);
    CPartialFile file;
    HRESULT hr = OpenDataFile(file, Archive, ImageFile);
    if (Succeeded(hr)) {
        hr = PngLoadToTexture(m_image, nullptr, file.GetHandle(), DefaultTextureFormat, true);
    }
    if (Succeeded(hr)) {
        hr = TheGraphics.CreateVTextureFromImage(m_texture, m_image, 1, false, ImageFile);
    }
    return Succeeded(hr) ? S_OK : LogHr(NameDataFile(hr, Archive, ImageFile));
}

void CUserControlGuide::Release() {
    ClearEntries();
    m_sprite.Free();
    m_texture.reset();
    m_image.Release();
}

void CUserControlGuide::SetAlpha(std::uint32_t alpha) {
    Change(m_alpha, static_cast<std::uint16_t>(std::min(alpha, 255u)));
}

void CUserControlGuide::ClearEntries() {
    m_entries.clear();
    m_captionHeight = 0;
    m_isDirty = true;
}

HRESULT CUserControlGuide::AddEntry(const SControlGuideEntry& entry) {
    if (m_entries.size() == MaxEntries) {
        return LogFail(E_NO_MORE_ITEMS);
    }
    if (!m_texture) {
        return LogFail(E_PENDING);
    }
    SControlGuideEntry added = entry;
    if (entry.image) {
        MayFail(LogHr(CopyCaption(added)));
    } else {
        added.source = {Captions.x + entry.source.x, Captions.y + entry.source.y};
    }
    m_entries.push_back(added);
    m_isDirty = true;
    return S_OK;
}

/// Into the guide's own image, below the captions that were copied before.
HRESULT CUserControlGuide::CopyCaption(SControlGuideEntry& entry) {
    const RECT area = RectAt(entry.source, entry.size);
    const CSTexture& image = *std::exchange(entry.image, nullptr);
    entry.source = {Captions.x, Captions.y + m_captionHeight};
    m_captionHeight += entry.size.cy;
    TRY(GsCopyFromTextureLevel(m_image, entry.source.x, entry.source.y, image, area));
    return m_texture->Update(true);
}

HRESULT CUserControlGuide::SetEntries(std::span<const SControlGuideEntry> entries, const CSTexture* image) {
    ClearEntries();
    for (SControlGuideEntry entry : entries) {
        entry.image = image ? image : entry.image;
        TRY(AddEntry(entry));
    }
    return S_OK;
}

HRESULT CUserControlGuide::Draw(const std::optional<RECT>& clip) {
    Change(m_isForPad, AppIsPadInHand());
    if (std::exchange(m_isDirty, false)) {
        Build();
    }
    return m_sprite.FlushTo(TheGraphics, clip);
}

void CUserControlGuide::Build() {
    m_sprite.Clear();
    m_sprite.SetTexture(m_texture.get());
    std::vector<Icons> icons;
    std::int32_t width = -EntryDistance;
    for (const SControlGuideEntry& entry : m_entries) {
        icons.push_back(FindIcons(entry.actions));
        width += EntryDistance + GetWidth(icons.back()) + entry.advance;
    }
    POINT pen = m_position;
    if (m_align != ControlGuideAlign::Start) {
        pen.x -= m_align == ControlGuideAlign::End ? width : width / 2;
    }
    for (std::size_t n = 0; n < m_entries.size(); ++n) {
        for (const SControlGuideIcon* const icon : icons[n]) {
            AddQuad({pen.x, pen.y + icon->y}, icon->source, icon->size);
            pen.x += icon->size.cx;
        }
        const SControlGuideEntry& entry = m_entries[n];
        AddQuad({pen.x + entry.at.x, pen.y + entry.at.y}, entry.source, entry.size);
        pen.x += entry.advance + EntryDistance;
    }
}

void CUserControlGuide::AddQuad(POINT at, POINT source, SIZE size) {
    MayFail(m_sprite.AddSimple(at.x, at.y, RectAt(source, size), m_alpha));
}
