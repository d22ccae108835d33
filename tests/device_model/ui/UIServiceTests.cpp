#include "device_model/IValueValidator.h"
#include "device_model/ParameterGroup.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/ui/MenuBuilder.h"
#include "device_model/ui/UIService.h"
#include "platform/text/Format.h"
#include "platform/text/Utf8.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "tests/device_model/DataSetFixture.h"
#include "tests/device_model/methods/FakeMethod.h"
#include "tests/device_model/methods/FakeOperations.h"
#include "tests/support/ManualClock.h"
#include "tests/support/ProcessLog.h"

namespace {

using enum EValueType;
using enum ParameterHandling;

constexpr CPossibleEnumValue codes[] = {{1, u"on", u"on_help", BitClass::Normal}, {2, u"off"}, {4, u"*_third"}};
constexpr std::int32_t postEditActions[] = {501, 502};

constexpr ParameterDefinition definitions[] = {
    {1, u"number", UInt8, ReadWrite, {.format = u"%u", .range = {0, 10}}},
    {2, u"live", Float, Read, {.editFormat = u"%3.1f", .unit = u"percent", .isDynamic = true}},
    {3, u"scaled", UInt8, ReadWrite, {.format = u"%5.1f", .scale = 0.5, .range = {0, 100}}},
    {4, u"choice", Enum8, ReadWrite, {.values = codes, .help = u""}},
    {5, u"bits", BitEnum8, Read, {.values = codes}},
    {6, u"name", Ascii, ReadWrite, {.length = 8}},
    {7, u"raw", OctetString, ReadWrite, {.length = 8}},
    {8, u"day", Date},
    {9, u"element", Index8, ReadWrite, {.arrayId = 46000}},
    {10, u"command", UInt8, Write},
    {11, u"prepared", UInt8, ReadWrite, {.actions = {.preEdit = 500, .postEdit = postEditActions}}},
    {12, u"computed", UInt8, None},
};
constexpr GroupMember members[] = {{3, 1, u"*_first"}, {7, 2, u"second"}};
constexpr GroupDefinition array{46000, u"array", members};
constexpr GroupDefinition collection{41000, u"collection", members};
constexpr ImageDefinition image{60000, u"picture", u"valve_picture"};

constexpr MenuRow rows[] = {
    MenuRows::Menu(100, u"page"), MenuRows::ReadOnly(4),           MenuRows::Parameter(1),
    MenuRows::Parameter(4, {}),   MenuRows::MethodButton(u"test"), MenuRows::EndMenu,
};
constexpr MenuTree tree{u"Test.UI", u"", rows};

class UIServiceTests : public DataSetFixture
{
protected:
    UIServiceTests()
    {
        parameters.AddVirtualMemory(offline, DataSetId::Offline);
        for (CVirtualMemory* dataSet : {&memory, &offline}) {
            CParameterFactory creator(*dataSet, dataSet == &memory ? &services : nullptr);
            for (const ParameterDefinition& definition : definitions)
                creator.CreateParameter(definition);
            creator.CreateHARTIndexArray(array);
            creator.CreateCollectionParameter(collection);
            creator.CreateImageParameter(image);
        }
        memory.ForgetDeviceValues(); // From now on, it notes what is known.
        services.GetNameLookup().AddName(20000, u"test");
        operations.AddMethod(method);
        menus.AddMenuTree(tree);
        for (const std::u16string_view key : {u"on", u"off", u"second"})
            GetLanguageSupport().SetText(key, Format(u"Text of %s", key));
        GetLanguageSupport().SetText(u"valve_picture", u"/valve.png");
    }
    ~UIServiceTests() override { GetLanguageSupport().Clear(); }

    Xml::Node Describe(std::int32_t id, DataSetId dataSet = DataSetId::Online)
    {
        return GetXMLLoader().LoadFromString(service.GetParameterDescription(dataSet, id)).DocumentElement();
    }
    Xml::Node GetViewData(std::u16string_view controls)
    {
        const std::u16string request = u"<ListOfControls>" + std::u16string(controls) + u"</ListOfControls>";
        return GetXMLLoader().LoadFromString(service.GetViewData(DataSetId::Online, request)).DocumentElement();
    }
    void SetValue(std::int32_t id, std::u16string_view text)
    {
        EXPECT_EQ(service.SetEngineeringValue(DataSetId::Online, id, text), u"") << id;
    }

