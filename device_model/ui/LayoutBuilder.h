#pragma once

#include "device_model/ui/ILayoutBuilder.h"
#include "platform/xml/Document.h"

class IDTMNotification;

/// Takes layouts from a file: one `UILayoutDescription` for each ProgID, and one without for all others. Pages have no
/// layouts of their own.
class CLayoutBuilder final : public ILayoutBuilder
{
public:
    /// When the file can't be loaded, the frame is told and all layouts are empty.
    CLayoutBuilder(IDTMNotification& notification, std::u16string_view path);

    std::u16string GetLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet) override;
    std::u16string GetViewLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet,
                                            std::int32_t viewId) override;
    std::u16string GetNavigationLayoutDescription(std::u16string_view progId, DataSetId dataSet) override;
    void SetDevicePicture(std::u16string_view) override {}

private:
    Xml::Document m_document;
};
