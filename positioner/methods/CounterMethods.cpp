#include "positioner/methods/MethodRows.h"

using namespace std::chrono_literals;
using namespace ParameterIds;

namespace {

void ReadCounters(CHARTBuiltInLibrary& library)
{
    library.GetMasks().ClearStatusMasks();
    library.PutMessage(TextKey{u"fReadDiagVariables_1"});
    library.DelayTime(1s);
    for (int counter = 0; counter <= 5; ++counter) {
        library.ValueAssign(lvDevDiagCntIdx, counter);
        library.Send(159);
    }
    library.Send(95);
    library.PutMessage(TextKey{u"fReadDiagVariables_2"});
    library.DelayTime(1s);
}

constexpr MethodDefinition rows[] = {
    Method(u"fReadDiagVariables", ReadCounters),
};

} // namespace

constinit const MethodTable counterMethods = rows;
