#pragma once

#include <string>
#include <string_view>

/// A part of an instance that is stored with it, as a text of its own format.
class IPersistence
{
public:
    virtual ~IPersistence() = default;
    /// Throws when it can't read the text.
    virtual void ReadFromXML(std::u16string_view text) = 0;
    /// Throws when it fails; the instance is then not stored.
    virtual std::u16string WriteToXML() const = 0;
    /// Whether it has changed since it was last stored or loaded.
    virtual bool IsDirty() const = 0;
    virtual void ClearDirty() = 0;
};
