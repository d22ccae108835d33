#pragma once

#include "device_model/CommonServices.h"
#include "device_model/IDeviceModel.h"
#include "device_model/IInitializer.h"
#include "device_model/Parameters.h"
#include "device_model/VirtualMemory.h"
#include "device_model/methods/DeviceRestorer.h"
#include "device_model/methods/HARTMethodEnvironment.h"
#include "device_model/methods/MethodStore.h"
#include "device_model/methods/Operations.h"
#include "device_model/services/HARTCommunicationService.h"
#include "device_model/services/HARTDownloadService.h"
#include "device_model/services/HARTExportService.h"
#include "device_model/services/HARTIdentificationService.h"
#include "device_model/services/HARTUploadService.h"
#include "device_model/services/ObserveService.h"
#include "device_model/services/OnlineConsistencyService.h"
#include "device_model/services/PersistenceService.h"
#include "device_model/ui/LayoutBuilder.h"
#include "device_model/ui/MenuBuilder.h"
#include "device_model/ui/UIService.h"

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

/// Models the device of one instance. It knows how devices work in general, and initializers tell it what this one has:
///
///     CHARTDeviceModel model(library, offlineProgId, onlineProgId);
///     model.Initialize(CreateInitializers(model));
class CHARTDeviceModel final : public IDeviceModel
{
public:
    /// Each ProgID names the user interface that shows the data set. Its pages come from the layout file, or from the
    /// menus when there is no such file.
    CHARTDeviceModel(const CHartBaseLibraryInterfaces& library, const Text& offlineProgId, const Text& onlineProgId,
                     std::u16string_view layoutFile = {});
    ~CHARTDeviceModel() override;

    /// Runs the initializers in their order and opens an edit of both data sets. If one fails, the user is told and the
    /// error is thrown, but what was already initialized can be used.
    void Initialize(const std::vector<std::unique_ptr<IInitializer>>& initializers);

    ICommonServices& GetCommonServices() override { return m_services; }
    IParameters& GetParameters() override { return m_parameters; }
    CMethodStore& GetMethodStore() override { return m_methods; }
    IOperations& GetOperations() override { return m_operations; }
    CHARTMethodEnvironment& GetMethodEnvironment() override { return m_methodEnvironment; }

    IHARTCommunication& GetCommunicationService() override { return m_communication; }
    IIdentificationService& GetIdentificationService() override { return m_identification; }
    ITransferService& GetUploadService() override { return m_upload; }
    ITransferService& GetDownloadService() override { return m_download; }
    IOnlineConsistencyService& GetOnlineConsistencyService() override { return m_onlineConsistency; }

    IObserveService& GetObserveService() override { return m_observation; }
    IPersistenceService& GetPersistenceService() override { return m_persistence; }
    IExportService& GetExportService() override { return m_export; }
    IMenuBuilder& GetMenuBuilder() override { return m_menus; }
    IUIService& GetUIService() override { return m_userInterfaces; }

private:
    /// The constructor has already built all services that are logged here. Only an initializer can fail
    /// after that.
    void LogStart();
    void SetUpDataSet(CVirtualMemory& memory, DataSetId id, const Text& progId);
    CUpDownLoadEnvironment GetTransferEnvironment();
    ILayoutBuilder& GetLayouts();

    const CHartBaseLibraryInterfaces m_library;
    CCommonServices m_services;
    CParameters m_parameters;
    CVirtualMemory m_online{m_services, u"OnlineParameters", DataSetKind::Online};
    CVirtualMemory m_offline{m_services, u"OfflineParameters", DataSetKind::Offline};
    CMethodStore m_methods{m_services};
    COperations m_operations{m_services, m_methods};

    CHARTIdentificationService m_identification{m_library.hartAccess};
    CHARTCommunicationService m_communication{m_library, m_services, m_parameters, m_operations, m_identification};
    CHartUploadService m_upload{GetTransferEnvironment()};
    CHARTDownloadService m_download{GetTransferEnvironment()};
    COnlineConsistencyService m_onlineConsistency{m_library, m_communication, m_identification, m_online};
    CObserveService m_observation{m_parameters, m_library.controls};
    CPersistenceService m_persistence{m_services, m_parameters, m_library.notification};
    CHARTExportService m_export{m_services, m_parameters};
    CMenuBuilder m_menus{m_services, m_parameters, m_operations};
    std::optional<CLayoutBuilder> m_fileLayouts;
    CUIService m_userInterfaces{m_services, m_parameters, m_operations, GetLayouts()};
    CDeviceRestorer m_restorer{m_identification, m_communication, m_parameters, m_library.notification,
                               m_operations.GetClosingSignal()};
    CHARTMethodEnvironment m_methodEnvironment{m_library.controls,
                                               m_library.notification,
                                               m_services,
                                               m_parameters,
                                               m_communication,
                                               m_identification,
                                               m_restorer,
                                               m_methods,
                                               m_menus,
                                               m_userInterfaces,
                                               m_operations.GetClosingSignal()};
};
