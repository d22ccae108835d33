#include "runtime/LogEntry.h"

#include "platform/text/Format.h"
#include "platform/xml/Escape.h"
#include "runtime/FdtEnumerationTexts.h"
#include "runtime/FormatTime.h"

namespace {

std::u16string FullLoggerName(const LogEntry& entry)
{
    const std::u16string_view kind = LogKindToString(entry.kind);
    return entry.logger.empty() ? std::u16string(kind) : Format(u"%s.%s", entry.logger, kind);
}

std::u16string Quote(std::u16string_view text)
{
    return Format(u"\"%s\"", text);
}

std::u16string Escape(std::u16string_view text, Xml::Place place)
{
    std::u16string escaped;
    Xml::AppendEscaped(escaped, Xml::ToXmlCharacters(text), place);
    return escaped;
}

std::u16string EscapeText(std::u16string_view text)
{
    return Escape(text, Xml::Place::Text);
}

std::u16string EscapeAttribute(std::u16string_view text)
{
    return Escape(text, Xml::Place::Attribute);
}

} // namespace

std::u16string FormatTextEntry(const LogEntry& entry, std::u16string_view separator)
{
    const std::u16string fields[] = {
        FormatTime(entry.time, u"%04d-%02d-%02d %02d:%02d:%02d,%03d"),
        Format(u"[TID=%d]", entry.thread),
        Format(u"%d", static_cast<std::int32_t>(entry.level)),
        Quote(FullLoggerName(entry)),
        Quote(entry.location),
        Quote(entry.message),
        Quote(entry.details),
    };

    std::u16string line;
    for (const auto& field : fields)
        line.append(field).append(separator);
    return line.append(u"\n");
}

std::u16string FormatXmlEntry(const LogEntry& entry)
{
    return Format(u"<LogEntry>\n"
                  u"\t<TimeStamp>%s</TimeStamp>\n"
                  u"\t<Thread>%d</Thread>\n"
                  u"\t<Level>%d</Level>\n"
                  u"\t<Logger>%s</Logger>\n"
                  u"\t<Class>%s</Class>\n"
                  u"\t<Message>%s</Message>\n"
                  u"\t<Details>%s</Details>\n"
                  u"</LogEntry>\n",
                  FormatTime(entry.time, u"%04d-%02d-%02d %02d:%02d:%02d.%03d"), entry.thread,
                  static_cast<std::int32_t>(entry.level), EscapeText(FullLoggerName(entry)), EscapeText(entry.location),
                  EscapeText(entry.message), EscapeText(entry.details));
}

std::u16string FormatLog4NetEntry(const LogEntry& entry)
{
    return Format(u"<log4net:event logger=\"%s\" timestamp=\"%s\" level=\"%d\" thread=\"%d\">\n"
                  u"\t<log4net:message>%s</log4net:message>\n"
                  u"\t<log4net:properties>\n"
                  u"\t\t<log4net:data name=\"Details\" value=\"%s\"/>\n"
                  u"\t</log4net:properties>\n"
                  u"\t<log4net:locationInfo class=\"%s\" method=\"\" file=\"\" line=\"\"/>\n"
                  u"</log4net:event>\n",
                  EscapeAttribute(FullLoggerName(entry)),
                  FormatTime(entry.time, u"%04d-%02d-%02dT%02d:%02d:%02d.%03d+00:00", gmtime_r),
                  static_cast<std::int32_t>(entry.level), entry.thread, EscapeText(entry.message),
                  EscapeAttribute(entry.details), EscapeAttribute(entry.location));
}
