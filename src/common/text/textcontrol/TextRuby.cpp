#include "textcontrol/TextRuby.h"

#include "text/Text.h"
#include "textcontrol/TextField.h"

namespace {

void Move(STextRubyInfo& ruby, std::uint16_t lines, std::uint16_t columns) {
    if (ruby.line == 0) {
        ruby.column = static_cast<std::uint16_t>(ruby.column + columns);
    }
    ruby.line = static_cast<std::uint16_t>(ruby.line + lines);
}

}  // namespace

void CTextRubyInfoBuffer::RemoveById(std::uint32_t id) {
    if (id != 0) {
        std::erase_if(m_entries, [id](const SEntry& entry) { return entry.info.id == id && !entry.info.IsRemoval(); });
    }
}

void CTextRubyInfoBuffer::Offset(std::uint16_t lines, std::uint16_t columns) {
    for (SEntry& entry : m_entries) {
        if (!entry.info.IsRemoval()) {
            Move(entry.info, lines, columns);
        }
    }
}

HRESULT CTextRubyInfoBuffer::Merge(const CTextRubyInfoBuffer& other, std::uint16_t lines, std::uint16_t columns) {
    if (&other == this) {
        return LogFail(E_INVALIDARG);
    }
    for (const SEntry& entry : other.m_entries) {
        if (entry.info.IsRemoval() && entry.info.id == 0) {
            Clear();
            break;
        }
        if (entry.info.IsRemoval()) {
            RemoveById(entry.info.id);
        }
    }
    for (SEntry entry : other.m_entries) {
        Move(entry.info, lines, columns);
        entry.committed = false;
        m_entries.push_back(std::move(entry));
    }
    return S_OK;
}

HRESULT CTextRubyInfoBuffer::Apply(CTextField& field, std::uint16_t line, std::uint16_t column, std::uint32_t face,
                                   std::uint16_t size, std::uint16_t weight, const STextCharStyle& style) const {
    return ForEachFrom(line, column, [&](const STextRubyInfo& ruby) {
        if (ruby.IsRemoval()) {
            return S_OK;
        }
        if (ruby.text.size() >= MaxTextSize) {
            return E_FAIL;
        }
        const std::u16string text = MbToWide(ruby.text);
        return field.AddRuby({.line = ruby.line,
                              .column = ruby.column,
                              .count = ruby.baseLength,
                              .mode = ruby.placement | TextRubyMode::BaseStyle,
                              .text = text,
                              .face = face,
                              .size = size,
                              .weight = weight,
                              .style = style});
    });
}
