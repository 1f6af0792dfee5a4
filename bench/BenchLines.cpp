#include "ArchiveBench.h"
#include "Bench.h"
#include "PictureBench.h"
#include "ScenarioBench.h"
#include "SoundBench.h"

const std::vector<BenchLine>& BenchLines() {
    static const std::vector<BenchLine> lines{
        {"PNG from a container into a texture / bare library", MeasurePngDecoding},
        {"JPEG from a container into a texture / bare library", MeasureJpegDecoding},
        {"1,000 entries of an archive / plain reads of their bytes", MeasureArchive},
        {"script commands a second", MeasureScriptCommands},
        {"16 streams and 16 effects playing, share of one core", MeasureSoundMixing},
        {"the same 32 sounds from memory, share of one core", MeasureSoundMixingOnly},
    };
    return lines;
}