    ManualClock clock;
    CVirtualMemory offline{services, u"OfflineParameters", DataSetKind::Offline};
    FakeMethod method{20000, u"test", u"test_label", u"test_help"};
    FakeOperations operations{services.GetNameLookup()};
    CMenuBuilder menus{services, parameters, operations};
    CUIService service{services, parameters, operations, menus};
};

/// "1:5 4:2", or "?" for an element without a tag.
std::string ListValues(const Xml::Node& viewData)
{
    std::string list;
    for (const Xml::Node& control : viewData.Children()) {
        const Xml::Node tag = control.FindAttribute(u"tag");
        list += list.empty() ? "" : " ";
        list += tag ? ToUtf8(Format(u"%s:%s", tag.Value(), control.GetAttribute(u"value"))) : "?";
    }
    return list;
}

} // namespace

// Without a text, a key is shown behind "##".
TEST_F(UIServiceTests, DescribesEachKindOfParameter)
{
    SetValue(1, u"7");
    SetValue(3, u"2.5");
    SetValue(4, u"2");
    SetValue(6, u"{A}");
    SetValue(8, u"2013-03-05");
    SetValue(9, u"7");
    SetValue(10, u"9");
    const struct
    {
        std::int32_t id;
        /// Relative to the element.
        std::u16string_view query;
        std::u16string_view value;
    } cases[] = {
        {1, u"@tag", u"1"},
        {1, u"@parameterID", u"1"},
        {1, u"@name", u"number"},
        {1, u"@label", u"##number_Label"},
        {1, u"@tooltip", u"##number_Help"},
        {1, u"@value", u"7"},
        {1, u"@handling", u"ParameterHandlingBoth"},
        {1, u"@enabled", u""},
        {1, u"@dynamic", u"0"},
        {1, u"@visible", u"1"},
        {1, u"@valueType", u"EUInt8"},
        {1, u"@min", u"0"},
        {1, u"@max", u"10"},
        {1, u"@editFormat", u"%u"},
        {1, u"Validator/@type", u"numericRange"},
        {2, u"@enabled", u"0"},
        {2, u"@handling", u"ParameterHandlingRead"},
        {2, u"@unit", u"##percent"},
        {2, u"@refreshing", u"1"},
        {2, u"@editFormat", u"%3.1f"},
        {2, u"Validator/@type", u"numericRange_double"},
        {3, u"@value", u"  2.5"},
        {3, u"Validator/@type", u"numericRange_double"},
        {4, u"@tooltip", u""},
        {4, u"@selectedIndex", u"1"},
        {4, u"ChoiceCollection/Choice[1]/@caption", u"Text of off"},
        {4, u"ChoiceCollection/Choice[1]/@tag", u"2"},
        {5, u"BitEnumeratorList/BitEnumerator[0]/@status", u"normal"},
        {5, u"BitEnumeratorList/BitEnumerator[0]/@tooltip", u"##on_help"},
        {5, u"BitEnumeratorList/BitEnumerator[2]/@label", u"##bits_third"},
        {5, u"BitEnumeratorList/BitEnumerator[2]/@value", u"4"},
        {5, u"BitEnumeratorList/BitEnumerator[2]/@status", u"ok"},
        {6, u"@value", u"{A}"}, // It looks like a key, but is what the user typed.
        {6, u"@stringLength", u"8"},
        {7, u"@stringLength", u"16"},
        {8, u"@value", u"2013-03-05"},
        {9, u"@selectedIndex", u"7"},
        {9, u"ChoiceCollection/Choice[0]/@caption", u"##array_first"},
        {9, u"ChoiceCollection/Choice[1]/@tag", u"7"},
        {10, u"@value", u""},
        {10, u"@handling", u"ParameterHandlingWrite"},
        {60000, u"@tag", u"60000"},
        {60000, u"@imagePath", u"/valve.png"},
        {41000, u"@tag", u""},
    };
    for (const auto& [id, query, value] : cases) {
        const Xml::Node found = Describe(id).SelectSingleNode(query);
        EXPECT_EQ(ToUtf8(found ? found.Value() : u""), ToUtf8(value)) << id << " " << ToUtf8(query);
    }
    EXPECT_FALSE(Describe(2, DataSetId::Offline).FindAttribute(u"refreshing"));
    EXPECT_EQ(service.GetParameterDescription(DataSetId::Online, 99), u"<ControlData/>");
}

