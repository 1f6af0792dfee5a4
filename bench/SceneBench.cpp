#include "SceneBench.h"

#include <filesystem>
#include <optional>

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
        m_draws.emplace(*TheGraphics.GetDevice());
    }
    ~OurScene() override {
        scene.Release();
        m_draws.reset();
        TheGraphics.Release();
    }

    void Draw() override {
        MayFail(TheGraphics.BeginScene());
        TheGraphics.ApplyDefaultStates();
        TheGraphics.SetClearColor(COLORREF::Rgb(0, 0, NextBlue()));
        MayFail(TheGraphics.Clear());
        scene.UpdateAnimation(16);
        camera.Apply(*TheGraphics.GetDevice());
        MayFail(scene.Render(true));
        MayFail(TheGraphics.EndScene());
        m_draws->Draw();
    }
    void Present() override { MayFail(TheGraphics.Present()); }

    CVGSSVScene scene;
    CVGSCamera camera;

private:
    std::optional<DrawsNeeded> m_draws;
};

}  // namespace

std::string MeasureScene() {
    OurScene* ours = nullptr;
    return CompareWithOpenGl(
        [&](GameWindow& window) {
            auto made = std::make_unique<OurScene>(window);
            ours = made.get();
            return made;
        },
        [&](SDL_Window* window) {
            return std::make_unique<BareScene>(window, *ours->scene.FindMesh(u"land"), ours->camera.MakeView(),
                                               ours->camera.MakeProjection());
        });
}
