#pragma once

#include "platform/xml/Document.h"

#include <filesystem>
#include <string>
#include <string_view>

namespace Xml {

/// How `ParseBytes` takes its text.
struct ByteOptions
{
    /// The text is UTF-8 whatever it says of itself.
    bool ignoreEncoding = false;
    bool keepWhiteSpace = false;
    /// Where entities may stand in files of their own; empty when they may not.
    std::filesystem::path entityFolder = {};
    /// Names the source in an error.
    std::string url = {};
};

ParseResult ParseBytes(std::string_view bytes, const ByteOptions& options);

} // namespace Xml
