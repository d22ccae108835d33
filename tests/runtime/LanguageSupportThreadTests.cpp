/*
 * Three threads read text and language without pause while the main thread switches between
 * English and German. A reader must find one whole state or the other, not the gap between
 * dropping and loading.
 */
#include "runtime/LanguageSupportImpl.h"

#include <atomic>
#include <gtest/gtest.h>
#include <thread>
#include <vector>

TEST(LanguageSupportThreadTests, ReadersSeeOneLanguageOrTheOther)
{
    constexpr std::u16string_view languages = uR"(<r>
        <languages><language lcid="9" code="en"/><language lcid="7" code="de"/></languages>
        <t key="K"><locale code="en">Valve</locale><locale code="de">Ventil</locale></t></r>)";
    CLanguageSupportImpl texts;
    texts.SetLanguageFromString(languages, u"9", true);

    std::atomic<bool> isOver = false;
    // Declared after the texts and the flag, so the threads are joined before either is destroyed.
    std::vector<std::jthread> readers;
    for (int reader = 0; reader < 3; ++reader) {
        readers.emplace_back([&] {
            while (!isOver) {
                const Text text = texts.GetText(u"K");
                EXPECT_TRUE(text == u"Valve" || text == u"Ventil");
                EXPECT_FALSE(texts.GetLanguage().IsEmpty());
            }
        });
    }
    for (int change = 0; change < 100; ++change) {
        // Even rounds load German, odd ones English.
        texts.SetLanguageFromString(languages, change % 2 ? u"9" : u"7", false);
        texts.SetText(u"Other", u"text");
    }
    isOver = true;
}
