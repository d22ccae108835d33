/*
 * Checks that ReadSettings falls back to defaults when an attribute, an element or the whole file
 * is missing.
 */
#include "runtime/Settings.h"
#include "tests/platform/TemporaryFolder.h"

#include <gtest/gtest.h>

TEST(SettingsTests, WhatIsMissingHasItsDefault)
{
    const TemporaryFolder folder;
    folder.Write("settings.xml", "<a><add key='Logger' LogFilename='a.log'/><add key='CyclicParameterReading'/></a>");
    const Settings settings = ReadSettings(folder / u"settings.xml");
    EXPECT_EQ(settings.log.level, u"1");
    EXPECT_EQ(settings.log.fileName, u"a.log");
    EXPECT_EQ(settings.cyclicTimeInterval.count(), 10000u);
    EXPECT_EQ(settings.factoryDefaultGuard, 0);
    // A missing file is no error; it gives settings with an empty log file name.
    EXPECT_EQ(ReadSettings(folder / u"missing.xml").log.fileName, u"");
}
