#include "advobject/module/TempMotion.h"

#include "advobject/AdvObject.h"

namespace AdvObject {

void CModule_TempMotion::ActOnEnd(std::uint32_t option) {
    if ((option & EndsObject) != 0) {
        GetOwner()->DeactivateTask();
    } else if ((option & RemovesItself) != 0) {
        SetDone();
    }
}

}  // namespace AdvObject
