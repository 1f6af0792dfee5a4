// A page of the status menu, which an entry of the side menu opens. The menu draws the ground and the title.
#pragma once

#include <cstddef>
#include <cstdint>

#include "base/Result.h"

class IStatusMenuPage {
public:
    virtual ~IStatusMenuPage() = default;

    /// For the member in this place.
    virtual HRESULT Open(std::size_t member) = 0;
    virtual void Close() = 0;
    /// In each frame in which nobody else has the input. `isLeft` becomes true when the player leaves the page.
    virtual HRESULT HandleInput(bool& isLeft) = 0;
    virtual void Update(std::uint32_t elapsed) = 0;
    virtual HRESULT Draw() = 0;
};
