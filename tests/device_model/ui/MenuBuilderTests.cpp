/*
 * A constexpr table of menu rows is turned into the XML pages and navigation that the frame shows.
 * The fixture fills a data set with one parameter for each kind of control, registers some methods
 * and adds the tree to a CMenuBuilder; the tests then ask for a view by its id and compare the
 * XML. Visibility, user role and data set decide what a page contains, and the values' states show
 * up in the navigation. The builder remembers for which roles the navigation was last requested,
 * so the order of those calls matters.
 */
#include "device_model/PrimitiveParameter.h"
#include "device_model/ui/MenuBuilder.h"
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

using namespace MenuRows;
using enum EValueType;
using enum ParameterHandling;

// The values 1, 2 and 4 serve as enumeration codes and as single bits alike. The asterisk gives
// way to the parameter's name, so "*_on" becomes "lamps_on" for parameter 5. Only the first has a
// help text, hence only its bit gets a tooltip.
constexpr CPossibleEnumValue codes[] = {{1, u"*_on", u"*_on_help"}, {2, u"*_off"}, {4, u"*_third"}};

// Type and attributes together select the control: parameters 3 and 4 differ in the controlStyle
// alone, yet one becomes a combo box and the other an option control. Likewise 0 and 5 become a
// list of bits and a row of LEDs. The ids are the tags in the expected XML.
constexpr ParameterDefinition parameters[] = {
    {0, u"status", BitEnum8, Read, {.values = codes}},
    {1, u"number", UInt8, ReadWrite, {.editFormat = u"%02d", .range = {0, 10}}},
    {2, u"live", Float, Read, {.isDynamic = true}},
    {3, u"choice", Enum8, ReadWrite, {.values = codes}},
    {4, u"option", Enum8, ReadWrite, {.values = codes, .controlStyle = 2}},
    {5, u"lamps", BitEnum8, Read, {.values = codes, .controlStyle = 1}},
    {6, u"name", Ascii, ReadWrite, {.length = 16}},
    {7, u"tag", PackedAscii, ReadWrite, {.length = 8}},
    {8, u"day", Date},
    {9, u"hidden", UInt8},
    {10, u"second", UInt8, ReadWrite, {.range = {0, 10}}},
    {11, u"third", UInt8},
    {12, u"selection", Index8, ReadWrite, {.arrayId = 41000}},
};
// Element 0 leads to parameter 2. The path {0} in the rows therefore ends in a read-only display
// with tag 2, while {5} finds no element and writes nothing.
constexpr GroupMember members[] = {{0, 2}};
constexpr GroupDefinition collection{41000, u"collection", members};
constexpr ImageDefinition image{60000, u"picture", u"valve_picture"};

// clang-format off
constexpr MenuRow rows[] = {
    Menu(100, u"top"),
        Menu(101, u"controls"),
            Title,
            Caption(u"caption"),
            Parameter(1),
            Parameter(2),
            Parameter(3),
            ReadOnly(3),
            Parameter(4),
            Parameter(5),
            Parameter(0),
            Bits(0, 1 | 4),
            Parameter(6, {.showInstanceDatasetIcon = true, .autoSize = true, .controlWidth = 300, .helpContextId = 7}),
            Parameters(8, 7),
            Parameter(9),
            Parameter(12),
            Parameter(60000),
            ReadOnlyPath(41000, {0}),
            ReadOnlyPath(41000, {5}),
            Parameter(777),
            MethodButton(u"reset"),
            MethodButton(u"planned"),
            MethodButton(u"marked"),
            MethodButton(u"buttonless"),
            Parameter(1, {.isVisible = false}),
            ParameterReference(1),
            MenuItemInfo{.kind = MenuItemKind::StaticText, .text = u"text"},
            MenuItemInfo{.kind = MenuItemKind::Image, .text = u"valve_picture"},
            MenuItemInfo{.kind = MenuItemKind::FloatBar, .id = 2, .options = {.horizontalBar = false}},
            MenuItemInfo{.kind = MenuItemKind::FloatBar, .id = 3},
            MenuItemInfo{.kind = MenuItemKind::CustomDialog, .id = 9},
        EndMenu,
        Menu(102, u"columns", {.helpContextId = 5}),
            Parameter(1),
            ColumnBreak,
            Parameter(2),
            RowBreak,
            Parameter(9),
            Parameter(3),
        EndMenu,
        Menu(103, u"tabs", {.isTabContainer = true}),
            Menu(104, u"tab"),
                Parameter(1),
            EndMenu,
            Menu(105, u"hiddenTab", {.isVisible = false}),
                Parameter(1),
            EndMenu,
            Menu(111, u"besideTabs", {.isSubmenu = true}),
                Parameter(2),
            EndMenu,
        EndMenu,
        Menu(106, u"empty"),
        EndMenu,
        Menu(107, u"broken"),
            MethodButton(u"misspelt"),
        EndMenu,
        Menu(108, u"service", {.roles = UserRoles::OemService}),
            Title,
        EndMenu,
        Menu(109, u"concealed", {.isVisible = false}),
            Title,
            Menu(110, u"below"),
            EndMenu,
        EndMenu,
    EndMenu,
};
// clang-format on
static_assert(AreMenusComplete(rows));
// The first three rows open menus 100 and 101 and close neither, so the check has to reject them.
static_assert(!AreMenusComplete(std::span(rows).first(3)));
// The second text is put before the menus' names: "columns" is found as "Test: columns".
constexpr MenuTree tree{u"Test.UI", u"Test: ", rows};

