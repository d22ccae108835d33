/*
 * Rewrites documents for a frame of version 1.2 by deleting, renaming or replacing what that
 * version lacks. Each public method hands its edits to Filter, which parses the text, runs them
 * and turns the document back into text. The edits go through an Editor, which catches a failure
 * at the single change, so the following edits still run. A failure outside such a change, such as
 * XML that can't be parsed, makes Filter return its input. Where functions are replaced, the order
 * of the steps matters, because later queries must find the new elements.
 */
#include "framework/XMLTagFilter.h"

#include "platform/text/Format.h"
#include "runtime/BaseException.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"

#include <algorithm>

namespace {

using namespace std::literals;

/// Version 1.2.1 has added these classifications of devices.
constexpr std::u16string_view newClassifications[] = {
    u"universal",
    u"analyser",
    u"remoteIO",
    u"analogCombinedIO",
    u"digitalCombinedIO",
    u"recorder",
    u"controller",
    u"angle",
    u"limitSwitch",
    u"converter",
    u"motor",
    u"switchboard",
    u"circuitBreaker",
    u"powerMonitoring",
    u"distributionPanel",
    u"contactor",
    u"protectionStarter",
    u"softStarter",
    u"drive",
    u"axisControl",
    u"motorControlCenter",
    u"controlValve",
    u"electrical",
    u"density",
    u"quality",
    u"speedOrRotaryFrequency",
    u"radiation",
    u"weightMass",
    u"distanceOrPositionPresence",
    u"pushButton",
    u"joystick",
    u"keypad",
    u"pilotLight",
    u"stackLight",
    u"display",
    u"combinedButtonsAndLights",
    u"operatorStation",
    u"generalInput",
    u"generalOutput",
    u"combinedInputOutput",
    u"relay",
    u"timer",
    u"scanner",
    u"programmableController",
};

// An id from this list turns a standard function into an ordinary one, but is merely dropped from
// the id list of an ordinary function.
constexpr std::u16string_view newApplicationIds[] = {
    u"fdtIdentify",
    u"fdtCalibration",
    u"fdtMainOperation",
    u"fdtNetworkManagement",
};

bool IsNewApplicationId(std::u16string_view id)
{
    return std::ranges::find(newApplicationIds, id) != std::end(newApplicationIds);
}

/// Changes one document, and logs every change. A change that fails is logged and skipped.
class Editor
{
public:
    // Both members are views, so the texts behind them must outlive the editor.
    Editor(std::u16string_view tag, std::u16string_view documentName) : m_tag(tag), m_documentName(documentName) {}

    void RemoveAttribute(const Xml::Node& node, std::u16string_view name, LogLevel level = LogLevel::Info) const
    {
        Change(SourceLocation(u"CXMLTagFilterBase::RemoveXMLAttribute"), level, [&] {
            CXMLUtilities::RemoveXMLAttribute(node, name);
            return Format(u"Removed attribute \"%s\" from node \"%s\" in %s", name, node.Name(), m_documentName);
        });
    }

    void RemoveElement(const Xml::Node& node, LogLevel level = LogLevel::Info) const
    {
        Change(SourceLocation(u"CXMLTagFilterBase::RemoveXMLElement"), level, [&] {
            CXMLUtilities::RemoveXMLElement(node);
            // The node is still held after its removal, so its name can be read for the log.
            return Format(u"Removed element \"%s\" from %s", node.Name(), m_documentName);
        });
    }

    void ReplaceElement(const Xml::Node& node, const Xml::Node& replacement) const
    {
        Change(SourceLocation(u"CXMLTagFilterBase::ReplaceXMLElement"), LogLevel::Warning, [&] {
            CXMLUtilities::ReplaceXMLElement(node, replacement);
            return Format(u"Replaced element \"%s\" with \"%s\" from %s", node.Name(), replacement.Name(),
                          m_documentName);
        });
    }

    void RemoveAll(const Xml::Node& root, std::u16string_view query) const
    {
        for (const Xml::Node& node : root.SelectNodes(query))
            RemoveElement(node);
    }

    void RemoveFirst(const Xml::Node& root, std::u16string_view query) const
    {
        // A missing element is normal: nothing is changed or logged.
        if (const Xml::Node node = root.SelectSingleNode(query))
            RemoveElement(node);
    }

