#pragma once

#include "interfaces/Persistence.h"
#include "platform/xml/Node.h"

#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

/// Holds the bus information of a parameter document, which tells where a device sits on its bus. Any thread may use
/// it.
class CBusInformation : public IPersistence
{
public:
    /// Describes how a protocol writes its bus information.
    struct Form
    {
        std::u16string_view protocolId;
        std::u16string_view element;
        std::u16string_view address;
        /// This attribute holds what the master of the bus needs for the device. It is empty when the protocol has
        /// none.
        std::u16string_view masterConfiguration;
        /// Tells whether the address is kept as a plain number, so that "007" becomes "7".
        bool isAddressPlain = false;
    };

    explicit CBusInformation(const Form& form) : m_form(form) {}

    /// Takes the values from a parameter document, or from the result of `WriteToXML`. A document without bus
    /// information clears them. They are unchanged when it throws.
    void Parse(std::u16string_view xml);

    /// Throws a `CBaseException` when there is no address, or none that a device could have.
    std::uint8_t GetBusAddress() const;

    /// Returns a new element for a parameter document.
    Xml::Node GetClonedNode() const;

    std::unique_ptr<CBusInformation> Clone() const;
    /// Returns whether both mean the same place. It doesn't matter who may read or write them.
    bool IsEqual(const CBusInformation& other) const;

    void ReadFromXML(std::u16string_view xml) override;
    std::u16string WriteToXML() const override;
    bool IsDirty() const override { return m_isDirty; }
    void ClearDirty() override { m_isDirty = false; }

protected:
    /// Marks the bus information as changed only when the address differs.
    void SetAddress(std::u16string_view address);

private:
    /// Keeps the values as the frame has written them.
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

/// Holds further kinds of bus information by their protocol ids, whose letter case matters. Register them before any is
/// used.
class CUserDefinedBusInfos
{
public:
    void Register(std::u16string_view protocolId, std::unique_ptr<CBusInformation> prototype);
    /// Returns null for an id that nobody has registered.
    const CBusInformation* Find(std::u16string_view protocolId) const;

private:
    std::map<std::u16string, std::unique_ptr<CBusInformation>, std::less<>> m_prototypes;
};

CUserDefinedBusInfos& GetUserDefinedBusInfos();

/// Returns null for a protocol whose bus information has no known form. The letter case of the id matters only for
/// user-defined kinds.
std::unique_ptr<CBusInformation> CreateBusInformation(std::u16string_view protocolId);

const CBusInformation::Form& GetHartBusForm();
