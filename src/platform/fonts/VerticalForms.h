// How characters stand in a column of vertical writing.
#pragma once

/// The form that punctuation takes in a column; the character itself when it has none.
char16_t VerticalForm(char16_t code);

/// Ideographs, syllables and full-width signs stand upright; letters, dashes and brackets lie on their side.
bool IsUprightInColumn(char16_t code);
