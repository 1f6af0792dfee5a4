#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "base/Geometry.h"
#include "base/Result.h"

class CTexture;

namespace AdvWindow {

class CSkinVTextureList;
class CWindowLayerRender;
class CWindowSkinInfo;

/// A copy of the screen that shines through a window: the texture and the area that it fills there.
struct SScreenMask {
    const CTexture* texture = nullptr;
    RECT area;
};

/// Draws one window in the look of a skin: the message window, its name window or its face window. Invisible until it
/// gets an alpha.
class CWindowRender {
public:
    static constexpr std::int32_t MaxAlpha = 255;

    CWindowRender();
    ~CWindowRender();

    /// A failure leaves the window without a look.
    HRESULT Build(const CWindowSkinInfo& skin, const CSkinVTextureList& textures);
    void Clear();

    void SetPosition(POINT position) { Change(m_position, position); }
    POINT GetPosition() const { return m_position; }
    HRESULT SetSize(SIZE size);
    void SetAlpha(std::int32_t alpha);
    std::int32_t GetAlpha() const { return m_alpha; }

    HRESULT Draw(const SScreenMask& mask, const std::optional<RECT>& clip = {});

private:
    template <typename Value>
    void Change(Value& value, const Value& changed) {
        m_changed = m_changed || !(value == changed);
        value = changed;
    }
    HRESULT UpdateLayout();

    std::vector<std::unique_ptr<CWindowLayerRender>> m_layers;
    POINT m_position;
    SIZE m_size;
    std::int32_t m_alpha = 0;
    bool m_changed = true;
    std::uint32_t m_opacity = 0;  ///< As last seen in the settings.
};

}  // namespace AdvWindow
