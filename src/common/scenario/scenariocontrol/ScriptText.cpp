#include "scenariocontrol/ScriptText.h"

std::u16string AdvScriptUnescape(std::u16string_view text) {
    std::u16string plain;
    for (std::size_t n = 0; n < text.size(); ++n) {
        if (text[n] != u'\\') {
            plain += text[n];
            continue;
        }
        switch (++n < text.size() ? text[n] : u'\0') {
            case u'\\':
                plain += u'\\';
                break;
            case u'n':
                plain += u'\n';
                break;
            case u'q':
                plain += u'"';
                break;
            default:
                break;
        }
    }
    return plain;
}
