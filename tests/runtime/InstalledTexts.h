#pragma once

#include "platform/text/Utf8.h"
#include "runtime/LanguageSupportImpl.h"

/// The English texts that are installed with the libraries, for tests that demand one for each key of a table:
///
///     EXPECT_TRUE(InstalledTexts().HasText(key)) << ToUtf8(key);
inline const CLanguageSupport& InstalledTexts()
{
    static CLanguageSupportImpl texts;
    texts.SetLanguageFromFile(FromUtf8(ZVQ50_LANGUAGE_FILE), u"9", false); // does nothing the second time
    return texts;
}
