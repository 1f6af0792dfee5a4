#include "textcontrol/TextHyperlink.h"

#include "textcontrol/TextField.h"

void CTextHyperlinkInfoBuffer::Apply(CTextField& field, std::uint16_t line, std::uint16_t column) const {
    for (const SEntry& entry : m_entries) {
        if (IsFrom(entry.info, line, column)) {
            field.AddLink(entry.info);
        }
    }
}
