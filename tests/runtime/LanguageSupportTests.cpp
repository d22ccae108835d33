/*
 * Drives CLanguageSupportImpl through its three sources: an XML string, an XML file and a binary
 * file. A load either replaces the texts or, if its last argument is true, lays the new ones over
 * the old. The XML comes from one shared table, while the binary files are put together byte by
 * byte from Number and Record, so that lengths and endings can be wrong on purpose. ErrorOf turns
 * a refused load into a value whose code can be compared.
 */
#include "platform/text/Utf8.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupportImpl.h"
#include "tests/platform/TemporaryFolder.h"

#include <cerrno>
#include <cstdint>
#include <gmock/gmock.h>
#include <string>

namespace {

// "A" exists in both languages, "a" in English alone, which shows both that case matters and what
// a German load leaves open. "Empty" sits a level deeper and has no content, one text has no key,
// and "Twice" is there to see which duplicate wins.
constexpr std::u16string_view Languages = uR"(<root>
    <languages><language lcid="9" code="en"/><language lcid="7" code="de"/></languages>
    <t key="A"><locale code="en">Valve</locale><locale code="de">Ventil</locale></t>
    <t key="a"><locale code="en">lower case</locale></t>
    <group><t key="Empty"><locale code="en"/></t></group>
    <t><locale code="en">nobody asks for it</locale></t>
    <t key="Twice"><locale code="en">first</locale></t>
    <t key="Twice"><locale code="en">second</locale></t>
</root>)";

template <typename Load>
CBaseException ErrorOf(Load load)
{
    // Without an error the result is a default CBaseException; exceptions of another type pass
    // through and fail the test.
    try {
        load();
    } catch (const CBaseException& error) {
        return error;
    }
    return {};
}

std::string Number(std::uint32_t value)
{
    // Lowest byte first: 1031 is 0x407 and becomes 07 04 00 00.
    std::string bytes;
    for (int byte = 0; byte < 4; ++byte)
        bytes += static_cast<char>(value >> (8 * byte));
    return bytes;
}

/// A text of the binary file; the stated length may lie.
std::string Record(std::string_view text, std::uint32_t length)
{
    // The length counts characters, not bytes. Each character gets a zero byte to make UTF-16,
    // which is right for ASCII alone, and two zero bytes end the text.
    std::string bytes = Number(length);
    for (const char character : text)
        bytes.append({character, '\0'});
    return bytes + std::string(2, '\0');
}

std::string Record(std::string_view text)
{
    return Record(text, static_cast<std::uint32_t>(text.size()));
}

} // namespace

TEST(LanguageSupportTests, ReadsOneLanguageOfMany)
{
    CLanguageSupportImpl texts;
    texts.SetLanguageFromString(Languages, u"9", false);

    EXPECT_EQ(texts.GetLanguage(), u"9");
    EXPECT_EQ(texts.GetText(u"A"), u"Valve");
    EXPECT_EQ(texts.GetText(u"a"), u"lower case");
    EXPECT_EQ(texts.GetText(u"Twice"), u"second");
    // An empty text still counts as present; a missing one gives its key behind the prefix.
    EXPECT_TRUE(texts.HasText(u"Empty"));
    EXPECT_EQ(texts.GetText(u"B"), u"##B");
    texts.SetMissingKeyPrefix({});
    EXPECT_EQ(texts.GetText(u"B"), u"B");
}

TEST(LanguageSupportTests, KeepsWhatTheNewLanguageLacksWhenAsked)
{
    CLanguageSupportImpl texts;
    texts.SetLanguageFromString(Languages, u"9", false);
    texts.SetLanguageFromString(Languages, u"7", true);
    EXPECT_EQ(texts.GetText(u"A"), u"Ventil");
    // "a" has no German text, so the English one stays from the load before.
    EXPECT_EQ(texts.GetText(u"a"), u"lower case");

    texts.SetLanguageFromString(Languages, u"7", false);
    EXPECT_FALSE(texts.HasText(u"a"));
}

TEST(LanguageSupportTests, AFailedLoadChangesNothing)
{
    CLanguageSupportImpl texts;
    texts.SetLanguageFromString(Languages, u"9", false);

    // After each refusal the old text and the old language must both still be there, so a load may
    // not touch them before it has succeeded.
    const auto expectRefused = [&](std::u16string_view xml, std::u16string_view language, ErrorCode code) {
        const auto error = ErrorOf([&] { texts.SetLanguageFromString(xml, language, false); });
        EXPECT_EQ(error.GetCode(), code) << ToUtf8(language);
        EXPECT_TRUE(error.GetTrace().View().starts_with(u"CLanguageSupportImpl::SetLanguageFromString ("));
        EXPECT_EQ(texts.GetText(u"A"), u"Valve");
        EXPECT_EQ(texts.GetLanguage(), u"9");
    };
    expectRefused(u"<root>", u"9", ErrorCode::InvalidXml);
    expectRefused(Languages, u"12", ErrorCode::LanguageNotSupported);
    // The quotes must be compared as plain characters: no lcid equals this text, so the language
    // is unknown.
    expectRefused(Languages, u"12' or '1'='1", ErrorCode::LanguageNotSupported);

    EXPECT_EQ(ErrorOf([&] { texts.SetLanguageFromFile(u"/no/such/file.xml", u"9", false); }).GetCode(),
              ErrorCode::InvalidXml);
    EXPECT_EQ(ErrorOf([&] { texts.SetLanguageFromBinaryFile(u"/no/such/file", false); }).GetCode(), ErrorCode(ENOENT));
    // A directory can be opened for reading on Linux; it is the read that fails, with EISDIR.
    EXPECT_EQ(ErrorOf([&] { texts.SetLanguageFromBinaryFile(u"/", false); }).GetCode(), ErrorCode(EISDIR));
    EXPECT_EQ(texts.GetText(u"A"), u"Valve");
}

