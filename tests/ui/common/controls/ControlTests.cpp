#include "tests/ui/common/RecordingController.h"
#include "ui/common/controls/Validator.h"

#include <QCalendarWidget>
#include <QCheckBox>
#include <QComboBox>
#include <QDateEdit>
#include <QLabel>
#include <QLineEdit>
#include <QRadioButton>
#include <QTextDocumentFragment>
#include <QtTest>
#include <gtest/gtest.h>

using Events = std::vector<std::u16string>;

namespace {

constexpr std::u16string_view choices =
    u"<ChoiceCollection><Choice caption='Open' tag='1'/><Choice caption='Close' tag='2'/></ChoiceCollection>";

struct State
{
    const char* description;
    std::u16string_view attributes;
    DataState state;
    bool isEditable;
};

TEST(ControlTests, TellHowTheirValueStands)
{
    const State cases[] = {
        {"plain", u"value='1'>", DataState::Normal, true},
        {"not available beats all", u"value='1' available='0' modified='1' semanticError='x'>", DataState::NotAvailable,
         true},
        {"only 0 is not available", u"value='1' available='false'>", DataState::Normal, true},
        {"an empty reason is an error, too", u"value='1' semanticError=''>", DataState::SemanticError, true},
        {"modified", u"value='1' modified='1' refreshing='1'>", DataState::Modified, true},
        {"refreshing", u"value='1' refreshing='1'>", DataState::Refreshing, true},
        {"read only", u"value='1' enabled='0'>", DataState::Normal, false},
        {"outside its limits", u"value='11'><Validator type='numericRange' min='0' max='10'/>",
         DataState::SemanticError, true},
    };
    for (const State& expected : cases) {
        SCOPED_TRACE(expected.description);
        RecordingController controller;
        OneControl page(u"<FdtTextControl tag='5' label='Limit'/>", controller);
        page.Show(expected.attributes);
        EXPECT_EQ(page.control->GetDataState(), expected.state);
        EXPECT_EQ(page.view.GetViewState(), expected.state);
        EXPECT_EQ(!page.Find<QLineEdit>().isReadOnly(), expected.isEditable);
    }
}

struct Explanation
{
    std::u16string_view attributes;
    bool areTipsWanted;
    const char* toolTip;
};

TEST(ControlTests, ExplainHowTheirValueStands)
{
    const Explanation cases[] = {
        {u"value='1'>", true, ""},
        {u"value='1' refreshing='1'>", true, "text 29"},
        {u"value='1' modified='1'>", true, "text 30"},
        {u"value='1' available='0'>", true, "text 28"},
        {u"value='1' available='0'>", false, ""},
        {u"value='1' semanticError='a &lt;b&gt;'>", false, "a <b>"},
        {u"value='9'><Validator type='numericRange' max='5'/>", false, "text 20"},
    };
    for (const Explanation& expected : cases) {
        SCOPED_TRACE(FromQt(ToQt(expected.attributes)).size());
        RecordingController controller;
        const std::u16string area =
            expected.areTipsWanted ? u"<ApplicationArea enableIconTooltip='1'>" : u"<ApplicationArea>";
        OneControl page(area + u"<FdtTextControl tag='5'/></ApplicationArea>", controller);
        page.Show(expected.attributes);
        QString toolTip;
        for (const QLabel* label : page.control->findChildren<QLabel*>())
            toolTip += QTextDocumentFragment::fromHtml(label->toolTip()).toPlainText();
        EXPECT_EQ(toolTip.trimmed().toStdString(), expected.toolTip);
    }
}

struct Typing
{
    const char* description;
    std::u16string_view control;
    std::u16string_view data;
    const char* typed;
    const char* shown;
    Events events;
};

TEST(ControlTests, TakeOnlyKeysThatMakeSenseAndReportTheValueOnce)
{
    constexpr std::u16string_view numeric = u"<FdtNumericControl tag='5'/>";
    const Typing cases[] = {
        {"letters", u"<FdtTextControl tag='5'/>", u"value=''>", "Valve 7", "Valve 7", {u"5 = Valve 7"}},
        {"packed characters", u"<FdtPackedAsciiControl tag='5'/>", u"value=''>", "ab~1", "AB1", {u"5 = AB1"}},
        {"a length", u"<FdtTextControl tag='5' stringLength='3'/>", u"value=''>", "abcd", "abc", {u"5 = abc"}},
        {"a whole number", numeric, u"value='' valueType='EUInt8' editFormat='%d'>", "-1x2.5", "125", {u"5 = 125"}},
        {"a comma is a point",
         numeric,
         u"value='' valueType='EFloat' editFormat='%6.2f'>",
         "12,5",
         "12.5",
         {u"5 = 12.5"}},
        {"too many decimals",
         numeric,
         u"value='' valueType='EFloat' editFormat='%6.2f'>",
         "1.234",
         "1.23",
         {u"5 = 1.23"}},
        {"a negative number", numeric, u"value='' valueType='EInt16' editFormat='%d'>", "-5", "-5", {u"5 = -5"}},
        {"hexadecimal", numeric, u"value='' editFormat='%4x'>", "00fg", "00f", {u"5 = 15"}},
        {"by its type only", numeric, u"value='' valueType='EUInt8'>", "-2561", "256", {u"5 = 256"}},
        {"an exponent", numeric, u"value='' valueType='EFloat'>", "1e-3", "1e-3", {u"5 = 1e-3"}},
        {"digits before the point", numeric, u"value='' editFormat='%3.1f'>", "1234.56", "123.5", {u"5 = 123.5"}},
        {"of no kind", numeric, u"value=''>", "1a", "", {}},
        {"outside its limits",
         numeric,
         u"value='' valueType='EFloat' editFormat='%f'><Validator type='numericRange_double' min='0' max='100'/>",
         "101",
         "101",
         {u"5 = 101 (wrong)"}},
    };
    for (const Typing& expected : cases) {
        SCOPED_TRACE(expected.description);
        RecordingController controller;
        OneControl page(expected.control, controller);
        page.Show(expected.data);
        auto& field = page.Find<QLineEdit>();
        field.setFocus();
        QTest::keyClicks(&field, expected.typed);
        EXPECT_EQ(field.text().toStdString(), expected.shown);
        controller.events.clear();
        QTest::keyClick(&field, Qt::Key_Return);
        QTest::keyClick(&field, Qt::Key_Return);
        std::erase_if(controller.events, [](const std::u16string& event) { return event.starts_with(u"state"); });
        EXPECT_EQ(controller.events, expected.events);
    }
}

TEST(ControlTests, SendNoEmptyNumberAsAGoodOne)
{
    RecordingController controller;
    OneControl page(u"<FdtNumericControl tag='5'/>", controller);
    page.Show(u"value=' 5' valueType='EUInt8' editFormat='%d'>");
    auto& field = page.Find<QLineEdit>();
    EXPECT_EQ(field.text(), "5");
    field.setFocus();
    field.selectAll();
    QTest::keyClick(&field, Qt::Key_Delete);
    QTest::keyClick(&field, Qt::Key_Return);
    EXPECT_EQ(std::ranges::count(controller.events, u"5 =  (wrong)"), 1);
    EXPECT_EQ(page.control->GetDataState(), DataState::SemanticError);
}

TEST(ControlTests, KeepWhatTheUserIsTypingWhileThePageIsRefreshed)
{
    RecordingController controller;
    OneControl page(u"<FdtTextControl tag='5'/>", controller);
    page.Show(u"value='old'>");
    auto& field = page.Find<QLineEdit>();
    field.setFocus();
    QTest::keyClick(&field, Qt::Key_X);
    const QString typed = field.text();
    page.Show(u"value='new' unit='%'>");
    EXPECT_EQ(field.text(), typed);

    QTest::keyClick(&field, Qt::Key_Return);
    page.Show(u"value='new'>");
    EXPECT_EQ(field.text(), "new");
}

TEST(ControlTests, KeepARefusedValueWithItsReasonUntilThereIsANewOne)
{
    constexpr std::u16string_view limits = u"value='1'><Validator type='numericRange' min='0' max='5'/>";
    for (const std::u16string_view refusal : {u"The device is write protected", u""}) {
        RecordingController controller;
        OneControl page(u"<FdtTextControl tag='5'/>", controller);
        page.Show(limits);
        controller.refusal = refusal; // without one, the field itself refuses
        auto& field = page.Find<QLineEdit>();
        field.setFocus();
        field.selectAll();
        QTest::keyClicks(&field, "9");
        QTest::keyClick(&field, Qt::Key_Return);
        page.Show(limits);
        EXPECT_EQ(field.text(), "9");
        EXPECT_EQ(page.control->GetDataState(), DataState::SemanticError);

        controller.refusal.clear();
        field.selectAll();
        QTest::keyClicks(&field, "2");
        QTest::keyClick(&field, Qt::Key_Return);
        page.Show(u"value='2'>");
        EXPECT_EQ(page.control->GetDataState(), DataState::Normal);
        EXPECT_EQ(field.text(), "2");
    }
}

TEST(ControlTests, ReportChoicesAndBits)
{
    RecordingController controller;
    const auto describe = [](std::u16string_view type) {
        return u"<" + std::u16string(type) + u" tag='5'>" + std::u16string(choices) + u"</" + std::u16string(type) +
               u">";
    };

    OneControl list(describe(u"FdtComboBoxControl"), controller);
    list.Show(u"value='1'>");
    auto& box = list.Find<QComboBox>();
    EXPECT_EQ(box.currentText(), "Open");
    box.setFocus();
    QTest::keyClick(&box, Qt::Key_Down);
    EXPECT_EQ(controller.events, Events{u"5 = 2"});

    OneControl options(describe(u"FdtOptionControl"), controller);
    options.Show(u"value='2'>");
    const auto buttons = options.control->findChildren<QRadioButton*>();
    ASSERT_EQ(buttons.size(), 2);
    EXPECT_TRUE(buttons[1]->isChecked());
    buttons[0]->click();
    EXPECT_EQ(controller.events, Events{u"5 = 1"});

    OneControl bits(u"<FdtBitEnumeratedControl tag='5'><BitEnumerator value='1' label='a'/>"
                    u"<BitEnumerator value='2' label='b'/></FdtBitEnumeratedControl>",
                    controller);
    // A bit without a box keeps its value.
    bits.Show(u"value='9'>");
    const auto boxes = bits.control->findChildren<QCheckBox*>();
    ASSERT_EQ(boxes.size(), 2);
    EXPECT_TRUE(boxes[0]->isChecked());
    boxes[1]->click();
    EXPECT_EQ(controller.events, Events{u"5 = 11"});
}

/// A list in which the user confirms what he has chosen.
class CustomChoiceTests : public testing::Test
{
protected:
    CustomChoiceTests()
    {
        m_page.Show(u"value='1'>");
        m_list.setFocus();
        m_controller.events.clear();
    }

