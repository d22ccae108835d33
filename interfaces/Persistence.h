#pragma once

#include <string>
#include <string_view>

/// A part of an instance that is stored with it. Its text is its own business.
class IPersistence
{
public:
    virtual ~IPersistence() = default;
    virtual void ReadFromXML(std::u16string_view text) = 0;
    virtual std::u16string WriteToXML() const = 0;
    /// Whether it has changed since it was last stored or loaded.
    virtual bool IsDirty() const = 0;
    virtual void ClearDirty() = 0;
};
