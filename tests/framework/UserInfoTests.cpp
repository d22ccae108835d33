/*
 * Checks which role mask CUserInfo derives from the frame's user document, and what it keeps when
 * a later document fails to load.
 */
#include "framework/UserInfo.h"
#include "runtime/BaseException.h"

#include <gtest/gtest.h>
#include <string>

TEST(UserInfoTests, GivesTheRolesThatTheFrameNames)
{
    CUserInfo user;
    // Without a document the mask falls back to Observer, whereas IsAdministrator in the next test
    // throws.
    EXPECT_EQ(user.GetUserRoleMask(), UserRoles::Observer);

    const std::pair<std::u16string, UserRoles> cases[] = {
        {u"userLevel='operator'", UserRoles::Operator},
        {u"userLevel='planningEngineer' administrator='0' oemService='0'", UserRoles::PlanningEngineer},
        {u"userLevel='maintenance' administrator='1' oemService='1'",
         UserRoles::Maintenance | UserRoles::Administrator | UserRoles::OemService},
    };
    for (const auto& [attributes, roles] : cases) {
        user.LoadFromXML(u"<FDT xmlns='x-schema:FDTUserInformationSchema.xml'><FDTUserInformation " + attributes +
                         u"/></FDT>");
        EXPECT_EQ(user.GetUserRoleMask(), roles);
    }
}

TEST(UserInfoTests, KeepsTheLastDocumentThatLoads)
{
    CUserInfo user;
    EXPECT_THROW(user.IsAdministrator(), CBaseException);
    user.LoadFromXML(u"<FDT xmlns='x-schema:FDTUserInformationSchema.xml'><FDTUserInformation userLevel='maintenance' "
                     u"administrator='1' oemService='true'/></FDT>");
    EXPECT_TRUE(user.IsAdministrator());
    // Here the flag is written 'true', which does not count as set; '1' does.
    EXPECT_FALSE(user.IsOEMService());

    // A text that cannot be parsed throws and leaves the earlier user level.
    EXPECT_THROW(user.LoadFromXML(u"<FDT"), CBaseException);
    EXPECT_EQ(user.GetUserLevel(), Fdt::UserLevel::Maintenance);
    // This one parses but has no FDTUserInformation. It throws as well, yet replaces the earlier
    // document, so the level is now read from its root.
    EXPECT_THROW(user.LoadFromXML(u"<FDT userLevel='operator'/>"), CBaseException);
    EXPECT_EQ(user.GetUserLevel(), Fdt::UserLevel::Operator) << "a document of another kind stays";
}