    void RemoveAllButFirst(const Xml::Node& root, std::u16string_view query) const
    {
        const auto nodes = root.SelectNodes(query);
        // Starts at 1 to spare the first match. Of three matches, those at 1 and 2 go; with one or
        // none, the loop doesn't run.
        for (std::size_t i = 1; i < nodes.size(); ++i)
            RemoveElement(nodes[i], LogLevel::Warning);
    }

private:
    template <typename Work>
    void Change(const SourceLocation& location, LogLevel level, const Work& work) const
    {
        try {
            // The work makes the change and returns the message for it, so a change that throws is
            // never logged as done.
            GetLogger().Log(level, m_tag, location, work());
        } catch (...) {
            LogCurrentException(m_tag, location);
        }
    }

    std::u16string_view m_tag;
    std::u16string_view m_documentName;
};

/// Version 1.2 knows only one icon, which has no state.
void FilterDeviceIcons(const Editor& editor, const Xml::Node& deviceType)
{
    const auto icons = deviceType.SelectNodes(u".//fdt:DeviceIcon");
    if (icons.empty())
        return;

    // An icon without a state can stay as it is and is preferred. Otherwise the first icon stays
    // and loses its state: of two icons with states, the first is kept without the attribute and
    // the second is removed.
    const Xml::Node iconWithoutState = deviceType.SelectSingleNode(u".//fdt:DeviceIcon[not(@deviceGraphicState)]");
    const Xml::Node& kept = iconWithoutState ? iconWithoutState : icons.front();
    if (!iconWithoutState)
        editor.RemoveAttribute(kept, u"deviceGraphicState");
    for (const Xml::Node& icon : icons) {
        // The kept icon may come from another query than the list, so this relies on two nodes for
        // the same element being equal.
        if (icon != kept)
            editor.RemoveElement(icon);
    }
}

void FilterDeviceType(std::u16string_view tag, const Xml::Node& deviceType)
{
    // The document may have no device type, which leaves nothing to filter.
    if (!deviceType)
        return;

    const Editor editor(tag, u"fdt:DtmDeviceType");
    editor.RemoveAttribute(deviceType, u"deviceTypeInformationPath");
    const auto classification = deviceType.GetAttribute(u"classificationId");
    // A classification outside the list stays, since version 1.2 knows it.
    if (std::ranges::find(newClassifications, classification) != std::end(newClassifications))
        editor.RemoveAttribute(deviceType, u"classificationId");
    editor.RemoveAttribute(deviceType, u"dtmDevTypeID");
    editor.RemoveAttribute(deviceType, u"dtmDevTypeIDVersion");

    editor.RemoveAll(deviceType, u".//fdt:BusCategories/fdt:BusCategory/fdt:PhysicalLayer");
    FilterDeviceIcons(editor, deviceType);
    editor.RemoveFirst(deviceType, u".//fdt:DtmDocuments");
    editor.RemoveAll(deviceType, u".//fdt:DeviceBitmap");
    editor.RemoveFirst(deviceType, u".//fdt:ClassificationIds");
    editor.RemoveFirst(deviceType, u".//fdt:DataSetFormats");
    // A DeviceTypeVariants element precedes the variants inside it in document order, so removing
    // the first match takes them along.
    editor.RemoveFirst(deviceType, u"(.//fdt:DeviceTypeVariants|.//fdt:DeviceTypeVariant)");
}

/// Turns standard functions into ordinary ones when version 1.2 doesn't know their application. They are named after
/// the application.
void ReplaceNewStandardFunctions(const Editor& editor, const Xml::Document& document, std::u16string_view query,
                                 std::u16string_view newName)
{
    for (const Xml::Node& element : document.SelectNodes(query)) {
        const auto application = CXMLUtilities::GetAttributeValue(element, u"./appId:ApplicationId", u"applicationId");
        // An element without an application id, or with one that version 1.2 knows, stays a
        // standard function.
        if (!IsNewApplicationId(application))
            continue;

        // The copy is finished before it enters the document. A StandardFunction for
        // "fdtCalibration" with printableStandardFunction="1" becomes a Function with
        // label="fdtCalibration" and printable="1".
        const Xml::Node function = CXMLUtilities::CloneNodeAs(element, newName);
        CXMLUtilities::SetAttributeValue(function, {}, u"label", application);
        editor.RemoveElement(function.SelectSingleNode(u"./appId:ApplicationId"), LogLevel::Warning);
        for (const auto& [standardName, name] : {std::pair(u"printableStandardFunction"sv, u"printable"sv),
                                                 std::pair(u"resizableStandardFunction"sv, u"resizable"sv)}) {
            // An attribute that is absent stays absent under its new name too. The value is copied
            // before the old attribute goes.
            if (const Xml::Node attribute = function.FindAttribute(standardName)) {
                CXMLUtilities::SetAttributeValue(function, {}, name, attribute.Value());
                editor.RemoveAttribute(function, standardName, LogLevel::Warning);
            }
        }
        // The original stays in the document until here, so it remains in place when the
        // replacement fails.
        editor.ReplaceElement(element, function);
    }
}

template <typename Work>
std::u16string Filter(std::u16string_view tag, const SourceLocation& location, std::u16string_view xml,
                      const Work& work)
{
    // The text is made only after all the work, so a failure returns the untouched input and never
    // a half-edited document.
    try {
        const Xml::Document document = GetXMLLoader().LoadFromString(xml);
        work(document);
        return document.ToXml();
    } catch (...) {
        LogCurrentException(tag, location);
        return std::u16string(xml);
    }
}

} // namespace

