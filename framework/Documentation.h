#pragma once

#include "framework/VersionInformation.h"
#include "interfaces/FdtEnumerations.h"
#include "platform/xml/Document.h"

#include <optional>
#include <string>
#include <string_view>

/// Builds the document that an instance prints: lists of variables within lists.
class CDocumentation
{
public:
    /// Starts a new document.
    void Initialize(std::u16string_view title, const VersionInformation& information, std::u16string_view rootListName);
    void SetRootListName(std::u16string_view name);

    void PushVariableList(std::u16string_view name);
    /// Does nothing at the root list.
    void PopVariableList();

    void AddDocumentVariable(std::u16string_view name, std::u16string_view display,
                             std::optional<Fdt::StatusFlag> flag);
    void AddGraphicDocumentVariable(std::u16string_view title, std::u16string_view path);

    // These belong to the variable that was added last.
    void AddUnit(std::u16string_view unit);
    void AddRange(std::u16string_view lower, std::u16string_view upper);

    std::u16string GetXML() const;

private:
    Xml::Document m_document;
    Xml::Node m_currentList;
    Xml::Node m_currentVariable;
};
