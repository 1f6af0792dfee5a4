// Moving a cursor through menu items that stand row by row in a grid. The last row may be short; the cursor wraps
// around within its row or column and never leaves the items.
#pragma once

enum class GridStep { Left, Right, Up, Down };

/// The new index. `count` and `columns` are at least 1. `wrapped` may be null and learns whether the step went around.
int GridMove(GridStep step, int count, int columns, int index, bool* wrapped = nullptr);
