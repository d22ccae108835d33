#pragma once

#include <string>
#include <string_view>

/// Stores a part of an instance as a text. Each part has its own format.
class IPersistence
{
public:
    virtual ~IPersistence() = default;
    /// Throws when the text can't be read.
    virtual void ReadFromXML(std::u16string_view text) = 0;
    /// Throws when it fails. The instance is then not stored.
    virtual std::u16string WriteToXML() const = 0;
    /// Returns whether the part has changed since it was last stored or loaded.
    virtual bool IsDirty() const = 0;
    virtual void ClearDirty() = 0;
};
