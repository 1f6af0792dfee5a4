// A field's preparation for drawing: layout, ruby, colours, bounds and the places of its glyphs.
#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <span>

#include "app/Log.h"
#include "base/Geometry.h"
#include "textcontrol/TextField.h"
#include "textcontrol/TextFieldChar.h"
#include "textcontrol/TextLayout.h"

namespace {

constexpr std::int64_t RubyUnit = std::int64_t{1} << 32;  ///< Positions along the base are in 1/2^32 pixel.
constexpr std::uint32_t RubyDistribution = 3;             ///< The bits of the mode that say how.

struct SRubySteps {
    std::int64_t start = 0;
    std::int64_t step = 0;  ///< Between two characters.
};

/// Spreads characters, which need `extent` pixels, over a base of `room` pixels.
SRubySteps TextRubyDistribute(std::uint32_t mode, std::int64_t room, std::int64_t extent, std::int64_t count) {
    const std::int64_t left = (room - extent) * RubyUnit;
    switch (mode & RubyDistribution) {
        case TextRubyMode::Start:
            return {};
        case TextRubyMode::End:
            return {left, 0};
        case TextRubyMode::Spread:
            if (left >= 0) {
                return {(left / count) >> 1, left / count};
            }
            break;
        default:
            break;
    }
    return {left / 2, 0};
}

/// A character below a ruby, with its centre along the base in 1/256 pixel.
struct SRubyBase {
    const CTextField::CChar* character;
    std::int32_t centre;
};

const SRubyBase& Nearest(std::span<const SRubyBase> bases, std::int32_t centre) {
    return *std::ranges::min_element(bases, {},
                                     [centre](const SRubyBase& base) { return std::abs(base.centre - centre); });
}

/// Joins a character's rectangle to those before it.
void Join(RECT& all, bool isFirst, const RECT& rect) {
    all = isFirst ? rect : RectUnion(all, rect);
}

}  // namespace

HRESULT CTextField::Prepare() {
    if (m_dirty.layout) {
        Layout();
        m_dirty.layout = false;
        m_dirty.colors = true;  // ruby has just taken the plain colours of its base
        m_dirty.bounds = true;
    }
    if (m_dirty.colors) {
        if (!m_defaultColors.empty()) {
            ApplyDefaultColors();
        }
        m_dirty.colors = false;
    }
    if (m_dirty.bounds) {
        UpdateBounds();
        m_dirty.bounds = false;
    }
    return PlaceGlyphs();
}

void CTextField::Layout() {
    const STextLayoutRules rules{m_size, m_flags, m_lineSpace, m_charSpace, m_indents};
    const std::vector<STextLayoutLine> lines = CTextLayout(m_characters, rules).Run();
    m_lines.clear();
    std::ranges::transform(lines, std::back_inserter(m_lines), [](const STextLayoutLine& line) {
        return SLine{line.first, line.count};
    });
    for (const SRuby& ruby : m_rubies) {
        PlaceRuby(ruby);
    }
}

std::optional<std::size_t> CTextField::FindRubyBase(const STextRubyRequest& request) const {
    if (request.line >= m_sourceLines.size() || request.column >= m_sourceLines[request.line].count) {
        return {};
    }
    return m_sourceLines[request.line].first + request.column;
}

