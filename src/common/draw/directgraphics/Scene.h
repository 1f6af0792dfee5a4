#pragma once

#include "directgraphics/Graphics.h"

/// What a draw function draws lies between the begin and the end of a scene, on the whole screen and in the default
/// states:
///
///     if (const CScene scene; scene) {
///         picture.Draw(...);
///     }
class CScene {
public:
    CScene() {
        TheGraphics.ApplyDefaultStates();
        TheGraphics.SetFullViewport();
        m_begun = Succeeded(TheGraphics.BeginScene());
    }
    ~CScene() {
        if (m_begun) {
            MayFail(TheGraphics.EndScene());
        }
    }
    CScene(const CScene&) = delete;
    CScene& operator=(const CScene&) = delete;

    /// False on a lost device: there is nothing to draw on.
    explicit operator bool() const { return m_begun; }

private:
    bool m_begun;
};