TEST_F(UIServiceTests, TellsTheStateOfAValue)
{
    const auto stateOf = [&](std::int32_t id, DataSetId dataSet = DataSetId::Online) {
        const Xml::Node description = Describe(id, dataSet);
        return ToUtf8(Format(u"%s %s %s", description.GetAttribute(u"available"), description.GetAttribute(u"modified"),
                             description.GetAttribute(u"semanticError")));
    };
    memory.BeginEdit();
    for (const std::int32_t id : {1, 4}) {
        EXPECT_EQ(stateOf(id), "0 0 ") << "nobody has read it";
        memory.SetParameterRawValue(id, memory.GetPrimitiveParameter(id).GetRawValue());
    }
    EXPECT_EQ(stateOf(1), "1 0 ");
    service.SetEngineeringValue(DataSetId::Online, 1, u"11");
    EXPECT_EQ(stateOf(1), "1 1 ##EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE_FORMATTED");

    clock.Advance(std::chrono::seconds(11));
    EXPECT_EQ(stateOf(4), "0 0 ");
    EXPECT_EQ(stateOf(4, DataSetId::Offline), "1 0 ");
    // The device never tells these: a command, what a method computes, and a picture.
    for (const std::int32_t id : {10, 12, 60000})
        EXPECT_EQ(stateOf(id), "1 0 ") << id;
    service.SetMaxValueAge(11);
    EXPECT_EQ(stateOf(4), "1 0 ");
    memory.GetPrimitiveParameter(4).InvalidateValue();
    EXPECT_EQ(stateOf(4), "0 0 ");

    memory.SetParameterRawValue(4, std::array<std::uint8_t, 1>{1});
    EXPECT_EQ(stateOf(4), "1 0 ");
    memory.ForgetDeviceValues();
    EXPECT_EQ(stateOf(4), "0 0 ");
}

// The device may have another value than the data set, which starts with defaults.
TEST_F(UIServiceTests, AValueThatTheDeviceHasNotToldIsChangedOnceItIsEntered)
{
    constexpr std::int32_t number = 1;
    constexpr std::int32_t command = 10;
    for (CVirtualMemory* dataSet : {&memory, &offline})
        dataSet->BeginEdit();
    memory.ForgetDeviceValues();
    const auto stateOf = [&](std::int32_t id, DataSetId dataSet = DataSetId::Online) {
        const Xml::Node description = Describe(id, dataSet);
        return ToUtf8(Format(u"%s %s", description.GetAttribute(u"modified"), description.GetAttribute(u"value")));
    };
    const auto enter = [&] {
        SetValue(number, u"0");
        SetValue(command, u"0");
        EXPECT_TRUE(memory.HasEditChanges());
        EXPECT_EQ(memory.GetEditedParameterIds(), (std::vector<std::int32_t>{number, command}));
        EXPECT_EQ(stateOf(number), "1 0");
        EXPECT_EQ(stateOf(command), "1 0") << "the user must see what he is about to write";
    };
    const std::function<void()> ends[] = {
        [&] { EXPECT_TRUE(memory.ApplyEdit()); },
        [&] { memory.CancelEdit(); },
        [&] {
            for (const std::int32_t id : {number, command})
                memory.SetParameterRawValue(id, std::array<std::uint8_t, 1>{0});
        },
    };
    for (const auto& end : ends) {
        enter();
        end();
        EXPECT_FALSE(memory.HasEditChanges());
        EXPECT_FALSE(memory.ApplyEdit());
        EXPECT_EQ(stateOf(number), "0 0");
        EXPECT_EQ(stateOf(command), "0 ");
    }

    SetValue(number, u"0");
    EXPECT_EQ(stateOf(number), "0 0") << "the device has just told it";
    SetValue(command, u"0");
    EXPECT_EQ(stateOf(command), "1 0") << "another master may have changed it";

    EXPECT_EQ(service.SetEngineeringValue(DataSetId::Offline, command, u"0"), u"");
    EXPECT_EQ(stateOf(command, DataSetId::Offline), "0 ");
}

