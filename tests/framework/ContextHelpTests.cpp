#include "framework/ContextHelp.h"
#include "tests/support/FakeHostSystem.h"

#include <fstream>
#include <gmock/gmock.h>

TEST(ContextHelpTests, OpensThePageOfItsContextWhenThereIsOne)
{
    FakeHostSystem system;
    const std::filesystem::path folder = system.root.Path();
    std::ofstream(folder / "17.html") << "<p>Valve</p>";
    create_directory(folder / "18.html");

    EXPECT_TRUE(ShowHtmlHelpContext(folder, 17));
    EXPECT_FALSE(ShowHtmlHelpContext(folder, 18));
    EXPECT_FALSE(ShowHtmlHelpContext(folder, 0));
    EXPECT_FALSE(ShowHtmlHelpContext(folder / "none", 17));
    EXPECT_THAT(system.openedFiles, testing::ElementsAre(folder / "17.html"));
}
