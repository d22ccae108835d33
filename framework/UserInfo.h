#pragma once

#include "interfaces/FdtEnumerations.h"
#include "interfaces/UserRoles.h"
#include "platform/xml/Document.h"

#include <string_view>

/// Who works with the instance, as the frame says. The instance's own thread uses it.
class CUserInfo
{
public:
    void LoadFromXML(std::u16string_view xml);

    /// An observer as long as the frame has said nothing.
    Fdt::UserLevel GetUserLevel() const;
    // These throw as long as the frame has said nothing.
    bool IsAdministrator() const;
    bool IsOEMService() const;
    /// His level, and the roles that the frame gives him besides.
    UserRoles GetUserRoleMask() const;

private:
    Xml::Document m_document;
};
