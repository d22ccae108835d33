#pragma once

#include <string_view>

class IPersistence;

/// Saves and loads the values of both data sets, and additional data.
class IPersistenceService
{
public:
    virtual ~IPersistenceService() = default;

    virtual IPersistence& GetPersistence() = 0;
    /// The name must be valid for an XML element. If it is taken, the first object stays. The object must outlive the
    /// service.
    virtual void RegisterAdditionalData(IPersistence& data, std::u16string_view name) = 0;
    /// Returns null when the name is unknown.
    virtual IPersistence* GetAdditionalData(std::u16string_view name) const = 0;
};
