#pragma once

#include "device_model/methods/IMethod.h"

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

class ICommonServices;

/// Finds the methods of the device by their ids. It is filled at the start and only read afterwards.
class CMethodStore
{
public:
    explicit CMethodStore(ICommonServices& services) : m_services(services) {}

    /// Adds a method. If the id is taken, this is logged, and the new method replaces the old one, which stays alive.
    void AddMethod(std::unique_ptr<IMethod> method);
    /// Returns null and writes to the log when there is no such method.
    IMethod* GetMethod(std::int32_t id) const;

private:
    ICommonServices& m_services;
    std::vector<std::unique_ptr<IMethod>> m_registered;
    std::map<std::int32_t, IMethod*> m_methods;
};
