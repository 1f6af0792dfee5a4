#include "FuzzReader.h"
#include "MovieWriter.h"
#include "TestFiles.h"
#include "movie/MovieReader.h"

namespace {

/// Plays a second or so. Each picture goes into memory of exactly its size.
void ReadMovie(const MemoryFile& input) {
    constexpr int MostReads = 50;
    constexpr std::int32_t MostPixels = 1 << 20;
    MovieReader movie;
    if (Failed(movie.Open(input.GetPath(), true))) {
        return;
    }
    const SIZE size = movie.GetFrameSize();
    if (size.cx > MostPixels / size.cy) {
        return;
    }
    std::vector<std::uint32_t> pixels(static_cast<std::size_t>(size.cx) * static_cast<std::size_t>(size.cy));
    std::deque<MoviePicture> pictures;
    MovieSamples sound;
    for (int read = 0; read < MostReads && movie.Read(pictures, sound); ++read) {
        for (const MoviePicture& picture : pictures) {
            movie.Convert(*picture.frame, reinterpret_cast<std::byte*>(pixels.data()), size.cx * 4);
        }
        pictures.clear();
        sound = {};
    }
}

FuzzSeeds MakeMovies() {
    const TempFolder folder;
    const Path path = folder.Root() + u"movie";
    MovieSource source;
    source.size = {32, 16};
    source.seconds = 0.2;
    source.pictureAt = [](double) { return Picture(32, 16, [](int x, int) { return D3DCOLOR{x * 0x010203u}; }); };
    source.sampleAt = [](double time) { return static_cast<std::int16_t>(time * 1000); };
    WriteMovie(std::filesystem::path(path), source);
    return {Bytes(ReadAll(path))};
}

const FuzzReader movie("movie", ReadMovie, MakeMovies);

}  // namespace
