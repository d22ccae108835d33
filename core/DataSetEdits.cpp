#include "core/DataSetEdits.h"

#include "core/DeviceWorker.h"
#include "core/Transfers.h"
#include "device_model/PrimitiveParameter.h"
#include "framework/DataSetLock.h"
#include "positioner/ParameterIds.h"
#include "runtime/LanguageSupport.h"
#include "runtime/UserDialog.h"

void CDataSetEdits::CommitOfflineEdit()
{
    CDTMBaseImpl& instance = m_worker.GetInstance();
    CPersistenceManager& persistence = instance.GetPersistenceManager();
    if (m_transfers.AreAccepted())
        return ReportDataSetInUse();
    const CDataSetLock lock(persistence);
    if (!lock)
        return ReportDataSetInUse();

    IVirtualMemory& offline = m_worker.GetDevice().GetDataSet(DataSetId::Offline);
    const CPrimitiveParameter& tag = offline.GetPrimitiveParameter(ParameterIds::tag);
    const bool isTagChanged = !tag.GetValueWrapper().IsEditUnchanged();
    const bool isChanged = offline.ApplyEdit();
    if (isTagChanged) {
        m_worker.GetDevice().SetTypedTag(tag.GetEngineeringValue());
        instance.GetNotification().SignalParameterChanged();
    }
    if (isChanged) {
        instance.GetStatus().SetDataSetState(Fdt::DataSetState::ValidModified);
        persistence.SetDirty();
        persistence.Publish(CPersistenceManager::Serialise::Always);
    }
}

void CDataSetEdits::ReportDataSetInUse()
{
    CDTMBaseImpl& instance = m_worker.GetInstance();
    GetLogger().Log(LogLevel::Error, instance.GetStatus().GetTag(), SourceLocation(),
                    u"The data set is locked. Nothing was stored.");
    instance.GetNotification().SignalError(GetLanguageText(TextKey{u"CHANGES_NOT_STORED_DATASET_IN_USE"}));
}

void CDataSetEdits::ConfirmCloseOfflineEdit()
{
    IVirtualMemory& offline = m_worker.GetDevice().GetDataSet(DataSetId::Offline);
    if (!offline.HasEditChanges())
        return;
    const Fdt::PressedButton answer =
        CUserDialog(m_worker.GetInstance().GetContainerServices())
            .ShowDialog(Fdt::MessageType::Question, GetLanguageText(TextKey{u"OFFLINEUI_MSGBOX_TITLE"}),
                        GetLanguageText(TextKey{u"OFFLINEUI_ASK_USER_CLOSE_UI_V11"}), Fdt::MessageButtons::YesNo,
                        Fdt::DefaultButton::No);
    // Nobody has confirmed these changes, and the next commit would store them.
    if (answer == Fdt::PressedButton::Yes)
        CommitOfflineEdit();
    else
        offline.CancelEdit();
}

void CDataSetEdits::DiscardOnlineEntries()
{
    IVirtualMemory& online = m_worker.GetDevice().GetDataSet(DataSetId::Online);
    for (const std::int32_t id : online.GetRegisteredParameterIds()) {
        CPrimitiveParameter* const parameter = online.FindPrimitiveParameter(id);
        if (!parameter)
            continue;
        parameter->ForgetRefusedText();
        if (!parameter->GetValueWrapper().IsEditUnchanged())
            parameter->GetValueWrapper().DropEdit();
    }
    online.RunUpdaters();
}
