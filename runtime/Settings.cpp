/*
 * Reads the settings from an XML file and starts the log with them. ReadSettings finds its
 * elements by their key, wherever they stand in the document, and fills a Settings object.
 * InitializeLogging turns the log part into a second XML text with attribute names of its own and
 * hands it to the logger.
 */
#include "runtime/Settings.h"

#include "platform/files/NativePath.h"
#include "platform/files/Paths.h"
#include "platform/system/HostSystem.h"
#include "platform/text/Numbers.h"
#include "platform/xml/Document.h"
#include "runtime/Logger.h"
#include "runtime/StaticData.h"
#include "runtime/XmlBuilder.h"

#include <filesystem>

namespace {

LogSettings ReadLogSettings(const Xml::Node& element)
{
    // The fallback is for an absent attribute. One that is present but empty stays empty.
    const auto read = [&](std::u16string_view name, std::u16string_view missing) {
        const Xml::Node attribute = element.FindAttribute(name);
        return std::u16string(attribute ? attribute.Value() : missing);
    };
    return {
        .level = read(u"LogLevel", u"1"),
        .fileName = read(u"LogFilename", {}),
        .folder = read(u"AppBaseRelativePath", LogSettings().folder),
        .truncate = read(u"Truncate", u"1"),
        .maximumSize = read(u"maxSizeInBytes", {}),
        .fileCount = read(u"numberOfMaxLogFiles", {}),
    };
}

/// Returns the path of the log file, and creates its folder.
std::u16string GetLogPath(const LogSettings& settings)
{
    const std::u16string userData = PathText(GetHostSystem().GetFolder(KnownFolder::RoamingData));
    const std::u16string folder = CombinePath(userData, settings.folder);
    // This throws when the folder can't be created, and InitializeLogging catches it. Below, the
    // name "Logs\dtm.txt" becomes "dtm.txt"; without a backslash, npos + 1 wraps to 0 and the
    // whole name is kept.
    std::filesystem::create_directories(NativePath(folder));
    // Leaves out a folder in the name. It was meant for logs beside the library.
    return CombinePath(folder, settings.fileName.substr(settings.fileName.find(u'\\') + 1));
}

} // namespace

Settings ReadSettings(std::u16string_view file)
{
    Settings settings;
    // Without a document the defaults are returned. Their file name is empty, so InitializeLogging
    // then does nothing.
    const Xml::Document document = Xml::ParseFile(NativePath(file)).document;
    if (!document)
        return settings;
    if (const Xml::Node logger = document.SelectSingleNode(u"//add[@key='Logger']"))
        settings.log = ReadLogSettings(logger);
    if (const Xml::Node reading = document.SelectSingleNode(u"//add[@key='CyclicParameterReading']")) {
        // TimeInterval="500" gives 500 ms. A text that is no number leaves the default of 10000
        // ms.
        if (const auto interval = ParseNumber<std::uint32_t>(reading.GetAttribute(u"TimeInterval")))
            settings.cyclicTimeInterval = decltype(settings.cyclicTimeInterval)(interval.value);
    }
    if (const Xml::Node guard = document.SelectSingleNode(u"//add[@key='FactoryDefaultGuard']"))
        settings.factoryDefaultGuard = ParseNumber<std::uint16_t>(guard.GetAttribute(u"Value")).value;
    return settings;
}

void InitializeLogging(const LogSettings& settings)
try {
    // This comes before GetLogPath, so no folder is created for a log that is switched off.
    if (settings.level == u"0" || settings.fileName.empty())
        return;
    CXmlBuilder configuration;
    configuration.AddElement(u"Configuration");
    configuration.SetAttribute(u"outFile", GetLogPath(settings));
    configuration.SetAttribute(u"truncate", settings.truncate);
    configuration.SetAttribute(u"logLevel", settings.level);
    configuration.SetAttribute(u"maxSizeInBytes", settings.maximumSize);
    configuration.SetAttribute(u"numberOfMaxLogFiles", settings.fileCount);
    GetLogger().Configure(configuration.GetXml());
} catch (const std::exception&) {
    // There is no log yet in which this could be reported.
}
