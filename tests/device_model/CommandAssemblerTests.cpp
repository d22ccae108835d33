#include "device_model/CommandAssembler.h"
#include "device_model/ICommunicationOptimizer.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/UpdaterBase.h"
#include "runtime/BaseException.h"
#include "tests/device_model/DataSetFixture.h"
#include "tests/support/Hex.h"

using enum EValueType;
using enum ParameterHandling;

namespace {

constexpr ParameterDefinition definitions[] = {
    {1, u"number", UInt16}, {2, u"text", Ascii, ReadWrite, {.length = 3}},
    {3, u"high", UInt8},    {4, u"low", UInt8},
    {5, u"real", Float},    {6, u"wide", UInt16},
};

constexpr CTransactionItem wholeFields[] = {Constant(0xF0), {1}, {2}, {5}};
constexpr CTransactionItem sharedByte[] = {{3, 0xF0}, {4, 0x0F}, {1}};
constexpr CTransactionItem overlappingMasks[] = {{4, 0x0F}, {3, 0xF0}, {6, 0x07}, Constant(9)};
constexpr CTransactionItem sharedWord[] = {{6, 0xFF80}, {3, 0x70}, {4, 0x0F}};
constexpr CTransactionItem brokenPath[] = {{1}, {77}};
constexpr CCommand commands[] = {
    {1, {{{wholeFields, wholeFields}}}},
    {2, {{{sharedByte, sharedByte}}}},
    {3, {{{overlappingMasks, overlappingMasks}}}},
    {4, {{{sharedWord, sharedWord}}}},
    {5, {{{brokenPath, brokenPath}}}},
};

class FailingUpdater final : public CUpdaterBase
{
public:
    using CUpdaterBase::CUpdaterBase;
    void Update() override { throw std::runtime_error("no update"); }
};

class RecordingOptimizer final : public ICommunicationOptimizer
{
public:
    void MarkAsRead(std::int32_t) override {}
    void UnmarkAsRead(std::int32_t parameterId) override { received.push_back(parameterId); }
    bool IsReadRequired(std::int32_t) override { return true; }
    std::vector<std::int32_t> GetCommandParameters(std::int32_t) const override { return {}; }
    void UnmarkCommandParameters(std::int32_t) override {}
    void Reset() override {}

    std::vector<std::int32_t> received;
};

class CommandAssemblerTests : public DataSetFixture
{
protected:
    CommandAssemblerTests()
    {
        for (const ParameterDefinition& definition : definitions)
            factory.CreateParameter(definition);
        for (const CCommand& command : commands)
            assembler.GetCommandStore().AddCommand(command);
        TakeNotifications();
    }

    std::u16string Show(std::int32_t id) { return memory.GetPrimitiveParameter(id).GetEngineeringValue(); }

    CCommandAssembler assembler{services, parameters};
};

} // namespace

TEST_F(CommandAssemblerTests, LaysOutBytesAsTheWireDemands)
{
    struct Case
    {
        std::int32_t command;
        std::u16string_view data;
        std::vector<std::pair<std::int32_t, std::u16string_view>> values;
    };
    const Case cases[] = {
        {1, u"F012344142433F800000", {{1, u"4660"}, {2, u"ABC"}, {5, u"1.00"}}},
        {2, u"5A0102", {{3, u"5"}, {4, u"10"}, {1, u"258"}}},
        {3, u"5A0709", {{3, u"5"}, {4, u"10"}, {6, u"7"}}},
        {4, u"81A5", {{6, u"259"}, {3, u"2"}, {4, u"5"}}},
    };
    for (const auto& [command, data, values] : cases) {
        EXPECT_EQ(assembler.GetResponseLength({command, 0}), data.size() / 2) << command;
        assembler.DisassembleResponse({command, 0}, FromHex(data), nullptr);
        for (const auto& [id, text] : values)
            EXPECT_EQ(Show(id), text) << command << ", parameter " << id;
        EXPECT_EQ(ToHex(assembler.AssembleRequest({command, 0})), data) << command;
    }
}

TEST_F(CommandAssemblerTests, CutsAValueToItsBits)
{
    memory.GetPrimitiveParameter(3).GetValueWrapper().SetUInt8(0x15);
    EXPECT_EQ(ToHex(assembler.AssembleRequest({2, 0})), u"500000");
}

