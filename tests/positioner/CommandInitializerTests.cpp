#include "device_model/CommandAssembler.h"
#include "device_model/CommandSelector.h"
#include "device_model/PrimitiveParameter.h"
#include "positioner/CommandInitializer.h"
#include "positioner/HARTParameterInitializer.h"
#include "positioner/commands/CommandTables.h"
#include "positioner/commands/ParameterCommands.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "tests/device_model/DataSetFixture.h"
#include "tests/runtime/InstalledTexts.h"
#include "tests/support/Hex.h"

#include <array>
#include <set>

namespace {

using enum TransferDirection;

class CommandInitializerTests : public DataSetFixture
{
protected:
    CommandInitializerTests()
    {
        CHARTParameterInitializer(memory, &services).Initialize();
        CCommandInitializer(assembler, selector).Initialize();
    }

    double Get(std::int32_t id) { return memory.GetPrimitiveParameter(id).GetValueWrapper().GetDouble(); }
    void Set(std::int32_t id, std::uint8_t value)
    {
        memory.GetPrimitiveParameter(id).GetValueWrapper().SetUInt8(value);
    }

    void AssignDynamicVariables(std::array<std::uint8_t, 4> codes)
    {
        assembler.DisassembleResponse({50, 0}, codes, nullptr);
    }

    CCommandAssembler assembler{services, parameters};
    CCommandSelector selector{services};
};

template <typename Function>
void ForEachCommand(Function function)
{
    for (const CommandTable* table : deviceCommands) {
        for (const CommandDefinition& definition : *table)
            function(definition.command);
    }
}

} // namespace

TEST_F(CommandInitializerTests, HasAllRowsOfTheTables)
{
    std::set<std::int32_t> numbers;
    std::size_t items = 0;
    std::size_t responseCodes = 0;
    ForEachCommand([&](const CCommand& command) {
        numbers.insert(command.number);
        for (const CTransaction& transaction : command.transactions)
            items += transaction.request.size() + transaction.response.size();
        responseCodes += command.responseCodes.size();
        EXPECT_EQ(assembler.GetCommandStore().GetCommand(command.number), &command);
    });
    EXPECT_EQ(numbers.size(), 104U);
    EXPECT_EQ(items, 981U);
    EXPECT_EQ(responseCodes, 593U);

    const auto entries = ListParameterCommands();
    const auto isIndexed = [](const ParameterCommand& entry) { return entry.identifier.index.parameterId != 0; };
    EXPECT_EQ(std::ranges::count_if(entries, isIndexed), 602);
    EXPECT_EQ(entries.size(), 602U + 501U);

    std::set<std::int32_t> readable;
    std::set<std::int32_t> writable;
    for (const ParameterCommand& entry : entries)
        (entry.direction == Read ? readable : writable).insert(entry.parameterId);
    EXPECT_EQ(readable.size(), 437U);
    EXPECT_EQ(writable.size(), 312U);
    EXPECT_EQ(std::ranges::count_if(readable, [&](std::int32_t id) { return writable.contains(id); }), 304);
}

