#include "textcontrol/TextField.h"

#include <algorithm>

#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "textcontrol/FontTable.h"
#include "textcontrol/TextFieldChar.h"
#include "userinterface/UIFControl.h"

namespace {

constexpr std::uint32_t BatchCharacters = 1024;
constexpr std::uint32_t BatchRuns = 30;

/// Takes a changed value over where the mask selects it; true when something changed.
template <typename Value>
bool Take(bool selected, Value& value, const Value& wanted) {
    if (!selected || value == wanted) {
        return false;
    }
    value = wanted;
    return true;
}

/// The part of a change that needs no new glyph.
bool TakeStyle(const STextStyleChange& change, STextCharStyle& style) {
    const STextCharStyle& wanted = change.style;
    const auto selects = [&change](std::uint32_t bit) { return (change.mask & bit) != 0; };
    bool changed = Take(selects(TextChange::Color), style.color, wanted.color);
    changed |= Take(selects(TextChange::Flags), style.flags, wanted.flags);
    changed |= Take(selects(TextChange::ShadowOffset), style.shadowX, wanted.shadowX);
    changed |= Take(selects(TextChange::ShadowOffset), style.shadowY, wanted.shadowY);
    changed |= Take(selects(TextChange::ShadowColor), style.shadowColor, wanted.shadowColor);
    changed |= Take(selects(TextChange::ShadowAlpha), style.shadowAlpha, wanted.shadowAlpha);
    changed |= Take(selects(TextChange::OutlineRadius), style.outlineX, wanted.outlineX);
    changed |= Take(selects(TextChange::OutlineRadius), style.outlineY, wanted.outlineY);
    changed |= Take(selects(TextChange::OutlineColor), style.outlineColor, wanted.outlineColor);
    changed |= Take(selects(TextChange::OutlineAlpha), style.outlineAlpha, wanted.outlineAlpha);
    return changed;
}

std::u16string_view UpToTerminator(std::u16string_view text) {
    return text.substr(0, text.find(u'\0'));
}

}  // namespace

CTextField::CTextField() = default;

CTextField::~CTextField() {
    Release();
}

HRESULT CTextField::Init(CGraphics& graphics, GsUIF::CControl* control, GsUIF::CItem* parent, std::uint16_t itemId) {
    Release();
    if (control != nullptr) {
        static GsUIF::IItemHandler plain;
        const GsUIF::SItemParam param{.id = itemId,
                                      .x = m_position.x,
                                      .y = m_position.y,
                                      .width = std::max(m_size.cx, 1),
                                      .height = std::max(m_size.cy, 1)};
        TRY(LogHr(control->CreateItem(m_textLayer, parent, param, plain)));
        m_textLayer->SetLayer(0);
    }
    TRY(LogHr(m_render.Create(BatchCharacters, BatchRuns)));
    m_graphics = &graphics;
    return S_OK;
}

void CTextField::Release() {
    SetCharEffect(nullptr);
    if (m_buffer != nullptr) {
        MayFail(m_buffer->Detach(*this));
    }
    Clear();
    m_render.Release();
    m_textLayer.Reset();
    m_graphics = nullptr;
}

HRESULT CTextField::SetSize(std::int32_t width, std::int32_t height) {
    if (width < 1 || height < 1) {
        return LogFail(E_INVALIDARG);
    }
    m_size = {width, height};
    if (m_textLayer) {
        m_textLayer->SetSize(width, height);
    }
    m_dirty.layout = true;
    return S_OK;
}

void CTextField::SetPosition(std::int32_t x, std::int32_t y) {
    m_position = {x, y};
    if (m_textLayer) {
        m_textLayer->SetPosition(x, y);
    }
}

HRESULT CTextField::EnableLinks(bool enable) {
    if (!m_textLayer) {
        return LogFail(E_NOT_INITIALISED);
    }
    m_textLayer->Enable(enable);
    return S_OK;
}

void CTextField::SetBufferDirty() {
    if (m_buffer != nullptr) {
        m_buffer->SetDirty();
    }
}

