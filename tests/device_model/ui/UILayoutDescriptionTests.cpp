/*
 * Layout pages are written control by control into an XML document, for methods and for
 * parameters. CUILayoutDescription keeps a current page and a current control: a new view becomes
 * the page for the controls that follow, and the calls that add choices or sizes act on the
 * control added last. CDeviceModelUILayoutDescription builds on this and picks the control from a
 * parameter's type. CSharedUITags places a validator in an element.
 */
#include "device_model/PrimitiveParameter.h"
#include "device_model/ui/DeviceModelUILayoutDescription.h"
#include "device_model/ui/SharedUITags.h"
#include "platform/com/ComError.h"
#include "platform/text/Utf8.h"
#include "runtime/Conversions.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "tests/device_model/DataSetFixture.h"

namespace {

using enum EValueType;

constexpr CPossibleEnumValue bits[] = {{1, u"first", u"first_help"}, {2, u"second"}};
// Element 0 leads to parameter 1, which the first of the cases below creates before the fourth
// uses the array.
constexpr GroupMember elements[] = {{0, 1}};
constexpr GroupDefinition array{46000, u"array", elements};

} // namespace

TEST(UILayoutDescriptionTests, WritesAPageIntoTheLayoutThatIsThere)
{
    // The empty layout in the middle has to be filled where it stands, with the Response still
    // behind it.
    const Xml::Document document =
        GetXMLLoader().LoadFromString(u"<MethodPage><UILayoutDescription/><Response/></MethodPage>");
    CUILayoutDescription page(document);
    // Without a page, adding a control throws, setting a group type returns false, and setting a
    // size is ignored; none of them leaves a trace in the XML.
    EXPECT_THROW(page.AddCaptionControl(1, u"no page yet"), ComError);
    EXPECT_FALSE(page.SetGroupType(1));
    page.SetOverwriteSize(1, 1);

    page.AddGenericView(1);
    page.AddCaptionControl(1, u"Title");
    // Choices and bits are refused unless the last control can hold them, and the false result is
    // the only sign of it.
    EXPECT_FALSE(page.AddChoice(u"a caption has none", u"0"));
    EXPECT_FALSE(page.AddBitEnumerator(u"nor these", 1, u""));
    page.AddStaticTextControl(2, u"static_control", u"");
    // Belongs to the static text above. The zero leaves its attribute out, so that only
    // controlWidth="400" is written.
    page.SetOverwriteSize(400, 0);
    page.AddComboBoxControl(3, u"selection", u"Choose");
    EXPECT_TRUE(page.AddChoice(u"One", u"0"));
    // Still applies to the combo box, since adding a choice does not change which control is
    // current.
    page.SetOverwriteLabelLines(4);
    page.AddTextControl(4, u"text", u"Text", 8);
    page.AddButtonControl(5, u"ok", u"OK", 7);
    EXPECT_TRUE(page.SetGroupType(1));
    // From here on controls would go to view 2, which stays empty. The arguments reach the XML as
    // DummyLayout, autoSizeLables and helpContextId.
    page.AddGenericView(2, PageLayout::Free, true, 9);

    // The comparison covers the order of the attributes too, so a change in the order of writing
    // them fails here.
    EXPECT_EQ(
        ToUtf8(document.DocumentElement().ToXml()),
        R"(<MethodPage><UILayoutDescription><ApplicationArea>)"
        R"(<GenericView layoutManager="SingleColumnLayout" viewId="1">)"
        R"(<FdtCaptionControl controlId="1" label="Title"/>)"
        R"(<FdtStaticTextControl controlId="2" label="" tag="static_control"><OverwriteSize controlWidth="400"/></FdtStaticTextControl>)"
        R"(<FdtComboBoxControl controlId="3" label="Choose" tag="selection" showInstanceDatasetIcon="0"><ChoiceCollection><Choice caption="One" tag="0"/></ChoiceCollection><OverwriteLabelLines labelLines="4"/></FdtComboBoxControl>)"
        R"(<FdtTextControl controlId="4" label="Text" tag="text" stringLength="8" showInstanceDatasetIcon="0"/>)"
        R"(<FdtButtonControl controlId="5" label="OK" tag="ok" actionId="7" groupType="1"/></GenericView>)"
        R"(<GenericView layoutManager="DummyLayout" autoSizeLables="1" helpContextId="9" viewId="2"/>)"
        R"(</ApplicationArea></UILayoutDescription><Response/></MethodPage>)");
}

