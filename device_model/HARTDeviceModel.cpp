#include "device_model/HARTDeviceModel.h"

#include "interfaces/ControlNotifier.h"
#include "interfaces/DTMNotification.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"

CHARTDeviceModel::CHARTDeviceModel(const CHartBaseLibraryInterfaces& library, const Text& offlineProgId,
                                   const Text& onlineProgId, std::u16string_view layoutFile)
    : m_library(library)
    , m_fileLayouts(layoutFile.empty() ? std::optional<CLayoutBuilder>()
                                       : std::make_optional<CLayoutBuilder>(library.notification, layoutFile))
{
    SetUpDataSet(m_online, DataSetId::Online, onlineProgId);
    SetUpDataSet(m_offline, DataSetId::Offline, offlineProgId);
    m_parameters.SetActiveVirtualMemory(DataSetId::Online);
}

CHARTDeviceModel::~CHARTDeviceModel()
{
    m_services.GetDeviceModelLogger().Log(LogLevel::Info, u"Shutting down Device Model ...");
}

void CHARTDeviceModel::Initialize(const std::vector<std::unique_ptr<IInitializer>>& initializers)
try {
    LogStart();
    for (const auto& initializer : initializers)
        initializer->Initialize();
    for (CVirtualMemory* memory : {&m_offline, &m_online}) {
        memory->UpdateWithContext(m_menus);
        memory->BeginEdit();
        memory->ForgetDeviceValues(); // They are defaults.
    }
    m_services.GetDeviceModelLogger().Log(LogLevel::Info, u"Device Model is up and running!");
} catch (...) {
    const CBaseException error = CaptureCurrentException();
    m_services.GetDeviceModelLogger().Log(LogLevel::Error, u"Could not create Device Model", error.GetErrorText());
    m_library.notification.SignalError(GetLanguageText(TextKey{u"ERROR_CREATING_DEVICE_MODEL"}));
    throw error;
}

void CHARTDeviceModel::LogStart()
{
    for (const std::u16string_view message : {
             u"Initializing Device Model!",
             u"Diagnosis Parameters are up and running!",
             u"Configuration Parameters are up and running!",
             u"Communication is up and running!",
             u"Identification Service is up and running!",
             u"FDT Services are up and running!",
             u"Method Layer is up and ready!",
             u"UI Service is up and running!",
         })
        m_services.GetDeviceModelLogger().Log(LogLevel::Info, message);
}

void CHARTDeviceModel::SetUpDataSet(CVirtualMemory& memory, DataSetId id, const Text& progId)
{
    memory.SetUIManager(&m_library.controls);
    memory.AddControlKey(progId);
    m_parameters.AddVirtualMemory(memory, id);
}

ILayoutBuilder& CHARTDeviceModel::GetLayouts()
{
    if (m_fileLayouts)
        return *m_fileLayouts;
    return m_menus;
}

CUpDownLoadEnvironment CHARTDeviceModel::GetTransferEnvironment()
{
    return {m_library, m_services, m_parameters, m_communication, m_identification};
}
