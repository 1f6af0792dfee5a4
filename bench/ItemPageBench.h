#pragma once

#include <string>

std::string MeasureItemPage();
