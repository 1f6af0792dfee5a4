#include "textcontrol/AdvText.h"

#include <algorithm>

#include "app/Log.h"
#include "dialogs/MessageBox.h"
#include "text/Text.h"
#include "textcontrol/TextCharDefColor.h"
#include "textcontrol/TextFont.h"
#include "textcontrol/TextHyperlink.h"
#include "textcontrol/TextIndent.h"
#include "textcontrol/TextRuby.h"
#include "user/TevBinaryTextScript.h"

namespace {

constexpr std::uint32_t PlacementMask = 0x3F;
constexpr std::uint32_t LinePlacementMask = TextPlacement::Spread;
constexpr std::uint32_t DecorationFlags = TextStyleFlag::Shadow | TextStyleFlag::Outline | TextStyleFlag::HollowOutline;
constexpr std::uint16_t RubyWeight = 600;
constexpr std::uint32_t StartDelay = 2;

constexpr std::uint32_t VibrationPeriod = 30;
constexpr std::uint32_t PumpDuration = 100;
constexpr std::array<float, 3> PumpScales{1.3F, 1.6F, 2.0F};
constexpr std::uint32_t FirstPump = 4;

}  // namespace

std::unique_ptr<CTextFieldCharaEffect> AdvTextCreateCharEffect(std::uint32_t number) {
    if (number == 0 || number >= FirstPump + PumpScales.size()) {
        return nullptr;
    }
    if (number < FirstPump) {
        const auto amplitude = static_cast<std::int32_t>(number);
        return std::make_unique<CTextFieldCharaEffect_Vibration>(amplitude, amplitude, VibrationPeriod);
    }
    const float scale = PumpScales[number - FirstPump];
    return std::make_unique<CTextFieldCharaEffect_Pump>(scale, scale, PumpDuration);
}

HRESULT CAdvText::Init(CGraphics& graphics, const SAdvTextParam& param) {
    if (param.maxLines == 0 || !param.glyphs || !param.getLineStyle || !param.getCharStyle) {
        return LogFail(E_INVALIDARG);
    }
    Release();
    TRY(LogHr(m_field.Init(graphics, param.control, param.parent, param.itemId)));
    TRY(LogHr(param.glyphs->Attach(m_field)));
    m_param = param;
    m_field.SetColorResolver(param.getColor);
    Clear();
    m_isPageComplete = m_plainWanted = m_plainApplied = false;
    m_startDelay = 0;
    m_isInitialised = true;
    return S_OK;
}

void CAdvText::Release() {
    m_field.Release();
    m_lineLengths.clear();
    m_state = State::Idle;
    m_isInitialised = false;
}

void CAdvText::Clear() {
    m_field.Clear();
    m_lineLengths.clear();
    m_feedLine = 0;
    m_feedColumn = 0;
    m_time = 0;
    m_charCount = 0;
}

HRESULT CAdvText::SetDrawFlags(std::uint32_t placement) {
    if ((placement & ~PlacementMask) != 0) {
        return LogFail(E_INVALIDARG);
    }
    m_placement = placement;
    return S_OK;
}

HRESULT CAdvText::SetFeedMode(TextFeedMode mode) {
    if (mode > TextFeedMode::Columns) {
        return LogFail(E_INVALIDARG);
    }
    m_feedMode = mode;
    return S_OK;
}

HRESULT CAdvText::SetCharEffect(std::uint32_t number) {
    std::unique_ptr<CTextFieldCharaEffect> effect = AdvTextCreateCharEffect(number);
    if (number != 0 && !effect) {
        return LogFail(E_INVALIDARG);
    }
    m_field.SetCharEffect(std::move(effect));
    return S_OK;
}

HRESULT CAdvText::GetStyles(SStyles& styles) {
    if (!m_isInitialised) {
        return LogFail(E_NOT_INITIALISED);
    }
    TRY(LogHr(m_param.getLineStyle(styles.alternate, styles.line)));
    TRY(LogHr(m_param.getCharStyle(styles.character, styles.alternate, styles.line)));
    m_plainApplied = m_plainWanted;
    if (m_plainWanted) {
        styles.character.flags &= ~DecorationFlags;
        styles.character.quality = 0;
    }
    return S_OK;
}

