#pragma once

#include "advobject/AdvObjectModule.h"

namespace AdvObject {

/// A motion that only moves what is seen, not the object: when it is over, the object is where it was.
class CModule_TempMotion : public CModule {
public:
    /// Options that say what happens when it is over.
    enum Option : std::uint32_t {
        EndsObject = 0x10000000,
        RemovesItself = 0x20000000,
    };

protected:
    /// Call it in every frame once the motion is over.
    void ActOnEnd(std::uint32_t option);
};

}  // namespace AdvObject