// As the device's manual states them.
TEST_F(CommandInitializerTests, HasTheStatedDataLengths)
{
    struct Case
    {
        std::int32_t command, transaction;
        std::size_t request, response;
    };
    const Case cases[] = {
        {0, 0, 0, 22},   {1, 0, 0, 5},     {2, 0, 0, 8},     {3, 0, 0, 24},    {6, 0, 2, 2},    {7, 0, 0, 2},
        {8, 0, 0, 4},    {9, 0, 8, 69},    {11, 0, 6, 22},   {12, 0, 0, 24},   {13, 0, 0, 21},  {14, 0, 0, 16},
        {15, 0, 0, 18},  {16, 0, 0, 3},    {17, 0, 24, 24},  {18, 0, 21, 21},  {19, 0, 3, 3},   {20, 0, 0, 32},
        {21, 0, 32, 22}, {22, 0, 32, 32},  {33, 0, 4, 24},   {38, 0, 0, 2},    {38, 1, 2, 2},   {40, 0, 4, 4},
        {41, 0, 0, 0},   {42, 0, 0, 0},    {45, 0, 4, 4},    {46, 0, 4, 4},    {47, 0, 1, 1},   {48, 0, 0, 10},
        {48, 1, 10, 10}, {50, 0, 0, 4},    {51, 0, 4, 4},    {59, 0, 1, 1},    {71, 0, 1, 1},   {76, 0, 0, 1},
        {79, 0, 8, 8},   {95, 0, 0, 6},    {128, 0, 1, 3},   {129, 0, 1, 3},   {130, 0, 3, 3},  {131, 0, 1, 3},
        {132, 0, 3, 3},  {133, 0, 1, 3},   {134, 0, 3, 3},   {135, 0, 0, 2},   {136, 0, 2, 2},  {137, 0, 3, 3},
        {137, 1, 3, 3},  {138, 0, 0, 15},  {139, 0, 13, 13}, {140, 0, 4, 4},   {141, 0, 0, 43}, {142, 0, 1, 3},
        {143, 0, 3, 3},  {144, 0, 0, 5},   {145, 0, 1, 11},  {146, 0, 0, 6},   {147, 0, 6, 6},  {148, 0, 1, 3},
        {149, 0, 3, 3},  {150, 0, 1, 17},  {151, 0, 0, 1},   {152, 0, 1, 1},   {153, 0, 0, 10}, {154, 0, 10, 10},
        {155, 0, 0, 42}, {156, 0, 42, 42}, {157, 0, 0, 1},   {158, 0, 1, 1},   {159, 0, 1, 5},  {160, 0, 1, 1},
        {161, 0, 0, 2},  {162, 0, 2, 2},   {163, 0, 0, 1},   {164, 0, 1, 1},   {165, 0, 0, 1},  {166, 0, 1, 1},
        {167, 0, 0, 2},  {168, 0, 1, 9},   {169, 0, 1, 1},   {170, 0, 1, 5},   {171, 0, 5, 5},  {172, 0, 0, 1},
        {173, 0, 1, 1},  {174, 0, 0, 1},   {175, 0, 1, 1},   {176, 0, 2, 2},   {177, 0, 1, 1},  {178, 0, 0, 2},
        {179, 0, 2, 2},  {180, 0, 1, 1},   {181, 0, 0, 2},   {182, 0, 2, 2},   {183, 0, 0, 2},  {184, 0, 2, 2},
        {185, 0, 0, 1},  {186, 0, 1, 1},   {187, 0, 0, 24},  {188, 0, 0, 1},   {189, 0, 1, 1},  {190, 0, 1, 1},
        {523, 0, 2, 26}, {523, 1, 2, 22},  {524, 0, 26, 26}, {524, 1, 22, 22}, {525, 0, 0, 0},  {526, 0, 1, 1},
        {527, 0, 2, 2},
    };
    for (const auto& [command, transaction, request, response] : cases) {
        const CCommandIdentifier identifier{command, transaction};
        EXPECT_EQ(assembler.AssembleRequest(identifier).size(), request) << command << ", " << transaction;
        EXPECT_EQ(assembler.GetResponseLength(identifier), response) << command << ", " << transaction;
    }
}

