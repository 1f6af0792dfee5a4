// A field on the screen: drawing, effects and where its text lies.
#include <algorithm>

#include "app/Log.h"
#include "systemoption/SystemInf.h"
#include "textcontrol/TextField.h"
#include "textcontrol/TextFieldChar.h"

HRESULT CTextField::Update(bool force) {
    if (m_buffer == nullptr) {
        return LogFail(E_NOT_INITIALISED);
    }
    if (force) {
        m_dirty = {true, true, true};
        m_buffer->SetDirty();
    }
    TRY(LogHr(m_buffer->Rebuild()));
    return S_OK;
}

HRESULT CTextField::BeginDraw() {
    if (m_graphics == nullptr) {
        return LogFail(E_NOT_INITIALISED);
    }
    TRY(Update());
    m_render.Begin();
    return S_OK;
}

void CTextField::QueueChar(CChar& character, std::uint32_t alpha) {
    if (character.place.info.imageCount == 0) {
        return;
    }
    STextCharTransform moved;
    if (character.effect != nullptr) {
        character.effect->Apply(moved);
    }
    const SIZE cell = character.GetCellSize();
    const SGsTransform transform{static_cast<float>(cell.cx) * 0.5f, static_cast<float>(cell.cy) * 0.5f, moved.scaleX,
                                 moved.scaleY, moved.rotation};
    MayFail(m_render.AddChar({character.x + moved.offsetX + m_position.x, character.y + moved.offsetY + m_position.y},
                             transform, character.GetStyle(), character.place,
                             m_buffer->GetTexture(character.place.texture), alpha));
}

void CTextField::QueueRuby(const CRubyChar& ruby, std::uint32_t alpha) {
    if (ruby.place.info.imageCount != 0) {
        MayFail(m_render.AddChar({ruby.x + m_position.x, ruby.y + m_position.y}, {}, ruby.GetStyle(), ruby.place,
                                 m_buffer->GetTexture(ruby.place.texture), alpha));
    }
}

HRESULT CTextField::Draw(std::uint32_t alpha) {
    TRY(BeginDraw());
    for (const auto& character : m_characters) {
        QueueChar(*character, alpha);
    }
    for (const auto& ruby : m_rubyCharacters) {
        if (ruby->base != nullptr) {
            QueueRuby(*ruby, alpha);
        }
    }
    TRY(m_render.Flush(*m_graphics));
    return S_OK;
}

HRESULT CTextField::DrawLine(std::uint32_t line, std::uint32_t count, std::uint32_t alpha) {
    TRY(BeginDraw());
    if (line >= m_lines.size()) {
        return S_OK;
    }
    const std::size_t first = m_lines[line].first;
    const std::size_t end = first + std::min<std::size_t>(count, m_lines[line].count);
    for (std::size_t at = 0; at < m_characters.size(); ++at) {
        m_characters[at]->isDrawn = first <= at && at < end;
        if (m_characters[at]->isDrawn) {
            QueueChar(*m_characters[at], alpha);
        }
    }
    for (const auto& ruby : m_rubyCharacters) {
        if (ruby->base != nullptr && ruby->base->isDrawn) {
            QueueRuby(*ruby, alpha);
        }
    }
    TRY(m_render.Flush(*m_graphics));
    return S_OK;
}

void CTextField::SetCharEffect(std::unique_ptr<CTextFieldCharaEffect> effect) {
    m_effect = std::move(effect);
    for (const auto& character : m_characters) {
        character->effect = m_effect != nullptr ? m_effect->CreateUnit() : nullptr;
    }
}

void CTextField::UpdateEffects(std::uint32_t elapsed) {
    for (const auto& character : m_characters) {
        if (character->effect != nullptr) {
            character->effect->Advance(elapsed);
        }
    }
}

HRESULT CTextField::GetTextRect(RECT& rect, bool onScreen) {
    return GetBounds(m_textRect, rect, onScreen);
}

HRESULT CTextField::GetLayoutRect(RECT& rect, bool onScreen) {
    return GetBounds(m_layoutRect, rect, onScreen);
}

HRESULT CTextField::GetBounds(const RECT& bounds, RECT& rect, bool onScreen) {
    TRY(Update());
    rect = onScreen ? bounds.Moved(m_position) : bounds;
    return S_OK;
}

HRESULT CTextField::GetLastCharRect(RECT& rect) {
    TRY(Update());
    rect = {};
    if (!m_lines.empty() && m_lines.back().count != 0) {
        const CChar& last = *m_characters[m_lines.back().first + m_lines.back().count - 1];
        const POINT offset = last.GetCellOffset();
        rect = RectAt({last.x + offset.x, last.y + offset.y}, last.GetCellSize());
    }
    return S_OK;
}

std::int32_t CTextField::GetLineEnd(std::uint32_t line) const {
    if (line >= m_lines.size()) {
        LogFail(E_INVALIDARG);
        return -1;
    }
    return static_cast<std::int32_t>(m_lines[line].count);
}

std::uint32_t TextCalcCharWait(std::uint32_t characters) {
    return characters * static_cast<std::uint32_t>(TheSystemInf.GetAutoWaitPerChar()) +
           static_cast<std::uint32_t>(TheSystemInf.GetAutoWaitBase());
}
