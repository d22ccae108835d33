#include "positioner/methods/DeviceReads.h"

#include "device_model/methods/HARTBuiltInLibrary.h"
#include "device_model/methods/MethodExceptions.h"
#include "runtime/LanguageSupport.h"

void Read(CHARTBuiltInLibrary& library, std::int32_t command)
{
    if (library.Send(command).responseCode != 0)
        throw CBuiltInAbortException(AbortReason::Status, GetLanguageText(TextKey{u"DEVICE_REFUSED_TO_TELL"}));
}

void ReadSelected(CHARTBuiltInLibrary& library, std::int32_t command, std::int32_t indexId, int index)
{
    library.ValueAssign(indexId, index);
    Read(library, command);
}
