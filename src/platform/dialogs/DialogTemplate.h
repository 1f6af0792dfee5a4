// What a dialog consists of: texts and controls in boxes and grids, in the order in which the keyboard goes through
// them. Positions follow from the boxes. A template lives as long as the program.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/Geometry.h"

enum class PartKind : std::uint8_t {
    // These only hold others.
    Row,
    Column,
    Grid,   ///< Filled row by row.
    Group,  ///< A column with a frame and a heading.
    // Controls.
    Label,
    Note,     ///< Text of several lines that changes; it keeps its size.
    Warning,  ///< An icon.
    Edit,
    Value,     ///< A text that can be read and copied, not changed.
    KeyField,  ///< Takes every key for itself, except Alt with a marked one.
    Button,
    Check,
    Radio,
    Combo,
    Slider,
    UprightSlider,  ///< 0 stands at the top.
    List,
    Tree,
    PageArea,  ///< Shows another dialog.
    Picture,
    ColorButton,
};

struct DialogColumn {
    std::u16string_view title;
    std::int32_t width = 100;
    float align = 0;  ///< 0 left, 1 right.
};

struct DialogPart {
    PartKind kind = PartKind::Label;
    std::int32_t id = 0;       ///< 0 for a part that no code refers to.
    std::u16string_view text;  ///< "&" stands before the key that reaches the control; "&&" is an ampersand.
    std::vector<DialogPart> parts;
    std::int32_t across = 0;  ///< Columns of a grid.
    std::int32_t group = 0;   ///< Only one of a group's radio buttons is on.
    std::vector<DialogColumn> columns;
    SIZE size;  ///< The smallest allowed; 0 leaves it to the content.
    bool hidden = false;
    bool disabled = false;
    bool fills = false;  ///< Takes the room that is left.

    DialogPart Hidden() const;
    DialogPart Disabled() const;
    DialogPart Filling() const;
    DialogPart Sized(std::int32_t width, std::int32_t height = 0) const;
};

struct DialogTemplate {
    std::int32_t id = 0;
    std::u16string_view title;
    DialogPart content;
};

/// The words that templates are written in.
namespace DialogParts {

using Parts = std::vector<DialogPart>;

inline DialogPart Row(Parts parts) {
    return {.kind = PartKind::Row, .text = {}, .parts = std::move(parts), .columns = {}, .size = {}};
}
inline DialogPart Column(Parts parts) {
    return {.kind = PartKind::Column, .text = {}, .parts = std::move(parts), .columns = {}, .size = {}};
}
inline DialogPart Grid(std::int32_t across, Parts parts) {
    return {.kind = PartKind::Grid, .text = {}, .parts = std::move(parts), .across = across, .columns = {}, .size = {}};
}
inline DialogPart Group(std::u16string_view text, Parts parts, std::int32_t id = 0) {
    return {.kind = PartKind::Group, .id = id, .text = text, .parts = std::move(parts), .columns = {}, .size = {}};
}
inline DialogPart Control(PartKind kind, std::int32_t id, std::u16string_view text = {}) {
    return {.kind = kind, .id = id, .text = text, .parts = {}, .columns = {}, .size = {}};
}
inline DialogPart Label(std::int32_t id, std::u16string_view text = {}) {
    return Control(PartKind::Label, id, text);
}
inline DialogPart Text(std::u16string_view text) {
    return Control(PartKind::Label, 0, text);
}
inline DialogPart PushButton(std::int32_t id, std::u16string_view text) {
    return Control(PartKind::Button, id, text);
}
inline DialogPart Check(std::int32_t id, std::u16string_view text) {
    return Control(PartKind::Check, id, text);
}
inline DialogPart Radio(std::int32_t id, std::u16string_view text, std::int32_t group = 1) {
    DialogPart part = Control(PartKind::Radio, id, text);
    part.group = group;
    return part;
}
inline DialogPart Combo(std::int32_t id) {
    return Control(PartKind::Combo, id).Filling();
}
inline DialogPart Slider(std::int32_t id) {
    return Control(PartKind::Slider, id).Filling();
}
inline DialogPart List(std::int32_t id, std::vector<DialogColumn> columns) {
    DialogPart part = Control(PartKind::List, id).Filling();
    part.columns = std::move(columns);
    return part;
}

}  // namespace DialogParts