HRESULT CAdvText::SetText(const SAdvTextPage& page) {
    if (page.records.empty()) {
        return LogFail(E_INVALIDARG);
    }
    SStyles styles;
    HRESULT hr = GetStyles(styles);
    if (Failed(hr)) {
        return hr;
    }
    hr = AppendRecords(page, styles);
    hr = Failed(hr) ? hr : MeasureLines();
    if (Failed(hr)) {
        return LogHr(hr);
    }
    if (m_feedColumn == AllColumns) {
        m_feedColumn = 0;  // text that joins a page which came in columns starts them again
    }
    m_charWait = page.charWait;
    m_state = State::Feeding;
    if (page.charWait == 0) {
        MayFail(FinishFeed());
    }
    m_startDelay = StartDelay;
    SetLinksEnabled(false);
    return S_OK;
}

HRESULT CAdvText::AppendRecords(const SAdvTextPage& page, const SStyles& styles) {
    if (page.startRecord > page.records.size()) {
        DebugMsgBox(Here(), MB_ICONSTOP, u"追加オフセットが範囲外です。\n:line=%u, offset=%u\n", page.records.size(),
                    page.startRecord);
        return LogFail(E_INVALIDARG);
    }
    std::string_view first;
    if (page.startRecord < page.records.size()) {
        first = page.records[page.startRecord];
    }
    if (page.startOffset > first.size()) {
        DebugMsgBox(Here(), MB_ICONSTOP, u"追加オフセットが範囲外です。\n:char=%u, offset=%u\n", first.size(),
                    page.startOffset);
        return LogFail(E_FAIL);
    }
    if (m_isPageComplete) {
        m_isPageComplete = false;
        m_charCount = 0;
    }
    m_field.SetFlags(0);
    m_field.SetLineSpace(styles.line.lineSpace);
    m_field.SetCharSpace(styles.line.charSpace);
    STextFieldString string{.face = styles.line.face,
                            .size = static_cast<std::uint16_t>(styles.line.size),
                            .weight = styles.line.weight,
                            .style = styles.character,
                            .placement = TextPlacement::Default | m_placement};
    if ((styles.line.placement & TextPlacement::Start) != 0) {
        string.placement = (string.placement & ~LinePlacementMask) | (styles.line.placement & LinePlacementMask);
    }
    for (std::size_t index = page.startRecord; index < page.records.size(); ++index) {
        const std::string_view record = page.records[index];
        std::u16string text = MbToWide(index == page.startRecord ? record.substr(page.startOffset) : record);
        if (index + 1 < page.records.size()) {
            text += u'\n';
        }
        string.text = text;
        TRY(LogHr(m_field.AddText(string)));
        m_charCount += text.size();
    }
    const int startColumn = std::max(TbtsCountChars(first.substr(0, page.startOffset)), 0);
    return ApplyInfoBuffers(page, styles, static_cast<std::uint16_t>(startColumn));
}

HRESULT CAdvText::ApplyInfoBuffers(const SAdvTextPage& page, const SStyles& styles, std::uint16_t startColumn) {
    const auto startLine = static_cast<std::uint16_t>(page.startRecord);
    HRESULT hr = S_OK;
    if (page.fonts) {
        hr = page.fonts->Apply(m_field, startLine, startColumn,
                               {.quality = styles.character.quality,
                                .baseSize = styles.line.size,
                                .alternateSize = styles.alternate.size,
                                .defaultColor = styles.line.textColor,
                                .alternateColor = styles.alternate.color,
                                .defaultShadowColor = styles.line.shadowColor,
                                .alternateShadowColor = styles.alternate.color});
    }
    if (page.ruby && Succeeded(hr)) {
        STextCharStyle style = styles.character;
        style.lineExtent = static_cast<std::int16_t>(styles.line.rubySize);
        hr = page.ruby->Apply(m_field, startLine, startColumn, styles.line.face, styles.line.rubySize, RubyWeight,
                              style);
    }
    if (page.hyperlinks && Succeeded(hr)) {
        page.hyperlinks->Apply(m_field, startLine, startColumn);
    }
    if (page.indents && Succeeded(hr)) {
        page.indents->Apply(m_field, startLine, startColumn);
    }
    if (page.defaultColors && Succeeded(hr)) {
        page.defaultColors->Apply(m_field, startLine, startColumn);
    }
    hr = Failed(hr) ? hr : FitGlyphs();
    return Failed(hr) ? LogHr(hr) : S_OK;
}