CXMLTagFilter::CXMLTagFilter(Text tag) : m_tag(std::move(tag)) {}

std::u16string CXMLTagFilter::FilterParameterDocument(std::u16string_view xml) const
{
    const SourceLocation location(u"CXMLTagFilter::FilterParameterDocument");
    return Filter(m_tag, location, xml, [&](const Xml::Document& document) {
        const Editor editor(m_tag, u"ParameterDocument");
        editor.RemoveAttribute(document.SelectSingleNode(u"//FDT"), u"fdt:modifiedInDevice");
        FilterDeviceType(m_tag, document.SelectSingleNode(u"//FDT/fdt:DtmDeviceType"));
        editor.RemoveAll(document, u"//fdt:ChannelInformation");

        // Surplus elements go first, so the loop below queries and edits only those that remain.
        editor.RemoveAllButFirst(document, u"//DtmDevice/BusInformation");
        for (const Xml::Node& busInformation : document.SelectNodes(u"//BusInformation")) {
            editor.RemoveAttribute(busInformation, u"fdt:busCategory");
            editor.RemoveFirst(busInformation, u"fdt:BusRedundancy");
            // The three kinds are counted together. When a SlaveAddress is followed by a
            // MasterSlaveBus, only the SlaveAddress stays.
            editor.RemoveAllButFirst(busInformation, u"(SlaveAddress|MasterSlaveBus|UserDefinedBus)");
        }

        editor.RemoveAll(document, u"//fdt:SemanticInformation");
        editor.RemoveAll(document, u"(//fdt:LowerRawValue|//fdt:UpperRawValue)");
        // Only limits given as text or time are removed; LowerRange and UpperRange themselves
        // stay.
        editor.RemoveAll(document, u"(//fdt:LowerRange/fdt:StringData|//fdt:LowerRange/fdt:TimeData|"
                                   u"//fdt:UpperRange/fdt:StringData|//fdt:UpperRange/fdt:TimeData)");
    });
}

std::u16string CXMLTagFilter::FilterInformationDocument(std::u16string_view xml) const
{
    const SourceLocation location(u"CXMLTagFilter::FilterInformationDocument");
    return Filter(m_tag, location, xml, [&](const Xml::Document& document) {
        const Editor editor(m_tag, u"InformationDocument");
        editor.RemoveFirst(document, u"//DtmSchemaPaths");
        const Xml::Node version = document.SelectSingleNode(u"//FDTVersion");
        editor.RemoveAttribute(version, u"release");
        editor.RemoveAttribute(version, u"build");
        // This document can list several device types, and each is filtered by itself.
        for (const Xml::Node& deviceType : document.SelectNodes(u"//DtmDeviceTypes/fdt:DtmDeviceType"))
            FilterDeviceType(m_tag, deviceType);
    });
}

std::u16string CXMLTagFilter::FilterFunctionsDocument(std::u16string_view xml) const
{
    const SourceLocation location(u"CXMLTagFilter::FilterFunctionsDocument");
    return Filter(m_tag, location, xml, [&](const Xml::Document& document) {
        const Editor editor(m_tag, u"FunctionsDocument");
        editor.RemoveAttribute(document.SelectSingleNode(u"//FDT"), u"defaultFunctionId");
        for (const Xml::Node& functions : document.SelectNodes(u"(//Functions|//StandardFunctions)"))
            editor.RemoveAttribute(functions, u"moduleId");

        ReplaceNewStandardFunctions(editor, document, u"//StandardFunctions", u"Functions");
        // This also covers functions inside the elements that have just been replaced.
        ReplaceNewStandardFunctions(editor, document, u"//StandardFunction", u"Function");

        // Runs last, so that it also sees the functions that were made from standard ones. Other
        // ids in the same list stay.
        for (const Xml::Node& id : document.SelectNodes(u"//Function/appId:FDTApplicationIds/appId:ApplicationId")) {
            if (IsNewApplicationId(id.GetAttribute(u"applicationId")))
                editor.RemoveElement(id, LogLevel::Warning);
        }
    });
}
