#include "app/SysMemLog.h"

#include "app/Log.h"
#include "app/StringUtility.h"
#include "threads/MachineInfo.h"

void SysMemLog(std::source_location where) {
    LogPrint(Here(where), LogType::Information, u"sysmem : %sB", FormatByteSize(GetMemoryInUse()));
}
