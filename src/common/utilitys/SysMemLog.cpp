#include "utilitys/SysMemLog.h"

#include "app/Log.h"
#include "threads/MachineInfo.h"
#include "utilitys/StringUtility.h"

void SysMemLog(std::source_location where) {
    LogPrint(Here(where), LogType::Information, u"sysmem : %sB", FormatByteSize(GetMemoryInUse()));
}