/// An element a line.
std::string ToLines(const Xml::Node& node)
{
    // The line breaks at both ends match the raw strings below, whose text starts on a new line
    // and ends with one.
    std::string xml = ToUtf8(u'\n' + node.ToXml() + u'\n');
    // The search may resume at the same position, because the inserted line break has already
    // parted the pair that was found there.
    for (std::size_t i = xml.find("><"); i != std::string::npos; i = xml.find("><", i))
        xml.insert(i + 1, 1, '\n');
    return xml;
}

} // namespace

// Holds a data set, four method names and a builder with the tree above, and offers shortcuts that
// cut the page or the navigation out of a layout.
class MenuBuilderTests : public DataSetFixture
{
protected:
    MenuBuilderTests()
    {
        // The qualification is needed, as the fixture's member of the same name hides the table.
        for (const ParameterDefinition& definition : ::parameters)
            factory.CreateParameter(definition);
        factory.CreateCollectionParameter(collection);
        factory.CreateImageParameter(image);
        // Parameter 9 stays in the rows to show that a hidden value gets no control and takes no
        // place in a column.
        memory.GetPrimitiveParameter(9).SetVisible(false);
        for (const std::int32_t id : memory.GetReadableParameterIds()) // as if the device had just sent them
            memory.GetPrimitiveParameter(id).SetTimeStamp(
                std::chrono::floor<std::chrono::seconds>(clock.CurrentTime()));
        // The rows name methods by text, so each name needs an id first. "planned" has an id but
        // no method and is left out of the page without complaint; "misspelt" has no id at all,
        // and its page fails.
        services.GetNameLookup().AddName(20000, u"reset");
        services.GetNameLookup().AddName(20001, u"planned");
        services.GetNameLookup().AddName(20002, u"marked");
        services.GetNameLookup().AddName(20003, u"buttonless");
        marked.icon = u"valve_picture";
        marked.buttonText = u"start";
        buttonless.hasButton = false;
        for (FakeMethod* known : {&method, &marked, &buttonless})
            operations.AddMethod(*known);
        menus.AddMenuTree(tree);
        menus.SetDevicePicture(u"/device.png");
        // Images go through the language support too: the key "valve_picture" yields the path that
        // appears as imagePath and icon.
        GetLanguageSupport().SetText(u"valve_picture", u"/valve.png");
    }
    // The language support is shared by the whole process, and a text left behind would change
    // what later tests see.
    ~MenuBuilderTests() override { GetLanguageSupport().Clear(); }

    std::u16string GetLayout(std::int32_t viewId, std::u16string_view progId = u"Test.UI")
    {
        return menus.GetViewLayoutDescription(UserRoles::Observer, progId, DataSetId::Online, viewId);
    }
    // Takes the last child, since white space may stand before the view in the ApplicationArea.
    // The view must exist, even if it is empty.
    std::string GetPage(std::int32_t viewId)
    {
        const Xml::Document layout = GetXMLLoader().LoadFromString(GetLayout(viewId));
        return ToLines(layout.SelectSingleNode(u"//ApplicationArea").LastChild());
    }
    // Also settles the roles for which GetStates answers next.
    std::string GetNavigation(UserRoles roles)
    {
        return GetNavigationOf(menus.GetLayoutDescription(roles, u"Test.UI", DataSetId::Online));
    }
    // Takes no roles: the answer is for those of the latest GetNavigation, and without such a call
    // the area is empty.
    std::string GetStates()
    {
        return GetNavigationOf(menus.GetNavigationLayoutDescription(u"Test.UI", DataSetId::Online));
    }
    static std::string GetNavigationOf(std::u16string_view layout)
    {
        return ToLines(GetXMLLoader().LoadFromString(layout).SelectSingleNode(u"//NavigationArea"));
    }

