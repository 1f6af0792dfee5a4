#include "textcontrol/TextCharDefColor.h"

#include "textcontrol/TextField.h"

void CTextCharDefColorInfoBuffer::Apply(CTextField& field, std::uint16_t line, std::uint16_t column) const {
    for (const SEntry& entry : m_entries) {
        if (IsFrom(entry.info, line, column)) {
            field.SetDefaultColor(entry.info.line, entry.info.column, entry.info.colorId);
        }
    }
}
