#include "SceneBench.h"

#include <filesystem>

#include "BareScene.h"
#include "DataFileWriter.h"
#include "FrameCost.h"
#include "PictureWriter.h"
#include "SceneAssembler.h"
#include "VGSSVScene.h"
#include "WagWriter.h"
#include "directgraphics/Graphics.h"
#include "text/Text.h"
#include "window/GameWindow.h"

namespace {

constexpr int Tiles = 10, QuadsInTile = 10;  // to each side

/// A flat land of tiles, each with its material and picture.
Path WriteScene(const std::filesystem::path& folder) {
    std::string materials, tiles = "mesh land\n", rows;
    for (int row = 0; row <= QuadsInTile; ++row) {
        rows += row == 0 ? " 0 0 0 0 0 0 0 0 0 0 0" : " / 0 0 0 0 0 0 0 0 0 0 0";
    }
    std::vector<std::u16string> names;
    std::vector<WagEntry> pictures;
    for (int tile = 0; tile < Tiles * Tiles; ++tile) {
        const std::string name = std::to_string(tile);
        const Picture white(64, 64, [](int, int) { return D3DCOLOR::From(White, 255); });
        names.push_back(FromUtf8(name));
        pictures.push_back({.picture = EncodePng(white), .names = {names.back()}});
        materials += "material " + name + " picture " + name + "\n";
        tiles += " heights " + name + " size 10 0 10 at " + std::to_string(tile % Tiles * 10) + " 0 " +
                 std::to_string(tile / Tiles * 10) + " rows" + rows + "\n";
    }
    const std::string text = "light sun\n" + materials + tiles + "object land\n";
    WriteDataFile(folder / "land.vgs", AssembleScene(text, names));
    WriteDataFile(folder / "land.wag", MakeWag(u"land.wag", pictures));
    return FromUtf8((folder / "land.vgs").string());
}

class OurScene final : public IBenchFrame {
public:
    explicit OurScene(GameWindow& window) {
        SGraphicsSettings settings;
        settings.presentParams = {.BackBufferWidth = GameWindow::ClientWidth,
                                  .BackBufferHeight = GameWindow::ClientHeight,
                                  .EnableAutoDepthStencil = true,
                                  .AutoDepthStencilFormat = D3DFMT_D16,
                                  .PresentationInterval = D3DPRESENT_INTERVAL_IMMEDIATE};
        MayFail(TheGraphics.Create(*Direct3DCreate9(), window, settings));
        const std::filesystem::path folder = std::filesystem::temp_directory_path() / "kestrova-scene-bench";
        MayFail(scene.Load(u"", WriteScene(folder), true));
        MayFail(scene.CreateTextures());
        std::filesystem::remove_all(folder);
        // From far away, so that the drawing itself weighs little against the calls.
        camera.SetEye({50, 1000, -100});
        camera.SetAt({50, 0, 50});
    }
    ~OurScene() override {
        scene.Release();
        TheGraphics.Release();
    }

    void Draw() override {
        MayFail(TheGraphics.BeginScene());
        TheGraphics.ApplyDefaultStates();
        MayFail(TheGraphics.Clear());
        scene.UpdateAnimation(16);
        camera.Apply(*TheGraphics.GetDevice());
        MayFail(scene.Render(true));
        MayFail(TheGraphics.EndScene());
    }
    void Present() override { MayFail(TheGraphics.Present()); }

    CVGSSVScene scene;
    CVGSCamera camera;
};

}  // namespace

std::string MeasureScene() {
    setenv("LP_NUM_THREADS", "0", 1);  // A software driver's threads would be woken at its own moments.
    const std::unique_ptr<GameWindow> window = GameWindow::Create(u"Bench", {0, 0});
    if (window == nullptr) {
        return "no screen; SDL_VIDEODRIVER=offscreen does without";
    }
    OurScene ours(*window);
    return CompareWithOpenGl(*window, ours, [&](SDL_Window* bareWindow) {
        return std::make_unique<BareScene>(bareWindow, *ours.scene.FindMesh(u"land"), ours.camera.MakeView(),
                                           ours.camera.MakeProjection());
    });
}