    ManualClock clock;
    FakeMethod method{20000, u"reset"};
    FakeMethod marked{20002, u"marked"};
    FakeMethod buttonless{20003, u"buttonless"};
    // Must stay above the builder, whose constructor takes it; members are initialized in the
    // order of their declaration.
    FakeOperations operations{services.GetNameLookup()};
    CMenuBuilder menus{services, DataSetFixture::parameters, operations};
};

// Without a language, texts show their keys.
TEST_F(MenuBuilderTests, WritesAControlForEachItem)
{
    // Controls come in the order of the rows. Bits(0, 1 | 4) splits into one control for each bit
    // of the mask, and Parameters(8, 7) keeps the order given. Nothing is written for the hidden
    // parameter 9, the unknown id 777, the methods "planned" and "buttonless", the invisible item,
    // the reference, or the float bar of parameter 3, which is an enumeration. The custom dialog
    // with id 9 appears although parameter 9 is hidden.
    EXPECT_EQ(GetPage(101), R"(
<GenericView viewId="101" label="##{controls_Label}" layoutManager="SingleColumnLayout">
<FdtCaptionControl label="##controls_Label"/>
<FdtCaptionControl label="##caption"/>
<FdtNumericControl tag="1" showInstanceDatasetIcon="0" editFormat="%02d"/>
<FdtAnalogDisplayControl tag="2" showInstanceDatasetIcon="0"/>
<FdtCustomComboBoxControl tag="3" showInstanceDatasetIcon="0"/>
<FdtEnumTextControl tag="3" showInstanceDatasetIcon="0" enabled="0"/>
<FdtOptionControl tag="4" showInstanceDatasetIcon="0" enabled="1" horizontal="0" itemsEachLine="4294967295">
<ChoiceCollection>
<Choice caption="##option_on" tag="1"/>
<Choice caption="##option_off" tag="2"/>
<Choice caption="##option_third" tag="4"/>
</ChoiceCollection>
</FdtOptionControl>
<FdtLEDControl tag="5" showInstanceDatasetIcon="0">
<BitEnumeratorList>
<BitEnumerator label="##lamps_on" value="1" status="ok" tooltip="##lamps_on_help"/>
<BitEnumerator label="##lamps_off" value="2" status="ok"/>
<BitEnumerator label="##lamps_third" value="4" status="ok"/>
</BitEnumeratorList>
</FdtLEDControl>
<FdtBitEnumeratedControl tag="0" showInstanceDatasetIcon="0">
<BitEnumeratorList>
<BitEnumerator label="##status_on" value="1" status="ok" tooltip="##status_on_help"/>
<BitEnumerator label="##status_off" value="2" status="ok"/>
<BitEnumerator label="##status_third" value="4" status="ok"/>
</BitEnumeratorList>
</FdtBitEnumeratedControl>
<FdtBitControl tag="0" showInstanceDatasetIcon="0" bitMask="1">
<BitEnumeratorList>
<BitEnumerator label="##status_on" value="1" status="ok" tooltip="##status_on_help"/>
</BitEnumeratorList>
</FdtBitControl>
<FdtBitControl tag="0" showInstanceDatasetIcon="0" bitMask="4">
<BitEnumeratorList>
<BitEnumerator label="##status_third" value="4" status="ok"/>
</BitEnumeratorList>
</FdtBitControl>
<FdtTextControl tag="6" showInstanceDatasetIcon="1" helpContextID="7" autoSize="1" stringLength="16">
<OverwriteSize controlWidth="300"/>
</FdtTextControl>
<FdtDatePickerControl tag="8" showInstanceDatasetIcon="0"/>
<FdtPackedAsciiControl tag="7" showInstanceDatasetIcon="0"/>
<FdtCustomComboBoxControl tag="12" showInstanceDatasetIcon="0"/>
<FdtImageControl tag="60000" imagePath="/valve.png"/>
<FdtAnalogDisplayControl tag="2" showInstanceDatasetIcon="0" enabled="0"/>
<FdtButtonControl tag="reset" actionId="20000"/>
<FdtLabelButtonControl tag="marked" icon="/valve.png" buttonText="##start" actionId="20002"/>
<FdtStaticTextControl staticText="##text"/>
<FdtImageControl tag="" imagePath="/valve.png"/>
<FdtFloatBarControl tag="2" horizontalBar="0" showInstanceDatasetIcon="0"/>
<FdtCustomDialogControl tag="9"/>
</GenericView>
)");
}

