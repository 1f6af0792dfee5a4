#include "dialogs/DialogTemplate.h"

DialogPart DialogPart::Hidden() const {
    DialogPart part = *this;
    part.hidden = true;
    return part;
}

DialogPart DialogPart::Disabled() const {
    DialogPart part = *this;
    part.disabled = true;
    return part;
}

DialogPart DialogPart::Filling() const {
    DialogPart part = *this;
    part.fills = true;
    return part;
}

DialogPart DialogPart::Sized(std::int32_t width, std::int32_t height) const {
    DialogPart part = *this;
    part.size = {width, height};
    return part;
}
