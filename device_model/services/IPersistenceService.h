#pragma once

#include <string_view>

class IPersistence;

/// Stores and loads the values of both data sets, and additional data.
class IPersistenceService
{
public:
    virtual ~IPersistenceService() = default;

    virtual IPersistence& GetPersistence() = 0;
    /// The name is that of an XML element. A name keeps its first object, which must outlive the service.
    virtual void RegisterAdditionalData(IPersistence& data, std::u16string_view name) = 0;
    /// Null when there is none.
    virtual IPersistence* GetAdditionalData(std::u16string_view name) const = 0;
};
