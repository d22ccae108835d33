#include "device_model/services/HARTDownloadService.h"

#include "device_model/ActiveDataSet.h"
#include "device_model/CommandAssembler.h"
#include "device_model/ParameterFactory.h"
#include "device_model/StringParameter.h"
#include "device_model/VirtualMemory.h"
#include "device_model/services/IHARTCommunication.h"
#include "device_model/services/IIdentificationService.h"
#include "interfaces/DTMNotification.h"
#include "platform/text/Format.h"
#include "runtime/StringUtilities.h"
#include "runtime/UserDialog.h"

#include <algorithm>

namespace {

/// Returns whether a new instance has the same value.
bool IsDefault(const CPrimitiveParameter& parameter, ICommonServices& services)
{
    CVirtualMemory newInstance(services, u"NewInstance", DataSetKind::Offline);
    const CPrimitiveParameter& unset = CParameterFactory(newInstance).CreateParameter(parameter.GetDefinition());
    return unset.GetRawValue() == parameter.GetRawValue();
}

/// Returns whether somebody has entered the value or read it from a device. A loaded instance doesn't say so, but what
/// differs from a new one must come from somebody.
bool IsConfigured(const CPrimitiveParameter& parameter, ICommonServices& services)
{
    return parameter.IsKnown() || !IsDefault(parameter, services);
}

/// Stored instances and devices fill an empty text in different ways, and other masters may show some of them as text.
void RenewEmptyText(CPrimitiveParameter& parameter)
{
    const auto* const text = dynamic_cast<const CStringParameter*>(&parameter);
    if (!text || !text->GetEngineeringValue(ImageView::Stored).empty())
        return;
    if (const auto bytes = text->Encode(u""))
        parameter.GetValueWrapper().SetBytes(*bytes);
}

} // namespace

CHARTDownloadService::CHARTDownloadService(const CUpDownLoadEnvironment& environment)
    : CTransferService(environment,
                       {.progress = TextKey{u"DOWNLOAD_SERVICE_PROGRESS"},
                        .failedParameter = TextKey{u"DOWNLOAD_SERVICE_ERROR_WRITING_PARAM"},
                        .failedCommand = u"Error executing the write command '%s' with command number:\t%d, "
                                         u"transaction number:\t%d.",
                        .logTitle = u"Error during download"})
{
}

bool CHARTDownloadService::PrepareTransfer()
{
    IVirtualMemory& memory = GetOfflineDataSet();
    if (!memory.HasEditChanges())
        return true;

    const Fdt::PressedButton answer =
        CUserDialog(m_environment.library.container)
            .ShowDialog(Fdt::MessageType::Question, GetLanguageText(TextKey{u"DOWNLOAD_SERVICE_PROGRESS"}),
                        GetLanguageText(TextKey{u"DOWNLOAD_SERVICE_UNAPPLIED_DATA"}), Fdt::MessageButtons::OkCancel,
                        Fdt::DefaultButton::Cancel);
    return answer == Fdt::PressedButton::Ok && memory.CancelEdit();
}

TransferResult CHARTDownloadService::Transfer()
{
    IVirtualMemory& memory = GetOfflineDataSet();
    m_written.clear();
    m_unknownIds = m_parameterIds;
    std::erase_if(m_unknownIds, [&](std::int32_t id) {
        return IsConfigured(memory.GetPrimitiveParameter(id), m_environment.services);
    });

    for (const std::int32_t id : GetConfiguredIds())
        RenewEmptyText(memory.GetPrimitiveParameter(id));
    ReadFormerName();
    // If that read got no answer, another valve may be there by now.
    const TransferResult result =
        m_environment.identification.IsDeviceLost() ? TransferResult::Failed : TransferParameters(ListTransfers());
    if (result == TransferResult::Completed) {
        ReportKeptValues();
        if (const std::u16string formerName = DescribeFormerName(); !formerName.empty())
            m_environment.library.notification.SignalError(formerName);
    }
    return result;
}

std::vector<std::int32_t> CHARTDownloadService::ListTransfers()
{
    // Commands carry several values, so all unknown ones are needed before the first is sent.
    std::vector<std::int32_t> ids = SelectReads(m_unknownIds);
    const std::vector<std::int32_t> configuredIds = GetConfiguredIds();
    ids.insert(ids.end(), configuredIds.begin(), configuredIds.end());
    return ids;
}

void CHARTDownloadService::ReadFormerName()
{
    m_formerName = u"";
    if (!m_nameId || IsUnknown(*m_nameId))
        return;
    const CActiveDataSet active(m_environment.parameters, DataSetId::Online);
    if (m_environment.communication.ReadParameter(*m_nameId))
        m_formerName =
            m_environment.parameters.GetActiveVirtualMemory().GetPrimitiveParameter(*m_nameId).GetEngineeringValue(
                ImageView::Stored);
    else if (!m_environment.identification.IsDeviceLost())
        m_formerName.reset();
}

