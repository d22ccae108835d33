#pragma once

#include "platform/xml/Document.h"

#include <filesystem>
#include <string>
#include <string_view>

namespace Xml {

/// Tells `ParseBytes` how to read its text.
struct ByteOptions
{
    /// The text is UTF-8, even if it names another encoding.
    bool ignoreEncoding = false;
    bool keepWhiteSpace = false;
    /// Entities may be in files of this folder. When it is empty, they must be in the text.
    std::filesystem::path entityFolder = {};
    /// An error names this as its source.
    std::string url = {};
};

ParseResult ParseBytes(std::string_view bytes, const ByteOptions& options);

} // namespace Xml
