#include "platform/window/Look.h"

#include <QLabel>
#include <gtest/gtest.h>

TEST(LookTests, ToolTipsShowMarkupAsText)
{
    QLabel label;
    SetToolTip(label, u"<b>1 & 2</b>");
    EXPECT_TRUE(label.toolTip().contains("&lt;b&gt;1 &amp; 2&lt;/b&gt;"));
    SetToolTip(label, u"");
    EXPECT_TRUE(label.toolTip().isEmpty());
}