/// Distributes the ruby as if its base were one row, and ties each of its characters to the nearest one of the base. So
/// it stays in place when the base goes on in the next line.
void CTextField::PlaceRuby(const SRuby& ruby) {
    const bool vertical = IsVertical();
    const auto along = [vertical](SIZE size) { return vertical ? size.cy : size.cx; };
    std::vector<SRubyBase> bases;
    std::int32_t end = 0, extent = 0;
    if (const std::optional<std::size_t> first = FindRubyBase(ruby.request)) {
        const std::size_t wanted = std::max<std::size_t>(ruby.request.count, 1);
        for (std::size_t at = *first; at < m_characters.size() && bases.size() < wanted; ++at) {
            const CChar& character = *m_characters[at];
            if (character.IsNewline()) {
                continue;
            }
            const std::int32_t cell = along(character.GetCellSize());
            bases.push_back({&character, (2 * end + cell) * 128});
            extent = end + cell;
            end += character.advance + m_charSpace;
        }
    }
    const SRubySteps steps =
        TextRubyDistribute(ruby.request.mode, extent, along(ruby.extent), static_cast<std::int64_t>(ruby.count));
    std::int64_t position = steps.start;
    for (std::size_t n = ruby.first; n < ruby.first + ruby.count; ++n) {
        CRubyChar& character = *m_rubyCharacters[n];
        character.base = nullptr;
        if (bases.empty()) {
            continue;
        }
        const SIZE cell = character.GetCellSize();
        const std::int32_t centre = static_cast<std::int32_t>(position >> 24) + along(cell) * 128;
        const SRubyBase& below = Nearest(bases, centre);
        const CChar& base = *below.character;
        const std::int32_t shift = ((along(base.GetCellSize()) - along(cell)) * 128 + centre - below.centre) >> 8;
        character.base = &base;
        character.x = vertical ? base.x + cell.cx + 1 : base.x + shift;
        character.y = vertical ? base.y + shift : base.y - cell.cy;
        if ((ruby.request.mode & TextRubyMode::BaseStyle) != 0) {
            STextCharStyle style = base.GetStyle();
            style.color = base.baseColor;
            character.Restyle(style);
        }
        position += along(character.GetAdvance()) * RubyUnit + steps.step;
    }
}

void CTextField::ApplyDefaultColors() {
    auto next = m_defaultColors.begin();
    std::int32_t colorId = NoColorId;
    for (std::size_t line = 0; line < m_sourceLines.size(); ++line) {
        for (std::size_t column = 0; column < m_sourceLines[line].count; ++column) {
            const Position here(static_cast<std::uint16_t>(line), static_cast<std::uint16_t>(column));
            for (; next != m_defaultColors.end() && next->first <= here; ++next) {
                colorId = next->second;
            }
            CChar& character = *m_characters[m_sourceLines[line].first + column];
            character.colorId = colorId;
            STextCharStyle style = character.GetStyle();
            style.color = ResolveColor(character);
            character.Restyle(style);
        }
    }
    for (const auto& ruby : m_rubyCharacters) {
        if (ruby->base != nullptr) {
            STextCharStyle style = ruby->GetStyle();
            style.color = ResolveColor(*ruby->base);
            ruby->Restyle(style);
        }
    }
}

bool CTextField::CChar::IsVisible() const {
    constexpr char16_t firstPrintable = 0x20;
    constexpr char16_t deletion = 0x7F;
    return GetCode() >= firstPrintable && GetCode() != deletion;
}

void CTextField::UpdateBounds() {
    m_textRect = m_layoutRect = {};
    bool isFirst = true;
    const auto add = [&](const CTextCharaImage& character, POINT place) {
        Join(m_textRect, isFirst, character.GetImageRect().Moved(place));
        Join(m_layoutRect, isFirst, character.GetCellRect().Moved(place));
        isFirst = false;
    };
    for (const auto& character : m_characters) {
        if (character->IsVisible()) {
            add(*character, {character->x, character->y});
        }
    }
    for (const auto& ruby : m_rubyCharacters) {
        if (ruby->base != nullptr) {
            add(*ruby, {ruby->x, ruby->y});
        }
    }
}

HRESULT CTextField::PlaceGlyphs() {
    const auto place = [this](auto& character) {
        character.place.info = character.GetDrawInfo();
        return character.place.info.imageCount != 0 ? m_buffer->PlaceGlyph(character.place) : S_OK;
    };
    for (const auto& character : m_characters) {
        TRY(place(*character));
    }
    for (const auto& ruby : m_rubyCharacters) {
        if (ruby->base == nullptr) {
            continue;
        }
        TRY(place(*ruby));
    }
    return S_OK;
}
