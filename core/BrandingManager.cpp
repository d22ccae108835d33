/*
 * Loads an XML document with branding data and answers questions about it: the information on the
 * DTM, the identification of devices, and the paths of pictures and other files. `Initialize`
 * comes first, as it sets the document and the folder that relative paths start from. Without a
 * document the queries return an empty node or string. Loading, assembling the information and
 * resolving paths run inside `Guard`, so an exception there is logged and becomes an empty result.
 */
#include "core/BrandingManager.h"

#include "platform/files/NativePath.h"
#include "platform/files/Paths.h"
#include "platform/text/LetterCase.h"
#include "runtime/BaseException.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"

namespace {

/// Runs work that may throw. An exception is logged, and the result is then empty.
template <typename Work>
auto Guard(const SourceLocation& location, const Work& work) -> decltype(work())
{
    try {
        return work();
    } catch (...) {
        LogCurrentException({}, location);
        return {};
    }
}

} // namespace

// Replaces the folder and the document even when loading fails, so a failed second call also
// discards the data of the first.
bool CBrandingManager::Initialize(std::u16string_view folder, std::u16string_view file)
{
    m_folder = folder;
    m_document = Guard(SourceLocation(),
                       [&] { return GetXMLLoader().LoadFromFile(CombinePath(folder, file), Validation::Off); });
    // Loading doesn't validate, so this is the check that the file is of the right kind. A
    // document with another root is dropped and counts as not loaded.
    if (m_document && !m_document.SelectSingleNode(u"/DTMBrandingData"))
        m_document = {};
    return static_cast<bool>(m_document);
}

// Merges the supported device types into the general information. It works on a deep copy, so the
// loaded document stays as it is and repeated calls don't pile up types. Types that the copy
// already lists remain, and the others follow in document order.
Xml::Node CBrandingManager::GetDTMInformation() const
{
    if (!m_document)
        return {};
    return Guard(SourceLocation(), [this] {
        Xml::Node information = m_document.SelectSingleNode(u"/DTMBrandingData/DTMInformationXML/FDT").Clone(true);
        Xml::Node deviceTypes = information.SelectSingleNode(u"./DtmInfo/DtmDeviceTypes");
        // If the information has no list of device types, an empty one is inserted first, so that
        // the types below have a parent.
        if (!deviceTypes) {
            deviceTypes = m_document.CreateElement(u"DtmDeviceTypes", u"x-schema:DTMInformationSchema.xml");
            CXMLUtilities::InsertChildAt(information, u"./DtmInfo", deviceTypes);
        }
        // Each type is cloned because a node has only one parent in the tree: the original must
        // stay in the branding document for later calls.
        for (const Xml::Node& type : m_document.SelectNodes(
                 u"/DTMBrandingData/SupportedDeviceTypes/DeviceType/DeviceTypeInfoXML/fdt:DtmDeviceType"))
            deviceTypes.AppendChild(type.Clone(true));
        return information;
    });
}

// The name of the device type must match exactly, but the case of the protocol's identifier
// doesn't matter. The first match wins, and without one the node is empty. Unlike
// `GetDTMInformation`, it doesn't clone the node it returns.
Xml::Node CBrandingManager::GetDeviceIdentInformation(std::u16string_view deviceType,
                                                      std::u16string_view protocolId) const
{
    const Xml::Node type = FindDeviceType(deviceType);
    if (!type)
        return {};
    for (const Xml::Node& identification : type.SelectNodes(u"./DTMDeviceIdentInfoXML")) {
        if (EqualsIgnoringCase(identification.GetAttribute(u"protocolId"), protocolId))
            return identification.SelectSingleNode(u"./FDT");
    }
    return {};
}

Xml::Node CBrandingManager::FindDeviceType(std::u16string_view name) const
{
    if (!m_document)
        return {};
    for (const Xml::Node& type : m_document.SelectNodes(u"/DTMBrandingData/SupportedDeviceTypes/DeviceType")) {
        if (type.GetAttribute(u"name") == name)
            return type;
    }
    return {};
}

// Returns the `path` attribute of the element as a native path. An absolute path is kept, and a
// relative one starts from the folder given to `Initialize`: `img/a.png` with the folder `/data`
// leads to `/data/img/a.png`.
std::u16string CBrandingManager::GetPath(const Xml::Node& parent, std::u16string_view element) const
{
    if (!m_document)
        return {};
    return Guard(SourceLocation(), [&] {
        const std::u16string path = CXMLUtilities::GetAttributeValue(parent, element, u"path", Presence::Mandatory);
        return PathText(NativePath(IsAbsolutePath(path) ? path : CombinePath(m_folder, path)));
    });
}

std::u16string CBrandingManager::GetDevicePicturePath(std::u16string_view deviceType) const
{
    return GetPath(FindDeviceType(deviceType), u"./DevicePicture");
}

std::u16string CBrandingManager::GetLargeDevicePicturePath(std::u16string_view deviceType) const
{
    // Without a device type, `//` looks at any depth, so a picture inside one of the device types
    // matches as well.
    if (deviceType.empty())
        return GetPath(m_document, u"//LargeDevicePicture");
    return GetPath(FindDeviceType(deviceType), u"./LargeDevicePicture");
}

std::u16string CBrandingManager::GetDeviceIconPath(std::u16string_view deviceType) const
{
    return GetPath(FindDeviceType(deviceType), u"./DeviceIcon");
}

std::u16string CBrandingManager::GetCompanyLogoPath() const
{
    return GetPath(m_document, u"/DTMBrandingData/CompanyLogo");
}

std::u16string CBrandingManager::GetAboutFilePath() const
{
    return GetPath(m_document, u"/DTMBrandingData/AboutFile");
}

// The address is an attribute of the same element that holds the path of the logo. This lookup
// runs outside `Guard`, so an exception would reach the caller.
std::u16string CBrandingManager::GetCompanyHomePageURL() const
{
    if (!m_document)
        return {};
    return CXMLUtilities::GetAttributeValue(m_document, u"/DTMBrandingData/CompanyLogo", u"homePage");
}