TEST_F(CommandInitializerTests, ReadsAndWritesDeviceData)
{
    struct Case
    {
        CCommandIdentifier response;
        std::u16string_view received;
        std::vector<std::pair<std::int32_t, double>> values;
        /// A command that sends the same parameters.
        CCommandIdentifier request;
        std::u16string_view sent;
    };
    const Case cases[] = {
        {{0, 0},
         u"FF123405070102"
         u"0A040A0B0C0607"
         u"002A026012001301",
         {{691, 0x1234},
          {711, 5},
          {712, 7},
          {713, 1},
          {714, 2},
          {715, 1},
          {693, 2},
          {696, 4},
          {716, 0x0A0B0C},
          {717, 6},
          {718, 7},
          {719, 42},
          {700, 2},
          {689, 0x6012},
          {690, 0x13},
          {697, 1}},
         {38, 1},
         u"002A"},
        {{9, 0},
         u"01"
         u"005B3941480000D8"
         u"05002041C80000C0"
         u"FA00FA7FC0000000" // not used
         u"0200FB42C80000C0"
         u"0300FB3F80000040"
         u"040039C000000020"
         u"06002740800000C0"
         u"010039BF000000C0"
         u"00010203",
         {{700, 1},
          {4, 12.5},
          {5, 57},
          {11, 91},
          {12, 3},
          {13, 1},
          {14, 8},
          {67, 25},
          {68, 32},
          {28, 100},
          {40, 1},
          {46, 1},
          {55, -2},
          {59, 2},
          {79, 4},
          {80, 39},
          {16, -0.5},
          {729, 66051}},
         {9, 0},
         u"0005FA0203040601"},
        {{48, 0},
         u"010204081020035A4080",
         {{734, 1}, {735, 2}, {736, 4}, {737, 8}, {738, 16}, {739, 32}, {700, 3}, {701, 64}, {702, 128}},
         {48, 1},
         u"01020408102003004080"},
        {{146, 0},
         u"800100000180",
         {{107, 1}, {106, 0}, {100, 0}, {99, 0}, {92, 1}, {123, 0}, {108, 0}, {139, 0}, {132, 1}, {131, 1}, {124, 0}},
         {147, 0},
         u"800100000180"},
        {{523, 0},
         u"0030210000000000000000000000000000000000000000000034",
         {{445, 2}, {444, 1}, {446, 0}, {491, 3}, {490, 4}},
         {524, 0},
         u"0030210000000000000000000000000000000000000000000034"},
        {{523, 1},
         u"30285600000000000000000000000000000000000065",
         {{493, 5}, {492, 6}, {531, 6}, {530, 5}},
         {524, 1},
         u"30285600000000000000000000000000000000000065"},
    };
    for (const auto& [response, received, values, request, sent] : cases) {
        assembler.DisassembleResponse(response, FromHex(received), nullptr);
        for (const auto& [id, value] : values)
            EXPECT_EQ(Get(id), value) << response.commandNumber << ", parameter " << id;
        EXPECT_EQ(ToHex(assembler.AssembleRequest(request)), sent) << request.commandNumber;
    }
}

// The answer itself may say which element it is about.
TEST_F(CommandInitializerTests, StoresInTheElementThatTheAnswerNames)
{
    Set(251, 0);
    assembler.DisassembleResponse({129, 0}, FromHex(u"020304"), nullptr);
    EXPECT_EQ(Get(245), 0x0304);
    EXPECT_EQ(Get(243), 0);
    EXPECT_EQ(ToHex(assembler.AssembleRequest({130, 0})), u"020304");
}

// A data set begins with code 0 for each dynamic variable, and the user may choose others while responses arrive.
TEST_F(CommandInitializerTests, StoresDynamicVariablesByTheCodesOfTheDevice)
{
    constexpr std::u16string_view response = u"41480000"
                                             u"2742480000"
                                             u"3941C80000"
                                             u"2041200000"
                                             u"FB40800000";
    memory.BeginEdit();
    assembler.DisassembleResponse({3, 0}, FromHex(response), nullptr);
    EXPECT_EQ(Get(751), 12.5);
    EXPECT_EQ(Get(4), 0);
    EXPECT_EQ(Get(5), 57);

    AssignDynamicVariables({6, 0, 5, 2});
    Set(762, 0);
    assembler.DisassembleResponse({3, 0}, FromHex(response), nullptr);
    EXPECT_EQ(Get(79), 50);
    EXPECT_EQ(Get(80), 39);
    EXPECT_EQ(Get(4), 25);
    EXPECT_EQ(Get(5), 57);
    EXPECT_EQ(Get(67), 10);
    EXPECT_EQ(Get(28), 4);
}