bool CHARTDownloadService::TransferParameter(std::int32_t parameterId)
{
    if (IsUnknown(parameterId))
        return TakeOverFromDevice(parameterId);
    return m_written.contains(parameterId) || WriteConfiguredValue(parameterId);
}

bool CHARTDownloadService::WriteConfiguredValue(std::int32_t parameterId)
{
    IHARTCommunication& communication = m_environment.communication;
    if (!communication.WriteParameter(parameterId, ReadBack::Dependents))
        return false;
    m_written.insert(parameterId);
    const CCommandStore& commands = communication.GetCommandAssembler().GetCommandStore();
    const auto command = communication.GetCommandIdentifierForParameterWrite(parameterId);
    for (const CTransactionItem& item : commands.GetTransaction(command).request)
        m_written.insert(item.parameterId);
    return true;
}

bool CHARTDownloadService::TakeOverFromDevice(std::int32_t parameterId)
{
    // The answer may bring other values, too. The configured ones must stay as they are.
    const CActiveDataSet active(m_environment.parameters, DataSetId::Online);
    if (!m_environment.communication.ReadParameter(parameterId))
        return false;
    const IVirtualMemory& online = m_environment.parameters.GetActiveVirtualMemory();
    for (const std::int32_t id : m_unknownIds)
        GetOfflineDataSet().GetPrimitiveParameter(id).GetValueWrapper().SetBytes(
            online.GetPrimitiveParameter(id).GetRawValue());
    return true;
}

std::u16string CHARTDownloadService::ListKeptValues() const
{
    std::u16string names;
    for (const std::int32_t id : m_unknownIds) {
        const CPrimitiveParameter& parameter = GetOfflineDataSet().GetPrimitiveParameter(id);
        if (!IsDefault(parameter, m_environment.services))
            names.append(u"\n").append(GetLanguageText(parameter.GetLabelKey()).View());
    }
    return names;
}

void CHARTDownloadService::ReportKeptValues() const
{
    if (const std::u16string names = ListKeptValues(); !names.empty())
        m_environment.library.notification.SignalError(
            Format(GetLanguageText(TextKey{u"DOWNLOAD_SERVICE_KEPT_VALUES"}), names));
}

std::u16string CHARTDownloadService::DescribeFormerName() const
{
    if (!m_formerName)
        return GetLanguageText(TextKey{u"DOWNLOAD_SERVICE_FORMER_NAME_UNKNOWN"}).ToString();
    if (m_formerName->empty() ||
        m_formerName == GetOfflineDataSet().GetPrimitiveParameter(*m_nameId).GetEngineeringValue(ImageView::Stored))
        return {};
    return Format(GetLanguageText(TextKey{u"DOWNLOAD_SERVICE_FORMER_NAME"}), *m_formerName);
}

bool CHARTDownloadService::IsUnknown(std::int32_t parameterId) const
{
    return std::ranges::count(m_unknownIds, parameterId) != 0;
}

std::vector<std::int32_t> CHARTDownloadService::GetConfiguredIds() const
{
    std::vector<std::int32_t> ids = m_parameterIds;
    std::erase_if(ids, [this](std::int32_t id) { return IsUnknown(id); });
    return ids;
}

std::u16string CHARTDownloadService::DescribeIncomplete(TransferResult result) const
{
    const auto listNames = [this](bool areWritten) {
        std::vector<std::int32_t> ids = GetConfiguredIds();
        std::erase_if(ids, [&](std::int32_t id) { return m_written.contains(id) != areWritten; });
        return ListNames(ids);
    };
    const std::u16string written = listNames(true);
    const std::u16string missing = listNames(false);
    const bool isCanceled = result == TransferResult::Canceled;
    std::u16string text;
    const auto addLine = [&](std::u16string_view line) {
        if (!line.empty())
            CStringUtilities::AddPart(text, line, u"\n");
    };
    if (!missing.empty())
        addLine(Format(GetLanguageText(isCanceled ? TextKey{u"DOWNLOAD_SERVICE_CANCELED"}
                                                  : TextKey{u"DOWNLOAD_SERVICE_INCOMPLETE"}),
                       missing));
    if (!isCanceled)
        addLine(GetReason());
    if (!written.empty())
        addLine(Format(GetLanguageText(TextKey{u"DOWNLOAD_SERVICE_WRITTEN"}), written));
    else if (missing.empty())
        addLine(GetLanguageText(TextKey{u"DOWNLOAD_SERVICE_NOTHING_WRITTEN"}));
    addLine(DescribeFormerName());
    return text;
}

bool CHARTDownloadService::ExecuteCommand(const CCommandIdentifier& identifier)
{
    return m_environment.communication.ExecuteWriteCommand(identifier);
}
