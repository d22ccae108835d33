/*
 * Reads a version from the number before the first dot and up to three single digits after the
 * last one.
 */
#include "framework/hart/SchemaVersion.h"

#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/StringUtilities.h"

SchemaVersion SchemaVersion::Parse(std::u16string_view text)
{
    const SourceLocation location(u"SchemaVersion::Parse");
    try {
        // The exception is caught below, so a text without a dot is logged and yields 0.0.0.0.
        if (!CStringUtilities::Contains(text, u"."))
            throw CBaseException(location, ErrorCode::SchemaVersionError, text);

        SchemaVersion version;
        version.major = CConversions::to_ulong(CStringUtilities::GetBeforeFirst(text, u"."));
        const std::u16string_view digits = CStringUtilities::GetAfterLast(text, u".");
        // Missing positions and characters other than digits count as 0. For "1.2" the digits are
        // "2", so minor is 2, while release and build are 0.
        const auto digit = [&](std::size_t position) -> std::uint32_t {
            const char16_t character = position < digits.size() ? digits[position] : u'0';
            return character >= u'0' && character <= u'9' ? character - u'0' : 0;
        };
        version.minor = digit(0);
        version.release = digit(1);
        version.build = digit(2);
        return version;
    } catch (...) {
        LogCurrentException(u"", location);
        return {};
    }
}
