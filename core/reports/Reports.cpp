#include "core/reports/Reports.h"

#include "core/DeviceWorker.h"
#include "core/reports/DirManager.h"
#include "core/reports/PdfReportGenerator.h"
#include "device_model/PrimitiveParameter.h"
#include "framework/LogFailure.h"
#include "interfaces/ui/ReportNames.h"
#include "interfaces/ui/UserInterfaces.h"
#include "platform/files/NativePath.h"
#include "platform/files/Paths.h"
#include "platform/files/ScratchFolder.h"
#include "platform/system/HostSystem.h"
#include "platform/text/Format.h"
#include "positioner/ParameterIds.h"
#include "runtime/InvokeDecoupler.h"
#include "runtime/LanguageSupport.h"
#include "runtime/StaticData.h"
#include "runtime/UserDialog.h"
#include "runtime/XMLLoader.h"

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

/// Reads the tag and the descriptor. Every report shows them, but not every page has read them. What can't be read
/// stays unknown.
void ReadNameOfDevice(CDeviceWorker& worker)
{
    using namespace ParameterIds;
    CDevice& device = worker.GetDevice();
    LogFailure(worker.GetInstance().GetStatus(), SourceLocation(), [&] {
        if (!device.IsCommunicationSet() || !device.IsExpectedDevice())
            return;
        for (const std::int32_t id : {tag, descriptor}) {
            if (!device.GetDataSet(DataSetId::Online).GetPrimitiveParameter(id).IsKnown() &&
                !device.GetModel().GetCommunicationService().ReadParameter(id))
                return;
        }
    });
}

/// Copies the pictures of a request to the folder. Returns the request with the names of the copies. Throws when a
/// picture can't be copied.
std::u16string KeepPictures(std::u16string_view request, const std::filesystem::path& folder)
{
    const Xml::Document document = GetXMLLoader().LoadFromString(request);
    Xml::Node element = document.DocumentElement();
    for (const auto name :
         {Ui::Attribute::GraphFileName, Ui::Attribute::BaselineImage, Ui::Attribute::CurrentGraphImage}) {
        const std::filesystem::path picture = NativePath(element.GetAttribute(name));
        const std::filesystem::path copy = folder / picture.filename();
        // A missing picture keeps its name, so that the user is told which one it is.
        if (!std::filesystem::exists(picture))
            continue;
        std::filesystem::copy_file(picture, copy);
        element.SetAttribute(name, PathText(copy));
    }
    return element.ToXml();
}

using ReportWork = std::function<CreatedReport()>;

/// When the request ends, the user is told the result. If there is an invoke id, the frame waits for the end of this
/// function and is told, too.
std::unique_ptr<CommandRequest> MakeRequest(CDeviceWorker& worker, ReportWork create, const Text& invokeId)
{
    struct Outcome
    {
        CreatedReport report;
        /// This is the reason when the request is removed, because the connection is being closed.
        std::u16string failure = GetLanguageText(TextKey{u"CANNOT_CONNECT_TO_DEVICE"}).ToString();
    };
    const auto outcome = std::make_shared<Outcome>();
    auto request = std::make_unique<CommandRequest>([&worker, create = std::move(create), outcome] {
        try {
            outcome->report = create();
        } catch (...) {
            LogCurrentException(worker.GetInstance().GetStatus().GetTag());
            outcome->failure = DescribeCurrentException().ToString();
        }
    });
    request->onEnd = [&worker, outcome, invokeId](bool) {
        const bool isCreated = !outcome->report.file.empty();
        if (!isCreated)
            ReportFailure(worker, outcome->failure);
        if (!invokeId.IsEmpty())
            worker.GetInstance().GetNotification().SignalFunctionFinished(invokeId, isCreated);
        // The worker must not wait until the user has closed the message.
        if (isCreated)
            CInvokeDecoupler::StartDecoupledThread([sharedWorker = worker.shared_from_this(), outcome] {
                const auto& [file, isComplete] = outcome->report;
                Inform(*sharedWorker, isComplete ? TextKey{u"REPORT_CREATED"} : TextKey{u"REPORT_CREATED_WITH_GAPS"},
                       file);
            });
    };
    return request;
}

void Queue(CDeviceWorker& worker, std::unique_ptr<CommandRequest> request)
{
    // While the worker is shutting down, it refuses the request, and the user is told so.
    LogFailure(worker.GetInstance().GetStatus(), SourceLocation(), [&] { worker.Start(); });
    worker.QueueRequest(std::move(request), CDeviceWorker::Place::First);
}

void ReportUnopened(CDeviceWorker& worker, const std::filesystem::path& folder)
{
    worker.GetInstance().GetNotification().SignalError(
        Format(GetLanguageText(TextKey{u"FOLDER_NOT_OPENED"}), PathText(folder)));
}

} // namespace

void CReports::CreateForWindow(const Text& description, int exchangeCount, bool isWorkerFree)
{
    ReportWork create;
    try {
        const auto pictures = std::make_shared<const ScratchFolder>();
        const CPdfReportGenerator generator(m_folder, m_worker.GetDevice().GetDataSet(DataSetId::Online));
        create = [&worker = m_worker, isWorkerFree, pictures, generator, exchangeCount,
                  report = generator.PrepareReport(KeepPictures(description, pictures->Path()))] {
            if (isWorkerFree)
                ReadNameOfDevice(worker);
            // The report would bear the name of the next device.
            if (exchangeCount != worker.GetDevice().GetExchangeCount())
                throw CBaseException(GetLanguageText(TextKey{u"REPORT_OF_FORMER_DEVICE"}), {});
            return generator.WriteReport(report);
        };
    } catch (...) {
        LogCurrentException(m_worker.GetInstance().GetStatus().GetTag());
        return ReportFailure(m_worker, DescribeCurrentException());
    }

    auto request = MakeRequest(m_worker, std::move(create), {});
    if (isWorkerFree)
        return Queue(m_worker, std::move(request));
    CInvokeDecoupler::StartDecoupledThread(
        [worker = m_worker.shared_from_this(), request = std::shared_ptr(std::move(request))]() mutable {
            request->serve();
            request = nullptr;
        });
}

void CReports::CreateOfParameters(UserRoles roles, const Text& invokeId)
{
    m_worker.GetDevice().LetUserTryAgain();
    auto request = MakeRequest(
        m_worker,
        [&worker = m_worker, folder = m_folder, roles] {
            CDevice& device = worker.GetDevice();
            if (!device.IsCommunicationSet() || !device.EnsureConsistentOnlineData())
                throw CBaseException(GetLanguageText(TextKey{u"REPORT_WITHOUT_DEVICE"}), {});
            // After an interruption, the report would mix old values with new ones.
            const std::u16string documentation = device.GetDocumentationService().BuildDocumentation(
                CFunctionManager::BuildFunctionCall(OnlineFunction), roles, UploadBeforePrint::Demanded);
            return CPdfReportGenerator(folder, device.GetDataSet(DataSetId::Online)).CreateReport(documentation);
        },
        invokeId);
    ++*m_readingCount;
    request->onEnd = [tellEnd = std::move(request->onEnd), readingCount = m_readingCount](bool isDone) {
        --*readingCount;
        tellEnd(isDone);
    };
    Queue(m_worker, std::move(request));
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
