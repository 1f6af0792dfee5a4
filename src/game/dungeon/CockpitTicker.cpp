#include "CockpitTicker.h"

#include "DungeonQuests.h"
#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "text/Format.h"

HRESULT CCockpitTicker::Setup() {
    constexpr std::uint32_t Edge = 512;
    Release();
    TRY(m_glyphs.Init(TheGraphics, {{Edge}}));
    for (Title& title : m_titles) {
        TRY(title.text.Init(TheGraphics));
        TRY(m_glyphs.Attach(title.text));
        TRY(title.text.SetSize(800, 600));
        title.quest = 0;
    }
    m_isVisible = true;
    m_time = 0;
    return S_OK;
}

void CCockpitTicker::Release() {
    m_isVisible = false;
    m_glyphs.Release();
    for (Title& title : m_titles) {
        title.text.Release();
    }
}

HRESULT CCockpitTicker::Draw(const CDungeonSaveData& record) {
    constexpr std::int32_t Width = 800, Top = 8;
    constexpr std::uint32_t TimePerPixel = 8, Round = 24'000;  // ms, until the third one has passed
    if (!m_isVisible) {
        return S_FALSE;
    }
    const auto way = static_cast<std::int32_t>(m_time % Round / TimePerPixel);
    for (std::size_t i = 0; i < m_titles.size(); ++i) {
        const SDungeonQuestSlot& slot = record.activeQuests[i];
        const SQuestDetail* const detail = slot.quest == 0 ? nullptr : DungeonGetQuestDetail(slot.quest);
        if (!detail || slot.isCompleted) {
            continue;
        }
        Title& title = m_titles[i];
        if (std::exchange(title.quest, slot.quest) != slot.quest) {
            TRY(title.text.SetText({.text = Format(u"任務進行中…%s", detail->title)}));
            TRY(title.text.KeepToOneLine());
        }
        title.text.SetPosition(Width + Width * static_cast<std::int32_t>(i) - way, Top);
        TRY(title.text.Draw());
    }
    return S_OK;
}
