#pragma once

#include "platform/xml/Document.h"

#include <string>
#include <string_view>

/// Tells what makes the DTM a particular product: its maker, the device types that it knows, and their pictures.
///
/// Results are empty when the branding file is missing or doesn't have the value. Paths are absolute.
class CBrandingManager
{
public:
    /// Paths in the file are relative to the folder. Returns whether the file could be loaded.
    bool Initialize(std::u16string_view folder, std::u16string_view file);

    /// Returns a new FDT document with all device types.
    Xml::Node GetDTMInformation() const;
    /// Returns how a device of the type is recognised on its bus. The letter case of the protocol doesn't matter.
    Xml::Node GetDeviceIdentInformation(std::u16string_view deviceType, std::u16string_view protocolId) const;

    std::u16string GetDevicePicturePath(std::u16string_view deviceType) const;
    /// Without a name, this is the first picture in the file.
    std::u16string GetLargeDevicePicturePath(std::u16string_view deviceType) const;
    std::u16string GetDeviceIconPath(std::u16string_view deviceType) const;

    std::u16string GetCompanyLogoPath() const;
    std::u16string GetCompanyHomePageURL() const;
    std::u16string GetAboutFilePath() const;

private:
    Xml::Node FindDeviceType(std::u16string_view name) const;
    std::u16string GetPath(const Xml::Node& parent, std::u16string_view element) const;

    std::u16string m_folder;
    Xml::Document m_document;
};
