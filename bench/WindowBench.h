#pragma once

#include <string>

class TaskSlot;

std::string MeasureMessageWindow();

/// The time and the allocations of drawing a task that stands still.
std::string MeasureTaskDrawing(TaskSlot& task);