TEST(LanguageSupportTests, LoadsAFileOnlyOnceInARow)
{
    const TemporaryFolder folder;
    folder.Write("Language.xml", ToUtf8(Languages));
    const std::u16string path = folder / u"Language.xml";

    CLanguageSupportImpl texts;
    texts.SetLanguageFromFile(path, u"9", true);
    // Serves as a marker: it survives the next call because path and language are the same, and a
    // real load would overwrite it.
    texts.SetText(u"A", u"changed");
    texts.SetLanguageFromFile(path, u"9", true);
    EXPECT_EQ(texts.GetText(u"A"), u"changed");
    texts.SetLanguageFromFile(path, u"7", true);
    EXPECT_EQ(texts.GetText(u"A"), u"Ventil");

    const std::vector<Text> listed = texts.GetListedLanguages(path);
    EXPECT_THAT(listed, testing::Contains(Text(u"9")));
    // The same list from a file that is now empty shows that it was kept from the first call.
    folder.Write("Language.xml", "");
    EXPECT_EQ(texts.GetListedLanguages(path), listed);
    folder.Write("Language.xml", ToUtf8(Languages));

    // Clear must also forget which file is current, or the same path and language would be skipped
    // and "A" would stay missing.
    texts.Clear();
    EXPECT_EQ(texts.GetLanguage(), u"");
    EXPECT_FALSE(texts.HasText(u"A"));
    texts.SetLanguageFromFile(path, u"7", true);
    EXPECT_EQ(texts.GetText(u"A"), u"Ventil");
}

TEST(LanguageSupportTests, ReadsABinaryFileUpToTheFirstRecordThatDoesNotFit)
{
    const std::string good = Number(1031) + Record("A") + Record("Ventil");
    const std::string last = Record("B") + Record("Druck");

    struct Case
    {
        const char* name;
        std::string content;
        const char16_t* language;
        bool hasFirst;
        bool hasLast;
    };
    // "Druck" takes 4 + 10 + 2 bytes, and one byte of its terminator is enough, but none is not.
    // The length 0x80000001 doubled is 0x100000002, which 32 bits cut to 2, just the size of "B";
    // 0x7FFFFFFF doubled plus the terminator wraps to 0. Sizes must therefore be compared without
    // such a wrap. A file without one whole record leaves no language at all.
    const Case cases[] = {
        {"whole", good + last, u"1031", true, true},
        {"one byte behind the last text", (good + last).substr(0, (good + last).size() - 1), u"1031", true, true},
        {"nothing behind the last text", (good + last).substr(0, (good + last).size() - 2), u"1031", true, false},
        {"key longer than the file", good + Record("B", 0xFFFFFFFF) + Record("Druck"), u"1031", true, false},
        {"length that wraps in 32 bits", good + Record("B", 0x80000001) + Record("Druck"), u"1031", true, false},
        {"text longer than the file", good + Record("B") + Record("Druck", 0x7FFFFFFF), u"1031", true, false},
        {"cut in a length", good + "\x01", u"1031", true, false},
        {"nothing but a number", Number(1031), u"", false, false},
        {"empty", "", u"", false, false},
    };

    for (const auto& [name, content, language, hasFirst, hasLast] : cases) {
        SCOPED_TRACE(name);
        const TemporaryFolder folder;
        folder.Write("german.bin", content);
        CLanguageSupportImpl texts;
        // Loaded first so that "##A" proves that the English texts are gone even when the binary
        // file yields nothing.
        texts.SetLanguageFromString(Languages, u"9", false);
        texts.SetLanguageFromBinaryFile(folder / u"german.bin", false);
        EXPECT_EQ(texts.GetLanguage(), language);
        EXPECT_EQ(texts.GetText(u"A"), hasFirst ? u"Ventil" : u"##A");
        EXPECT_EQ(texts.GetText(u"B"), hasLast ? u"Druck" : u"##B");
    }
}

TEST(LanguageSupportTests, ATextOfABinaryFileEndsAtItsTerminatorOrItsLength)
{
    const TemporaryFolder folder;
    std::string unterminated = Number(2) + std::string("C\0D\0", 4) + "xx"; // no zero where one should stand
    // The key ends at its zero and becomes "A", yet the reader has to step over all six stated
    // characters to find the next record. For "CD" it takes two characters and skips the two bytes
    // behind them, whatever they are.
    folder.Write("texts.bin",
                 Number(9) + Record(std::string_view("A\0rest", 6)) + Record("one") + unterminated + Record("two"));
    CLanguageSupportImpl texts;
    texts.SetLanguageFromBinaryFile(folder / u"texts.bin", false);
    EXPECT_EQ(texts.GetText(u"A"), u"one");
    EXPECT_EQ(texts.GetText(u"CD"), u"two");
}
