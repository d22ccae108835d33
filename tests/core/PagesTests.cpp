/*
 * Plays the part of the offline and the online user interface and walks through their pages by XML
 * alone. The navigation yields the entries, an entry yields the layout of its page, and the tags
 * in the layout make up the list for which values are requested. For the online interface, missing
 * values are first read from the device until none is missing. Texts must then be complete, and
 * the answers must match the requested controls in number and order.
 */
#include "interfaces/DTMBaseServices.h"
#include "interfaces/ParameterAccess.h"
#include "interfaces/ui/PropertyNames.h"
#include "interfaces/ui/UserInterfaces.h"
#include "platform/text/Numbers.h"
#include "platform/text/Utf8.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "tests/core/PositionerInstance.h"
#include "tests/support/SkippingClock.h"

#include <gmock/gmock.h>

namespace {

using testing::IsEmpty;

/// A user interface that asks for its pages.
struct Control
{
    ComPtr<IParameterAccess> access;
    Text progId;
    DataSetCode dataSetCode;

    // The parameters of the method and the arguments are separate packs, so an argument may have
    // another type that converts to the parameter. The XML always comes back through the last
    // parameter, which the caller leaves out.
    template <typename... Arguments>
    Xml::Document Get(HRESULT (IParameterAccess::*method)(Arguments...), const auto&... arguments) const
    {
        Text xml;
        EXPECT_EQ((access.Get()->*method)(arguments..., &xml), S_OK);
        return GetXMLLoader().LoadFromString(xml);
    }
};

/// What a user would see of missing texts. No user interface shows the label of a whole page.
std::vector<std::string> FindMissingTexts(const Xml::Document& document)
{
    std::vector<std::string> missing;
    for (const Xml::Node& attribute : document.SelectNodes(u"//@*")) {
        // A text that was not found still starts with "##". For a control with tag 12 and the
        // label "##Name", the result has the line "12 label ##Name".
        if (attribute.Value().starts_with(u"##") && attribute.Parent().Name() != u"GenericView")
            missing.push_back(ToUtf8(attribute.Parent().GetAttribute(u"tag")) + " " + ToUtf8(attribute.Name()) + " " +
                              ToUtf8(attribute.Value()));
    }
    return missing;
}

// The tags 5 and 7 give <ListOfControls><Control tag='5'/><Control tag='7'/></ListOfControls>. The
// order of the controls is kept, and the test relies on it when it compares the answers.
std::u16string ListControls(const std::vector<Xml::Node>& controls)
{
    std::u16string list = u"<ListOfControls>";
    for (const Xml::Node& control : controls)
        list.append(u"<Control tag='").append(control.GetAttribute(u"tag")).append(u"'/>");
    return list + u"</ListOfControls>";
}

/// Has the values read that are not current, and waits for them.
void ReadValues(const Control& control, const std::u16string& list)
{
    // Each round asks for the whole list again and requests what is still marked as unavailable. A
    // request that was not accepted needs no handling of its own, since accepted is ignored and
    // the tag simply turns up in the next round.
    const auto isComplete = [&] {
        const auto missing = control.Get(&IParameterAccess::GetViewData, control.dataSetCode, Text(list))
                                 .SelectNodes(u"/ViewData/ControlData[@available='0']/@tag");
        for (const Xml::Node& tag : missing) {
            VariantBool accepted = VARIANT_FALSE;
            control.access->RequestParameterRead(
                control.dataSetCode, u"page", ParseNumber<std::int32_t>(tag.Value()).value, VARIANT_FALSE, &accepted);
        }
        return missing.empty();
    };
    EXPECT_TRUE(ServeUntil(isComplete)) << ToUtf8(list);
}

} // namespace

// A page is useless with one control that has no value, or with one text that is missing.
TEST(PagesTests, HaveAValueForEachControl)
{
    SkippingClock clock;
    PositionerInstance positioner;
    ASSERT_TRUE(positioner.Connect());
    clock.Skip(std::chrono::minutes(1)); // What the start has left behind is no current value.
    const auto access = positioner.instance.Get<IParameterAccess>();
    VariantBool accepted = VARIANT_FALSE;
    access->ManageEditSession(DataSetCode{2}, EditSessionAction::CheckConsistency, {}, &accepted); // This connects.
    for (const Control& control : {Control{access, u"ZorvikQ50_OfflineUI.UICtrl", DataSetCode{1}},
                                   Control{access, u"ZorvikQ50_OnlineUI.UICtrl", DataSetCode{2}}}) {
        const Xml::Document navigation =
            control.Get(&IParameterAccess::GetLayoutDescription, control.progId, control.dataSetCode);
        EXPECT_THAT(FindMissingTexts(navigation), IsEmpty());
        const std::vector<Xml::Node> entries = navigation.SelectNodes(u"//Entry");
        EXPECT_FALSE(entries.empty());
        for (const Xml::Node& entry : entries) {
            // Failures below name the page, since the loop runs through many of them.
            SCOPED_TRACE(ToUtf8(entry.GetAttribute(u"label")));
            const auto viewId = ParseNumber<std::int32_t>(entry.GetAttribute(u"assignedApplicationViewId")).value;
            const Xml::Document layout =
                control.Get(&IParameterAccess::GetViewLayoutDescription, control.progId, control.dataSetCode, viewId);
            // Both conditions are needed: for an element without a tag, @tag='' is false, so
            // not(@tag='') alone would let it through.
            const std::vector<Xml::Node> controls = layout.SelectNodes(u"//GenericView/*[not(@tag='') and @tag]");
            const std::u16string list = ListControls(controls);
            // The offline values must be there without any reading, so this branch leaves them
            // out. Online, ReadValues has to finish before GetViewData is checked below.
            if (control.dataSetCode == DataSetCode::Online) {
                positioner.instance.Get<IDTMBaseServices>()->SetProperty(Ui::Property::RefreshCustomView, viewId,
                                                                         &accepted);
                ReadValues(control, list);
            }

            const Xml::Document values = control.Get(&IParameterAccess::GetViewData, control.dataSetCode, Text(list));
            EXPECT_THAT(FindMissingTexts(values), IsEmpty());
            const std::vector<Xml::Node> answers = values.DocumentElement().Children();
            // This must be fatal, because the loop below uses the index of an answer for controls
            // as well.
            ASSERT_EQ(answers.size(), controls.size());
            for (std::size_t i = 0; i < answers.size(); ++i)
                EXPECT_EQ(answers[i].GetAttribute(u"tag"), controls[i].GetAttribute(u"tag"));
        }
    }
}
