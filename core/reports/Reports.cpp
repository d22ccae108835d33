#include "core/reports/Reports.h"

#include "core/DeviceWorker.h"
#include "core/reports/PdfReportGenerator.h"
#include "framework/LogFailure.h"
#include "platform/files/Paths.h"
#include "platform/system/HostSystem.h"
#include "platform/text/Format.h"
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

} // namespace

void CreateParametersReport(CDeviceWorker& worker, std::u16string_view moduleFolder, const Text& request)
{
    const auto report = LogFailure(worker.GetInstance().GetStatus(), SourceLocation(), [&] {
        const CPdfReportGenerator generator(CombinePath(moduleFolder, u"ReportTemplates"),
                                            worker.GetDevice().GetDataSet(DataSetId::Online));
        return generator.CreateReport(request);
    });
    if (report.empty())
        worker.GetInstance().GetNotification().SignalError(GetLanguageText(TextKey{u"CREATE_REPORT_FAILED"}));
    else
        Inform(worker, TextKey{u"REPORT_CREATED"}, report);
}

bool AskWhetherToCreateReport(CDeviceWorker& worker, const Text& question)
{
    return ShowDialog(worker, Fdt::MessageType::Question, question, Fdt::MessageButtons::YesNo,
                      Fdt::DefaultButton::Yes) == Fdt::PressedButton::Yes;
}

void OpenFolderInExplorer(CDeviceWorker& worker, const std::filesystem::path& folder)
{
    if (worker.GetInstance().GetStatus().IsPrivateDialogEnabled())
        GetHostSystem().OpenFile(folder);
    else
        Inform(worker, TextKey{u"OPEN_FOLDER_YOURSELF"}, folder);
}
