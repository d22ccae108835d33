/*
 * Answers questions about the user from the document that LoadFromXML keeps. Without a document,
 * the level and the role mask are those of an observer, while the two flag queries throw. The
 * attributes are read anew at each call.
 */
#include "framework/UserInfo.h"

#include "runtime/BaseException.h"
#include "runtime/FdtEnumerationTexts.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"

namespace {

bool ReadFlag(const Xml::Document& document, std::u16string_view query,
              const SourceLocation& location = SourceLocation())
{
    if (!document)
        throw CBaseException(location, ErrorCode::NotInitialized);
    // Only the text "1" counts as set.
    return CXMLUtilities::GetNodeValue(document, query, Presence::Mandatory) == u"1";
}

} // namespace

void CUserInfo::LoadFromXML(std::u16string_view xml)
try {
    m_document = GetXMLLoader().LoadFromString(xml, Validation::On, GetFdtCommonNamespaceManager());
    GetXMLLoader().CheckNamespace(m_document, u"x-schema:FDTUserInformationSchema.xml");
} catch (...) {
    throw CaptureCurrentException();
}

Fdt::UserLevel CUserInfo::GetUserLevel() const
{
    if (!m_document)
        return Fdt::UserLevel::Observer;
    return StringToUserLevel(CXMLUtilities::GetNodeValue(m_document, u"//@userLevel", Presence::Mandatory));
}

bool CUserInfo::IsAdministrator() const
{
    return ReadFlag(m_document, u"//@administrator");
}

bool CUserInfo::IsOEMService() const
{
    return ReadFlag(m_document, u"//@oemService");
}

UserRoles CUserInfo::GetUserRoleMask() const
{
    static constexpr UserRoles levels[] = {UserRoles::Observer, UserRoles::Operator, UserRoles::Maintenance,
                                           UserRoles::PlanningEngineer};
    // The level's numeric value is the index, so the array must keep the order of Fdt::UserLevel,
    // and a new level needs an entry here.
    UserRoles roles = levels[static_cast<std::size_t>(GetUserLevel())];
    // The attribute isn't mandatory here, unlike in IsAdministrator, so a document without it
    // merely adds no role.
    if (m_document && CXMLUtilities::GetNodeValue(m_document, u"//@administrator") == u"1")
        roles = roles | UserRoles::Administrator;
    if (m_document && CXMLUtilities::GetNodeValue(m_document, u"//@oemService") == u"1")
        roles = roles | UserRoles::OemService;
    return roles;
}