TEST_F(MenuBuilderTests, PlacesControlsInColumns)
{
    // A break applies to the next control that is really written. After the row break comes the
    // hidden parameter 9, so parameter 3 takes the new row: newRow 1, column 0. Parameter 2
    // follows a column break and stays in the row of parameter 1, with newRow 0 and column 1.
    EXPECT_EQ(GetPage(102), R"(
<GenericView viewId="102" label="##{columns_Label}" layoutManager="DoubleColumnLayout" verticalDivider="1" helpContextId="5">
<FdtNumericControl tag="1" showInstanceDatasetIcon="0" editFormat="%02d">
<Location newRow="1" column="0"/>
</FdtNumericControl>
<FdtAnalogDisplayControl tag="2" showInstanceDatasetIcon="0">
<Location newRow="0" column="1"/>
</FdtAnalogDisplayControl>
<FdtCustomComboBoxControl tag="3" showInstanceDatasetIcon="0">
<Location newRow="1" column="0"/>
</FdtCustomComboBoxControl>
</GenericView>
)");
}

TEST_F(MenuBuilderTests, ShowsVisibleTabsAndSubmenusBesideThem)
{
    // Menu 105 is invisible and menu 111 is marked as a submenu, so the container holds the tab
    // 104 alone.
    EXPECT_EQ(GetPage(103), R"(
<TabbedContainer viewId="103">
<GenericView viewId="104" label="##tab_Label" layoutManager="SingleColumnLayout">
<FdtNumericControl tag="1" showInstanceDatasetIcon="0" editFormat="%02d"/>
</GenericView>
</TabbedContainer>
)");
    // The submenu is left out of the container but can be requested as a page of its own.
    EXPECT_EQ(GetPage(111), R"(
<GenericView viewId="111" label="##{besideTabs_Label}" layoutManager="SingleColumnLayout">
<FdtAnalogDisplayControl tag="2" showInstanceDatasetIcon="0"/>
</GenericView>
)");
}

TEST_F(MenuBuilderTests, ShowsThePictureWhereThereIsNothingElse)
{
    EXPECT_EQ(GetPage(106), R"(
<GenericView viewId="106" label="##{empty_Label}" layoutManager="SingleColumnLayout">
<FdtImageControl tag="" imagePath="/device.png"/>
</GenericView>
)");
    // A title does not count as content, so the device's picture is added below it.
    EXPECT_EQ(GetPage(109), R"(
<GenericView viewId="109" label="##{concealed_Label}" layoutManager="SingleColumnLayout">
<FdtCaptionControl label="##concealed_Label"/>
<FdtImageControl tag="" imagePath="/device.png"/>
</GenericView>
)") << "a hidden menu has a page all the same";
}

TEST_F(MenuBuilderTests, AnswersAnEmptyLayoutWithoutAPage)
{
    // A complete layout with an empty view 0, so that whoever asked can still parse the answer.
    const std::u16string emptyLayout =
        u"<UILayoutDescription><NavigationArea/><ApplicationArea enableIconTooltip='1'>\t<GenericView viewId='0' "
        u"layoutManager='SingleColumnLayout'/></ApplicationArea></UILayoutDescription>";
    // Has to exist before the first request, as it reports what is logged from then on.
    const ProcessLog log;
    EXPECT_EQ(GetLayout(101, u"Other.UI"), emptyLayout);
    EXPECT_EQ(GetLayout(999), emptyLayout);
    EXPECT_EQ(GetLayout(108), emptyLayout) << "not for this user";
    // An unknown progId, an unknown view and a view meant for other roles are ordinary requests
    // and leave no entry in the log.
    EXPECT_EQ(log.GetNewEntries(), "");

    // The misspelt method costs the whole page, not just its button, and the log names it.
    EXPECT_EQ(GetLayout(107), emptyLayout);
    EXPECT_NE(log.GetNewEntries().find("misspelt"), std::string::npos);
    // No offline data set has been added to the parameters, and that raises an error instead of
    // giving an empty layout.
    EXPECT_ANY_THROW(menus.GetViewLayoutDescription(UserRoles::All, u"Test.UI", DataSetId::Offline, 101));
}