HRESULT CTextField::SetText(const STextFieldString& string) {
    Clear();
    return AddText(string);
}

HRESULT CTextField::AddText(const STextFieldString& string) {
    const std::u16string_view text = UpToTerminator(string.text);
    if (text.empty()) {
        return S_OK;
    }
    const std::unique_ptr<Font> font = FontTableCreateFont(string.face, string.size, string.weight);
    if (font == nullptr) {
        return LogFail(E_FAIL);
    }
    m_dirty.layout = true;
    SetBufferDirty();
    if (m_sourceLines.empty()) {
        m_sourceLines.push_back({m_characters.size(), 0});
    }
    for (const char16_t code : text) {
        auto character = std::make_unique<CChar>();
        if (code == u'\n') {
            character->SetNewline(string.size);
        } else if (!character->Create(code, *font, string.style)) {
            return LogFail(E_FAIL);
        }
        character->placement = string.placement;
        character->face = string.face;
        character->size = string.size;
        character->weight = string.weight;
        character->baseColor = string.style.color;
        m_characters.push_back(std::move(character));
        if (code == u'\n') {
            m_sourceLines.push_back({m_characters.size(), 0});
        } else {
            ++m_sourceLines.back().count;
        }
    }
    return S_OK;
}

void CTextField::Clear() {
    m_rubyCharacters.clear();
    m_rubies.clear();
    m_characters.clear();
    m_sourceLines.clear();
    m_lines.clear();
    m_indents.clear();
    m_defaultColors.clear();
    m_dirty.layout = true;
    SetBufferDirty();
}

void CTextField::CutAfter(std::size_t count) {
    if (count >= m_characters.size()) {
        return;
    }
    for (const auto& ruby : m_rubyCharacters) {
        ruby->base = nullptr;  // the layout finds it again
    }
    m_characters.resize(count);
    std::erase_if(m_sourceLines, [count](const SSourceLine& line) { return line.first > count; });
    SSourceLine& last = m_sourceLines.back();
    last.count = std::min(last.count, count - last.first);
    m_dirty.layout = true;
    SetBufferDirty();
}

HRESULT CTextField::KeepToOneLine() {
    const std::uint16_t fullSize = m_characters.empty() ? std::uint16_t{0} : m_characters.front()->size;
    TRY(Shorten(&CTextField::HasMoreLines));
    if (m_characters.empty() || m_characters.front()->size == fullSize) {
        return S_OK;
    }
    // Makes the line higher, so that the small letters stand in the middle of their usual place.
    const CChar& first = *m_characters.front();
    return AddText({.text = u"\n",
                    .face = first.face,
                    .size = static_cast<std::uint16_t>((fullSize + first.size) / 2),
                    .weight = first.weight,
                    .placement = first.placement});
}

HRESULT CTextField::KeepToBox() {
    return Shorten(&CTextField::LeavesBox);
}

bool CTextField::LeavesBox() const {
    return HasMoreLines() && m_characters.back()->y + m_characters.back()->GetCellSize().cy > m_size.cy;
}

HRESULT CTextField::Shorten(bool (CTextField::*isTooLong)() const) {
    constexpr std::uint32_t SmallestPercent = 70;
    Layout();
    if (!(this->*isTooLong)()) {
        return S_OK;
    }
    const CChar& first = *m_characters.front();
    const std::uint16_t fullSize = first.size;
    STextFieldString end{.text = u"…",
                         .face = first.face,
                         .size = fullSize,
                         .weight = first.weight,
                         .style = first.GetStyle(),
                         .placement = first.placement};
    end.style.color = first.baseColor;
    while ((this->*isTooLong)() && end.size * 100u > fullSize * SmallestPercent) {
        --end.size;
        TRY(ChangeStyle({.size = end.size, .style = end.style, .mask = TextChange::Size}));
        for (const auto& character : m_characters) {
            if (character->IsNewline()) {
                character->SetNewline(end.size);
            }
        }
        Layout();
    }
    while ((this->*isTooLong)()) {
        while ((this->*isTooLong)()) {
            CutAfter(m_characters.size() - 1);
            Layout();
        }
        CutAfter(m_characters.size() - 1);
        TRY(AddText(end));
        Layout();
    }
    return S_OK;
}

