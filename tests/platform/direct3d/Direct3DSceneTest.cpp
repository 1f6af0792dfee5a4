// Transformed drawing, as 3D scenes use it: projection, depth, light, fog, clip planes, kept buffers.
#include <bit>
#include <cstring>

#include "Direct3DPictures.h"

namespace {

struct SceneVertex {
    static constexpr std::uint32_t Format = D3DFVF_XYZ | D3DFVF_NORMAL | D3DFVF_DIFFUSE | D3DFVF_TEX2;
    D3DVECTOR position;
    D3DVECTOR normal{0, 0, -1};
    D3DCOLOR color = OpaqueWhite;
    float u0 = 0, v0 = 0, u1 = 0, v1 = 0;
};

constexpr std::uint16_t QuadIndexes[] = {0, 1, 2, 2, 1, 3};

class Direct3DScene : public Direct3DPictures {
protected:
    void SetUp() override {
        Direct3DPictures::SetUp();
        m_device->SetFVF(SceneVertex::Format);
        m_device->SetRenderState(D3DRS_ZENABLE, 1);
    }

    /// Clockwise as seen: without transforms, from corner to corner of the viewport's -1 to 1.
    static std::vector<SceneVertex> Quad(float left, float top, float right, float bottom, float z, D3DCOLOR color) {
        std::vector<SceneVertex> quad(4);
        quad[0].position = {left, top, z};
        quad[1].position = {right, top, z};
        quad[2].position = {left, bottom, z};
        quad[3].position = {right, bottom, z};
        for (SceneVertex& vertex : quad) {
            vertex.color = color;
        }
        return quad;
    }

