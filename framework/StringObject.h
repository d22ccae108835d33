#pragma once

#include "interfaces/Persistence.h"
#include "platform/text/Text.h"

#include <mutex>

/// Holds a name that is stored with the instance. Any thread may use it.
class CStringObject : public IPersistence
{
public:
    Text GetValue() const;
    /// Marks the name as changed only when it differs.
    void SetValue(const Text& value);

    /// Throws when the text has control characters, which no document could hold.
    void ReadFromXML(std::u16string_view text) override;
    std::u16string WriteToXML() const override;
    bool IsDirty() const override;
    void ClearDirty() override;

private:
    mutable std::mutex m_lock;
    Text m_value = u"";
    bool m_isDirty = true;
};
