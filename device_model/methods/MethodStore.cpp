#include "device_model/methods/MethodStore.h"

#include "device_model/ICommonServices.h"
#include "device_model/IDeviceModelLogger.h"
#include "device_model/INameLookup.h"
#include "platform/text/Format.h"

void CMethodStore::AddMethod(std::unique_ptr<IMethod> method)
{
    const std::int32_t id = method->GetId();
    if (m_methods.contains(id))
        m_services.GetDeviceModelLogger().Log(
            LogLevel::Error, u"Access violation!",
            Format(u"There is already a method with id %d ! The old one was overwritten.", id));

    m_methods[id] = method.get();
    m_services.GetNameLookup().AddName(id, method->GetName());
    m_registered.push_back(std::move(method));
}

IMethod* CMethodStore::GetMethod(std::int32_t id) const
{
    const auto found = m_methods.find(id);
    if (found != m_methods.end())
        return found->second;
    m_services.GetDeviceModelLogger().Log(LogLevel::Error, u"Access violation!",
                                          Format(u"Method with id %d does not exist", id));
    return nullptr;
}
