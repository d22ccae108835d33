#include "device_model/IValueValidator.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/methods/IOperations.h"
#include "tests/device_model/DataSetFixture.h"

#include <gmock/gmock.h>

using enum EValueType;
using testing::Return;
using testing::StrictMock;
using testing::Throw;

namespace {

class MockOperations : public IOperations
{
public:
    MOCK_METHOD(bool, ExecuteMethod, (std::int32_t, std::u16string_view), (override));
    MOCK_METHOD(bool, ExecuteMethodByName, (std::u16string_view, std::u16string_view), (override));
    MOCK_METHOD(void, UseMethod, (std::int32_t, const std::function<void(IMethod&)>&), (override));
    MOCK_METHOD(bool, IsMethodRunning, (), (const, override));
    MOCK_METHOD(bool, CloseMethod, (), (override));
    MOCK_METHOD(bool, CancelMethod, (), (override));
    MOCK_METHOD(bool, SetMethodResponse, (std::u16string_view), (override));
    MOCK_METHOD(bool, CanCancelImmediately, (), (const, override));
    MOCK_METHOD(IMethod*, GetMethod, (std::int32_t), (const, override));
    MOCK_METHOD(IMethod*, GetMethodByName, (std::u16string_view), (const, override));
};

class RefuseAll final : public IValueValidator
{
public:
    std::optional<std::u16string> Check(const CPrimitiveParameter&) const override { return u"refused"; }
    bool HandleFailure(const CPrimitiveParameter&) override { return true; }
};

constexpr std::int32_t methodsAfterEdit[] = {7, 8};
constexpr ParameterDefinition plain{1, u"plain", UInt8};
constexpr ParameterDefinition guarded{
    2, u"guarded", UInt8, ParameterHandling::ReadWrite, {.actions = {.preEdit = 6, .postEdit = methodsAfterEdit}}};

} // namespace

using PrimitiveParameterTests = DataSetFixture;

TEST_F(PrimitiveParameterTests, RunsItsMethodsAroundAnEdit)
{
    StrictMock<MockOperations> operations;
    const CPrimitiveParameter& unguarded = factory.CreateParameter(plain);
    EXPECT_TRUE(unguarded.ExecutePreEditAction(operations));
    EXPECT_TRUE(unguarded.ExecutePostEditAction(operations));

    const CPrimitiveParameter& parameter = factory.CreateParameter(guarded);
    const std::u16string_view control = u"UI";
    EXPECT_CALL(operations, ExecuteMethod(6, control)).WillOnce(Return(true));
    EXPECT_CALL(operations, ExecuteMethod(7, control)).WillOnce(Throw(std::runtime_error("no device")));
    EXPECT_CALL(operations, ExecuteMethod(8, control)).WillOnce(Return(true));
    EXPECT_TRUE(parameter.ExecutePreEditAction(operations));
    EXPECT_FALSE(parameter.ExecutePostEditAction(operations));
}

TEST_F(PrimitiveParameterTests, AsksItsValidator)
{
    CPrimitiveParameter& parameter = factory.CreateParameter(plain);
    EXPECT_FALSE(parameter.CheckValue());
    parameter.SetValidator(std::make_unique<RefuseAll>());
    EXPECT_EQ(parameter.CheckValue(), u"refused");

    EXPECT_TRUE(parameter.SetFromEngineeringValue(u"x"));
    EXPECT_EQ(parameter.CheckValue(), u"##EDMERROR_INVALID_NUMBER_FORMAT");
    EXPECT_FALSE(parameter.SetFromEngineeringValue(u"1"));
    EXPECT_EQ(parameter.CheckValue(), u"refused");
}

TEST_F(PrimitiveParameterTests, ValidationCanBeSwitched)
{
    CPrimitiveParameter& parameter = factory.CreateParameter(plain);
    parameter.SetValidator(std::make_unique<RefuseAll>());
    for (const auto& [validates, handlesFailures, isRefused] :
         {std::tuple(true, false, true), {true, true, false}, {false, false, false}}) {
        parameter.SetValidation(validates);
        parameter.SetFailureHandling(handlesFailures);
        EXPECT_EQ(parameter.CheckValue().has_value(), isRefused);
    }
}

TEST_F(PrimitiveParameterTests, ForgetsARefusedTextWithTheEdit)
{
    CPrimitiveParameter& parameter = factory.CreateParameter(plain);
    memory.BeginEdit();
    EXPECT_TRUE(parameter.SetFromEngineeringValue(u"x"));
    memory.CancelEdit();
    EXPECT_FALSE(parameter.CheckValue());
}

TEST_F(PrimitiveParameterTests, FormsKeysFromItsName)
{
    EXPECT_EQ(factory.CreateParameter(plain).GetLabelKey(), u"plain_Label");
    EXPECT_EQ(factory.CreateParameter(plain).GetHelpKey(), u"plain_Help");
}