    void Draw(const std::vector<SceneVertex>& quad) {
        EXPECT_EQ(
            m_device->DrawIndexedPrimitiveUP(D3DPT_TRIANGLELIST, 4, 2, QuadIndexes, quad.data(), sizeof(SceneVertex)),
            D3D_OK);
    }
};

TEST_F(Direct3DScene, TheViewportPlacesTransformedVertices) {
    ASSERT_EQ(m_device->SetViewport({.X = 100, .Y = 200, .Width = 40, .Height = 20}), D3D_OK);
    Draw(Quad(-1, 1, 0, 0, 0, Red));  // The upper left quarter.
    const Pixels screen = Screen();
    std::size_t count = 0;
    for (const D3DCOLOR color : screen.colors) {
        count += color == Red;
    }
    EXPECT_EQ(count, 200u);
    EXPECT_EQ(screen.At(100, 200), Red);
    EXPECT_EQ(screen.At(119, 209), Red);
}

TEST_F(Direct3DScene, TheCameraLooksAlongZ) {
    m_device->SetTransform(D3DTS_VIEW, D3DXMatrixLookAtLH({0, 0, -10}, {0, 0, 0}, {0, 1, 0}));
    m_device->SetTransform(D3DTS_PROJECTION, D3DXMatrixPerspectiveFovLH(0.7853982f, 800.0f / 600.0f, 1, 1000));
    m_device->SetTransform(D3DTS_WORLD, D3DXMatrixTranslation(2, 1, 0));
    Draw(Quad(-0.5f, 0.5f, 0.5f, -0.5f, 0, Green));
    // 300 pixels are 10 * tan(22.5 degrees) there.
    const Pixels screen = Screen();
    EXPECT_EQ(screen.At(400 + 145, 300 - 72), Green);
    EXPECT_EQ(screen.At(400 + 107, 300 - 72), OpaqueBlack);
    EXPECT_EQ(screen.At(400 + 145, 300 + 72), OpaqueBlack);
}

TEST_F(Direct3DScene, NearerThingsHideFartherOnes) {
    Draw(Quad(-1, 1, 1, -1, 0.3f, Red));
    Draw(Quad(-1, 1, 1, -1, 0.6f, Blue));
    EXPECT_EQ(Screen().At(400, 300), Red);
    m_device->SetRenderState(D3DRS_ZFUNC, D3DCMP_ALWAYS);
    m_device->SetRenderState(D3DRS_ZWRITEENABLE, 0);
    Draw(Quad(-1, 1, 1, -1, 0.6f, Blue));
    EXPECT_EQ(Screen().At(400, 300), Blue);
    m_device->Clear(D3DCLEAR_ZBUFFER, OpaqueBlack, 0.5f, 0);  // Clears although writing is off.
    m_device->SetRenderState(D3DRS_ZFUNC, D3DCMP_LESSEQUAL);
    Draw(Quad(-1, 1, 1, -1, 0.55f, Green));
    EXPECT_EQ(Screen().At(400, 300), Blue);
}

TEST_F(Direct3DScene, CullsByDirection) {
    const auto shows = [&](D3DCULL mode) {
        m_device->Clear(D3DCLEAR_TARGET | D3DCLEAR_ZBUFFER, OpaqueBlack, 1, 0);
        m_device->SetRenderState(D3DRS_CULLMODE, mode);
        Draw(Quad(-1, 1, 1, -1, 0, Red));
        return Screen().At(400, 300) == Red;
    };
    EXPECT_TRUE(shows(D3DCULL_NONE));
    EXPECT_TRUE(shows(D3DCULL_CCW));
    EXPECT_FALSE(shows(D3DCULL_CW));
}

TEST_F(Direct3DScene, LightsMaterials) {
    const D3DLIGHT9 light{.Type = D3DLIGHT_DIRECTIONAL,
                          .Diffuse = {0.5f, 0.5f, 0.5f, 1},
                          .Ambient = {0.25f, 0, 0, 1},
                          .Direction = {0, 0, 1}};
    m_device->SetRenderState(D3DRS_LIGHTING, 1);
    m_device->SetLight(0, light);
    m_device->LightEnable(0, true);
    m_device->SetMaterial({.Diffuse = {0, 1, 0, 1}, .Ambient = {1, 1, 1, 1}, .Emissive = {0, 0, 0.2f, 1}});
    Draw(Quad(-1, 1, 1, -1, 0, D3DCOLOR::Argb(255, 255, 255, 0)));  // The vertex colour stands for diffuse.
    EXPECT_TRUE(IsClose(Screen().At(400, 300), D3DCOLOR::Argb(255, 191, 128, 51)));

    m_device->SetRenderState(D3DRS_DIFFUSEMATERIALSOURCE, D3DMCS_MATERIAL);
    Draw(Quad(-1, 1, 1, -1, 0, OpaqueWhite));
    EXPECT_TRUE(IsClose(Screen().At(400, 300), D3DCOLOR::Argb(255, 64, 128, 51)));

    // From behind nothing but the surroundings' light arrives; turning the world turns the normal.
    m_device->SetTransform(D3DTS_WORLD, D3DXMatrixRotationY(3.14159265f));
    Draw(Quad(-1, 1, 1, -1, 0, OpaqueWhite));
    EXPECT_TRUE(IsClose(Screen().At(400, 300), D3DCOLOR::Argb(255, 64, 0, 51)));
}

TEST_F(Direct3DScene, PointLightsFadeAndSpotsEnd) {
    D3DLIGHT9 light{.Type = D3DLIGHT_POINT,
                    .Diffuse = {1, 1, 1, 1},
                    .Position = {0, 0, -1},
                    .Direction = {0, 0, 1},
                    .Range = 10,
                    .Falloff = 1,
                    .Attenuation1 = 2,
                    .Theta = 0.2f,
                    .Phi = 0.4f};
    m_device->SetRenderState(D3DRS_LIGHTING, 1);
    m_device->SetLight(0, light);
    m_device->LightEnable(0, true);
    // Light is worked out for corners, so the small quads are nearly points.
    const auto brightness = [&](float x) {
        Draw(Quad(x, 0.01f, x + 0.01f, -0.01f, 0, OpaqueWhite));
        return int(Screen().At(400 + int(x * 400) + 2, 300).Red());
    };
    EXPECT_NEAR(brightness(0), 128, 2);
    EXPECT_NEAR(brightness(0.9f), 70, 4);
    light.Type = D3DLIGHT_SPOT;
    m_device->SetLight(0, light);
    EXPECT_NEAR(brightness(0), 128, 2);
    EXPECT_EQ(brightness(0.9f), 0);
}

TEST_F(Direct3DScene, FogHidesTheDistance) {
    m_device->SetTransform(D3DTS_PROJECTION, D3DXMatrixScaling(1, 1, 0.01f));
    m_device->SetRenderState(D3DRS_FOGENABLE, 1);
    m_device->SetRenderState(D3DRS_FOGVERTEXMODE, D3DFOG_LINEAR);
    m_device->SetRenderState(D3DRS_FOGCOLOR, Blue.value);
    m_device->SetRenderState(D3DRS_FOGSTART, std::bit_cast<std::uint32_t>(20.0f));
    m_device->SetRenderState(D3DRS_FOGEND, std::bit_cast<std::uint32_t>(60.0f));
    Draw(Quad(-1, 1, 0, -1, 40, Red));
    Draw(Quad(0, 1, 0.5f, -1, 10, Red));
    Draw(Quad(0.5f, 1, 1, -1, 80, Red));
    const Pixels screen = Screen();
    EXPECT_TRUE(IsClose(screen.At(200, 300), D3DCOLOR::Argb(255, 128, 0, 128)));
    EXPECT_EQ(screen.At(500, 300), Red);
    EXPECT_EQ(screen.At(700, 300), Blue);
}

TEST_F(Direct3DScene, ClipPlanesCutTheWorld) {
    m_device->SetTransform(D3DTS_VIEW, D3DXMatrixTranslation(0.5f, 0, 0));
    m_device->SetClipPlane(1, {1, 0, 0, 0});  // Keeps x >= 0 of the world.
    m_device->SetRenderState(D3DRS_CLIPPLANEENABLE, 1 << 1);
    Draw(Quad(-1, 1, 1, -1, 0, Red));
    EXPECT_EQ(Screen().At(590, 300), OpaqueBlack);
    EXPECT_EQ(Screen().At(610, 300), Red);
    m_device->SetRenderState(D3DRS_CLIPPLANEENABLE, 0);
    Draw(Quad(-1, 1, 1, -1, 0, Red));
    EXPECT_EQ(Screen().At(590, 300), Red);
}

TEST_F(Direct3DScene, DrawsKeptBuffersAndNoticesTheirChanges) {
    std::shared_ptr<IDirect3DVertexBuffer9> vertices;
    std::shared_ptr<IDirect3DIndexBuffer9> indexes;
    ASSERT_EQ(
        m_device->CreateVertexBuffer(4 * sizeof(SceneVertex), 0, SceneVertex::Format, D3DPOOL_SYSTEMMEM, vertices),
        D3D_OK);
    ASSERT_EQ(m_device->CreateIndexBuffer(sizeof QuadIndexes, 0, D3DPOOL_SYSTEMMEM, indexes), D3D_OK);
    void* data = nullptr;
    EXPECT_EQ(indexes->Lock(4, sizeof QuadIndexes, data, 0), D3DERR_INVALIDCALL);
    ASSERT_EQ(indexes->Lock(0, 0, data, 0), D3D_OK);
    std::memcpy(data, QuadIndexes, sizeof QuadIndexes);
    ASSERT_EQ(indexes->Unlock(), D3D_OK);
    m_device->SetStreamSource(vertices, 0, sizeof(SceneVertex));
    m_device->SetIndices(indexes);
    for (const D3DCOLOR color : {Red, Green}) {
        const std::vector<SceneVertex> quad = Quad(-1, 1, 1, -1, 0, color);
        ASSERT_EQ(vertices->Lock(0, 0, data, 0), D3D_OK);
        std::memcpy(data, quad.data(), quad.size() * sizeof(SceneVertex));
        ASSERT_EQ(vertices->Unlock(), D3D_OK);
        Draw(Quad(-1, 1, 1, -1, 0, Blue));  // Streamed draws between don't disturb.
        ASSERT_EQ(m_device->DrawIndexedPrimitive(D3DPT_TRIANGLELIST, 0, 0, 2), D3D_OK);
        EXPECT_EQ(Screen().At(400, 300), color);
    }
}

TEST_F(Direct3DScene, SmallPicturesUseMipmaps) {
    const auto source = MakeTexture(64, D3DPOOL_SYSTEMMEM);
    const auto texture = MakeTexture(64, D3DPOOL_DEFAULT, D3DUSAGE_AUTOGENMIPMAP, D3DFMT_A8R8G8B8, 0);
    D3DLOCKED_RECT locked;
    ASSERT_EQ(source->LockRect(0, locked, nullptr, 0), D3D_OK);
    for (std::uint32_t texel = 0; texel < 64 * 64; ++texel) {
        static_cast<D3DCOLOR*>(locked.pBits)[texel] = texel % 2 == 0 ? OpaqueWhite : OpaqueBlack;
    }
    ASSERT_EQ(source->UnlockRect(0), D3D_OK);
    ASSERT_EQ(m_device->UpdateTexture(source.get(), texture.get()), D3D_OK);
    m_device->SetTexture(0, texture);
    m_device->SetSamplerState(0, D3DSAMP_MIPFILTER, D3DTEXF_LINEAR);
    m_device->SetFVF(ScreenVertex::Format);
    DrawQuad({0, 0, 8, 8});
    EXPECT_TRUE(IsClose(Screen().At(4, 4), D3DCOLOR::Argb(255, 128, 128, 128), 2));
}

}  // namespace

TEST(Direct3DX, PerspectiveBySizeIsThatByAngle) {
    // 2 * tan(pi / 8) high at distance 1, so twice that at distance 2.
    constexpr float Height = 1.6568543f;
    const D3DMATRIX bySize = D3DXMatrixPerspectiveLH(Height * 4 / 3, Height, 2, 1000);
    const D3DMATRIX byAngle = D3DXMatrixPerspectiveFovLH(0.7853982f, 800.0f / 600.0f, 2, 1000);
    for (int i = 0; i < 16; ++i) {
        EXPECT_NEAR(bySize.m[i / 4][i % 4], byAngle.m[i / 4][i % 4], 1e-4f) << i;
    }
}
