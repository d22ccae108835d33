#include "device_model/EnumParameter.h"
#include "device_model/ParameterGroup.h"
#include "device_model/ParameterPath.h"
#include "runtime/BaseException.h"
#include "tests/device_model/DataSetFixture.h"

using enum EValueType;

namespace {

constexpr ParameterDefinition primitives[] = {
    {4, u"value", Float}, {16, u"other", Float}, {762, u"code", Index8}, {9, u"real", Float}};
constexpr GroupMember valueMembers[] = {{0, 4}};
constexpr GroupMember otherMembers[] = {{0, 16}};
constexpr GroupMember elements[] = {{0, 41000, u"*_0_Descr"}, {1, 41001}, {2, 777}};
constexpr GroupMember selected[] = {{36, 46000, u"", u"", ValueOf(762)}, {35, 41000}, {34, 4, u"", u"", 1}};
constexpr GroupMember twice[] = {{3, 4}, {3, 16}};
constexpr GroupDefinition collections[] = {
    {41000, u"first", valueMembers}, {41001, u"second", otherMembers}, {41018, u"primary", selected}};
constexpr GroupDefinition variables{46000, u"variables", elements};
constexpr GroupDefinition faulty{1, u"faulty", twice};

class ParameterPathTests : public DataSetFixture
{
protected:
    ParameterPathTests()
    {
        for (const ParameterDefinition& definition : primitives)
            factory.CreateParameter(definition);
        for (const GroupDefinition& definition : collections)
            factory.CreateCollectionParameter(definition);
        factory.CreateHARTIndexArray(variables);
    }
    std::int32_t Resolve(std::int32_t start, const IndexPath& path)
    {
        const CParameterBase* parameter = ResolveParameterPath(memory, start, path);
        return parameter ? parameter->GetId() : 0;
    }
};

TEST_F(ParameterPathTests, LeadsThroughArraysAndCollections)
{
    EXPECT_EQ(Resolve(46000, {1, 0}), 16);
    EXPECT_EQ(Resolve(46000, {}), 46000);
    EXPECT_EQ(Resolve(4, {7, 8}), 4);
    EXPECT_EQ(Resolve(41018, {35}), 41000);
    EXPECT_EQ(Resolve(99, {0}), 0);

    EXPECT_EQ(Resolve(41018, {36, 0}), 4);
    memory.GetPrimitiveParameter(762).GetValueWrapper().SetUInt8(1);
    EXPECT_EQ(Resolve(41018, {36, 0}), 16);
    memory.GetPrimitiveParameter(9).GetValueWrapper().SetFloat(1.9f);
    EXPECT_EQ(Resolve(46000, {ValueOf(9), 0}), 16);
}

TEST_F(ParameterPathTests, ReadsTheBytesOfAMember)
{
    memory.GetPrimitiveParameter(4).GetValueWrapper().SetFloat(1);
    const auto getBytes = [this](std::int32_t group, std::int32_t member) {
        return dynamic_cast<const CParameterGroup&>(*memory.GetParameter(group)).GetMemberValueBytes(member);
    };
    EXPECT_EQ(getBytes(41000, 0), memory.GetPrimitiveParameter(4).GetRawValue());
    EXPECT_THROW(getBytes(41018, 35), CBaseException) << "a collection";
}

TEST_F(ParameterPathTests, RefusesStepsThatLeadNowhere)
{
    memory.GetPrimitiveParameter(762).GetValueWrapper().SetUInt8(250);
    memory.GetPrimitiveParameter(9).GetValueWrapper().SetFloat(3e9f);
    EXPECT_THROW(Resolve(41018, {36, 0}), CBaseException);
    EXPECT_THROW(Resolve(46000, {ValueOf(9)}), CBaseException);
    EXPECT_THROW(Resolve(46000, {2}), CBaseException);
    EXPECT_THROW(Resolve(41018, {34}), CBaseException);
    EXPECT_THROW(factory.CreateCollectionParameter(faulty), std::invalid_argument);
}

} // namespace