// A validator may be code of the device that goes wrong.
TEST_F(UIServiceTests, KeepsAFailureToItsParameter)
{
    struct BrokenValidator final : IValueValidator
    {
        std::optional<std::u16string> Check(const CPrimitiveParameter&) const override
        {
            throw std::runtime_error("broken");
        }
    };
    for (const std::int32_t id : {1, 3})
        SetValue(id, u"0");
    memory.GetPrimitiveParameter(4).SetValidator(std::make_unique<BrokenValidator>());
    const ProcessLog log;
    EXPECT_EQ(ListValues(GetViewData(u"<Control tag='1'/><Control tag='4'/><Control tag='3'/>")), "1:0 ? 3:  0.0");
    EXPECT_NE(log.GetNewEntries().find("broken"), std::string::npos);
}

TEST_F(UIServiceTests, NamesTheClassOfAParameter)
{
    using enum ParameterTypeClass;
    const std::pair<std::int32_t, ParameterTypeClass> cases[] = {
        {1, Numeric},
        {2, Numeric},
        {4, Choice},
        {5, BitEnumeration},
        {6, ParameterTypeClass::Text},
        {7, ParameterTypeClass::Text},
        {8, DateAndTime},
        {9, Choice},
        {60000, Custom},
        {46000, Custom},
        {41000, None},
        {99, None},
    };
    for (const auto& [id, typeClass] : cases)
        EXPECT_EQ(service.GetParameterTypeClass(DataSetId::Online, id), typeClass) << id;
}

// A device may have types that need a parameter class of their own.
TEST_F(UIServiceTests, DescribesCustomTypesWithABuilderOfTheirOwn)
{
    static constexpr ParameterDefinition duration{20, u"duration", FFDuration};
    struct DurationParameter final : CPrimitiveParameter
    {
        explicit DurationParameter(IVirtualMemory& memory) : CPrimitiveParameter(memory, duration, 6) {}
        std::u16string PrintValue(ImageView) const override { return u"2 h"; }
        std::optional<std::u16string> SetFromEngineeringValue(std::u16string_view) override { return u""; }
        void ApplyDefaultValue() override {}
    };
    struct DurationBuilder final : CParameterDescriptionBuilder
    {
        void AddCustomAttributes(const CPrimitiveParameter&, Xml::Node element) const override
        {
            element.SetAttribute(u"longest", u"9 h");
        }
        ParameterTypeClass GetCustomTypeClass(const CPrimitiveParameter&) const override
        {
            return ParameterTypeClass::DateAndTime;
        }
    };
    memory.RegisterParameter(std::make_unique<DurationParameter>(memory));
    memory.ForgetDeviceValues();
    memory.SetParameterRawValue(20, std::array<std::uint8_t, 6>{});
    EXPECT_EQ(Describe(20).GetAttribute(u"valueType"), u"EFFDuration");
    EXPECT_EQ(Describe(20).GetAttribute(u"value"), u"2 h");
    EXPECT_EQ(service.GetParameterTypeClass(DataSetId::Online, 20), ParameterTypeClass::Custom);

    service.SetParameterDescriptionBuilder(std::make_unique<DurationBuilder>());
    EXPECT_EQ(Describe(20).GetAttribute(u"longest"), u"9 h");
    EXPECT_EQ(GetViewData(u"<Control tag='20'/>").FirstChild().GetAttribute(u"longest"), u"9 h");
    EXPECT_EQ(service.GetParameterTypeClass(DataSetId::Online, 20), ParameterTypeClass::DateAndTime);
    EXPECT_EQ(Describe(1).FindAttribute(u"longest"), Xml::Node());
}

TEST_F(UIServiceTests, AnswersForEachControlInOrder)
{
    SetValue(1, u"5");
    const Xml::Node answer = GetViewData(u"<Control tag='1'/><Control tag='test'/><Control tag='unknown'/><Control "
                                         u"tag=''/><Control tag='99'/><Control tag='-1'/>"
                                         u"<Control tag='1' showInstanceDatasetIcon='1'/>");
    EXPECT_EQ(ListValues(answer), "1:5 test: ? 1:0");
    EXPECT_EQ(answer.Children()[1].ToXml(), u"<ControlData tag=\"test\" label=\"##test_label\" name=\"\" "
                                            u"tooltip=\"##test_help\" onlineMethod=\"1\"/>");
}

