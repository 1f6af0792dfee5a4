#include "StagePictures.h"

#include <png.h>

#include <algorithm>
#include <atomic>
#include <fstream>
#include <future>
#include <iterator>
#include <stdexcept>
#include <thread>

#include "DataFileWriter.h"
#include "WagWriter.h"
#include "art/Pictures.h"
#include "pictures/WagUtility.h"
#include "text/Text.h"
#include "user/wag/JpegLoader.h"
#include "user/wag/PngLoader.h"

namespace fs = std::filesystem;

namespace {

using Content = std::vector<std::byte>;

struct Place {
    std::string_view name;
    Picture (*paint)();
};
constexpr Place Places[] = {
    {"HarbourAtDusk", PaintHarbour},
    {"HarbourInFog", PaintHarbourInFog},
    {"HarbourOfLights", PaintHarbourOfLights},
    {"HarbourAtDawn", PaintHarbourAtDawn},
    {"CliffPath", PaintCliffPath},
    {"Cottage", PaintCottage},
    {"LampRoom", PaintLampRoom},
    {"DarkLampRoom", PaintDarkLampRoom},
    {"Veil", PaintVeil},
    {"Shop", PaintShop},
};

struct Person {
    std::string_view name;
    Picture (*paint)(Mood mood);
    Mood mood;
};
constexpr Person People[] = {
    {"Alicia", PaintAlicia, Mood::Smiling},
    {"AliciaLaughs", PaintAlicia, Mood::Laughing},
    {"AliciaCalm", PaintAlicia, Mood::Calm},
    {"AliciaSad", PaintAlicia, Mood::Sad},
    {"AliciaSurprised", PaintAlicia, Mood::Surprised},
    {"AliciaFirm", PaintAlicia, Mood::Firm},
    {"AliciaCries", PaintAlicia, Mood::Crying},
    {"Veta", PaintVeta, Mood::Calm},
    {"VetaLaughs", PaintVeta, Mood::Laughing},
    {"VetaSmiles", PaintVeta, Mood::Smiling},
    {"VetaSad", PaintVeta, Mood::Sad},
    {"VetaSurprised", PaintVeta, Mood::Surprised},
    {"VetaFirm", PaintVeta, Mood::Firm},
    {"VetaCries", PaintVeta, Mood::Crying},
    {"Keeper", PaintKeeper, Mood::Calm},
    {"KeeperSad", PaintKeeper, Mood::Sad},
    {"KeeperLaughs", PaintKeeper, Mood::Laughing},
    {"alicia-lamp", [](Mood) { return PaintAliciaWithLamp(); }, Mood::Calm},
};

constexpr std::uint32_t FigureWidth = 400, FigureHeight = 600;

fs::path FindPicture(const fs::path& folder, const std::string& name) {
    for (const char* const extension : {".png", ".jpg"}) {
        if (fs::exists(folder / (name + extension))) {
            return folder / (name + extension);
        }
    }
    throw std::runtime_error("nothing paints \"" + name + "\", and there is no file " + (folder / name).string() +
                             ".png");
}

Content ReadFile(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    const std::string text((std::istreambuf_iterator<char>(file)), {});
    const auto bytes = std::as_bytes(std::span(text));
    return {bytes.begin(), bytes.end()};
}

template <typename Loader>
Picture ReadPicture(const fs::path& path) {
    Picture picture;
    File file;
    FileImageSource source(file);
    Loader loader;
    const bool isDecoded =
        Succeeded(file.Open(FromUtf8(path.string()), FileMode::Read)) && loader.Init(&source) == ImageResult::Ok &&
        loader.Decode([&](const SImagePixel& pixel) {
            picture.width = pixel.width;
            picture.height = pixel.height;
            picture.pixels.push_back(D3DCOLOR::Argb(pixel.alpha, pixel.red, pixel.green, pixel.blue));
        }) == ImageResult::Ok;
    if (!isDecoded) {
        throw std::runtime_error(
            path.string() +
            ": this picture is damaged or interlaced, it isn't what its name says, or its colours are a printer's");
    }
    return picture;
}

[[noreturn]] void RefuseSize(const fs::path& path, const Picture& picture, const std::string& wanted) {
    throw std::runtime_error(path.string() + ": the picture has " + std::to_string(picture.width) + " x " +
                             std::to_string(picture.height) + " pixels, and " + wanted);
}

Content ReadPlace(const fs::path& path) {
    constexpr std::uint32_t ScreenWidth = 800, ScreenHeight = 600;
    const Picture picture = path.extension() == ".png" ? ReadPicture<CPngLoader>(path) : ReadPicture<CJpegLoader>(path);
    if (picture.width != ScreenWidth || picture.height != ScreenHeight) {
        RefuseSize(path, picture, "a background has 800 x 600");
    }
    return ReadFile(path);
}

WagEntry MakePlace(const fs::path& folder, const std::string& name) {
    const auto place = std::ranges::find(Places, name, &Place::name);
    if (place == std::end(Places) || HasPicture(folder, name)) {
        return {.picture = ReadPlace(FindPicture(folder, name))};
    }
    return {.picture = name == "Veil" ? EncodePng(place->paint()) : EncodeJpeg(place->paint())};
}

struct Figure {
    WagEntry body, face;
    Content actor;
};

/// In the story, people are seen down to the knee.
Picture CutFigure(const Picture& whole) {
    return {FigureWidth, FigureHeight,
            [&whole](int x, int y) { return whole.At(static_cast<std::uint32_t>(x), static_cast<std::uint32_t>(y)); }};
}

Figure MakeFigure(const fs::path& folder, const std::string& name) {
    const Picture whole = GetFigure(folder, name);
    const Picture picture = CutFigure(whole);
    Content body = EncodeFigure(picture);
    Content actor = whole.height == FigureHeight ? body : EncodeFigure(FitFigure(whole));
    return {{.picture = std::move(body)}, {.picture = EncodePng(PaintPortrait(picture))}, std::move(actor)};
}

/// Several at the same time: painting is what takes long.
template <typename Make>
auto MakeAll(const std::vector<std::string>& names, const fs::path& folder, Make make) {
    std::vector<std::invoke_result_t<Make, const fs::path&, const std::string&>> all(names.size());
    std::atomic<std::size_t> next = 0;
    std::vector<std::future<void>> workers(std::max(std::thread::hardware_concurrency(), 1u));
    for (std::future<void>& worker : workers) {
        worker = std::async(std::launch::async, [&] {
            for (std::size_t i = next++; i < names.size(); i = next++) {
                all[i] = make(folder, names[i]);
            }
        });
    }
    for (std::future<void>& worker : workers) {
        worker.get();
    }
    return all;
}

}  // namespace

