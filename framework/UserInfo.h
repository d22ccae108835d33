#pragma once

#include "interfaces/FdtEnumerations.h"
#include "interfaces/UserRoles.h"
#include "platform/xml/Document.h"

#include <string_view>

/// Tells who works with the instance, according to the frame. Use it only on the frame's thread.
class CUserInfo
{
public:
    void LoadFromXML(std::u16string_view xml);

    /// Returns the level of an observer until the frame has set the user.
    Fdt::UserLevel GetUserLevel() const;
    // These throw until the frame has set the user.
    bool IsAdministrator() const;
    bool IsOEMService() const;
    /// Returns the user's level together with the further roles that the frame gives him.
    UserRoles GetUserRoleMask() const;

private:
    Xml::Document m_document;
};
