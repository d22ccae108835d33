#include "runtime/LogConfiguration.h"

#include "platform/text/Numbers.h"
#include "runtime/FdtEnumerationTexts.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"

namespace {

LogLevel ReadLevelAttribute(const Xml::Document& document, std::u16string_view query, LogLevel current)
{
    const Xml::Node attribute = document.SelectSingleNode(query);
    if (!attribute)
        return current;

    const auto number = ParseNumber<std::uint8_t>(attribute.Value());
    const auto level = static_cast<LogLevel>(number.value);
    if (number && level >= LogLevel::Error && level <= LogLevel::LibraryTrace)
        return level;
    return StringToLogLevel(attribute.Value());
}

LogFormat ReadFormat(std::u16string_view text)
{
    const auto number = ParseNumber<std::uint8_t>(text);
    return number.value == static_cast<std::uint8_t>(LogFormat::Xml) ? LogFormat::Xml : StringToLogFormat(text);
}

void ConfigureFormat(const Xml::Document& document, LogConfiguration& configuration)
{
    configuration.format = ReadFormat(CXMLUtilities::GetNodeValue(document, u"//Configuration/@logFormat"));

    const Xml::Node details = document.SelectSingleNode(u"//Configuration/@logFormatDetails");
    if (!details)
        return;
    if (configuration.format == LogFormat::Xml)
        configuration.isLog4Net =
            IsLog4NetFormat(details.Value()) || ParseNumber<std::uint8_t>(details.Value()).value == 1;
    else
        configuration.separator = details.Value();
}

} // namespace

LogConfiguration ReadLogConfiguration(std::u16string_view xml)
{
    const Xml::Document document = GetXMLLoader().LoadFromString(xml);
    LogConfiguration configuration;

    if (const Xml::Node outFile = document.SelectSingleNode(u"//Configuration/@outFile"))
        configuration.outFile = outFile.Value();

    // Any element may have these three attributes.
    configuration.truncate = CXMLUtilities::GetNodeValue(document, u"//@truncate") == u"1";
    if (const auto size = ParseNumber<std::uint32_t>(CXMLUtilities::GetNodeValue(document, u"//@maxSizeInBytes")))
        configuration.maximumFileSize = size.value;
    if (const auto count = ParseNumber<std::uint32_t>(CXMLUtilities::GetNodeValue(document, u"//@numberOfMaxLogFiles")))
        configuration.fileCount = count.value;

    configuration.level = ReadLevelAttribute(document, u"//Configuration/@logLevel", configuration.level);
    configuration.communicationLevel =
        ReadLevelAttribute(document, u"//Configuration/@logLevelCommunication", configuration.communicationLevel);
    ConfigureFormat(document, configuration);
    return configuration;
}
