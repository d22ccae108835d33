#include "device_model/CommonServices.h"
#include "device_model/methods/MethodStore.h"
#include "device_model/methods/Operations.h"
#include "runtime/BaseException.h"
#include "tests/device_model/methods/FakeMethod.h"

#include <functional>
#include <gtest/gtest.h>

namespace {

class TestMethod final : public FakeMethod
{
public:
    TestMethod(std::int32_t id, std::function<void()> body) : FakeMethod(id, u"Test"), m_body(std::move(body)) {}

    void Execute(std::u16string_view, IMethod*) override
    {
        ++runs;
        m_body();
    }
    void Cancel() override { isCanceled = true; }
    void SetResponse(std::u16string_view text) override { response = text; }
    bool HasAbortMethods() const override { return true; }

    int runs = 0;
    bool isCanceled = false;
    std::u16string response;

private:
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

/// A test that a window runs ends by a cancel like any other run.
TEST_F(OperationsTests, UsedMethodCountsAsRunning)
{
    TestMethod& method = AddMethod(1, [] {});
    const auto fail = [&](IMethod& used) {
        EXPECT_EQ(&used, &method);
        EXPECT_TRUE(operations.CancelMethod());
        throw std::runtime_error("canceled");
    };
    EXPECT_THROW(operations.UseMethod(1, fail), std::runtime_error);
    EXPECT_TRUE(method.isCanceled);
    EXPECT_EQ(method.runs, 0);
    EXPECT_FALSE(operations.IsMethodRunning());
}

TEST_F(OperationsTests, PassesOverUnknownMethods)
{
    EXPECT_TRUE(operations.ExecuteMethod(4711, {}));
    EXPECT_EQ(operations.GetMethod(4711), nullptr);
    EXPECT_THROW(operations.ExecuteMethodByName(u"Nobody", {}), CBaseException);
}
