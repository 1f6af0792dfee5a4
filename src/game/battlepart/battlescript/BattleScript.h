// The script by which a battle, a side or a character acts. Whoever runs it names a label; it then runs until it ends or
// waits.
#pragma once

#include <string_view>

#include "base/Result.h"

class CTaskInfo;
class CWork_Battle;

class CBattleScript {
public:
    HRESULT Load(std::u16string_view name);
    void Release();

    /// Without a label it goes on where it waits. S_FALSE while it waits. A label that is missing is only a line in the
    /// log.
    HRESULT Run(CTaskInfo& task, CWork_Battle& work, std::u16string_view label);
};
