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

    /// An observer until the frame says otherwise.
    Fdt::UserLevel GetUserLevel() const;
    // These throw until the frame has set the user.
    bool IsAdministrator() const;
    bool IsOEMService() const;
    /// His level, and the roles that the frame gives him besides.
    UserRoles GetUserRoleMask() const;

private:
    Xml::Document m_document;
};
