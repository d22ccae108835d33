#include "device_model/DateParameter.h"
#include "platform/text/Utf8.h"
#include "runtime/Conversions.h"
#include "tests/device_model/DataSetFixture.h"

#include <array>
#include <functional>

using enum EValueType;
using enum ParameterHandling;

namespace {

constexpr CNumericRange secondRange{20, 30};
constexpr CPossibleEnumValue codes[] = {{57, u"Percent"}, {58, u"*_58_EnumDescr"}};
constexpr CPossibleEnumValue wideCodes[] = {{300, u"a"}, {17000000, u"b"}};

constexpr ParameterDefinition definitions[] = {
    {1, u"byte", UInt8},
    {2, u"percent", UInt8, ReadWrite, {.range = {0, 100}}},
    {3, u"tenths", Int16, ReadWrite, {.format = u"%5.1f", .scale = 0.1, .range = {-1000, 1000}}},
    {4, u"cut", Int16, ReadWrite, {.format = u"%d", .scale = 0.1}},
    {5, u"shifted", Int8, ReadWrite, {.offset = 10}},
    {6, u"int24", Int24},
    {7, u"uint24", UInt24},
    {8, u"uint32", UInt32},
    {9, u"float", Float},
    {10, u"double", Double, ReadWrite, {.format = u"%.3F"}},
    {11, u"twoRanges", Int32, ReadWrite, {.range = {0, 10, &secondRange}}},
    {12, u"enum", Enum8, ReadWrite, {.values = codes}},
    {13, u"enum24", Enum24, ReadWrite, {.values = wideCodes}},
    {14, u"bits", BitEnum8, ReadWrite, {.values = codes}},
    {15, u"tag", PackedAscii, ReadWrite, {.length = 8}},
    {16, u"ascii", Ascii, ReadWrite, {.length = 4}},
    {17, u"bitString", BitString, ReadWrite, {.length = 16}},
    {18, u"octets", OctetString, ReadWrite, {.length = 2}},
    {19, u"date", Date},
    {20, u"index", Index16, ReadWrite, {.arrayId = 46000}},
    {21, u"aligned", Int16, ReadWrite, {.format = u"%5.1f", .scale = 0.1, .range = {0, 500}}},
};

struct Entry
{
    std::int32_t parameter;
    std::u16string text;
    /// What the parameter holds and shows afterwards.
    std::u16string bytes;
    std::u16string shown;
    /// Empty when the text is taken.
    std::u16string message = u"";
};

void PrintTo(const Entry& entry, std::ostream* stream)
{
    *stream << '"' << ToUtf8(entry.text) << '"';
}

const std::u16string noNumber = u"##EDMERROR_INVALID_NUMBER_FORMAT";
const std::u16string wrongText = u"##ENUMPARAMETER_INVALID_VALUE";
const std::u16string noDate = u"##DATEPARAMETER_INVALID_DATE_FORMAT";

const Entry entries[] = {
    {1, u"200", u"C8", u"200"},
    {1, u"-0.4", u"00", u"0"},
    {1, u"2.5", u"03", u"3"},
    {1, u"300", u"00", u"0", u"0 to 255"},
    {1, u"-1", u"00", u"0", u"0 to 255"},
    {1, u"12abc", u"00", u"0", noNumber},
    {1, u"", u"00", u"0", noNumber},
    {1, u"1e400", u"00", u"0", noNumber},
    {1, u"1,5", u"00", u"0", noNumber},
    // A number that fits its type is stored, and the page shows it marked.
    {2, u"100.4", u"64", u"100", u"0 to 100"},
    {2, u"100.000004", u"64", u"100"},
    {2, u"150", u"96", u"150", u"0 to 100"},
    {3, u"-45.66", u"37FE", u"-45.7"},
    {3, u"12.34", u"7B00", u" 12.3"},
    {3, u"150", u"DC05", u"150.0", u"-100.0 to 100.0"},
    {3, u"4000", u"0000", u"  0.0", u"-100.0 to 100.0"},
    {4, u"5.7", u"3900", u"5"},
    {4, u"5000", u"0000", u"0", u"-3276 to 3276"},
    {5, u"3", u"F9", u"3"},
    {5, u"138", u"00", u"10", u"-118 to 137"},
    {6, u"-1", u"FFFFFF", u"-1"},
    {6, u"8388608", u"000000", u"0", u"-8388608 to 8388607"},
    {7, u"16777215", u"FFFFFF", u"16777215"},
    {7, u"16777216", u"000000", u"0", u"0 to 16777215"},
    {8, u"4294967295", u"FFFFFFFF", u"4294967295"},
    {9, u"1.5", u"0000C03F", u"1.50"},
    {9, u"-0.004", u"6F1283BB", u"0.00"},
    {9, u"2e9", u"286BEE4E", u"2E+09"},
    {9, u"1e39", u"00000000", u"0.00", u"-3.4028234663852886e+38 to 3.4028234663852886e+38"},
    {10, u"0.5", u"000000000000E03F", u"0.500"},
    {11, u"25", u"19000000", u"25"},
    {11, u"15", u"0F000000", u"15", u"0 to 10"},
    {12, u"58", u"3A", u"58"},
    {12, u"", u"39", u"57", u"##ENUMPARAMETER_EMPTY_STRING"},
    {12, u"7", u"39", u"57", u"##ENUMPARAMETER_VALUE_NOT_DEFINED"},
    {12, u"256", u"39", u"57", wrongText},
    {12, u"-1", u"39", u"57", wrongText},
    {13, u"17000000", u"2C0100", u"300", wrongText},
    {14, u"64", u"40", u"64"},
    {14, u"0x10", u"00", u"0", wrongText},
    {15, u"abc", u"0420E0820820", u"ABC"},
    {15, u"", u"820820820820", u""}, // Zeros would be "@@@@" in the device.
    {15, u"A{", u"000000000000", u"", u"##EDMERROR_INVALID_PACKED_ASCII_STRING"},
    {15, u"ABCDEFGHI", u"000000000000", u"", u"length 8"},
    {16, u"Ab", u"41620000", u"Ab"},
    {16, u"Abcde", u"00000000", u"", u"length 4"},
    {16, u"\u20AC", u"00000000", u"", u"##EDMERROR_INVALID_ASCII_STRING"},
    {17, u"1000000000000001", u"8001", u"1000000000000001"},
    {17, u"100", u"0000", u"0000000000000000", u"length 16"},
    {17, u"1000000000000002", u"0000", u"0000000000000000", u"##EDMERROR_INVALID_BIT_STRING_FORMAT"},
    {18, u"0aff", u"0AFF", u"0AFF"},
    {18, u"0AF", u"0000", u"0000", u"length 2"},
    {18, u"0AFG", u"0000", u"0000", u"##FF_OCTET_PARAMETER_INVALID_FORMAT"},
    {19, u"2021-02-31", u"1F0279", u"2021-02-31"},
    {19, u"2021-13-05", u"010164", u"2000-01-01", noDate},
    {19, u"2156-01-01", u"010164", u"2000-01-01", noDate},
    {19, u"15.07.2021", u"010164", u"2000-01-01", noDate},
    {20, u"6", u"0600", u"6"},
    {21, u"51", u"FE01", u" 51.0", u"0.0 to 50.0"},
};

class TextEntryTests : public DataSetFixture, public testing::WithParamInterface<Entry>
{
protected:
    TextEntryTests()
    {
        GetLanguageSupport().SetText(u"EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE_FORMATTED", u"%s to %s");
        GetLanguageSupport().SetText(u"EDMERROR_ENGINEERING_VALUE_STRING_LENGTH_EXCEEDED", u"length %d");
    }
    ~TextEntryTests() override { GetLanguageSupport().Clear(); }
};

TEST_P(TextEntryTests, TakesOrRefusesTheText)
{
    const Entry& entry = GetParam();
    CPrimitiveParameter& parameter = factory.CreateParameter(definitions[entry.parameter - 1]);

    const std::u16string message = parameter.SetFromEngineeringValue(entry.text).value_or(u"");

    EXPECT_EQ(message, entry.message);
    const ValueBytes bytes = parameter.GetValueWrapper().GetBytes(ImageView::Working);
    EXPECT_EQ(CConversions::bytes_to_hex_string(bytes), entry.bytes);
    EXPECT_EQ(parameter.GetEngineeringValue(), entry.shown);
}

using StringParameterTests = DataSetFixture;

TEST_F(StringParameterTests, KeepsBytesThatSpellTheSameText)
{
    const std::array<std::uint8_t, 4> filled{'A', 0xFF, 0xFF, 0xFF};
    CPrimitiveParameter& parameter = factory.CreateParameter(definitions[15]);
    memory.BeginEdit();
    memory.SetParameterRawValue(16, filled);
    EXPECT_FALSE(parameter.SetFromEngineeringValue(u"A"));
    EXPECT_FALSE(memory.HasEditChanges());
}

TEST_F(StringParameterTests, StartsWithItsDefaultText)
{
    const ParameterDefinition fitting{1, u"a", PackedAscii, ReadWrite, {.defaultText = u"Pump", .length = 8}};
    EXPECT_EQ(factory.CreateParameter(fitting).GetEngineeringValue(), u"PUMP");
    const ParameterDefinition tooLong{2, u"b", Ascii, ReadWrite, {.defaultText = u"Pump", .length = 3}};
    EXPECT_THROW(factory.CreateParameter(tooLong), std::invalid_argument);
}

using DateParameterTests = DataSetFixture;

TEST_F(DateParameterTests, TakesItsFieldsOneByOne)
{
    auto& date = dynamic_cast<CDateParameter&>(factory.CreateParameter(definitions[18]));
    date.SetYear(2155);
    date.SetMonth(12);
    date.SetDay(31);
    EXPECT_EQ(date.GetEngineeringValue(), u"2155-12-31");

    const std::pair<std::function<void()>, std::string_view> refusals[] = {
        {[&] { date.SetYear(1899); }, "##DATETIME_PARAMETER_INVALID_FORMAT_YEAR"},
        {[&] { date.SetMonth(13); }, "##DATETIME_PARAMETER_INVALID_FORMAT_MONTH"},
        {[&] { date.SetDay(0); }, "##DATETIME_PARAMETER_INVALID_FORMAT_DAYOFMONTH"},
    };
    for (const auto& [set, message] : refusals) {
        try {
            set();
            ADD_FAILURE() << message;
        } catch (const std::range_error& error) {
            EXPECT_EQ(error.what(), message);
        }
    }
    EXPECT_EQ(std::tuple(date.GetYear(), date.GetMonth(), date.GetDay()), std::tuple(2155, 12, 31));
}

INSTANTIATE_TEST_SUITE_P(Entries, TextEntryTests, testing::ValuesIn(entries), [](const auto& test) {
    return ToUtf8(definitions[test.param.parameter - 1].name) + std::to_string(test.index);
});

} // namespace
