#pragma once

#include "device_model/ui/MenuRows.h"
#include "platform/xml/Node.h"

#include <string_view>

class CParameterBase;
class IOperations;
class IVirtualMemory;
struct MenuNode;

/// Writes the controls of one menu to a page.
class CMenuPageWriter
{
public:
    CMenuPageWriter(const IVirtualMemory& dataSet, const IOperations& operations, Xml::Node page)
        : m_dataSet(dataSet), m_operations(operations), m_page(std::move(page))
    {
    }

    /// If the menu has no more than a title, the page also gets the picture. There is none when the path is empty.
    void WriteControls(const MenuNode& menu, std::u16string_view devicePicture);

private:
    // These return the new control, or nothing when none was added.
    Xml::Node AddControl(const MenuNode& menu, const MenuItemInfo& item);
    Xml::Node AddParameterControl(const CParameterBase* parameter, const MenuItemInfo& item);
    Xml::Node AddFloatBarControl(const MenuItemInfo& item);
    Xml::Node AddMethodControl(std::u16string_view name);
    Xml::Node AddImageControl(std::u16string_view tag, std::u16string_view path);

    const IVirtualMemory& m_dataSet;
    const IOperations& m_operations;
    Xml::Node m_page;
};
