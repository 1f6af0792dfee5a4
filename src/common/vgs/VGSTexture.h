#pragma once

#include <memory>

class IDirect3DTexture9;

/// What the materials and the glow of a 3D scene draw with.
class CVGSTexture {
public:
    virtual ~CVGSTexture() = default;

    /// Null while there is none.
    virtual std::shared_ptr<IDirect3DTexture9> GetTexture() const = 0;
};
