#include "device_model/CommonServices.h"
#include "device_model/ParameterFactory.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/methods/MethodVariableVM.h"

#include <gtest/gtest.h>

using enum EValueType;

TEST(MethodVariableVMTests, KeepsTheFirstVariableOfAName)
{
    static constexpr ParameterDefinition variables[] = {
        {0, u"count", Int16}, {1, u"Count", Int16}, {2, u"count", Date}};
    CCommonServices services;
    CMethodVariableVM memory(services, u"MethodLocalVariables");
    CParameterFactory factory(memory);
    for (const ParameterDefinition& variable : variables)
        EXPECT_EQ(&factory.CreateParameter(variable).GetDefinition(), &variable);

    EXPECT_EQ(memory.GetRegisteredParameterIds(), (std::vector<std::int32_t>{0, 1}));
    EXPECT_EQ(memory.GetNumericVariable(u"count")->GetId(), 0);
    EXPECT_EQ(memory.GetPrimitiveVariable(u"Count")->GetId(), 1);
    EXPECT_EQ(memory.GetVariable(u"missing"), nullptr);
}
