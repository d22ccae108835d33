#pragma once

#include "framework/VersionInformation.h"
#include "interfaces/FdtEnumerations.h"
#include "interfaces/Persistence.h"
#include "platform/xml/Document.h"
#include "runtime/SourceLocation.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

class IDTMStatus;

/// Describes a document for the user that comes with a device type.
struct DtmDocument
{
    enum class Kind
    {
        File,
        Url,
        Executable
    };

    Kind kind = Kind::File;
    std::u16string label = {};
    std::u16string path = {};
    /// Only an executable has parameters.
    std::u16string parameters = {};
};

/// Describes a device type by one `fdt:DtmDeviceType` element. Copies share the element.
///
/// Without an element, every operation throws NotInitialized, except for loading, attaching, copying, and asking for or
/// clearing the changed mark.
class CDeviceType : public IPersistence
{
public:
    CDeviceType() = default;
    CDeviceType(std::u16string_view xml, const IDTMStatus* status);

    bool IsEmpty() const { return !m_node; }
    /// Refers to an element within its document from now on, so that changes go there.
    void Attach(Xml::Node node, const IDTMStatus* status);
    /// Returns the element itself, within its document.
    const Xml::Node& GetElement() const;
    /// Returns a copy of the element without parent.
    Xml::Node GetNode() const;
    bool IsEqual(const CDeviceType& other) const;

    void ReadFromXML(std::u16string_view xml) override;
    std::u16string WriteToXML() const override;
    bool IsDirty() const override { return m_isDirty; }
    void ClearDirty() override { m_isDirty = false; }

    // These return an empty text when the attribute is missing, unless stated otherwise.

    /// Throws InvalidXPath when the name is missing.
    std::u16string GetVerInfo_Name() const;
    std::u16string GetVerInfo_Vendor() const;
    std::u16string GetVerInfo_Version() const;
    std::u16string GetVerInfo_Date() const;
    /// Returns the date as the user writes dates. Throws a `ComError` when it is no date.
    std::u16string GetVerInfo_LocalDate() const;
    std::u16string GetDeviceTypeInformation() const;
    std::u16string GetDeviceTypeInformationPath() const;
    std::u16string GetSubDeviceType() const;
    std::u16string GetDtmDevTypeID() const;
    // These throw a standard exception when the number is missing or malformed.
    std::uint32_t GetDtmDevTypeIDVersion() const;
    std::uint32_t GetManufacturerId() const;
    std::uint32_t GetDeviceTypeId() const;

    std::u16string GetDeviceIcon(Fdt::DeviceGraphicState state) const;
    std::u16string GetDeviceBitmap(Fdt::DeviceGraphicState state) const;
    /// Returns a document of any language when the language is 0.
    std::optional<DtmDocument> GetDtmDocument(Fdt::DocumentClassification classification, std::uint32_t language) const;
    std::u16string GetCurrentDataSetFormat() const;

    /// The letter case doesn't matter.
    bool HasProtocol(std::u16string_view protocolId) const;
    // These return a protocols document. They throw NoProtocols when there is no such protocol.
    std::u16string ExtractSupportedProtocols() const;
    std::u16string ExtractRequiredProtocols();

    void SetSubDeviceType(std::u16string_view subDeviceType);
    void SetDeviceTypeId(std::uint32_t id);
    void SetVersionInfo(const VersionInformation& information);
    /// Only logs it when the file can't be read.
    void SetDeviceTypeInformationFromFile(std::u16string_view path);
    void SetDeviceTypeInformationFromString(std::u16string_view information);
    void SetDtmDevTypeID(std::u16string_view id);
    void SetDtmDevTypeIDVersion(std::int32_t version);

    /// An icon without a state serves for all states. Adding another one replaces it.
    void AddDeviceIcon(std::optional<Fdt::DeviceGraphicState> state, std::u16string_view path);
    void AddDeviceBitmap(std::optional<Fdt::DeviceGraphicState> state, std::u16string_view path);
    void AddDtmDocument(Fdt::DocumentClassification classification, std::uint32_t language,
                        const DtmDocument& document);
    enum class Communication
    {
        Supported,
        Required,
        Both
    };
    void AddBusCategory(std::u16string_view protocolId, std::u16string_view name, Communication communication);
    void AddCurrentDataSetFormat(std::u16string_view dataSetId, std::u16string_view description);
    /// Does nothing unless the current format was added before.
    void AddSupportedDataSetFormat(std::u16string_view dataSetId, Fdt::LevelOfSupport level,
                                   std::u16string_view description);

private:
    const Xml::Node& Element(const SourceLocation& location = SourceLocation()) const;
    std::u16string GetValue(std::u16string_view query, const SourceLocation& location = SourceLocation()) const;
    void SetAttribute(std::u16string_view name, std::u16string_view value,
                      const SourceLocation& location = SourceLocation());
    Xml::Node Create(std::u16string_view name) const;
    void Insert(const Xml::Node& child);
    Xml::Node FindOrInsert(std::u16string_view name);

    Xml::Node m_node;
    const IDTMStatus* m_status = nullptr;
    bool m_isDirty = true;
};
