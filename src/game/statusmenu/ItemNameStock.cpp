#include "ItemNameStock.h"

#include <algorithm>

#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "systemoption/SystemInf.h"
#include "threads/Clock.h"
#include "window/GameWindow.h"

void CItemNameStock::Create(std::size_t count) {
    m_waiting.clear();
    m_names.clear();
    for (std::size_t n = 0; n < count; ++n) {
        m_names.push_back(std::make_unique<SName>());
    }
}

CItemNameStock::Slot CItemNameStock::Add(std::u16string_view name, COLORREF color, std::int32_t width) {
    const auto free = std::ranges::find(m_names, false, [](const auto& entry) { return entry->isUsed; });
    if (free == m_names.end()) {
        LogFail(E_NO_MORE_ITEMS);
        return None;
    }
    SName& entry = **free;
    entry.text = name;
    entry.color = color;
    entry.width = width;
    entry.isUsed = true;
    m_waiting.push_back(static_cast<Slot>(free - m_names.begin()));
    return m_waiting.back();
}

void CItemNameStock::Remove(Slot slot) {
    if (slot == None) {
        return;
    }
    std::erase(m_waiting, slot);
    SName& name = *m_names[Index(slot)];
    name.isUsed = name.isSet = false;
}

HRESULT CItemNameStock::Update() {
    constexpr std::uint32_t ShortFrame = 20, ShortBudget = 10;  // ms
    const std::uint32_t interval = TheSystemInf.GetFrameInterval();
    const std::uint32_t budget = interval < ShortFrame ? ShortBudget : interval / 2;
    const std::uint32_t start = m_waiting.empty() ? 0 : Clock::Now();
    while (!m_waiting.empty()) {
        const Slot slot = m_waiting.front();
        m_waiting.pop_front();
        TRY(LogHr(Set(*m_names[Index(slot)])));
        if (Clock::Now() - start >= budget) {
            break;
        }
    }
    return S_OK;
}

HRESULT CItemNameStock::Set(SName& name) {
    constexpr std::uint32_t GlyphEdge = 128;
    constexpr std::uint16_t TextSize = 18;
    if (!name.isCreated) {
        TRY(name.glyphs.Init(TheGraphics, {{GlyphEdge}}));
        TRY(name.field.Init(TheGraphics));
        TRY(name.glyphs.Attach(name.field));
        name.isCreated = true;
    }
    TRY(name.field.SetSize(name.width, GameWindow::ClientHeight));
    TRY(name.field.SetText({.text = name.text,
                            .size = TextSize,
                            .style = {.color = name.color, .quality = TheSystemInf.GetTextQuality()}}));
    TRY(name.field.KeepToOneLine());
    TRY(name.field.Update());
    name.isSet = true;
    return S_OK;
}

HRESULT CItemNameStock::SetColor(Slot slot, COLORREF color) {
    if (slot == None) {
        return S_OK;
    }
    SName& name = *m_names[Index(slot)];
    name.color = color;
    return name.isSet ? name.field.ChangeStyle({.style = {.color = color}, .mask = TextChange::Color}) : S_OK;
}

HRESULT CItemNameStock::Draw(Slot slot, POINT at) {
    CTextField& field = m_names[Index(slot)]->field;
    field.SetPosition(at.x, at.y);
    return field.Draw();
}
