#pragma once

#include "interfaces/Persistence.h"
#include "platform/xml/Node.h"

#include <atomic>
#include <string_view>

/// Where a device sits on its bus: the bus information of a parameter document.
class CBusInformation : public IPersistence
{
public:
    /// Takes the values from a parameter document, or from what `WriteToXML` answers. A document without bus
    /// information empties them.
    virtual void Parse(std::u16string_view xml) = 0;

    /// The element for a parameter document, without parent.
    Xml::Node GetClonedNode() const;

    void ReadFromXML(std::u16string_view xml) override;
    bool IsDirty() const override { return m_isDirty; }
    void ClearDirty() override { m_isDirty = false; }

protected:
    void SetDirty() { m_isDirty = true; }

private:
    std::atomic<bool> m_isDirty = true;
};
