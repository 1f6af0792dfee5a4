#include "menu/MenuGrid.h"

#include <algorithm>

int GridMove(GridStep step, int count, int columns, int index, bool* wrapped) {
    const int row = index / columns;
    const int column = index % columns;
    const bool horizontal = step == GridStep::Left || step == GridStep::Right;
    const bool forward = step == GridStep::Right || step == GridStep::Down;
    const int length = horizontal ? std::min(columns, count - row * columns) : (count - column + columns - 1) / columns;
    const int at = horizontal ? column : row;
    const int next = (at + (forward ? 1 : length - 1)) % length;
    if (wrapped) {
        *wrapped = forward ? next <= at : next >= at;
    }
    return horizontal ? row * columns + next : next * columns + column;
}
