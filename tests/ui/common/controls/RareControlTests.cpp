#include "platform/text/Numbers.h"
#include "platform/window/Indicators.h"
#include "tests/ui/RecordingCore.h"
#include "tests/ui/common/RecordingController.h"
#include "ui/common/controls/CustomDialogControl.h"
#include "ui/common/model/CoreAccess.h"
#include "ui/common/model/ParameterDescription.h"

#include <QClipboard>
#include <QLabel>
#include <QLineEdit>
#include <QProgressBar>
#include <QPushButton>
#include <QTemporaryDir>
#include <QtTest>
#include <gtest/gtest.h>

namespace {

/// Finds widgets by their C++ type. Qt's own search works only for its own types.
template <typename Widget>
std::vector<const Widget*> FindAll(const CFdtControlBase& control)
{
    std::vector<const Widget*> found;
    for (const QWidget* child : control.findChildren<QWidget*>()) {
        if (const auto* const widget = dynamic_cast<const Widget*>(child))
            found.push_back(widget);
    }
    return found;
}

std::vector<bool> FindLitLamps(const CFdtControlBase& control)
{
    std::vector<bool> lamps;
    for (const Led* lamp : FindAll<Led>(control))
        lamps.push_back(lamp->IsOn());
    return lamps;
}

TEST(RareControlTests, ShowTheirValues)
{
    RecordingController controller;
    OneControl bar(u"<FdtFloatBarControl tag='5' horizontalBar='0'/>", controller);
    bar.Show(u"value='150' min='0' max='100' unit='%'>");
    EXPECT_EQ(bar.Find<QProgressBar>().value(), 100);
    EXPECT_EQ(bar.control->GetDataState(), DataState::SemanticError);
    bar.Show(u"value='42.7'>");
    EXPECT_EQ(bar.Find<QProgressBar>().value(), 42);
    EXPECT_EQ(bar.control->GetDataState(), DataState::Normal);

    OneControl gauge(u"<FdtAnalogDisplayControl tag='5'/>", controller);
    for (const char16_t* const data : {u"value=' 12.5' editFormat='%6.2f'>", u"value='-'>", u"unit='%'>"}) {
        gauge.Show(data);
        EXPECT_EQ(FindAll<Gauge>(*gauge.control).at(0)->GetText(), "12.50");
    }
    gauge.Show(u"value='33' deviceValue='12.6' modified='1'>");
    EXPECT_EQ(FindAll<Gauge>(*gauge.control).at(0)->GetText(), "12.60")
        << "The valve isn't where the user wants it yet.";
    gauge.Show(u"value='' available='0'>");
    EXPECT_EQ(FindAll<Gauge>(*gauge.control).at(0)->GetText(), "");

    constexpr std::u16string_view bits = u"<BitEnumerator value='1' label='a'/><BitEnumerator value='2' label='b'/>";
    OneControl lamps(u"<FdtLEDControl tag='5'/>", controller);
    lamps.Show(u"value='2'>" + std::u16string(bits));
    EXPECT_EQ(FindLitLamps(*lamps.control), (std::vector{false, true}));

    OneControl oneBit(u"<FdtBitControl tag='5' bitMask='2'/>", controller);
    oneBit.Show(u"value='2'>" + std::u16string(bits));
    EXPECT_EQ(FindLitLamps(*oneBit.control), std::vector{true});
    for (const char16_t* const unclear : {u"value='x'><BitEnumerator value='2' label='b'/>", u"value='0'>"}) {
        oneBit.Show(unclear);
        EXPECT_EQ(FindLitLamps(*oneBit.control), std::vector{true});
    }
    // The bit for "none of them".
    OneControl noBit(u"<FdtBitControl tag='5'/>", controller);
    noBit.Show(u"value='0'><BitEnumerator value='0' label='Good'/>" + std::u16string(bits));
    EXPECT_EQ(FindLitLamps(*noBit.control), std::vector{true});
    noBit.Show(u"value='' available='0'><BitEnumerator value='0' label='Good'/>");
    EXPECT_EQ(FindLitLamps(*noBit.control), std::vector{false}) << "nobody knows";
}

TEST(RareControlTests, OnlyTheLabelsOfLampsTurnGreyWhenEditingIsNotAllowed)
{
    RecordingController controller;
    controller.isEditAllowed = false;
    OneControl lamp(u"<FdtBitControl tag='5' bitMask='2'/>", controller);
    lamp.Show(u"value='2'><BitEnumerator value='2' label='b' status='failure'/>");
    const QLabel& label = *lamp.control->findChildren<QLabel*>().back();
    const auto grabLamp = [&] { return lamp.control->grab({label.x() - 25, label.y(), 20, 20}).toImage(); };
    const QImage red = grabLamp();
    EXPECT_FALSE(label.isEnabled());

    controller.isEditAllowed = true;
    lamp.view.UpdateEnableStates();
    EXPECT_TRUE(label.isEnabled());
    EXPECT_EQ(grabLamp(), red);
}

struct Address
{
    const char* description;
    std::u16string_view value;
    const char* shown;
    const char* typed;
    std::vector<std::u16string> events;
};

TEST(RareControlTests, TakeAnAddress)
{
    const Address cases[] = {
        {"unchanged", u"value='10.1.0.1'>", "10.1.0.1", "", {}},
        {"spelled otherwise", u"value='010.001.000.001'>", "10.1.0.1", "", {u"5 = 10.1.0.1"}},
        {"three numbers", u"value='1.2.3'>", "0.0.0.0", "", {}},
        {"too large a number", u"value='256.1.1.1'>", "0.0.0.0", "", {}},
        {"no numbers", u"value='a.b.c.d'>", "0.0.0.0", "", {}},
        {"typed", u"value='1.1.1.1'>", "1.1.1.1", "192.168.999", {u"5 = 192.168.255.0"}},
    };
    for (const Address& expected : cases) {
        SCOPED_TRACE(expected.description);
        RecordingController controller;
        OneControl page(u"<FdtIPAddressControl tag='5'/>", controller);
        page.Show(expected.value);
        auto& field = page.Find<QLineEdit>();
        EXPECT_EQ(field.text().toStdString(), expected.shown);
        field.setFocus();
        if (*expected.typed) {
            field.selectAll();
            QTest::keyClick(&field, Qt::Key_Delete);
            field.home(false);
            QTest::keyClicks(&field, expected.typed);
        }
        field.clearFocus();
        EXPECT_EQ(controller.events, expected.events);
    }
}

TEST(RareControlTests, TakeNoPastedAddress)
{
    RecordingController controller;
    OneControl page(u"<FdtIPAddressControl tag='5'/>", controller);
    page.Show(u"value='10.1.0.1'>");
    QApplication::clipboard()->setText("1.2.3.4");
    auto& field = page.Find<QLineEdit>();
    field.selectAll();
    QTest::keyClick(&field, Qt::Key_V, Qt::ControlModifier);
    EXPECT_EQ(field.text(), "10.1.0.1");
}

TEST(RareControlTests, RaiseTheirActions)
{
    RecordingController controller;
    OneControl button(u"<FdtLabelButtonControl tag='reset' actionId='7' label='Counters' buttonText='Reset'/>",
                      controller);
    button.Find<QPushButton>().click();
    EXPECT_EQ(controller.events, std::vector<std::u16string>{u"action 7 reset"});
}

TEST(RareControlTests, ShowAPictureThatCanBeClicked)
{
    const QTemporaryDir folder;
    const QString file = folder.filePath("picture.bmp");
    QImage picture(40, 30, QImage::Format_RGB32);
    picture.fill(Qt::white);
    ASSERT_TRUE(picture.save(file));

    RecordingController controller;
    const OneControl page(u"<FdtImageControl actionId='7' imagePath='" + FromQt(file) + u"'/>", controller);
    EXPECT_EQ(page.control->GetSize(), QSize(40, 30));
    QTest::mouseClick(page.control, Qt::LeftButton);
    EXPECT_EQ(std::exchange(controller.events, {}), std::vector<std::u16string>{u"action 7 "});
    controller.isEditAllowed = false;
    page.control->UpdateEnableState();
    QTest::mouseClick(page.control, Qt::LeftButton);
    EXPECT_TRUE(controller.events.empty());

    CApplicationViewBase view(1, &controller);
    const Xml::Document missing = Xml::Parse(u"<FdtImageControl imagePath='/none.bmp'/>").document;
    EXPECT_EQ(CFdtControlFactory::CreateControl(missing.DocumentElement(), view, &controller), nullptr);
}

TEST(RareControlTests, LendADialogToThePageThatShowsIt)
{
    struct Owner : RecordingController
    {
        CustomDialog* FindDialog(std::int32_t id) const override { return id == 5 ? dialog.get() : nullptr; }
        std::unique_ptr<CustomDialog> dialog = std::make_unique<CustomDialog>();
    } controller;
    {
        const OneControl page(u"<FdtCustomDialogControl tag='5'/>", controller);
        EXPECT_EQ(controller.dialog->parent(), page.control);
        EXPECT_EQ(page.control->GetControlId(), 5);
        EXPECT_EQ(page.control->GetTag(), u""); // or the page would read parameter 5
        const OneControl none(u"<FdtCustomDialogControl tag='6'/>", controller);
    }
    EXPECT_EQ(controller.dialog->parent(), nullptr);
}

TEST(RareControlTests, DescribeAParameter)
{
    const auto describe = [](std::u16string_view element) {
        return ParameterDescription(Xml::Parse(element).document.DocumentElement());
    };
    const ParameterDescription choice = describe(u"<ControlData value='3' valueType='EEnum8' selectedIndex='1'>"
                                                 u"<ChoiceCollection><Choice caption='Shut' tag='3'/>"
                                                 u"<Choice caption='Closed' tag='3' tooltip='No flow'/>"
                                                 u"</ChoiceCollection></ControlData>");
    EXPECT_EQ(choice.shown.FindCaptionOfValue(), u"Closed");
    EXPECT_EQ(choice.shown.choices->GetChoice(1).toolTip, u"No flow");
    EXPECT_EQ(choice.valueType, 60);
    EXPECT_EQ(choice.selectedIndex, 1u);
    using Parts = std::vector<std::int64_t>;
    EXPECT_EQ(describe(u"<ControlData value='2023-05-14' valueType='EDate'/>").timeParts, (Parts{2023, 5, 14}));
    EXPECT_EQ(describe(u"<ControlData value='2023-05' valueType='EDate'/>").timeParts, Parts{});
    EXPECT_EQ(describe(u"<ControlData value='-5' valueType='EFFTimeValue'/>").timeParts, Parts{-5});
    EXPECT_EQ(describe(u"<ControlData valueType='EUInt40'/>").valueType, 0);
    EXPECT_EQ(describe(u"<ControlData stringLength='long'/>").stringLength, -1);
}

TEST(RareControlTests, AskForAParameterThatCantBeDescribedOnlyOnce)
{
    struct Core : RecordingCore
    {
        HRESULT GetParameterDescription(DataSetCode, std::int32_t id, ParameterTypeClass* typeClass,
                                        Text* description) override
        {
            calls.push_back(std::to_string(id));
            *typeClass = id == 1 ? ParameterTypeClass::Numeric : ParameterTypeClass::None;
            *description = u"<ControlData value='" + PrintNumber(calls.size()) + u"'/>";
            return S_OK;
        }
    };
    const ComPtr<Core> core = MakeCom<Core>();
    const CoreAccess access(core.Query<IUnknown>(), DataSetCode::Online, u"");
    CParameterDescriptionFactory factory(access);
    const ParameterDescription* const known = factory.GetParameterDescription(DataSetCode::Online, 1);
    ASSERT_TRUE(known);
    EXPECT_EQ(factory.GetParameterDescription(DataSetCode::Online, 1), known);
    EXPECT_EQ(known->shown.value, u"2");
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(factory.GetParameterDescription(DataSetCode::Online, 2), nullptr);
    EXPECT_EQ(core->calls, (std::vector<std::string>{"1", "1", "2"}));
}

TEST(RareControlTests, DescribeOnlyKnownKindsAndKeepWhatALaterAnswerLacks)
{
    struct Core : RecordingCore
    {
        HRESULT GetParameterDescription(DataSetCode code, std::int32_t, ParameterTypeClass* typeClass,
                                        Text* description) override
        {
            dataSet = code;
            *typeClass = kind;
            *description = text;
            return S_OK;
        }
        DataSetCode dataSet{};
        ParameterTypeClass kind{};
        Text text;
    };
    const ComPtr<Core> core = MakeCom<Core>();
    const CoreAccess access(core.Query<IUnknown>(), DataSetCode::Online, u"");
    CParameterDescriptionFactory factory(access);
    const auto describe = [&](std::int32_t id, int kind, const Text& text) {
        core->kind = ParameterTypeClass(kind);
        core->text = text;
        return factory.GetParameterDescription(DataSetCode::Offline, id);
    };
    EXPECT_TRUE(describe(1, 7, u"<ControlData valueType='EFFValueArray'/>"));
    EXPECT_FALSE(describe(2, 8, u"<ControlData valueType='EUInt8'/>"));
    EXPECT_FALSE(describe(3, 6, u"<ControlData valueType='EUInt8'/>")) << "It is no date.";
    EXPECT_EQ(core->dataSet, DataSetCode::Offline);

    const ParameterDescription* const date = describe(4, 6, u"<ControlData value='2023-05-14' valueType='EDate'/>");
    ASSERT_TRUE(date);
    EXPECT_EQ(describe(4, 6, u"<ControlData value='2024-06' valueType='EDate'/>"), date);
    EXPECT_EQ(describe(4, 6, u"no document"), date);
    EXPECT_EQ(date->shown.value, u"2024-06");
    EXPECT_EQ(date->timeParts, (std::vector<std::int64_t>{2023, 5, 14}));
}

} // namespace
