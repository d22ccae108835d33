#include "core/MethodRuns.h"

#include "core/DeviceWorker.h"
#include "framework/LogFailure.h"

bool RunMethodByName(CDeviceWorker& worker, const Text& controlKey, const Text& methodName)
{
    CDevice& device = worker.GetDevice();
    IOperations& operations = device.GetModel().GetOperations();
    // A method reports its own end, unless it fails before it has begun.
    const auto hasRun = std::make_shared<bool>(false);
    auto request = std::make_unique<CommandRequest>(
        [&device, &operations, controlKey, methodName, hasRun, cancelCount = device.cancelCount.load()] {
            // Methods change the device, so it must be the right one.
            if (!device.IsExpectedDevice() || device.cancelCount != cancelCount)
                return;
            operations.ExecuteMethodByName(methodName, controlKey);
            *hasRun = true;
        });
    request->onEnd = [&controls = worker.GetInstance().GetUIManager(), controlKey, hasRun] {
        if (!*hasRun)
            controls.NotifyControl(controlKey, UpdateCode::MethodFinished, {});
    };

    const bool isKnown = LogFailure(worker.GetInstance().GetStatus(), SourceLocation(),
                                    [&] { return operations.GetMethodByName(methodName) != nullptr; });
    return isKnown && worker.QueueRequest(std::move(request));
}

void CancelMethod(CDeviceWorker& worker)
{
    ++worker.GetDevice().cancelCount;
    IOperations& operations = worker.GetDevice().GetModel().GetOperations();
    if (operations.IsMethodRunning())
        operations.CancelMethod();
}
