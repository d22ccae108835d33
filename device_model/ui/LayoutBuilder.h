#pragma once

#include "device_model/ui/ILayoutBuilder.h"
#include "platform/xml/Document.h"

class IDTMNotification;

/// Takes layouts from a file. It has a `UILayoutDescription` for each ProgID, and one without a ProgID for all others.
/// This builder can't describe single pages.
class CLayoutBuilder final : public ILayoutBuilder
{
public:
    /// If the file can't be loaded, the frame is told, and all layouts are empty.
    CLayoutBuilder(IDTMNotification& notification, std::u16string_view path);

    std::u16string GetLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet) override;
    std::u16string GetViewLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet,
                                            std::int32_t viewId) override;
    std::u16string GetNavigationLayoutDescription(std::u16string_view progId, DataSetId dataSet) override;
    void SetDevicePicture(std::u16string_view) override {}

private:
    Xml::Document m_document;
};
