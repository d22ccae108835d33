#include "interfaces/BaseExceptionAdapter.h"
#include "platform/text/Utf8.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"

#include <cerrno>
#include <filesystem>
#include <functional>
#include <gtest/gtest.h>
#include <stdexcept>

namespace {

class Adapter : public IBaseExceptionAdapter
{
public:
    std::uint16_t GetErrorCode() const override { return 565; }
    Text GetTrace() const override { return u"elsewhere"; }
    Text GetDetails() const override { return u"too late"; }
};

/// The trace without files and lines: "Outer\nInner".
std::u16string MethodsOf(const CBaseException& error)
{
    std::u16string methods(error.GetTrace());
    for (std::size_t start; (start = methods.find(u" (")) != methods.npos;)
        methods.erase(start, methods.find(u')', start) + 1 - start);
    return methods;
}

class BaseExceptionTests : public testing::Test
{
protected:
    void TearDown() override { GetLanguageSupport().Clear(); }
};

TEST_F(BaseExceptionTests, TakesOverEveryKindOfException)
{
    const SourceLocation inner(u"Inner");
    const struct
    {
        std::function<void()> raise;
        ErrorCode code;
        std::u16string text;
        std::u16string details;
        std::u16string methods;
    } cases[] = {
        {[&] { throw CBaseException(inner, ErrorCode::Timeout, u"3 s"); }, ErrorCode::Timeout, u"Timeout", u"3 s",
         u"Outer\nInner"},
        {[&] { throw CBaseException(inner, u"own text", u"details"); }, ErrorCode::NotSpecified, u"own text",
         u"details", u"Outer\nInner"},
        {[] { throw ComError(E_POINTER); }, ErrorCode::CaughtComError, u"Caught COM wrapper exception",
         u"Report:\nDescription: \nError Message: Invalid pointer\nSource: \n", u"Outer"},
        {[] { throw Text(u"thrown"); }, ErrorCode::NotSpecified, u"thrown", u"", u"Outer"},
        {[] { throw std::runtime_error("\xC2\xB5"); }, ErrorCode::CaughtStandardException,
         u"Caught standard C++ exception", u"\u00B5", u"Outer"},
        {[] { (void)std::filesystem::file_size("/missing"); }, ErrorCode::NotSpecified, u"No such file or directory",
         u"/missing", u"Outer"},
        {[] { throw Adapter(); }, ErrorCode::Timeout, u"Timeout", u"too late", u"Outer\n"},
        {[] { throw 5; }, ErrorCode::UnknownError, u"Unknown error", u"", u"Outer"},
    };
    for (const auto& [raise, code, text, details, methods] : cases) {
        SCOPED_TRACE(ToUtf8(text));
        try {
            raise();
        } catch (...) {
            const CBaseException error = CaptureCurrentException(SourceLocation(u"Outer"));
            EXPECT_TRUE(error.HasError());
            EXPECT_EQ(code, error.GetCode());
            EXPECT_EQ(text, error.GetErrorText().ToString());
            EXPECT_EQ(details, error.GetDetails().ToString());
            EXPECT_EQ(methods, MethodsOf(error));
        }
    }
}

TEST_F(BaseExceptionTests, CollectsThePlacesThatItPasses)
{
    CBaseException error(SourceLocation(u"Raise"), ErrorCode::Timeout);
    try {
        error.Rethrow(SourceLocation(u"First"));
    } catch (CBaseException& first) {
        EXPECT_THROW(first.Rethrow(SourceLocation(u"Second")), CBaseException);
        EXPECT_EQ(u"Second\nFirst\nRaise", MethodsOf(first));
    }
    const std::u16string location = SourceLocation(u"CThing::Run").ToString();
    EXPECT_TRUE(location.starts_with(u"CThing::Run (BaseExceptionTests:")) << ToUtf8(location);
}

TEST_F(BaseExceptionTests, PrefersTheTextInTheUsersLanguage)
{
    const CBaseException unknown(SourceLocation(u"Here"), static_cast<ErrorCode>(600));
    EXPECT_EQ(u"_not_found_", unknown.GetErrorText());
    GetLanguageSupport().SetText(u"ERROR_TEXT_600", u"Sechshundert");
    EXPECT_EQ(u"Sechshundert", unknown.GetErrorText());

    GetLanguageSupport().SetText(u"ERROR_TEXT_512", u"never shown");
    EXPECT_EQ(u"", CBaseException().GetErrorText());
    EXPECT_FALSE(CBaseException().HasError());

    const CBaseException system(SourceLocation(u"Here"), u"file", ENOENT);
    EXPECT_EQ(u"No such file or directory", system.GetErrorText());
    const CBaseException full(SourceLocation(u"Here"), u"file", ENOSPC);
    EXPECT_EQ(u"The disk is full.", full.GetErrorText()) << "not the device, which the system names";
}

TEST_F(BaseExceptionTests, FillsEachPlaceholderOnce)
{
    GetLanguageSupport().SetText(u"ERROR_TEXT_565", u"<%d>");
    CBaseException error(SourceLocation(u"Here"), ErrorCode::Timeout, u"details");
    EXPECT_EQ(error.GetTrace().ToString() + u" <details> %d %m", error.FormatText(u"%s %m %d %m"));
    error.SetDetails({});
    EXPECT_EQ(u"[<>]", error.FormatText(u"[%m]"));
}

} // namespace
