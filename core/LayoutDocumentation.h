#pragma once

#include "interfaces/UserRoles.h"
#include "platform/threads/Clock.h"
#include "platform/xml/Node.h"

#include <chrono>
#include <string_view>

class CDocumentation;
class CUploadForPrinting;
class IUIService;
class IVirtualMemory;

/// Describes a user interface as a user with these roles sees it.
struct ShownInterface
{
    IUIService& userInterfaces;
    std::u16string_view progId;
    UserRoles roles;
    const IVirtualMemory& dataSet;
};

/// Documents what a user interface shows: its navigation becomes nested lists, and each control becomes a variable.
class CLayoutDocumentation
{
public:
    /// `upload` is null when the document is built without reading the device.
    CLayoutDocumentation(const ShownInterface& shown, CDocumentation& document, CUploadForPrinting* upload)
        : m_shown(shown), m_document(document), m_upload(upload)
    {
    }

    /// Throws when a page is missing.
    void AddEntries();

private:
    void AddEntry(const Xml::Node& entry);
    void AddPage(const Xml::Node& page);

    const ShownInterface m_shown;
    CDocumentation& m_document;
    CUploadForPrinting* const m_upload;
    const std::chrono::sys_seconds m_start = std::chrono::floor<std::chrono::seconds>(GetClock().CurrentTime());
};
