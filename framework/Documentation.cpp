/*
 * Builds an XML document of nested variable lists with the help of two positions: the current list
 * and the variable added last. Initialize must come first, since it loads the skeleton and makes
 * the root list the current one. Pushing or popping a list also forgets the last variable, so a
 * unit or range can't land in a list that was left. GetXML may be called at any point and returns
 * what has been built so far.
 */
#include "framework/Documentation.h"

#include "runtime/BaseException.h"
#include "runtime/FdtEnumerationTexts.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"

#include <initializer_list>

namespace {

constexpr std::u16string_view documentTemplate =
    u"<?xml version='1.0'?>\t\t<FDT xmlns='x-schema:DTMDocumentationSchema.xml' "
    u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml' xmlns:dtmInfo='x-schema:DTMInformationSchema.xml' title=''>"
    u"\t\t<fdt:VersionInformation name='' vendor='' version='' date=''/>"
    u"\t\t<DocumentVariables fdt:name=''>\t\t</DocumentVariables>\t\t</FDT>";

Xml::Node CreateElement(const Xml::Document& document, std::u16string_view name)
{
    return document.CreateElement(name, u"x-schema:DTMDocumentationSchema.xml");
}

// An empty node means that Initialize wasn't called or, for the variable, that none was added
// since the current list last changed.
void Require(const Xml::Node& node, const SourceLocation& location = SourceLocation())
{
    if (!node)
        throw CBaseException(location, ErrorCode::NotInitialized);
}

/// Appends elements, each inside the one before it, and returns the innermost.
Xml::Node AppendNested(Xml::Node parent, std::initializer_list<std::u16string_view> names)
{
    for (const std::u16string_view name : names)
        parent = CXMLUtilities::AddElement(parent, name);
    return parent;
}

} // namespace

void CDocumentation::Initialize(std::u16string_view title, const VersionInformation& information,
                                std::u16string_view rootListName)
{
    m_document = GetXMLLoader().LoadFromString(documentTemplate, Validation::On);
    // Both positions still point into the previous document, so they have to be reset together
    // with it.
    m_currentVariable = {};
    m_currentList = m_document.SelectSingleNode(u"//DocumentVariables");
    SetRootListName(rootListName);

    m_document.DocumentElement().SetAttribute(u"title", title);
    information.WriteTo(m_document.SelectSingleNode(u"/FDT/fdt:VersionInformation"));
}

void CDocumentation::SetRootListName(std::u16string_view name)
{
    m_document.SelectSingleNode(u"/FDT/DocumentVariables").SetAttribute(u"fdt:name", name);
}

void CDocumentation::PushVariableList(std::u16string_view name)
{
    Require(m_currentList);
    Xml::Node list = CreateElement(m_document, u"DocumentVariables");
    list.SetAttribute(u"fdt:name", name);
    CXMLUtilities::InsertChildInOrder(m_currentList, list, {u"DocumentVariables"});
    // What follows goes into the new list until it is popped. AddUnit and AddRange throw until a
    // variable has been added here.
    m_currentList = list;
    m_currentVariable = {};
}

void CDocumentation::PopVariableList()
{
    m_currentVariable = {};
    // The root list's parent is the FDT element, so the name test stops there. From two levels
    // below the root, two calls lead back to it and a third one changes nothing.
    if (m_currentList && m_currentList.Parent().Name() == u"DocumentVariables")
        m_currentList = m_currentList.Parent();
}

void CDocumentation::AddDocumentVariable(std::u16string_view name, std::u16string_view display,
                                         std::optional<Fdt::StatusFlag> flag)
{
    Require(m_currentList);
    Xml::Node variable = CreateElement(m_document, u"DocumentVariable");
    variable.SetAttribute(u"fdt:name", name);
    variable.SetAttribute(u"fdt:display", display);
    if (flag)
        variable.SetAttribute(u"fdt:statusFlag", StatusFlagToString(*flag));
    m_currentVariable = m_currentList.AppendChild(variable);
}

void CDocumentation::AddGraphicDocumentVariable(std::u16string_view title, std::u16string_view path)
{
    Require(m_currentList);
    Xml::Node graphic = CreateElement(m_document, u"GraphicReference");
    graphic.SetAttribute(u"title", title);
    graphic.SetAttribute(u"path", path);
    m_currentVariable = m_currentList.AppendChild(graphic);
}

void CDocumentation::AddUnit(std::u16string_view unit)
{
    Require(m_currentVariable);
    if (unit.empty())
        return;
    const Xml::Node element = m_document.CreateElement(u"fdt:Unit");
    CXMLUtilities::InsertChildInOrder(m_currentVariable, element, {});
    Xml::Node entry = AppendNested(element, {u"fdt:EnumeratorVariable", u"fdt:Variable", u"fdt:EnumeratorEntry"});
    // A unit is written as an enumeration with this one entry, so the index is fixed.
    entry.SetAttribute(u"index", 1);
    entry.SetAttribute(u"name", unit);
}

void CDocumentation::AddRange(std::u16string_view lower, std::u16string_view upper)
{
    Require(m_currentVariable);
    if (lower.empty() && upper.empty())
        return;
    Xml::Node ranges = m_currentVariable.SelectSingleNode(u"fdt:Ranges");
    // Ranges of the same variable share one fdt:Ranges element: calls for 0 to 10 and 20 to 30
    // give two fdt:Range children in it.
    if (!ranges) {
        ranges = m_document.CreateElement(u"fdt:Ranges");
        CXMLUtilities::InsertChildInOrder(m_currentVariable, ranges, {u"Unit"});
    }
    const Xml::Node range = AppendNested(ranges, {u"fdt:Range"});
    // When just one limit is given, the other is still written, with an empty number.
    AppendNested(range, {u"fdt:LowerRange", u"fdt:NumberData"}).SetAttribute(u"number", lower);
    AppendNested(range, {u"fdt:UpperRange", u"fdt:NumberData"}).SetAttribute(u"number", upper);
}

std::u16string CDocumentation::GetXML() const
{
    return m_document ? m_document.ToXml() : std::u16string();
}