TEST_F(MenuBuilderTests, ShowsTheUserHisMenus)
{
    EXPECT_EQ(GetStates(), "\n<NavigationArea/>\n") << "nobody has asked for the navigation";

    // Tabs get no entry, but the submenu beside them appears below its container. The invisible
    // menu 109 takes menu 110 below it out of the navigation as well, while the menus without
    // content or with a broken page remain.
    EXPECT_EQ(GetNavigation(UserRoles::OemService), R"(
<NavigationArea hide="0">
<Entry label="##top_Label" assignedApplicationViewId="100" dataStatus="0" semanticError="" tag="RootItem">
<Entry label="##controls_Label" assignedApplicationViewId="101" dataStatus="0" semanticError=""/>
<Entry label="##columns_Label" assignedApplicationViewId="102" dataStatus="0" semanticError=""/>
<Entry label="##tabs_Label" assignedApplicationViewId="103" dataStatus="0" semanticError="">
<Entry label="##besideTabs_Label" assignedApplicationViewId="111" dataStatus="0" semanticError=""/>
</Entry>
<Entry label="##empty_Label" assignedApplicationViewId="106" dataStatus="0" semanticError=""/>
<Entry label="##broken_Label" assignedApplicationViewId="107" dataStatus="0" semanticError=""/>
<Entry label="##service_Label" assignedApplicationViewId="108" dataStatus="0" semanticError=""/>
</Entry>
</NavigationArea>
)");
    EXPECT_NE(GetStates().find("viewID=\"108\""), std::string::npos);

    EXPECT_EQ(GetNavigation(UserRoles::Operator).find("service"), std::string::npos);
    EXPECT_EQ(GetStates().find("viewID=\"108\""), std::string::npos) << "the states are for the same user";
}

TEST_F(MenuBuilderTests, ShowsTheStateOfThePagesValues)
{
    // Menu 200 shows parameters 10, 11 and 0 itself, and parameter 1 lies in the menu below. The
    // two are kept apart to tell a page's own status from the worst one of the whole branch.
    static constexpr MenuRow stateRows[] = {
        Menu(200, u"own"), Parameters(10, 11), Parameter(0), Menu(201, u"below"), Parameter(1), EndMenu, EndMenu,
    };
    static constexpr MenuTree states{u"State.UI", u"", stateRows};
    menus.AddMenuTree(states);
    const auto get = [&](std::u16string_view layout, std::u16string_view query) {
        return ToUtf8(GetXMLLoader().LoadFromString(layout).SelectSingleNode(query).Value());
    };
    // Asks for the layout first, because the navigation's states depend on the roles of that
    // request. The entry's dataStatus covers the menu's own values; the view's state also covers
    // the menus below. Of the error text, the first seven characters are compared, just as many as
    // "##EDMER" has.
    const auto check = [&](std::string_view ownStatus, std::string_view error, std::string_view worstStatus) {
        const std::u16string layout = menus.GetLayoutDescription(UserRoles::All, u"State.UI", DataSetId::Online);
        EXPECT_EQ(get(layout, u"//Entry/@dataStatus"), ownStatus);
        EXPECT_EQ(get(layout, u"//Entry/@semanticError").substr(0, 7), error);
        const std::u16string navigation = menus.GetNavigationLayoutDescription(u"State.UI", DataSetId::Online);
        EXPECT_EQ(get(navigation, u"//ApplicationView[1]/@viewID"), "200") << "a menu stands behind those below it";
        EXPECT_EQ(get(navigation, u"//ApplicationView[1]/@state"), worstStatus);
    };
    const std::string outOfRange = "##EDMER";

    check("0", "", "0");
    memory.BeginEdit();
    // Traces the edits: 7 in parameter 11 is within no limit's reach and gives 3 in both places.
    // 99 in parameter 1 exceeds its range of 0 to 10 and raises the branch to 7, while the page's
    // own status stays 3. Only 99 in parameter 10 brings the page itself to 7, with an error text.
    memory.GetPrimitiveParameter(11).SetFromEngineeringValue(u"7");
    check("3", "", "3");
    memory.GetPrimitiveParameter(1).SetFromEngineeringValue(u"99");
    check("3", "", "7");
    memory.GetPrimitiveParameter(10).SetFromEngineeringValue(u"99");
    check("7", outOfRange, "7");
    memory.CancelEdit();
    check("0", "", "0");

    // An invalid parameter 0 does not show at once, whereas parameter 1 turns the branch to 5
    // immediately. The page's own status is still 0 after ten seconds and becomes 5 after eleven,
    // so the limit itself is not yet too late.
    memory.GetPrimitiveParameter(0).InvalidateValue();
    check("0", "", "0");
    memory.GetPrimitiveParameter(1).InvalidateValue();
    check("0", "", "5");
    clock.Advance(std::chrono::seconds(10));
    check("0", "", "5");
    clock.Advance(std::chrono::seconds(1));
    check("5", "", "5");
}

