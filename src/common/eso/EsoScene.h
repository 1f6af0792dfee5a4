// Objects that are seen through one camera and drawn together. Most animations play in the scene that all share, so one
// draw shows them all. An owner who needs his own view makes a scene, and players for it.
#pragma once

#include "EsoCamera.h"
#include "Test3DObject.h"

class CEsoScene {
public:
    /// Works out the places and colours of all objects. Draw does it, too.
    void UpdateTree();
    /// Passes 1 and 0, inside a CScene.
    void Draw();
    /// Pass 2, in the view of the last draw.
    void DrawPass2();

    CTest3DObject root;
    CEsoCamera camera;

private:
    void DrawPass(std::uint8_t pass);

    D3DMATRIX m_view;
};

extern CEsoScene TheEsoScene;