TEST_F(UIServiceTests, TellsWhetherMethodsRunBeforeAnEdit)
{
    EXPECT_EQ(GetViewData(u"").ToXml(), u"<ViewData preEditActionFlag=\"0\"/>");
    EXPECT_EQ(GetViewData(u"<Control tag='1'/>").GetAttribute(u"preEditActionFlag"), u"0");
    EXPECT_EQ(GetViewData(u"<Control tag='11'/><Control tag='1'/>").GetAttribute(u"preEditActionFlag"), u"1");
}

// The values of an earlier request would pass for current ones of this one.
TEST_F(UIServiceTests, AnswersAFailedRequestWithNothing)
{
    GetViewData(u"<Control tag='1'/>");
    for (const std::u16string_view request :
         {u"<ListOfControls>",
          u"<ListOfControls><Control tag='1' showInstanceDatasetIcon='maybe'/></ListOfControls>"}) {
        const ProcessLog log;
        EXPECT_EQ(service.GetViewData(DataSetId::Online, request), u"<ViewData />");
        EXPECT_NE(log.GetNewEntries().find("];1;"), std::string::npos);
    }
}

TEST_F(UIServiceTests, AnswersForAPage)
{
    const auto getPage = [&](std::int32_t viewId) {
        return GetXMLLoader()
            .LoadFromString(service.GetViewData(UserRoles::All, u"Test.UI", DataSetId::Online, viewId))
            .DocumentElement();
    };
    EXPECT_EQ(ListValues(getPage(100)), "4: 1: 4: test:") << "nobody has read them";
    SetValue(1, u"0");
    SetValue(4, u"1");
    const Xml::Node page = getPage(100);
    EXPECT_EQ(ListValues(page), "4:1 1:0 4:1 test:");
    EXPECT_EQ(page.Children()[0].GetAttribute(u"enabled"), u"0");
    EXPECT_FALSE(page.Children()[2].FindAttribute(u"enabled"));
    EXPECT_EQ(ListValues(getPage(7)), "");
}

TEST_F(UIServiceTests, SaysWhyAValueIsRefused)
{
    const struct
    {
        std::int32_t id;
        std::u16string_view text;
        std::u16string_view answer;
    } cases[] = {
        {1, u"3", u""},
        {1, u"three", u"##EDMERROR_INVALID_NUMBER_FORMAT"},
        {4, u"9", u"##ENUMPARAMETER_VALUE_NOT_DEFINED"},
        {99, u"3", u"##UISERVICE_NONEXISTENT_PARAM"},
        {60000, u"3", u"##UISERVICE_NONEXISTENT_PARAM"},
    };
    for (const auto& [id, text, answer] : cases)
        EXPECT_EQ(service.SetEngineeringValue(DataSetId::Online, id, text), answer) << id;
    EXPECT_EQ(service.SetEngineeringValue(DataSetId::None, 1, u"3"), u"##UISERVICE_UNKNOWN_ERROR");
    EXPECT_EQ(Describe(1).GetAttribute(u"value"), u"3");
    EXPECT_EQ(Describe(1, DataSetId::Offline).GetAttribute(u"value"), u"0");
}

TEST_F(UIServiceTests, RunsMethodsAroundEdits)
{
    const auto takeExecuted = [&] { return std::exchange(operations.executed, {}); };
    service.ExecutePreEditActions(
        DataSetId::Online,
        u"<ListOfControls><Control tag='test'/><Control tag='99'/><Control tag='11'/></ListOfControls>");
    EXPECT_EQ(takeExecuted(), std::vector<std::int32_t>{500});
    const std::u16string_view layout = u"<UILayoutDescription><ApplicationArea><GenericView viewId='5'><A tag='11'/>"
                                       u"</GenericView></ApplicationArea></UILayoutDescription>";
    service.ExecutePreEditActions(DataSetId::Online, layout, 5);
    service.ExecutePreEditActions(DataSetId::Online, layout, 6);
    service.ExecutePreEditActions(DataSetId::Online, u"<broken", 5);
    EXPECT_EQ(takeExecuted(), std::vector<std::int32_t>{500});

    EXPECT_TRUE(service.ExecutePostEditAction(DataSetId::Online, 11));
    EXPECT_EQ(takeExecuted(), (std::vector<std::int32_t>{501, 502}));
    EXPECT_FALSE(service.ExecutePostEditAction(DataSetId::Online, 60000));
}