TEST_F(MenuBuilderTests, AddsAMenuToAPage)
{
    // A menu is found only if its full name, the progId and the roles all fit; otherwise the
    // result is null.
    EXPECT_EQ(menus.FindMenuByName(UserRoles::All, u"Test.UI", u"Test: unknown"), nullptr);
    EXPECT_EQ(menus.FindMenuByName(UserRoles::All, u"Other.UI", u"Test: columns"), nullptr);
    EXPECT_EQ(menus.FindMenuByName(UserRoles::None, u"Test.UI", u"Test: columns"), nullptr);
    const MenuNode* const menu = menus.FindMenuByName(UserRoles::Observer, u"Test.UI", u"Test: columns");
    ASSERT_TRUE(menu);

    const Xml::Document page = GetXMLLoader().LoadFromString(
        u"<ApplicationArea><GenericView viewId='102'><FdtCaptionControl/></GenericView></ApplicationArea>");
    menus.BuildContainerViewXml(*menu, memory, page.DocumentElement());
    EXPECT_EQ(page.SelectNodes(u"//GenericView").size(), 1U);
    // The controls join the view that is already there: its caption plus parameters 1, 2 and 3
    // make four, as parameter 9 is hidden.
    EXPECT_EQ(page.SelectNodes(u"//GenericView/*").size(), 4U);
}

TEST_F(MenuBuilderTests, FindsWhatTheTreesContain)
{
    // clang-format off
    static constexpr MenuRow moreRows[] = {
        Menu(102, u"again"),
            AutoMenu({.label = u"first"}),
                Parameter(3, {.helpContextId = 9}),
            EndMenu,
            AutoMenu({.label = u"second", .isTabContainer = true}, u"named"),
                AutoMenu({.label = u"tab"}),
                EndMenu,
            EndMenu,
        EndMenu,
    };
    // clang-format on
    static constexpr MenuTree more{u"More.UI", u"More: ", moreRows};
    // Menu 102 and parameter 3 now occur in both trees, and the lookups below return those of the
    // tree added last.
    menus.AddMenuTree(more);

    ASSERT_TRUE(menus.FindMenu(102));
    EXPECT_EQ(menus.FindMenu(102)->header.name, u"again");
    // Generated ids are not found here, although a page can be requested by them, as the last
    // check shows.
    EXPECT_EQ(menus.FindMenu(1000001), nullptr);
    ASSERT_TRUE(menus.FindItem(3));
    EXPECT_EQ(menus.FindItem(3)->options.helpContextId, 9);
    EXPECT_EQ(menus.FindItem(4711), nullptr);
    EXPECT_TRUE(menus.FindPrimitiveParameter(DataSetId::Online, 1));
    // The image has an id in the data set but is no primitive parameter.
    EXPECT_EQ(menus.FindPrimitiveParameter(DataSetId::Online, 60000), nullptr);

    const INameLookup& names = services.GetNameLookup();
    // Menus without an id are numbered from 1000001 in the order of the rows. Those without a name
    // get one made from the number, while "named" gets the tree's prefix like any other menu.
    EXPECT_EQ(names.GetNameForID(1000001), u"MenuItem1000001");
    EXPECT_EQ(names.GetNameForID(1000002), u"More: named");
    EXPECT_EQ(names.GetNameForID(1000003), u"MenuItem1000003");
    EXPECT_NE(GetLayout(1000001, u"More.UI").find(u"FdtCustomComboBoxControl tag=\"3\""), std::u16string::npos);
}