TEST_F(CommandInitializerTests, ForgetsTheCodesOfAFormerDevice)
{
    memory.BeginEdit();
    AssignDynamicVariables({6, 0, 5, 2});
    memory.ForgetDeviceValues(); // The next device answers. Its primary variable is another one.
    assembler.DisassembleResponse({1, 0}, FromHex(u"3941C80000"), nullptr);
    EXPECT_EQ(Get(79), 0) << "the next device's position (25 %) was stored as its setpoint";
}

TEST_F(CommandInitializerTests, PassesOverDynamicVariablesThatAreNotUsed)
{
    constexpr std::uint8_t notUsed = 250;
    struct Case
    {
        std::int32_t command;
        std::uint8_t primary, secondary;
        std::u16string_view response;
        std::vector<std::pair<std::int32_t, double>> values;
    };
    const Case cases[] = {
        {1, notUsed, 0, u"FA7FC00000", {}},
        {3,
         0,
         notUsed,
         u"41480000"
         u"3942480000"
         u"FA7FC00000"
         u"2041C80000"
         u"2740800000",
         {{751, 12.5}, {5, 57}, {4, 50}, {68, 32}, {67, 25}, {80, 39}, {79, 4}}},
        {8, 0, notUsed, u"5BFA0001", {{11, 91}, {69, 0}, {81, 1}}},
        {14, notUsed, 0, u"000000FA7FC000007FC000007FC00000", {}},
        {15,
         notUsed,
         0,
         u"0102FA42C80000412000007FC0000001FA04",
         {{752, 1}, {755, 2}, {756, 100}, {757, 10}, {692, 1}, {753, 4}}},
    };
    for (const auto& [command, primary, secondary, response, values] : cases) {
        AssignDynamicVariables({primary, secondary, 5, 6});
        EXPECT_EQ(assembler.GetResponseLength({command, 0}), response.size() / 2) << command;
        assembler.DisassembleResponse({command, 0}, FromHex(response), nullptr);
        for (const auto& [id, value] : values)
            EXPECT_EQ(Get(id), value) << command << ", parameter " << id;
        assembler.InvalidateResponseParameters({command, 0});
    }
}

TEST_F(CommandInitializerTests, FindsTheCommandOfAParameter)
{
    struct Case
    {
        std::int32_t parameter;
        TransferDirection direction;
        std::int32_t command, transaction, index, element;
    };
    const Case cases[] = {
        {240, Read, 128, 0, 242, 2}, {264, Write, 132, 0, 270, 10}, {264, Read, 131, 0, 270, 10},
        {28, Read, 9, 0, 721, 2},    {28, Write, 79, 0, 758, 2},    {201, Read, 150, 0, 203, 2},
        {0, Read, 0, 0, 0, 0},       {700, Read, 0, 0, 0, 0},       {751, Read, 2, 0, 0, 0},
        {762, Read, 50, 0, 0, 0},    {762, Write, 51, 0, 0, 0},     {494, Read, 523, 1, 0, 0},
        {494, Write, 524, 1, 0, 0},  {405, Read, 168, 0, 0, 0},
    };
    for (const auto& [parameter, direction, command, transaction, index, element] : cases) {
        const CCommandIdentifier& found = selector.GetCommandIdentifierForParameter(parameter, direction);
        EXPECT_EQ(found.commandNumber, command) << parameter;
        EXPECT_EQ(found.transactionNumber, transaction) << parameter;
        EXPECT_EQ(found.index.parameterId, index) << parameter;
        EXPECT_EQ(found.index.value, element) << parameter;
    }
    const std::pair<std::int32_t, TransferDirection> without[] = {
        {251, Write}, {15, Read}, {391, Read}, {396, Read}, {396, Write}, {707, Read}, {707, Write}, {721, Read},
    };
    for (const auto& [parameter, direction] : without)
        EXPECT_THROW(selector.GetCommandIdentifierForParameter(parameter, direction), CBaseException) << parameter;
}

TEST_F(CommandInitializerTests, ExplainsEveryResponseCode)
{
    ForEachCommand([](const CCommand& command) {
        for (const CHARTResponseCode& code : command.responseCodes)
            EXPECT_TRUE(InstalledTexts().HasText(code.description)) << ToUtf8(code.description);
    });
}
