#include "advobject/AdvObjectModule.h"

#include "advobject/module/FilterColor.h"
#include "advobject/module/KeyFrameMotion.h"
#include "advobject/module/Preset.h"
#include "advobject/module/Shake.h"
#include "advobject/module/Vibrate.h"
#include "app/Log.h"
#include "dialogs/MessageBox.h"

namespace AdvObject {

std::unique_ptr<CModule> CreateModule(ModuleType type) {
    switch (type) {
        case ModuleType::Null:
            return std::make_unique<CModule_Null>();
        case ModuleType::Preset:
            return std::make_unique<CModule_Preset>();
        case ModuleType::FilterColor:
            return std::make_unique<CModule_Filter_Color>();
        case ModuleType::KeyFrameMotion:
            return std::make_unique<CModule_Animation_KeyFrameMotion>();
        case ModuleType::Vibrate:
            return std::make_unique<CModule_TempMotion_Vibrate>();
        case ModuleType::Shake:
            return std::make_unique<CModule_TempMotion_Shake>();
    }
    DebugMsgBox(Here(), MB_ICONSTOP, u"指定されたモジュールは登録されていません。: Type=%u",
                static_cast<std::uint32_t>(type));
    return nullptr;
}

}  // namespace AdvObject
