#pragma once

#include "interfaces/FdtEnumerations.h"

#include <string>
#include <string_view>

/// Returns the document that reports failed communication instead of an answer. Empty texts are left out, except for
/// the tag.
std::u16string CreateCommunicationErrorXml(Fdt::CommunicationError error, std::u16string_view tag,
                                           std::u16string_view errorCode = {}, std::u16string_view descriptor = {},
                                           std::u16string_view rootNamespace = {});

/// Returns whether the document reports failed communication. Throws InvalidXml when the text is no document.
bool IsCommunicationErrorXml(std::u16string_view xml);
