#pragma once

#include "interfaces/FdtEnumerations.h"
#include "platform/xml/Document.h"

#include <string>
#include <string_view>

class CBusInformation;
class CChannelDictionary;
class CDeviceType;
class CPersistenceManager;
class IDTMBaseCallback;
class IDTMStatus;

/// Holds the parameters of an instance as the frame reads and writes them.
class CDTMParameterDocument
{
public:
    /// Refers to everything that an instance writes into its document.
    struct Source
    {
        const IDTMStatus& status;
        const CPersistenceManager& persistence;
        const CDeviceType& deviceType;
        CChannelDictionary& channels;
        IDTMBaseCallback& callback;
    };

    /// Creates a document without values.
    CDTMParameterDocument();

    /// Loads a document from elsewhere without changing it.
    void LoadXML(std::u16string_view xml);
    // These replace keys in braces by texts of the current language.
    void LoadTemplate(std::u16string_view xml);
    void LoadTemplateFromFile(std::u16string_view path);
    /// Writes the current values of the instance into the document.
    void FillTemplate(const Source& source);
    std::u16string GetXML() const;
    Xml::Document GetDocument() const { return m_document; }

    std::u16string GetTag() const;
    void SetTag(std::u16string_view tag);
    Fdt::DataSetState GetDataSetState() const;
    void SetDataSetState(Fdt::DataSetState state);
    bool IsModifiedInDevice() const;
    void SetModifiedInDevice(bool modified);
    void GetBusInformation(CBusInformation& busInformation) const;
    void SetBusInformation(const CBusInformation& busInformation);
    bool HasExportedVariables() const;

private:
    Xml::Document m_document;
};
