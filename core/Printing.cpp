/*
 * Builds the printed documentation of a function call on the worker thread while the calling
 * thread waits for the text.
 */
#include "core/Printing.h"

#include "core/DeviceWorker.h"
#include "interfaces/ui/UserInterfaces.h"
#include "runtime/BaseException.h"

namespace {

Text PrintFunction(CDeviceWorker& worker, const Text& functionCall, UserRoles roles)
{
    // The checks run from left to right, so the online data is only made consistent for the online
    // function with communication set. Otherwise, the document is built without an upload.
    const bool isOnline = CFunctionManager::GetFunctionId(functionCall) == OnlineFunction &&
                          worker.GetDevice().IsCommunicationSet() && worker.GetDevice().EnsureConsistentOnlineData();
    return worker.GetDevice().GetDocumentationService().GetDocumentationForFunctionCall(
        functionCall, roles, isOnline ? UploadBeforePrint::Yes : UploadBeforePrint::No);
}

} // namespace

Text GetDocumentation(CDeviceWorker& worker, const Text& functionCall, UserRoles roles)
{
    CDTMBaseImpl& instance = worker.GetInstance();
    instance.GetStatus().VerifyCondition(FdtCall::Documentation);
    instance.GetFunctionManager().CheckFunctionPrintable(CFunctionManager::GetFunctionId(functionCall));
    if (worker.IsServingCaller())
        throw CBaseException(ErrorCode::DtmIsBusy);

    // The checks above come first, so a refused call doesn't start the worker.
    worker.Start();
    Text documentation = u"";
    // The lambda writes to a local variable by reference, which works because this call waits for
    // it.
    worker.RunNext([&] { documentation = PrintFunction(worker, functionCall, roles); });
    return documentation;
}
