#include "device_model/PrimitiveParameter.h"
#include "tests/device_model/DataSetFixture.h"

#include <cmath>
#include <limits>

using enum EValueType;

namespace {

constexpr ParameterDefinition definitions[] = {{1, u"uint8", UInt8}, {2, u"uint32", UInt32}, {3, u"int8", Int8},
                                               {4, u"int24", Int24}, {5, u"float", Float},   {6, u"double", Double},
                                               {7, u"date", Date}};

class ValueWrapperTests : public DataSetFixture
{
protected:
    ValueWrapperTests()
    {
        for (const ParameterDefinition& definition : definitions)
            factory.CreateParameter(definition);
    }
    CValueWrapper& Value(std::int32_t id) { return memory.GetPrimitiveParameter(id).GetValueWrapper(); }
};

TEST_F(ValueWrapperTests, ReadsANumberAsAnyTypeThatHoldsIt)
{
    Value(1).SetUInt8(200);
    EXPECT_EQ(Value(1).GetUInt32(), 200u);
    EXPECT_EQ(Value(1).GetInt32(), 200);
    EXPECT_EQ(Value(1).GetDouble(), 200);

    Value(4).SetInt16(-2);
    EXPECT_EQ(Value(4).GetInt32(), -2);
    EXPECT_EQ(Value(4).GetDouble(), -2);
    EXPECT_THROW(Value(4).GetInt16(), std::logic_error);
    EXPECT_THROW(Value(4).GetUInt32(), std::logic_error);

    Value(6).SetFloat(0.5);
    EXPECT_EQ(Value(6).GetDouble(), 0.5);
    EXPECT_THROW(Value(6).GetFloat(), std::logic_error);
    EXPECT_THROW(Value(7).GetDouble(), std::logic_error);
    EXPECT_THROW(Value(5).SetDouble(1), std::logic_error);
}

TEST_F(ValueWrapperTests, ChangesNothingWhenANumberDoesNotFit)
{
    Value(1).SetUInt8(5);
    EXPECT_THROW(Value(1).SetUInt32(256), std::range_error);
    Value(1).SetInt8(-1);
    EXPECT_EQ(Value(1).GetUInt8(), 5);

    Value(3).SetInt32(200);
    EXPECT_EQ(Value(3).GetInt8(), 0);
    EXPECT_THROW(Value(4).SetInt32(-8388609), std::range_error);
}

TEST_F(ValueWrapperTests, HoldsWhatIsNoNumber)
{
    const std::pair<float, std::u16string> values[] = {{std::numeric_limits<float>::quiet_NaN(), u"-/-"},
                                                       {std::numeric_limits<float>::infinity(), u">>>"},
                                                       {-std::numeric_limits<float>::infinity(), u"<<<"}};
    const CPrimitiveParameter& parameter = memory.GetPrimitiveParameter(5);
    for (const auto& [value, text] : values) {
        Value(5).SetFloat(value);
        EXPECT_EQ(parameter.GetEngineeringValue(), text);
        EXPECT_TRUE(parameter.CheckValue());
    }
}

} // namespace
