#include "core/Printing.h"

#include "core/DeviceWorker.h"
#include "interfaces/ui/UserInterfaces.h"
#include "platform/threads/Event.h"
#include "platform/threads/Wait.h"
#include "runtime/BaseException.h"

namespace {

/// Shared by the waiting thread and the worker, since either may finish first.
struct PrintJob
{
    Text functionCall;
    std::int32_t functionId;
    UserRoles roles;
    Text documentation = u"";
    Threading::CEvent hasEnded{Threading::CEvent::Mode::ManualReset};
};

void HandlePrintRequest(CDeviceWorker& worker, PrintJob& job)
{
    const bool isOnline = job.functionId == OnlineFunction && worker.GetDevice().IsCommunicationSet() &&
                          worker.GetDevice().EnsureConsistentOnlineData();
    job.documentation = worker.GetDevice().GetDocumentationService().GetDocumentationForFunctionCall(
        job.functionCall, job.roles, isOnline ? UploadBeforePrint::Yes : UploadBeforePrint::No);
}

} // namespace

Text GetDocumentation(CDeviceWorker& worker, const Text& functionCall, UserRoles roles)
{
    CDTMBaseImpl& instance = worker.GetInstance();
    instance.GetStatus().VerifyCondition(FdtCall::Documentation);
    const std::int32_t functionId = CFunctionManager::GetFunctionId(functionCall);
    instance.GetFunctionManager().CheckFunctionPrintable(functionId);
    if (worker.IsServingCaller())
        throw CBaseException(ErrorCode::DtmIsBusy);

    worker.Start();
    const auto job = std::make_shared<PrintJob>(functionCall, functionId, roles);
    auto request = std::make_unique<CommandRequest>([&worker, job] { HandlePrintRequest(worker, *job); });
    request->onEnd = [job] { job->hasEnded.Set(); };
    worker.QueueRequest(std::move(request), CDeviceWorker::Place::First);
    WaitForHandlePumping(job->hasEnded);
    return job->documentation;
}
