#pragma once

#include "platform/xml/Node.h"

#include <string_view>

/// Describes the release of a program or a device type as documents write it.
struct VersionInformation
{
    std::u16string_view name = {};
    std::u16string_view vendor = {};
    std::u16string_view version = {};
    std::u16string_view date = {};

    void WriteTo(Xml::Node element) const
    {
        element.SetAttribute(u"name", name);
        element.SetAttribute(u"vendor", vendor);
        element.SetAttribute(u"version", version);
        element.SetAttribute(u"date", date);
    }
};