bool HasPicture(const fs::path& folder, const std::string& name) {
    return fs::exists(folder / (name + ".png")) || fs::exists(folder / (name + ".jpg"));
}

Picture ReadFigure(const fs::path& folder, const std::string& name) {
    const fs::path path = FindPicture(folder, name);
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    Picture picture;
    if (png_image_begin_read_from_file(&image, path.c_str()) != 0) {
        picture.width = image.width;
        picture.height = image.height;
        if (picture.width != FigureWidth || picture.height != FigureHeight) {
            png_image_free(&image);
            RefuseSize(path, picture, "a figure has 400 x 600");
        }
        picture.pixels.resize(std::size_t{FigureWidth} * FigureHeight);
        image.format = PNG_FORMAT_BGRA;
        image.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;  // without a gamma, 16 bits would count as linear: too bright
        png_image_finish_read(&image, nullptr, picture.pixels.data(), 0, nullptr);
    }
    if (PNG_IMAGE_FAILED(image)) {
        throw std::runtime_error(path.string() + ": a figure is a PNG, and this one can't be read: " + image.message);
    }
    return picture;
}

Picture GetFigure(const fs::path& folder, const std::string& name) {
    const auto person = std::ranges::find(People, name, &Person::name);
    const bool isPainted = person != std::end(People) && !HasPicture(folder, name);
    return isPainted ? person->paint(person->mood) : ReadFigure(folder, name);
}

Picture FitFigure(const Picture& whole) {
    constexpr std::int32_t Width = 400, Height = 600, Margin = 26;
    if (whole.height == Height) {
        return whole;
    }
    Canvas canvas(Width, Height);
    canvas.Paste(whole, {0, 0, Width, static_cast<std::int32_t>(whole.height)}, {Margin, 0, Width - Margin, Height});
    return canvas.Finish();
}

std::vector<std::byte> EncodeFigure(const Picture& picture) {
    Content file = EncodePng(picture);
    AppendOrigin(file, {static_cast<std::int32_t>(picture.width / 2), static_cast<std::int32_t>(picture.height)});
    return file;
}

void WriteStagePictures(const SampleNames& names, const fs::path& sources, const fs::path& data) {
    const fs::path folder = sources / "pictures";
    const std::vector<WagEntry> places = MakeAll(names.Backgrounds(), folder, MakePlace);
    WriteNumberedFiles(data, u"bg%04d.wag", BackgroundsPerFile, places, MakeWag);

    std::vector<WagEntry> bodies, faces;
    for (Figure& figure : MakeAll(names.Figures(), folder, MakeFigure)) {
        WriteDataFile(data / "atsg" / (names.Figures()[bodies.size()] + ".png"), figure.actor);
        bodies.push_back(std::move(figure.body));
        faces.push_back(std::move(figure.face));
    }
    WriteNumberedFiles(data, u"bu%04d.wag", FiguresPerFile, bodies, MakeWag);
    WriteNumberedFiles(data, u"fa%04d.wag", FiguresPerFile, faces, MakeWag);
}
