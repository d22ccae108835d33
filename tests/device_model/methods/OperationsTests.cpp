#include "device_model/CommonServices.h"
#include "device_model/methods/MethodStore.h"
#include "device_model/methods/Operations.h"
#include "runtime/BaseException.h"

#include <functional>
#include <gtest/gtest.h>

namespace {

class TestMethod final : public IMethod
{
public:
    TestMethod(std::int32_t id, std::function<void()> body) : m_id(id), m_body(std::move(body)) {}

    std::int32_t GetId() const override { return m_id; }
    std::u16string_view GetName() const override { return u"Test"; }
    std::u16string_view GetLabel() const override { return {}; }
    std::u16string_view GetHelp() const override { return {}; }
    void Execute(std::u16string_view, IMethod*) override
    {
        ++runs;
        m_body();
    }
    std::u16string GetControlKey() const override { return {}; }
    void Cancel() override { isCanceled = true; }
    void SetResponse(std::u16string_view text) override { response = text; }
    bool AddAbortMethod(IMethod&) override { return false; }
    bool HasAbortMethods() const override { return true; }
    bool GetShowStartScreen() const override { return false; }
    void SetShowStartScreen(bool) override {}

    int runs = 0;
    bool isCanceled = false;
    std::u16string response;

private:
    const std::int32_t m_id;
    const std::function<void()> m_body;
};

class OperationsTests : public testing::Test
{
protected:
    TestMethod& AddMethod(std::int32_t id, std::function<void()> body)
    {
        auto method = std::make_unique<TestMethod>(id, std::move(body));
        TestMethod& added = *method;
        methods.AddMethod(std::move(method));
        return added;
    }

    CCommonServices services;
    CMethodStore methods{services};
    COperations operations{services, methods};
};

} // namespace

TEST_F(OperationsTests, RunsOneMethodAtATime)
{
    TestMethod& method = AddMethod(1, [&] {
        EXPECT_TRUE(operations.IsMethodRunning());
        EXPECT_FALSE(operations.CanCancelImmediately());
        EXPECT_TRUE(operations.ExecuteMethod(1, u"UI"));
        EXPECT_TRUE(operations.CancelMethod());
        EXPECT_TRUE(operations.SetMethodResponse(u"yes"));
    });
    EXPECT_TRUE(operations.ExecuteMethodByName(u"Test", u"UI"));

    EXPECT_EQ(method.runs, 1);
    EXPECT_TRUE(method.isCanceled);
    EXPECT_EQ(method.response, u"yes");
    EXPECT_FALSE(operations.IsMethodRunning());
    EXPECT_TRUE(operations.CanCancelImmediately());
    EXPECT_FALSE(operations.CancelMethod());
    EXPECT_FALSE(operations.SetMethodResponse(u"yes"));
}

TEST_F(OperationsTests, GoesOnAfterAMethodThatFails)
{
    AddMethod(1, [] { throw std::runtime_error("failed"); });
    TestMethod& next = AddMethod(2, [] {});
    EXPECT_THROW(operations.ExecuteMethod(1, {}), std::runtime_error);
    EXPECT_FALSE(operations.IsMethodRunning());
    operations.ExecuteMethod(2, {});
    EXPECT_EQ(next.runs, 1);
}

TEST_F(OperationsTests, PassesOverUnknownMethods)
{
    EXPECT_TRUE(operations.ExecuteMethod(4711, {}));
    EXPECT_EQ(operations.GetMethod(4711), nullptr);
    EXPECT_THROW(operations.ExecuteMethodByName(u"Nobody", {}), CBaseException);
}
