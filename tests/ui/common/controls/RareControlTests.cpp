#include "platform/window/Indicators.h"
#include "tests/ui/common/RecordingController.h"
#include "ui/common/controls/CustomDialogControl.h"
#include "ui/common/model/ParameterDescription.h"

#include <QLabel>
#include <QLineEdit>
#include <QProgressBar>
#include <QPushButton>
#include <QtTest>
#include <gtest/gtest.h>

namespace {

std::vector<bool> FindLitLamps(const CFdtControlBase& control)
{
    std::vector<bool> lamps;
    for (const QWidget* widget : control.findChildren<QWidget*>()) {
        if (const auto* const lamp = dynamic_cast<const Led*>(widget))
            lamps.push_back(lamp->IsOn());
    }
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

    OneControl address(u"<FdtIPAddressControl tag='5'/>", controller);
    address.Show(u"value='010.001.000.001'>");
    EXPECT_EQ(address.Find<QLineEdit>().text(), "10.1.0.1");
    for (const char16_t* const wrong : {u"value='1.2.3'>", u"value='256.1.1.1'>", u"value='a.b.c.d'>"}) {
        address.Show(wrong);
        EXPECT_EQ(address.Find<QLineEdit>().text(), "0.0.0.0");
    }

    constexpr std::u16string_view bits = u"<BitEnumerator value='1' label='a'/><BitEnumerator value='2' label='b'/>";
    OneControl lamps(u"<FdtLEDControl tag='5'/>", controller);
    lamps.Show(u"value='2'>" + std::u16string(bits));
    EXPECT_EQ(FindLitLamps(*lamps.control), (std::vector{false, true}));

    OneControl oneBit(u"<FdtBitControl tag='5' bitMask='2'/>", controller);
    oneBit.Show(u"value='2'>" + std::u16string(bits));
    EXPECT_EQ(FindLitLamps(*oneBit.control), std::vector{true});
}

TEST(RareControlTests, RaiseTheirActions)
{
    RecordingController controller;
    OneControl button(u"<FdtLabelButtonControl tag='reset' actionId='7' label='Counters' buttonText='Reset'/>",
                      controller);
    button.Find<QPushButton>().click();
    EXPECT_EQ(controller.events, std::vector<std::u16string>{u"action 7 reset"});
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
                                                 u"<ChoiceCollection><Choice caption='Closed' tag='3'/>"
                                                 u"</ChoiceCollection></ControlData>");
    EXPECT_EQ(choice.GetCaptionOfValue(), u"Closed");
    EXPECT_EQ(choice.valueType, 60);
    EXPECT_EQ(choice.selectedIndex, 1u);
    EXPECT_EQ(describe(u"<ControlData value='2023-05-14' valueType='EDate'/>").date, (std::array{2023, 5, 14}));
    EXPECT_EQ(describe(u"<ControlData value='2023-05' valueType='EDate'/>").date, (std::array{0, 1, 1}));
    EXPECT_EQ(describe(u"<ControlData valueType='EUInt40'/>").valueType, 0);
}

} // namespace