/// A text whose glyphs need more room than there is loses its end.
HRESULT CAdvText::FitGlyphs() {
    HRESULT hr = m_field.Update();
    for (std::size_t count = m_field.GetCharCount(); hr == E_NO_MORE_ITEMS && count > 0; hr = m_field.Update()) {
        count -= std::max<std::size_t>(count / 8, 1);
        LogPrint(Here(), LogType::Error, u"the page needs too many glyphs: only %u characters are shown", count);
        m_field.CutAfter(count);
    }
    return hr;
}

/// Lines that the window has no room for are lost.
HRESULT CAdvText::MeasureLines() {
    if (m_param.maxLines == 1) {
        TRY(m_field.KeepToOneLine());
        TRY(m_field.Update());
    }
    auto count = static_cast<std::uint32_t>(m_field.GetLineCount());
    if (count > m_param.maxLines) {
        LogPrint(Here(), LogType::Error, u"the page has %u lines: only %u are shown", count, m_param.maxLines);
        count = m_param.maxLines;
        m_field.CutAfterLine(count - 1);
        TRY(m_field.Update());
    }
    m_lineLengths.resize(count);
    for (std::uint32_t line = 0; line < count; ++line) {
        m_lineLengths[line] = static_cast<std::uint32_t>(m_field.GetLineEnd(line));
    }
    return S_OK;
}

HRESULT CAdvText::Update(std::uint32_t elapsed) {
    m_field.UpdateEffects(elapsed);
    if (m_state == State::Feeding) {
        StepFeed(elapsed);
    }
    return S_OK;
}

void CAdvText::StepFeed(std::uint32_t elapsed) {
    if (m_feedMode == TextFeedMode::Page) {
        MayFail(FinishFeed());
        return;
    }
    if (m_startDelay != 0) {
        --m_startDelay;
        return;
    }
    m_time += elapsed;
    while (m_time >= m_charWait) {
        m_time -= m_charWait;
        if (!(m_feedMode == TextFeedMode::Columns ? StepColumn() : StepCharacter())) {
            MayFail(FinishFeed());
            return;
        }
    }
}

bool CAdvText::StepCharacter() {
    if (m_feedLine < m_lineLengths.size() && ++m_feedColumn > m_lineLengths[m_feedLine]) {
        ++m_feedLine;
        m_feedColumn = 1;
    }
    return m_feedLine < m_lineLengths.size();
}

bool CAdvText::StepColumn() {
    ++m_feedColumn;
    return std::ranges::any_of(m_lineLengths, [this](std::uint32_t length) { return length >= m_feedColumn; });
}

HRESULT CAdvText::FinishFeed() {
    SetLinksEnabled(true);
    if (m_state != State::Feeding) {
        return S_FALSE;
    }
    m_isPageComplete = true;
    m_state = State::Complete;
    m_time = 0;
    m_feedLine = m_lineLengths.empty() ? 0 : static_cast<std::uint32_t>(m_lineLengths.size() - 1);
    m_feedColumn = m_lineLengths.empty() ? 0 : m_lineLengths.back();
    if (m_feedMode == TextFeedMode::Columns) {
        m_feedColumn = AllColumns;
    }
    return S_OK;
}

HRESULT CAdvText::Draw() {
    const auto lineCount = static_cast<std::uint32_t>(m_lineLengths.size());
    if (m_feedLine > lineCount) {
        return LogFail(E_FAIL);
    }
    const bool inColumns = m_feedMode == TextFeedMode::Columns;
    for (std::uint32_t line = 0; line < lineCount; ++line) {
        const std::uint32_t shown = inColumns || line == m_feedLine ? m_feedColumn : line < m_feedLine ? AllColumns : 0;
        if (shown != 0) {
            MayFail(m_field.DrawLine(line, shown, m_alpha));
        }
    }
    return S_OK;
}

HRESULT CAdvText::Restyle(bool update) {
    if (m_lineLengths.empty()) {
        return S_OK;
    }
    SStyles styles;
    TRY(GetStyles(styles));
    HRESULT hr = m_field.ChangeStyle({.style = styles.character, .mask = TextChange::Flags | TextChange::Quality});
    if (update && Succeeded(hr)) {
        hr = m_field.Update(true);
    }
    return Failed(hr) ? LogHr(hr) : S_OK;
}

void CAdvText::SetLinksEnabled(bool enable) {
    if (m_field.HasTextLayer()) {
        MayFail(m_field.EnableLinks(enable));
    }
}

HRESULT CAdvText::GetLastCharScreenRect(RECT& rect) {
    TRY(LogHr(m_field.GetLastCharRect(rect)));
    rect = rect.Moved(m_field.GetPosition());
    return S_OK;
}
