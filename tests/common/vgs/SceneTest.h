// A 3D scene out of a text, on a screen.
#pragma once

#include "PictureWriter.h"
#include "SceneAssembler.h"
#include "TestFiles.h"
#include "TestGraphics.h"
#include "VGSSVScene.h"
#include "WagWriter.h"

class SceneFixture : public GraphicsFixture {
protected:
    /// Puts the scene and its pictures side by side into a folder; 16 texels to each side.
    Path Put(const std::string& text, std::initializer_list<std::pair<const char16_t*, D3DCOLOR>> pictures = {}) {
        std::vector<std::u16string> names;
        std::vector<WagEntry> entries;
        for (const auto& [name, color] : pictures) {
            const Picture picture(16, 16, [color = color](int, int) { return color; });
            names.push_back(name);
            entries.push_back({.picture = EncodePng(picture), .names = {name}});
        }
        m_folder.Put("scene.wag", MakeWag(u"scene.wag", entries));
        return m_folder.Put("scene.vgs", AssembleScene(text, names));
    }

    /// Seen from (0, 0, -100), where a unit in the middle is 7.5 pixels.
    Pixels Draw(CVGSSVScene& scene, COLORREF screen = Black, const D3DMATRIX* parent = nullptr) {
        BeginOn(screen);
        CVGSCamera camera;
        camera.SetEye({0, 0, -100});
        camera.Apply(*TheGraphics.GetDevice());
        EXPECT_EQ(scene.Render(true, parent), S_OK);
        return EndAndRead();
    }

    TempFolder m_folder;
};