TEST(UILayoutDescriptionTests, MarksValuesOfTheOfflineDataSet)
{
    CUILayoutDescription page(Xml::Document::Create());
    page.AddGenericView(1);
    // All four controls are added before the first check runs, as the list is built completely
    // before the loop starts.
    for (const Xml::Node& control :
         {page.AddTextControl(1, u"1", u"", 8, true), page.AddPackedAsciiControl(2, u"2", u"", 8, true),
          page.AddComboBoxControl(3, u"3", u"", true), page.AddBitEnumeratedControl(4, u"4", u"", true)})
        EXPECT_EQ(control.GetAttribute(u"showInstanceDatasetIcon"), u"1") << ToUtf8(control.Name());
}

TEST(UILayoutDescriptionTests, AddsWhatTheDocumentLacks)
{
    const Xml::Document document = Xml::Document::Create();
    // Starts from a document without a root, so the layout and its ApplicationArea must be created
    // along with the view.
    CUILayoutDescription(document).AddGenericView(1);
    EXPECT_TRUE(document.SelectSingleNode(u"/UILayoutDescription/ApplicationArea/GenericView"));
}

TEST(SharedUITagsTests, KeepsOneValidator)
{
    const Xml::Document document = GetXMLLoader().LoadFromString(u"<ControlData/>");
    CSharedUITags::SetValidator(document.DocumentElement(), RangeKind::Integer, u"0", u"1");
    // The second call replaces the first validator with its type and limits; a second one beside
    // it would fail the comparison.
    CSharedUITags::SetValidator(document.DocumentElement(), RangeKind::Floating, u"0.5", u"1.5");
    EXPECT_EQ(ToUtf8(document.DocumentElement().ToXml()),
              R"(<ControlData><Validator type="numericRange_double" min="0.5" max="1.5"/></ControlData>)");
}

using DeviceModelUILayoutDescriptionTests = DataSetFixture;

TEST_F(DeviceModelUILayoutDescriptionTests, ChoosesTheControlByTheType)
{
    struct Case
    {
        ParameterDefinition parameter;
        std::u16string_view control;
    };
    // An empty control name stands for a type that gets no control, as with the OctetString.
    static constexpr Case cases[] = {
        {{1, u"a", Int16}, u"FdtNumericControl"},
        {{2, u"b", Float}, u"FdtNumericControl"},
        {{3, u"c", Enum8, {}, {.values = bits}}, u"FdtComboBoxControl"},
        {{4, u"d", Index8, {}, {.arrayId = 46000}}, u"FdtComboBoxControl"},
        {{5, u"e", BitEnum8, {}, {.values = bits}}, u"FdtBitEnumeratedControl"},
        {{6, u"f", PackedAscii, {}, {.length = 8}}, u"FdtPackedAsciiControl"},
        {{7, u"g", Ascii, {}, {.length = 8}}, u"FdtTextControl"},
        {{8, u"h", Date}, u"FdtDatePickerControl"},
        {{9, u"i", OctetString, {}, {.length = 8}}, u""},
    };
    // Must exist before the case that refers to 46000 by its arrayId.
    factory.CreateHARTIndexArray(array);
    for (const Case& testCase : cases) {
        const Xml::Document document = Xml::Document::Create();
        CDeviceModelUILayoutDescription page(document);
        page.AddGenericView(1);
        // The empty text makes the control take its label from the parameter.
        page.AddParameterControl(3, factory.CreateParameter(testCase.parameter), u"");

        const Xml::Node control = document.SelectSingleNode(u"//GenericView/*");
        // Yields an empty node if nothing was added, which is what the last case expects.
        ASSERT_EQ(static_cast<bool>(control), !testCase.control.empty()) << testCase.parameter.id;
        if (!control)
            continue;
        EXPECT_EQ(control.Name(), testCase.control) << testCase.parameter.id;
        EXPECT_EQ(control.GetAttribute(u"tag"), CConversions::long_to_string(testCase.parameter.id));
        EXPECT_TRUE(control.GetAttribute(u"label").ends_with(u"_Label")) << "the parameter's own";
        // The two entries of the bit table become two enumerators; the Enum8 case uses the same
        // table and must not get any.
        EXPECT_EQ(control.SelectNodes(u".//BitEnumerator").size(), testCase.parameter.type == BitEnum8 ? 2U : 0U);
        // Holds for the texts of length 8 as well, unlike AddTextControl, which writes the length
        // it is given.
        EXPECT_FALSE(control.SelectSingleNode(u".//@stringLength"));
    }
}
