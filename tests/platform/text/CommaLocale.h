#pragma once

#include "platform/files/ScratchFolder.h"

#include <cstdio>
#include <cstdlib>
#include <gtest/gtest.h>
#include <locale>
#include <string>

/// The C library never frees the list of folders that it makes of LOCPATH.
extern "C" [[gnu::weak]] const char* __lsan_default_suppressions()
{
    return "leak:argz_add_sep";
}

/// A German locale, compiled once for the test program, so that it doesn't matter what the machine has installed.
class CommaLocale
{
public:
    CommaLocale()
    {
        const std::string folder = m_folder.Path();
        const std::string command = "localedef -i de_DE -f UTF-8 " + folder + "/de_DE.UTF-8 >/dev/null 2>&1";
        m_isCompiled = std::system(command.c_str()) == 0;
        setenv("LOCPATH", folder.c_str(), 1);
    }

    bool IsCompiled() const { return m_isCompiled; }

private:
    ScratchFolder m_folder;
    bool m_isCompiled = false;
};

/// Runs its tests in a process that writes decimal commas, as a toolkit leaves it on a German desktop.
class CommaLocaleFixture : public testing::Test
{
protected:
    void SetUp() override
    {
        static const CommaLocale locale;
        ASSERT_TRUE(locale.IsCompiled()) << "needs localedef and the locale sources of the package 'locales'";
        std::locale::global(std::locale("de_DE.UTF-8"));
        char text[8];
        std::snprintf(text, sizeof text, "%.1f", 0.5);
        ASSERT_STREQ("0,5", text) << "without a decimal comma the test proves nothing";
    }

    void TearDown() override { std::locale::global(std::locale::classic()); }
};
