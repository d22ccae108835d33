/*
 * A CLayoutBuilder picks a layout out of an XML file by progId, translates it and answers with an
 * empty element if the file is missing. The last test goes through CHARTDeviceModel, which serves
 * such a file instead of the menus it would build.
 */
#include "device_model/HARTDeviceModel.h"
#include "platform/text/Utf8.h"
#include "runtime/LanguageSupport.h"
#include "runtime/StaticData.h"
#include "tests/device_model/services/FakeDevice.h"
#include "tests/device_model/services/FakeInstance.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/support/MockDTMNotification.h"

#include <gtest/gtest.h>

namespace {

std::string GetLayout(CLayoutBuilder& layouts, std::u16string_view progId)
{
    return ToUtf8(layouts.GetLayoutDescription(UserRoles::All, progId, DataSetId::Online));
}

} // namespace

TEST(LayoutBuilderTests, ServesTheFirstLayoutForAProgIdOrTheOneForAll)
{
    // The folder must outlive the builder's use of the file in it.
    const TemporaryFolder folder;
    folder.Write("layouts.xml", "<Layouts><UILayoutDescription name='all'/><UILayoutDescription name='next'/>"
                                "<UILayoutDescription progId='A.UI' name='{a}'/>"
                                "<UILayoutDescription progId='A.UI' name='second'/></Layouts>");
    testing::StrictMock<MockDTMNotification> notification;
    CLayoutBuilder layouts(notification, folder / u"layouts.xml");

    // One builder serves both languages, so '{a}' has to be looked up for each request:
    // name="English" first, then name="German". Finding either also shows that the entry named
    // 'second' was passed over.
    for (const std::u16string text : {u"English", u"German"}) {
        GetLanguageSupport().SetText(u"a", text);
        EXPECT_NE(GetLayout(layouts, u"A.UI").find("name=\"" + ToUtf8(text) + '"'), std::string::npos);
    }
    GetLanguageSupport().Clear();
    EXPECT_NE(GetLayout(layouts, u"B.UI").find("name=\"all\""), std::string::npos);
    // Quotes in a progId must not upset the lookup; it falls back to the first entry without a
    // progId.
    EXPECT_NE(GetLayout(layouts, u"' or '1'='1").find("name=\"all\""), std::string::npos);
}

TEST(LayoutBuilderTests, TellsTheFrameOfAMissingFile)
{
    testing::StrictMock<MockDTMNotification> notification;
    // Exactly one error is expected, and the strict mock fails the test on any other notification.
    EXPECT_CALL(notification, SignalError);
    CLayoutBuilder layouts(notification, u"/no/such/file.xml");
    EXPECT_EQ(GetLayout(layouts, u"A.UI"), "<UILayoutDescription />");
}

TEST(LayoutBuilder, ReplacesTheMenusOfAModel)
{
    const TemporaryFolder folder;
    folder.Write("layouts.xml", "<UILayoutDescription name='from the file'/>");
    FakeInstance instance;
    FakeDevice device;
    CHARTDeviceModel model(instance.GetInterfaces(device), u"Offline", u"Online", folder / u"layouts.xml");
    EXPECT_NE(model.GetUIService().GetLayoutDescription(UserRoles::All, u"Online", DataSetId::Online).find(u"from the"),
              std::u16string::npos);
}
