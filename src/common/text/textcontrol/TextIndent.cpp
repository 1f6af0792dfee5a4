#include "textcontrol/TextIndent.h"

#include "textcontrol/TextField.h"

void CTextIndentInfoBuffer::Apply(CTextField& field, std::uint16_t line, std::uint16_t column) const {
    for (const SEntry& entry : m_entries) {
        if (IsFrom(entry.info, line, column)) {
            field.SetIndent(entry.info.line, entry.info.column);
        }
    }
}