TEST_F(CommandAssemblerTests, StoresWhatHasArrived)
{
    RecordingOptimizer optimizer;
    assembler.DisassembleResponse({2, 0}, FromHex(u"5A0102FFFF"), &optimizer);
    EXPECT_EQ(optimizer.received, (std::vector{3, 4, 1}));

    for (const std::u16string_view tooShort : {u"21", u"2101"}) {
        try {
            assembler.DisassembleResponse({2, 0}, FromHex(tooShort), nullptr);
            ADD_FAILURE();
        } catch (const CBaseException& error) {
            EXPECT_EQ(error.GetCode(), ErrorCode::InvalidCommunicationData);
        }
    }
    EXPECT_EQ(Show(3), u"2");
    EXPECT_EQ(Show(1), u"258");
    EXPECT_THROW(assembler.DisassembleResponse({1, 0}, FromHex(u""), nullptr), CBaseException);
}

TEST_F(CommandAssemblerTests, GoesOnWhenAnUpdaterFails)
{
    memory.GetPrimitiveParameter(3).AddUpdater(std::make_unique<FailingUpdater>(memory));
    assembler.DisassembleResponse({2, 0}, FromHex(u"5A0102"), nullptr);
    EXPECT_EQ(Show(3), u"5");
    EXPECT_EQ(Show(1), u"258");
}

// Bytes behind it would go to, or come from, the wrong parameters.
TEST_F(CommandAssemblerTests, RefusesAnItemThatLeadsNowhere)
{
    EXPECT_THROW(assembler.AssembleRequest({5, 0}), CBaseException);
    EXPECT_THROW(assembler.GetResponseLength({5, 0}), CBaseException);
    EXPECT_THROW(assembler.DisassembleResponse({5, 0}, FromHex(u"000100"), nullptr), CBaseException);
}

TEST_F(CommandAssemblerTests, InvalidatesWhatAResponseWouldHaveBrought)
{
    assembler.InvalidateResponseParameters({2, 0});
    EXPECT_FALSE(memory.GetPrimitiveParameter(1).IsValueValid());
    EXPECT_TRUE(memory.GetPrimitiveParameter(2).IsValueValid());
    using enum UpdateCode;
    EXPECT_EQ(TakeNotifications(), (std::vector<std::pair<UpdateCode, std::u16string>>{
                                       {ValueRefreshed, u"3"}, {ValueRefreshed, u"4"}, {ValueRefreshed, u"1"}}));
}

TEST_F(CommandAssemblerTests, HasNoDataForWhatItDoesNotKnow)
{
    for (const CCommandIdentifier& unknown : {CCommandIdentifier{99, 0}, {1, 1}, {1, 2}, {1, -1}}) {
        EXPECT_EQ(ToHex(assembler.AssembleRequest(unknown)), u"");
        EXPECT_EQ(assembler.GetResponseLength(unknown), 0U);
        assembler.DisassembleResponse(unknown, FromHex(u"0102"), nullptr);
        assembler.InvalidateResponseParameters(unknown);
    }
    EXPECT_TRUE(TakeNotifications().empty());
}

TEST_F(CommandAssemblerTests, EntersCommandsInTheLookup)
{
    static constexpr CCommand other{1};
    static constexpr CCommand high{29999};
    assembler.GetCommandStore().AddCommand(other);
    assembler.GetCommandStore().AddCommand(high);
    EXPECT_EQ(assembler.GetCommandStore().GetCommand(1), &commands[0]);
    EXPECT_EQ(services.GetNameLookup().GetIDForName(u"1"), 30001);
    EXPECT_EQ(services.GetNameLookup().GetIDForName(u"29999"), 29999);

    assembler.GetCommandStore().RemoveCommand(1);
    EXPECT_FALSE(services.GetNameLookup().HasName(u"1"));
}

TEST(CommandTests, ATransactionMayGiveACodeAMeaningOfItsOwn)
{
    static constexpr CHARTResponseCode shared[] = {{5, ResponseCodeType::DataEntryError, u"too few bytes"},
                                                   {7, ResponseCodeType::ModeError, u"protected"}};
    static constexpr CHARTResponseCode own[] = {{5, ResponseCodeType::ProcessError, u"valve moves"}};
    static constexpr CTransaction further[] = {{.responseCodes = own}};
    constexpr CCommand command{.number = 1, .responseCodes = shared, .furtherTransactions = further};

    const auto describe = [&](std::int32_t transaction, std::uint8_t code) {
        const CHARTResponseCode* found = command.FindResponseCode(transaction, code);
        return found ? found->description : u"none";
    };
    EXPECT_EQ(describe(0, 5), u"too few bytes");
    EXPECT_EQ(describe(2, 5), u"valve moves");
    EXPECT_EQ(describe(2, 7), u"protected");
    EXPECT_EQ(describe(3, 7), u"protected");
    EXPECT_EQ(describe(2, 9), u"none");
    EXPECT_FALSE(command.FindTransaction(3));
}
