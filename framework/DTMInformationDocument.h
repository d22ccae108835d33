#pragma once

#include "framework/VersionInformation.h"
#include "platform/xml/Document.h"

#include <cstdint>
#include <string>
#include <string_view>

class CDeviceType;
class IDTMStatus;

struct FdtVersionNumber
{
    std::uint32_t major = 0;
    std::uint32_t minor = 0;
    std::uint32_t release = 0;
    std::uint32_t build = 0;
};

/// Builds the document in which a DTM describes itself: its version, its version of FDT, and the device types that it
/// knows.
class CDTMInformationDocument
{
public:
    explicit CDTMInformationDocument(const IDTMStatus& status);

    // These replace keys in braces by texts of the current language.
    void LoadTemplate(std::u16string_view xml);
    void LoadTemplateFromFile(std::u16string_view path);
    std::u16string GetXML() const;
    Xml::Document GetDocument() const { return m_document; }

    void SetVersionInformation(const VersionInformation& information);
    // A frame of version 1.2 knows neither release nor build.
    void SetFdtVersion(const FdtVersionNumber& version);
    FdtVersionNumber GetFdtVersion() const;
    void AddSchemaPath(std::u16string_view busCategory, std::u16string_view path);

    /// Moves the device type's own element into the document.
    void AddDeviceType(CDeviceType& deviceType);
    std::size_t GetDeviceTypeCount() const;
    /// Changes of the returned device type change the document. It is empty when there is none at the index.
    CDeviceType GetDeviceType(std::size_t index) const;
    /// Compares the id and the name.
    bool HasDeviceType(const CDeviceType& deviceType) const;

private:
    const IDTMStatus& m_status;
    Xml::Document m_document;
};
