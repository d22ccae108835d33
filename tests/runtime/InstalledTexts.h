#pragma once

#include "platform/files/Paths.h"
#include "platform/text/Utf8.h"
#include "runtime/LanguageSupportImpl.h"

/// The English texts that are installed with the libraries, for tests that demand one for each key of a table:
///
///     EXPECT_TRUE(InstalledTexts().HasText(key)) << ToUtf8(key);
inline const CLanguageSupport& InstalledTexts()
{
    static CLanguageSupportImpl texts;
    // Loads it once: the second time, the file is the current one.
    texts.SetLanguageFromFile(CombinePath(GetModuleDirectory(&texts), u"NLS/Language.xml"), u"9", false);
    return texts;
}
