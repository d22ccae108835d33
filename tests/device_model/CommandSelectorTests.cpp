#include "device_model/CommandSelector.h"
#include "device_model/CommonServices.h"
#include "runtime/BaseException.h"

#include <gtest/gtest.h>

TEST(CommandSelectorTests, AnswersTheFirstCommandOfEachDirection)
{
    using enum TransferDirection;
    CCommonServices services;
    CCommandSelector selector(services);
    selector.AddCommandForParameter(5, {48, 1, {242, 2}}, Read);
    selector.AddCommandForParameter(5, {3, 0}, Read);
    selector.AddCommandForParameter(6, {4, 0}, Write);

    const CCommandIdentifier& found = selector.GetCommandIdentifierForParameter(5, Read);
    EXPECT_EQ(found.commandNumber, 48);
    EXPECT_EQ(found.transactionNumber, 1);
    EXPECT_EQ(found.index.parameterId, 242);
    EXPECT_EQ(found.index.value, 2);

    EXPECT_FALSE(selector.HasReadCommand(6));
    EXPECT_EQ(selector.GetCommandIdentifierForParameter(6, Write).commandNumber, 4);
    EXPECT_THROW(selector.GetCommandIdentifierForParameter(6, Read), CBaseException);
    EXPECT_THROW(selector.GetCommandIdentifierForParameter(5, Write), CBaseException);
}