    Events TakeValues()
    {
        std::erase_if(m_controller.events, [](const std::u16string& event) { return event.starts_with(u"state"); });
        return std::exchange(m_controller.events, {});
    }

    RecordingController m_controller;
    OneControl m_page{u"<FdtCustomComboBoxControl tag='5'>" + std::u16string(choices) + u"</FdtCustomComboBoxControl>",
                      m_controller};
    QComboBox& m_list = m_page.Find<QComboBox>();
};

TEST_F(CustomChoiceTests, CountsWhenItIsConfirmed)
{
    QTest::keyClick(&m_list, Qt::Key_Down);
    m_page.Show(u"value='1'>"); // a refresh leaves it alone
    EXPECT_EQ(m_list.currentText(), "Close");
    EXPECT_EQ(m_page.control->GetDataState(), DataState::Modified);
    EXPECT_EQ(TakeValues(), Events{});

    QTest::keyClick(&m_list, Qt::Key_Return);
    EXPECT_EQ(TakeValues(), Events{u"5 = 2"});
    QTest::keyClick(&m_list, Qt::Key_Return);
    m_page.Show(u"value='2'>");
    EXPECT_EQ(m_page.control->GetDataState(), DataState::Normal);

    // Choosing the old value again changes nothing.
    QTest::keyClick(&m_list, Qt::Key_Up);
    QTest::keyClick(&m_list, Qt::Key_Down);
    QTest::keyClick(&m_list, Qt::Key_Return);
    EXPECT_EQ(TakeValues(), Events{});
}

TEST_F(CustomChoiceTests, StaysWithTheReasonWhenItIsRefused)
{
    m_controller.refusal = u"not now";
    QTest::keyClick(&m_list, Qt::Key_Down);
    QTest::keyClick(&m_list, Qt::Key_Return);
    m_page.Show(u"value='1'>");
    EXPECT_EQ(m_list.currentText(), "Close");
    EXPECT_EQ(m_page.control->GetDataState(), DataState::SemanticError);

    m_controller.refusal.clear();
    QTest::keyClick(&m_list, Qt::Key_Up);
    QTest::keyClick(&m_list, Qt::Key_Return);
    EXPECT_EQ(m_page.control->GetDataState(), DataState::Normal);
}

TEST_F(CustomChoiceTests, SurvivesNewChoicesAndAnOutdatedValue)
{
    m_controller.refusal = u"not now";
    QTest::keyClick(&m_list, Qt::Key_Down);
    QTest::keyClick(&m_list, Qt::Key_Return);
    m_page.Show(u"value='1' available='0'><ChoiceCollection><Choice caption='Half' tag='3'/>"
                u"<Choice caption='Shut' tag='2'/><Choice caption='Open' tag='1'/></ChoiceCollection>");
    EXPECT_EQ(m_list.currentText(), "Shut");
    EXPECT_EQ(m_page.control->GetDataState(), DataState::SemanticError);
    m_page.Show(u"value='3'>");
    EXPECT_EQ(m_list.currentText(), "Half");
}

TEST_F(CustomChoiceTests, CanOnlyBeLookedAtWithoutTheRight)
{
    m_controller.isEditAllowed = false;
    m_page.view.UpdateEnableStates();
    EXPECT_TRUE(m_list.isEnabled());
    QTest::keyClick(&m_list, Qt::Key_Down);
    QTest::keyClick(&m_list, Qt::Key_Return);
    EXPECT_EQ(m_list.currentText(), "Open");
    EXPECT_EQ(TakeValues(), Events{});
}

TEST(ControlTests, TakeADate)
{
    RecordingController controller;
    OneControl page(u"<FdtDatePickerControl tag='5'/>", controller);
    page.Show(u"value='2023-02-30'>");
    auto& picker = page.Find<QDateEdit>();
    EXPECT_EQ(picker.date(), QDate(1900, 1, 1));
    page.Show(u"value='2023-05-14'>");
    picker.setFocus();
    QTest::keyClick(&picker, Qt::Key_Up);
    page.Show(u"value='2023-05-14'>");
    QTest::keyClick(&picker, Qt::Key_Return);
    EXPECT_EQ(controller.events.back(), u"5 = 2024-05-14");
}

TEST(ControlTests, TakeADateForOneThatNobodyKnows)
{
    const struct
    {
        const char* description;
        void (*enter)(QDateEdit& picker);
        int years;
    } cases[] = {
        {"nothing", [](QDateEdit&) {}, -1},
        {"spun", [](QDateEdit& picker) { QTest::keyClick(&picker, Qt::Key_Up); }, 1},
        {"today, typed",
         [](QDateEdit& picker) {
             QTest::keyClick(&picker, Qt::Key_A, Qt::ControlModifier);
             QTest::keyClicks(&picker, picker.date().toString(Qt::ISODate));
         },
         0},
        {"today, from the calendar", [](QDateEdit& picker) { Q_EMIT picker.calendarWidget()->clicked(picker.date()); },
         0},
    };
    for (const auto& [description, enter, years] : cases) {
        SCOPED_TRACE(description);
        RecordingController controller;
        OneControl page(u"<FdtDatePickerControl tag='5'/>", controller);
        auto& picker = page.Find<QDateEdit>();
        picker.clearFocus();
        page.Show(u"value='' available='0'>");
        EXPECT_EQ(picker.text(), "");
        const QDate today = picker.date();
        picker.setFocus();
        enter(picker);
        picker.clearFocus();
        std::erase_if(controller.events, [](const std::u16string& event) { return event.starts_with(u"state"); });
        const QString entered = years < 0 ? "" : today.addYears(years).toString(Qt::ISODate);
        EXPECT_EQ(controller.events, entered.isEmpty() ? Events{} : Events{u"5 = " + FromQt(entered)});
        EXPECT_EQ(picker.text(), entered);
    }
}

TEST(ControlTests, ReadTheirDescriptionAsItIsWritten)
{
    const auto read = [](std::u16string_view control) {
        return ControlDescription(Xml::Parse(control).document.DocumentElement());
    };
    const ControlDescription nothing = read(u"<C/>");
    EXPECT_TRUE(nothing.isEnabled && nothing.isNewRow);
    EXPECT_EQ(nothing.column, 0);
    EXPECT_EQ(nothing.actionId, -1);
    EXPECT_EQ(read(u"<C controlId='x'/>").controlId, nothing.controlId + 1);

    const ControlDescription odd =
        read(u"<C enabled='true' controlId='12x'><P><Location newRow='' column=''/></P></C>");
    EXPECT_FALSE(odd.isEnabled);
    EXPECT_EQ(odd.controlId, 12);
    EXPECT_TRUE(odd.isNewRow);
    EXPECT_EQ(odd.column, 1);
    for (const char16_t* const wrong :
         {u"<C groupType=''/>", u"<C horizontal='yes'/>", u"<C stringLength='99999999999'/>"})
        EXPECT_ANY_THROW(read(wrong));
}

struct Check
{
    std::u16string_view limits;
    std::u16string_view typed;
    std::u16string_view error;
};

TEST(ControlTests, CheckNumbers)
{
    constexpr std::u16string_view steps =
        u"<C valueType='EInt16'><Validator type='numericRange' min='0' max='100' step='5'/></C>";
    constexpr std::u16string_view positive = u"<C valueType='EUInt8'><Validator type='numericRange'/></C>";
    constexpr std::u16string_view hexadecimal = u"<C><Validator type='numericRange_hex' max='0xFF'/></C>";
    constexpr std::u16string_view binary = u"<C><Validator type='numericRange_bin'/></C>";
    constexpr std::u16string_view floating = u"<C><Validator type='numericRange_double' min='0' max='10'/></C>";
    const Check cases[] = {
        {steps, u" 35 ", u""},
        {steps, u"37", u"text 24"},
        {steps, u"105", u"text 20"},
        {steps, u"", u"text 22"},
        {steps, u"99999999999999999999", u"text 22"},
        {positive, u"-5", u"text 22"},
        {positive, u"18446744073709551615", u""},
        {hexadecimal, u"1F", u""},
        {hexadecimal, u"100", u"text 20"},
        {binary, u"1011", u""},
        {binary, u"102", u"text 22"},
        {floating, u"10.000005", u""},
        {floating, u"10.1", u"text 20"},
        {floating, u"12,5", u"text 23"},
        {u"<C><Validator min='0' max='1'/></C>", u"x", u"no validator"},
        {u"<C><Validator type='numericRange' min='x'/></C>", u"x", u"no validator"},
    };
    const RecordingController controller;
    for (const Check& expected : cases) {
        const auto validator = CreateValidator(ReadValidator(Xml::Parse(expected.limits).document.DocumentElement()),
                                               controller.GetTextResource());
        const std::u16string error =
            validator ? validator->FindError(expected.typed).value_or(u"") : std::u16string(u"no validator");
        EXPECT_EQ(error, expected.error) << ToQt(expected.limits).toStdString() << ToQt(expected.typed).toStdString();
    }
}

TEST(ControlTests, KeepTheirKeysFromTheWindowsAround)
{
    RecordingController controller;
    const OneControl page(u"<FdtBitEnumeratedControl tag='5' helpContextID='12'><BitEnumerator value='1'/>"
                          u"</FdtBitEnumeratedControl>",
                          controller);
    for (const Qt::Key key : {Qt::Key_Return, Qt::Key_F1}) {
        QKeyEvent press(QEvent::KeyPress, key, Qt::NoModifier);
        QCoreApplication::sendEvent(&page.Find<QCheckBox>(), &press);
        EXPECT_TRUE(press.isAccepted());
    }
    EXPECT_EQ(controller.events, Events{u"help 7 12"});
}

TEST(ControlTests, StayAsTheyAreWhenDataAreMalformed)
{
    RecordingController controller;
    OneControl page(u"<FdtTextControl tag='5'/>", controller);
    page.Show(u"value='1'>");
    page.view.SetControlData(ReadViewData(u"<ViewData><ControlData tag='5' value='2'>"));
    page.Show(u"value='3' stringLength='x'>");
    EXPECT_EQ(page.Find<QLineEdit>().text(), "3");
    // A tag is plain text and must not act as a part of a query.
    EXPECT_FALSE(page.view.HasControlWithTag(u"5' or '1'='1"));
}

} // namespace
