#pragma once

/// The sine of whole degrees, exact at the multiples of 90.
double SinDeg(int degrees);
