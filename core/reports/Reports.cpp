#include "core/reports/Reports.h"

#include "core/DeviceWorker.h"
#include "core/reports/DirManager.h"
#include "core/reports/PdfReportGenerator.h"
#include "device_model/PrimitiveParameter.h"
#include "framework/LogFailure.h"
#include "platform/files/Paths.h"
#include "platform/system/HostSystem.h"
#include "platform/text/Format.h"
#include "positioner/ParameterIds.h"
#include "runtime/InvokeDecoupler.h"
#include "runtime/LanguageSupport.h"
#include "runtime/UserDialog.h"

namespace {

Fdt::PressedButton ShowDialog(CDeviceWorker& worker, Fdt::MessageType type, std::u16string_view text,
                              Fdt::MessageButtons buttons, Fdt::DefaultButton defaultButton)
{
    CDTMBaseImpl& instance = worker.GetInstance();
    return CUserDialog(instance.GetContainerServices())
        .ShowDialog(type, instance.GetStatus().GetTag(), text, buttons, defaultButton);
}

void Inform(CDeviceWorker& worker, TextKey key, const std::filesystem::path& path)
{
    ShowDialog(worker, Fdt::MessageType::Information, Format(GetLanguageText(key), PathText(path)),
               Fdt::MessageButtons::Ok, Fdt::DefaultButton::Ok);
}

void ReportFailure(CDeviceWorker& worker, std::u16string_view reason)
{
    worker.GetInstance().GetNotification().SignalError(
        Format(GetLanguageText(TextKey{u"CREATE_REPORT_FAILED"}), reason));
}

void ReportUnopened(CDeviceWorker& worker, const std::filesystem::path& folder)
{
    worker.GetInstance().GetNotification().SignalError(
        Format(GetLanguageText(TextKey{u"FOLDER_NOT_OPENED"}), PathText(folder)));
}

} // namespace

bool ReadNameOfDevice(CDeviceWorker& worker)
{
    using namespace ParameterIds;
    CDevice& device = worker.GetDevice();
    if (worker.IsServingCaller() || !device.IsCommunicationSet())
        return true;
    const int exchangeCount = device.GetExchangeCount();
    worker.RunNext([&device] {
        // The channel may keep its connection while the device is exchanged, and nobody has asked since.
        if (device.IsIdentified())
            device.GetModel().GetIdentificationService().IsSameDeviceConnected();
        if (!device.IsExpectedDevice())
            return;
        for (const std::int32_t id : {tag, descriptor}) {
            if (!device.GetDataSet(DataSetId::Online).GetPrimitiveParameter(id).IsKnown() &&
                !device.GetModel().GetCommunicationService().ReadParameter(id))
                return;
        }
    });
    if (exchangeCount == device.GetExchangeCount())
        return true;
    ReportFailure(worker, GetLanguageText(TextKey{u"REPORT_OF_FORMER_DEVICE"}));
    return false;
}

void CreateParametersReport(CDeviceWorker& worker, std::u16string_view moduleFolder, const Text& request)
{
    CreatedReport report;
    try {
        if (request.IsEmpty())
            throw CBaseException(GetLanguageText(TextKey{u"REPORT_WITHOUT_DEVICE"}), {});
        const CPdfReportGenerator generator(CombinePath(moduleFolder, u"ReportTemplates"),
                                            worker.GetDevice().GetDataSet(DataSetId::Online));
        report = generator.CreateReport(request);
    } catch (...) {
        LogCurrentException(worker.GetInstance().GetStatus().GetTag());
        return ReportFailure(worker, DescribeCurrentException());
    }
    Inform(worker, report.isComplete ? TextKey{u"REPORT_CREATED"} : TextKey{u"REPORT_CREATED_WITH_GAPS"}, report.file);
}

bool AskWhetherToCreateReport(CDeviceWorker& worker, const Text& question)
{
    return ShowDialog(worker, Fdt::MessageType::Question, question, Fdt::MessageButtons::YesNo,
                      Fdt::DefaultButton::Yes) == Fdt::PressedButton::Yes;
}

void OpenFolderInExplorer(CDeviceWorker& worker, const std::filesystem::path& folder)
{
    const bool exists = LogFailure(worker.GetInstance().GetStatus(), SourceLocation(), [&] {
        MakeFolder(folder);
        return true;
    });
    if (!exists)
        return ReportUnopened(worker, folder);
    if (!worker.GetInstance().GetStatus().IsPrivateDialogEnabled())
        return Inform(worker, TextKey{u"OPEN_FOLDER_YOURSELF"}, folder);

    // The program may run long after the instance.
    GetHostSystem().OpenFile(folder, [weakWorker = worker.weak_from_this(), folder] {
        CInvokeDecoupler::StartDecoupledThread([weakWorker, folder] {
            if (const auto sameWorker = weakWorker.lock())
                ReportUnopened(*sameWorker, folder);
        });
    });
}