HRESULT CTextField::ChangeStyle(const STextStyleChange& change) {
    if (change.line >= m_sourceLines.size()) {
        return S_OK;
    }
    const SSourceLine& line = m_sourceLines[change.line];
    bool repack = false;
    HRESULT hr = S_OK;
    std::uint32_t left = change.count;
    for (std::size_t at = line.first + std::min<std::size_t>(change.column, line.count);
         at < m_characters.size() && left != 0 && Succeeded(hr); ++at) {
        if (!m_characters[at]->IsNewline()) {
            hr = ChangeChar(*m_characters[at], change, repack);
            --left;
        }
    }
    m_dirty.layout = true;
    if (repack) {
        SetBufferDirty();
    }
    return hr;
}

HRESULT CTextField::ChangeChar(CChar& character, const STextStyleChange& change, bool& repack) {
    const auto selects = [&change](std::uint32_t bit) { return (change.mask & bit) != 0; };
    STextCharStyle style = character.GetStyle();
    style.color = character.baseColor;
    bool newGlyph = Take(selects(TextChange::Face), character.face, change.face);
    newGlyph |= Take(selects(TextChange::Size), character.size, change.size);
    newGlyph |= Take(selects(TextChange::Weight), character.weight, change.weight);
    newGlyph |= Take(selects(TextChange::Quality), style.quality, change.style.quality);
    const bool newStyle = TakeStyle(change, style);
    if (!newGlyph && !newStyle) {
        return S_OK;
    }
    character.baseColor = style.color;
    style.color = ResolveColor(character);
    if (!newGlyph) {
        repack |= character.Restyle(style);
        return S_OK;
    }
    repack = true;
    if (selects(TextChange::Size)) {
        style.lineExtent = change.style.lineExtent;
    }
    const std::unique_ptr<Font> font = FontTableCreateFont(character.face, character.size, character.weight);
    if (font == nullptr) {
        return S_OK;  // The old glyph still says what it should.
    }
    return character.Build(*font, style) ? S_OK : LogFail(E_FAIL);
}

COLORREF CTextField::ResolveColor(const CChar& character) const {
    if (character.colorId == NoColorId || !m_colorResolver) {
        return character.baseColor;
    }
    return m_colorResolver(character.colorId).value_or(character.baseColor);
}

HRESULT CTextField::AddRuby(const STextRubyRequest& request) {
    const std::u16string_view text = UpToTerminator(request.text);
    if (text.empty()) {
        return S_OK;
    }
    const std::unique_ptr<Font> font = FontTableCreateFont(request.face, request.size, request.weight);
    if (font == nullptr) {
        return LogFail(E_FAIL);
    }
    SRuby ruby{request, m_rubyCharacters.size(), text.size(), {}};
    ruby.request.text = {};
    for (const char16_t code : text) {
        auto character = std::make_unique<CRubyChar>();
        character->Create(code, *font, request.style);
        ruby.extent.cx += character->GetAdvance().cx;
        ruby.extent.cy += character->GetAdvance().cy;
        m_rubyCharacters.push_back(std::move(character));
    }
    // The last character ends with its cell, not where a next one would start.
    const CRubyChar& last = *m_rubyCharacters.back();
    ruby.extent.cx += last.GetCellSize().cx - last.GetAdvance().cx;
    ruby.extent.cy += last.GetCellSize().cy - last.GetAdvance().cy;
    m_rubies.push_back(ruby);
    m_dirty.layout = true;
    SetBufferDirty();
    return S_OK;
}

void CTextField::SetIndent(std::uint16_t line, std::uint16_t column) {
    m_indents[line] = column;
    m_dirty.layout = true;
}

void CTextField::SetDefaultColor(std::uint16_t line, std::uint16_t column, std::int32_t colorId) {
    m_defaultColors[{line, column}] = colorId;
    m_dirty.colors = true;
}
