/*
 * Prints pages of a connected positioner into string streams and compares them with the text that
 * a user would read. The set-up connects, checks the device and uploads, so that the online and
 * the offline pages have values. The tests then go through Print, which builds a browser for each
 * call and checks that the page and the error text exclude each other. A test that needs certain
 * values puts them into the simulated device's memory before it prints.
 */
#include "frame/PageBrowser.h"
#include "positioner/ParameterIds.h"
#include "tests/core/PositionerInstance.h"

#include <gmock/gmock.h>
#include <sstream>

using namespace testing;

namespace {

/// Both user interfaces of an instance that knows the device's values.
class PageBrowserTests : public Test
{
protected:
    // An assertion that fails here ends the set-up, and GoogleTest then leaves out the test
    // itself.
    void SetUp() override
    {
        ASSERT_TRUE(m_positioner.Connect());
        ASSERT_TRUE(UserInterface(m_positioner.instance, UserInterface::OnlineFunction).CheckDevice());
        ASSERT_TRUE(m_positioner.instance.Upload());
    }

    /// The errors when there is no such page.
    std::string Print(std::u16string_view name)
    {
        PageBrowser browser(m_positioner.instance);
        std::ostringstream output;
        std::ostringstream errors;
        const bool isShown = browser.PrintPage(name, output, errors);
        // A name that leads to one page fills output and leaves errors empty. An unknown or
        // ambiguous name does the reverse, so callers can compare the returned string without
        // asking which of the two it is.
        EXPECT_NE(isShown, output.view().empty());
        EXPECT_EQ(isShown, errors.view().empty()) << errors.view();
        return isShown ? output.str() : errors.str();
    }

    PositionerInstance m_positioner;
};

} // namespace

TEST_F(PageBrowserTests, PrintsEachPageOfTheTree)
{
    std::ostringstream tree;
    PageBrowser(m_positioner.instance).PrintTree(tree);
    EXPECT_THAT(tree.str(), StartsWith("Offline\n  Identification\nOnline\n  ZV-Q50\n    Process values\n"));

    // The full path serves as the name here. It must lead to exactly one page, or Print would
    // return the error text.
    for (const std::int32_t function : {UserInterface::OfflineFunction, UserInterface::OnlineFunction}) {
        for (const PageLink& page : UserInterface(m_positioner.instance, function).GetPages())
            EXPECT_THAT(Print(page.path), Not(AnyOf(HasSubstr("##"), HasSubstr("not available"), HasSubstr("!"))));
    }
}

TEST_F(PageBrowserTests, PrintsValuesAsAUserReadsThem)
{
    DeviceMemory& device = m_positioner.device.GetMemory();
    device.SetNumber(ParameterIds::vDevDiagParm11, 4711);
    // 0x81 sets two bits, 0x80 and 0x01, and the page of this status lists two texts for them.
    device.SetNumber(ParameterIds::device_specific_status_1, 0x81);
    EXPECT_EQ(Print(u"cycle count"), "Online/ZV-Q50/Diagnosis/Diagnosis settings/Limits/Cycle count\n"
                                     "  Cycle count\n"
                                     "    Cycle count                  12640\n"
                                     "    Cycle count dead band        0.5 %\n"
                                     "    Cycle count: limit           4711\n"
                                     "    Cycle count above its limit  Report\n"
                                     "    Reset cycle count            button\n"
                                     "    Read counters                button\n");
    EXPECT_THAT(Print(u"Process and device status"), ContainsRegex("Deviation for too long +yes"));
    EXPECT_THAT(Print(u"Device status 1"), HasSubstr("Cycle count above its limit, Deviation for too long\n"));
    EXPECT_THAT(Print(u"Commissioning"), ContainsRegex("Setpoint: simulation +can only be written"));
}

TEST_F(PageBrowserTests, SaysWhichPagesAreMeant)
{
    EXPECT_THAT(Print(u"Process variables"), AllOf(HasSubstr("No page"), HasSubstr("Online/ZV-Q50/Process values\n")));
    // Both paths end with this name, so the answer lists both and shows neither page. With
    // "Status/" in front, one of them is left, because the other has "Status simulation" at that
    // place.
    EXPECT_THAT(Print(u"Field device status"), AllOf(HasSubstr("/Status/Field device status\n"),
                                                     HasSubstr("/Status simulation/Field device status\n")));
    EXPECT_THAT(Print(u"Status/Field device status"), ContainsRegex("Cold start +no"));
}
