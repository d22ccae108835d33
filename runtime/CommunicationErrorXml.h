#pragma once

#include "interfaces/FdtEnumerations.h"

#include <string>
#include <string_view>

/// The document that reports a failed communication in place of an answer. Empty texts for the error code and the
/// descriptor are left out; an empty namespace leaves the root without one.
std::u16string CreateCommunicationErrorXml(Fdt::CommunicationError error, std::u16string_view tag,
                                           std::u16string_view errorCode = {}, std::u16string_view descriptor = {},
                                           std::u16string_view rootNamespace = {});

/// Whether the document reports a failed communication. Throws InvalidXml when the text is no document.
bool IsCommunicationErrorXml(std::u16string_view xml);
