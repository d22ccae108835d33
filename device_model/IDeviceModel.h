#pragma once

class CMethodStore;
class ICommonServices;
class IExportService;
class IHARTCommunication;
class IIdentificationService;
class IMenuBuilder;
class IObserveService;
class IOnlineConsistencyService;
class IOperations;
class IParameters;
class IPersistenceService;
class ITransferService;
class IUIService;
struct CHARTMethodEnvironment;

/// Shows the positioner as the rest of the core sees it: its data, and what can be done with them.
class IDeviceModel
{
public:
    virtual ~IDeviceModel() = default;

    virtual ICommonServices& GetCommonServices() = 0;
    virtual IParameters& GetParameters() = 0;
    virtual CMethodStore& GetMethodStore() = 0;
    virtual IOperations& GetOperations() = 0;
    virtual CHARTMethodEnvironment& GetMethodEnvironment() = 0;

    virtual IHARTCommunication& GetCommunicationService() = 0;
    virtual IIdentificationService& GetIdentificationService() = 0;
    virtual ITransferService& GetUploadService() = 0;
    virtual ITransferService& GetDownloadService() = 0;
    virtual IOnlineConsistencyService& GetOnlineConsistencyService() = 0;

    virtual IObserveService& GetObserveService() = 0;
    virtual IPersistenceService& GetPersistenceService() = 0;
    virtual IExportService& GetExportService() = 0;
    virtual IMenuBuilder& GetMenuBuilder() = 0;
    virtual IUIService& GetUIService() = 0;
};
