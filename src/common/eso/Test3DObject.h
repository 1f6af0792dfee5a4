// What animations show: flat pictures in space or on the screen. Whoever takes an object holds it; when he lets go it
// leaves both trees, and its children leave it.
#pragma once

#include <memory>
#include <optional>

#include "EsoQuad.h"
#include "Test3DMatrix.h"
#include "TestTexture.h"
#include "TreeObjectLink.h"

class CTest3DObject;

struct EsoObjectReturn {
    void operator()(CTest3DObject* object) const;
};
using EsoObject = std::unique_ptr<CTest3DObject, EsoObjectReturn>;

inline constexpr std::size_t EsoObjectLimit = 9216;

/// Null when too many are held.
EsoObject EsoGetNewObject();
std::size_t EsoCountObjects();

enum class EsoBlend : std::uint8_t { Normal = 0, Normal1 = 1, Add = 2, Subtract = 3 };
/// Where an object's colour comes from.
enum class EsoCombine : std::uint8_t { Texture = 1, Color = 2, Both = 3, TextureShape = 4 };

class CTest3DObject {
public:
    CTest3DObject() = default;
    CTest3DObject(const CTest3DObject&) = delete;
    CTest3DObject& operator=(const CTest3DObject&) = delete;

    /// Whose place and colour it inherits; see CTreeObjectLink::SetBaseObject.
    bool SetBaseObject(CTest3DObject& parent, bool insertFirst = false) {
        return transformLink.SetBaseObject(parent.transformLink, insertFirst);
    }
    /// With which object it is drawn: below it, and below the children that were there before.
    bool SetDrawParent(CTest3DObject& parent, bool insertFirst = false) {
        return drawLink.SetBaseObject(parent.drawLink, insertFirst);
    }
    /// Both at once.
    bool SetParent(CTest3DObject& parent, bool insertFirst = false) {
        return SetBaseObject(parent, insertFirst) && SetDrawParent(parent, insertFirst);
    }

    void SetColor(D3DCOLOR color) { m_color = color; }
    void SetAlpha(float alpha);  ///< 0 to 1.
    D3DCOLOR GetColor() const { return m_color; }
    void SetSize(float width, float height) { m_halfWidth = width / 2, m_halfHeight = height / 2; }
    float GetHalfWidth() const { return m_halfWidth; }
    float GetHalfHeight() const { return m_halfHeight; }

    const std::shared_ptr<CTestTexture>& GetTexture() const { return m_texture; }
    /// In the picture's own size; the shadow follows.
    void ShowTexture(std::shared_ptr<CTestTexture> texture);
    void RemoveTexture() { m_texture.reset(); }
    /// For the object and its shadow: another part or place of the picture.
    void SetQuads(const CEsoQuad& newQuad);

    /// The shadow on the floor, made on first use as a part of that layer.
    void CastShadow(CTest3DObject& layer);
    CTest3DObject* GetShadow() const { return m_shadow.get(); }

    /// For the root of a nested layer: takes over the picture of one of its children. All of them are drawn with it.
    void ShowPictureOf(const CTest3DObject& child);

    /// Works out its place and colour from those of the parent, which must be up to date.
    void Update();
    /// In the states, the view and the pass that are set.
    void DrawSelf(IDirect3DDevice9& device);

    CTreeObjectLink transformLink{*this}, drawLink{*this};
    CTest3DMatrix matrix;
    CEsoQuad quad;
    EsoBlend blend = EsoBlend::Normal1;
    EsoCombine combine = EsoCombine::Both;
    std::uint8_t pass = 0;  ///< 1 is drawn before 0; 2 only by CEsoScene::DrawPass2.
    // It is drawn when it is both.
    bool isVisible = false, isActive = false;
    bool isTreeHidden = false;    ///< With everything that is drawn with it.
    bool isScreenObject = false;  ///< In pixels of the screen, not in space.
    bool isNestedRoot = false;    ///< Its children in the order of drawing show its picture.
    bool hasFileParent = false;   ///< Its position counts from the parent's top left corner.
    bool inheritsColor = true;
    bool testsDepth = false;               ///< Nearer objects that were drawn before hide it.
    std::optional<D3DVIEWPORT9> viewport;  ///< Also for what is drawn after it.

private:
    const CTest3DObject* FindShownChild() const;
    const std::shared_ptr<CTestTexture>& GetShownTexture() const;
    void UpdateShadow();

    std::shared_ptr<CTestTexture> m_texture;
    EsoObject m_shadow;
    bool m_isShadow = false;
    const CTest3DObject* m_shownChild = nullptr;  // may be gone: FindShownChild
    D3DCOLOR m_color = D3DCOLOR::From(White, 255);
    D3DCOLOR m_inheritedColor = m_color;
    float m_halfWidth = 0, m_halfHeight = 0;
};
