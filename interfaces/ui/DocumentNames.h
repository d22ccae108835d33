#pragma once

#include <string_view>

/// The driver and its controls exchange documents with these names.
///
/// Some spellings look wrong, and some names occur in two spellings. Both sides rely on them as they are.
namespace Ui {

using XmlName = std::u16string_view;

/// Elements are grouped by document.
namespace Element {

// This document describes the pages of a control. A page has a `TabbedContainer` around it when it is a tab.
//
//     <UILayoutDescription progId="...">
//       <NavigationArea hide="0"><Entry label="Identification" assignedApplicationViewId="7" .../></NavigationArea>
//       <ApplicationArea><GenericView viewId="7" layoutManager="DoubleColumnLayout">
//         <FdtTextControl tag="12"><Location newRow="1" column="0"/></FdtTextControl>
//       </GenericView></ApplicationArea>
//     </UILayoutDescription>
constexpr XmlName UILayoutDescription = u"UILayoutDescription";
constexpr XmlName NavigationArea = u"NavigationArea";
constexpr XmlName Entry = u"Entry";
constexpr XmlName ApplicationArea = u"ApplicationArea";
constexpr XmlName GenericView = u"GenericView";
constexpr XmlName TabbedContainer = u"TabbedContainer";
constexpr XmlName Location = u"Location";
constexpr XmlName OverwriteSize = u"OverwriteSize";
constexpr XmlName OverwriteLabelLines = u"OverwriteLabelLines";
constexpr XmlName Validator = u"Validator";
constexpr XmlName ChoiceCollection = u"ChoiceCollection";
constexpr XmlName Choice = u"Choice";
constexpr XmlName BitEnumeratorList = u"BitEnumeratorList";
constexpr XmlName BitEnumerator = u"BitEnumerator";

// A `NavigationArea` can also hold the state of each page: <ApplicationView viewID="7" state="3" semanticError=""/>
constexpr XmlName ApplicationView = u"ApplicationView";

// A page asks for values with the first document, and gets the second.
//
//     <ListOfControls id="7"><Control tag="12" showInstanceDatasetIcon="0"/></ListOfControls>
//     <ViewData preEditActionFlag="0"><ControlData tag="12" parameterID="12" value="0.5" .../></ViewData>
constexpr XmlName ListOfControls = u"ListOfControls";
constexpr XmlName Control = u"Control";
constexpr XmlName ViewData = u"ViewData";
constexpr XmlName ControlData = u"ControlData";

// This element sets a value of the stored data set: <ApplyData parameterId="12" newValue="0.5"/>
constexpr XmlName ApplyData = u"ApplyData";

// A device method shows such a page. The control returns its `Response`.
//
//     <MethodPage><UILayoutDescription/><ControlData/><Response clicked="1"/></MethodPage>
constexpr XmlName MethodPage = u"MethodPage";
constexpr XmlName Response = u"Response";

// A control supplies the document to print for a function like this:
// <UserDocumentation functionId="3"><DocumentationData/></UserDocumentation>
constexpr XmlName UserDocumentation = u"UserDocumentation";
constexpr XmlName DocumentationData = u"DocumentationData";

// This document lists the observed parameters: <ObserveUIParams><Parameter parameterID="12" .../></ObserveUIParams>
constexpr XmlName ObserveUIParams = u"ObserveUIParams";
constexpr XmlName Parameter = u"Parameter";

} // namespace Element

/// Each kind of control on a page has its own element.
namespace Control {

constexpr XmlName AnalogDisplay = u"FdtAnalogDisplayControl";
constexpr XmlName Bit = u"FdtBitControl";
constexpr XmlName BitEnumerated = u"FdtBitEnumeratedControl";
constexpr XmlName Button = u"FdtButtonControl";
constexpr XmlName Caption = u"FdtCaptionControl";
constexpr XmlName ComboBox = u"FdtComboBoxControl";
constexpr XmlName CustomComboBox = u"FdtCustomComboBoxControl";
constexpr XmlName CustomDialog = u"FdtCustomDialogControl";
constexpr XmlName DatePicker = u"FdtDatePickerControl";
constexpr XmlName EnumText = u"FdtEnumTextControl";
constexpr XmlName FloatBar = u"FdtFloatBarControl";
constexpr XmlName IPAddress = u"FdtIPAddressControl";
constexpr XmlName Image = u"FdtImageControl";
constexpr XmlName LabelButton = u"FdtLabelButtonControl";
constexpr XmlName LED = u"FdtLEDControl";
constexpr XmlName LED2 = u"FdtLEDControl2";
constexpr XmlName Numeric = u"FdtNumericControl";
constexpr XmlName Option = u"FdtOptionControl";
constexpr XmlName PackedAscii = u"FdtPackedAsciiControl";
constexpr XmlName Static = u"FdtStaticControl";
constexpr XmlName StaticText = u"FdtStaticTextControl";
constexpr XmlName Text = u"FdtTextControl";

} // namespace Control

/// The attribute `layoutManager` has one of these values. It tells how a page arranges its controls.
namespace Layout {

constexpr XmlName SingleColumn = u"SingleColumnLayout";
constexpr XmlName DoubleColumn = u"DoubleColumnLayout";
constexpr XmlName Free = u"DummyLayout";

} // namespace Layout

namespace Attribute {

// Pages
constexpr XmlName ViewId = u"viewId";
constexpr XmlName LayoutManager = u"layoutManager";
constexpr XmlName VerticalDivider = u"verticalDivider";
constexpr XmlName ViewHelpContextId = u"helpContextId";
constexpr XmlName AutoSizeLabels = u"autoSizeLables";

// Navigation
constexpr XmlName ProgId = u"progId";
constexpr XmlName Hide = u"hide";
constexpr XmlName AssignedApplicationViewId = u"assignedApplicationViewId";
constexpr XmlName DataStatus = u"dataStatus";
constexpr XmlName State = u"state";
/// Only an `ApplicationView` has this. Pages have `ViewId`.
constexpr XmlName StateViewId = u"viewID";

// Controls on a page
constexpr XmlName Tag = u"tag";
constexpr XmlName ControlId = u"controlId";
constexpr XmlName Label = u"label";
constexpr XmlName StaticText = u"staticText";
constexpr XmlName ImagePath = u"imagePath";
constexpr XmlName ActionId = u"actionId";
constexpr XmlName Icon = u"icon";
constexpr XmlName ButtonText = u"buttonText";
constexpr XmlName Enabled = u"enabled";
constexpr XmlName ShowInstanceDatasetIcon = u"showInstanceDatasetIcon";
constexpr XmlName StringLength = u"stringLength";
constexpr XmlName AutoSize = u"autoSize";
constexpr XmlName EditFormat = u"editFormat";
constexpr XmlName BitMask = u"bitMask";
constexpr XmlName Horizontal = u"horizontal";
constexpr XmlName HorizontalBar = u"horizontalBar";
constexpr XmlName ItemsEachLine = u"itemsEachLine";
constexpr XmlName GroupType = u"groupType";
constexpr XmlName NewRow = u"newRow";
constexpr XmlName Column = u"column";
constexpr XmlName ControlWidth = u"controlWidth";
constexpr XmlName ControlHeight = u"controlHeight";
constexpr XmlName LabelLines = u"labelLines";
constexpr XmlName ControlHelpContextId = u"helpContextID";

// Values of controls
constexpr XmlName Name = u"name";
constexpr XmlName Value = u"value";
/// The device's own value, while the user has entered another one. Only a live value has it.
constexpr XmlName DeviceValue = u"deviceValue";
constexpr XmlName Unit = u"unit";
constexpr XmlName Tooltip = u"tooltip";
constexpr XmlName ValueType = u"valueType";
constexpr XmlName Handling = u"handling";
constexpr XmlName Available = u"available";
constexpr XmlName Modified = u"modified";
constexpr XmlName Refreshing = u"refreshing";
constexpr XmlName Visible = u"visible";
constexpr XmlName Dynamic = u"dynamic";
constexpr XmlName SelectedIndex = u"selectedIndex";
constexpr XmlName SemanticError = u"semanticError";
constexpr XmlName OnlineMethod = u"onlineMethod";
constexpr XmlName PreEditActionFlag = u"preEditActionFlag";
constexpr XmlName ParameterId = u"parameterID";

// Choices, bits and limits
constexpr XmlName Caption = u"caption";
constexpr XmlName Status = u"status";
constexpr XmlName Type = u"type";
constexpr XmlName Min = u"min";
constexpr XmlName Max = u"max";

// What controls send
constexpr XmlName NewValue = u"newValue";
constexpr XmlName FunctionId = u"functionId";
constexpr XmlName Clicked = u"clicked";
constexpr XmlName EditedParameterId = u"parameterId";

} // namespace Attribute

} // namespace Ui
