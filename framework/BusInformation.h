#pragma once

#include "interfaces/Persistence.h"
#include "platform/xml/Node.h"

#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

/// Where a device sits on its bus: the bus information of a parameter document. Any thread may use it.
class CBusInformation : public IPersistence
{
public:
    /// How a protocol writes it.
    struct Form
    {
        std::u16string_view protocolId;
        std::u16string_view element;
        std::u16string_view address;
        /// What the master of the bus needs for the device; empty when the protocol has none.
        std::u16string_view masterConfiguration;
    };

    explicit CBusInformation(const Form& form) : m_form(form) {}

    /// Takes the values from a parameter document, or from the result of `WriteToXML`. A document without bus
    /// information clears them. They are unchanged when it throws.
    void Parse(std::u16string_view xml);

    /// The element for a parameter document, without parent.
    Xml::Node GetClonedNode() const;

    std::unique_ptr<CBusInformation> Clone() const;
    /// Whether both mean the same place. Who may read or write it doesn't count.
    bool IsEqual(const CBusInformation& other) const;

    void ReadFromXML(std::u16string_view xml) override;
    std::u16string WriteToXML() const override;
    bool IsDirty() const override { return m_isDirty; }
    void ClearDirty() override { m_isDirty = false; }

protected:
    std::u16string GetAddress() const { return GetValues().address; }
    /// Marks it as changed only when it differs.
    void SetAddress(std::u16string_view address);

private:
    /// As the frame has written them.
    struct Values
    {
        std::u16string address;
        std::u16string masterConfiguration;
        std::u16string readAccess;
        std::u16string writeAccess;
    };

    Values GetValues() const;

    const Form& m_form;
    std::atomic<bool> m_isDirty = true;
    mutable std::mutex m_lock;
    Values m_values;
};

/// Further kinds of bus information, by protocol id. Letter case counts. Register them before any is used.
class CUserDefinedBusInfos
{
public:
    void Register(std::u16string_view protocolId, std::unique_ptr<CBusInformation> prototype);
    /// Null for an id that nobody has registered.
    const CBusInformation* Find(std::u16string_view protocolId) const;

private:
    std::map<std::u16string, std::unique_ptr<CBusInformation>, std::less<>> m_prototypes;
};

CUserDefinedBusInfos& GetUserDefinedBusInfos();

/// Empty for a protocol whose bus information has no known form. Letter case doesn't count for the protocols of this
/// system.
std::unique_ptr<CBusInformation> CreateBusInformation(std::u16string_view protocolId);

const CBusInformation::Form& GetHartBusForm();
