#pragma once

#include "device_model/services/IPersistenceService.h"
#include "interfaces/Persistence.h"

#include <map>
#include <string>

class ICommonServices;
class IDTMNotification;
class IParameters;

class CPersistenceService final : public IPersistenceService, public IPersistence
{
public:
    CPersistenceService(ICommonServices& services, IParameters& parameters, IDTMNotification& notification)
        : m_services(services), m_parameters(parameters), m_notification(notification)
    {
    }

    IPersistence& GetPersistence() override { return *this; }
    void RegisterAdditionalData(IPersistence& data, std::u16string_view name) override;
    IPersistence* GetAdditionalData(std::u16string_view name) const override;

    // When these fail, the user is told, too.

    /// Replaces both data sets. If either can't be read, none is replaced.
    void ReadFromXML(std::u16string_view text) override;
    std::u16string WriteToXML() const override;
    bool IsDirty() const override;
    void ClearDirty() override;

private:
    [[noreturn]] void ReportCurrentException(std::u16string_view message, std::u16string_view textKey) const;

    ICommonServices& m_services;
    IParameters& m_parameters;
    IDTMNotification& m_notification;
    std::map<std::u16string, IPersistence*, std::less<>> m_additionalData;
};
