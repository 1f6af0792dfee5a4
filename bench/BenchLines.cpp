#include "Bench.h"
#include "PictureBench.h"

const std::vector<BenchLine>& BenchLines() {
    static const std::vector<BenchLine> lines{
        {"PNG from a container into a texture / bare library", MeasurePngDecoding},
        {"JPEG from a container into a texture / bare library", MeasureJpegDecoding},
    };
    return lines;
}
