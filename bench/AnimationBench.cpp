// What playing animations costs.
#include "AnimationBench.h"

#include <malloc.h>

#include <array>
#include <filesystem>
#include <sstream>

#include "AnimationWriter.h"
#include "AppFolders.h"
#include "Bench.h"
#include "BenchScreen.h"
#include "Counters.h"
#include "DataFileWriter.h"
#include "EsoOnePlay.h"
#include "PictureWriter.h"
#include "directgraphics/Scene.h"
#include "text/Text.h"

namespace {

constexpr int Objects = 200;

/// Pictures that move, turn and fade all the time, in a folder that is deleted with the object.
class BenchAnimation {
public:
    BenchAnimation() {
        std::ostringstream source;
        source << "layer main 800 600 1000\n";
        for (int i = 0; i < Objects; ++i) {
            source << "object o" << i << "\ntexture o" << i << " p.png\nshow o" << i << "\nmove o" << i << ' ' << i * 4
                   << " 0 0 to 400 600 0\nturnz o" << i << " 0 to 9999\nalpha o" << i << " 0 to 100\n";
        }
        WriteDataFile(m_folder / "bench.eso", MakeAnimation(source.str()));
        WriteDataFile(m_folder / "p.png", EncodePng({32, 32, [](int, int) { return D3DCOLOR{0xFFFFFFFF}; }}));
        AppFolders().data = FromUtf8(m_folder.parent_path().string() + "/");
        CEsoOnePlay::SetArchive(FromUtf8(m_folder.filename().string() + ".arc"),
                                FromUtf8(m_folder.filename().string()));
    }
    ~BenchAnimation() {
        std::filesystem::remove_all(m_folder);
        CEsoOnePlay::StaticRelease();
        AppFolders() = {};
    }
    static bool Load(CEsoOnePlay& player) {
        player.Initialize();
        return Succeeded(player.Load(u"bench.eso", u"main"));
    }

private:
    const std::filesystem::path m_folder = std::filesystem::temp_directory_path() / "kestrova-animation";
};

}  // namespace

std::string MeasureAnimationFrame() {
    constexpr int Frames = 200;
    struct Screen : BenchScreen {
        ~Screen() { TheGraphics.Release(); }
    } screen;
    if (!screen.OpenOn(TheGraphics)) {
        return "no drawing device";
    }
    const BenchAnimation animation;
    CEsoOnePlay player;
    if (!BenchAnimation::Load(player)) {
        return "the animation can't be played";
    }
    const auto step = [&player] { player.Update(-1, false); };
    const auto draw = [&player] {
        const CScene scene;
        player.Draw();
    };
    step();
    draw();
    MayFail(TheGraphics.Present());  // there the driver translates the shaders
    std::size_t allocations = AllocationsSoFar();
    double stepping = 1e30, drawing = 1e30;
    for (int frame = 0; frame < Frames; ++frame) {
        MayFail(TheGraphics.Present());  // and later fills the pixels
        stepping = std::min(stepping, BestOf(1, step));
        drawing = std::min(drawing, BestOf(1, draw));
    }
    allocations = AllocationsSoFar() - allocations;

    std::ostringstream line;
    line.precision(3);
    line << stepping * 1e6 << " us, drawing " << drawing * 1e6 << " us, " << static_cast<double>(allocations) / Frames
         << " allocations";
    return line.str();
}

std::string MeasurePlayerMemory() {
    constexpr std::size_t Players = 100;
    const BenchAnimation animation;
    const std::size_t before = mallinfo2().uordblks;
    auto players = std::make_unique<std::array<CEsoOnePlay, Players>>();
    const std::size_t empty = mallinfo2().uordblks;
    for (CEsoOnePlay& player : *players) {
        if (!BenchAnimation::Load(player)) {
            return "the animation can't be played";
        }
    }
    const std::size_t loaded = mallinfo2().uordblks;
    std::ostringstream line;
    line << (loaded - before) / Players / 1024 << " KB each, " << (empty - before) / Players / 1024
         << " KB without a file";
    return line.str();
}
