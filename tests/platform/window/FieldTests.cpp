#include "platform/window/ChoiceList.h"
#include "platform/window/DateField.h"
#include "platform/window/EditField.h"
#include "platform/window/FieldInput.h"

#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

/// A dialog of the frame with the field and a neighbour, shown and active.
template <typename Field>
struct Dialog : QDialog
{
    Dialog()
    {
        auto* const layout = new QVBoxLayout(this);
        for (QWidget* const widget : std::initializer_list<QWidget*>{&field, &neighbour, &button})
            layout->addWidget(widget);
        button.setDefault(true);
        connect(&button, &QPushButton::clicked, this, [this] { ++buttonClicks; });
        OnInputEnd(field, [this] { ++ends; });
        show();
        EXPECT_TRUE(QTest::qWaitForWindowActive(this));
        field.setFocus();
    }

    Field field{this};
    QLineEdit neighbour;
    QPushButton button;
    int ends = 0;
    int buttonClicks = 0;
};

bool IsDigit(const QString&, qsizetype, QChar character)
{
    return character.isDigit();
}

void Drop(EditField& field, const char* text)
{
    QMimeData dropped;
    dropped.setText(text);
    QDragEnterEvent enter({1, 1}, Qt::CopyAction, &dropped, Qt::LeftButton, Qt::NoModifier);
    QCoreApplication::sendEvent(&field, &enter); // Qt drops nothing elsewhere
    QDropEvent drop({1, 1}, Qt::CopyAction, &dropped, Qt::LeftButton, Qt::NoModifier);
    QCoreApplication::sendEvent(&field, &drop);
}

void Paste(EditField& field, const char* text)
{
    QGuiApplication::clipboard()->setText(text);
    field.paste();
}

} // namespace

TEST(EditFieldTests, RefusesTypedCharactersWhateverWayTheyComeIn)
{
    Dialog<EditField> dialog;
    EditField& field = dialog.field;
    field.SetCharacterRule(IsDigit);
    field.setText("a1"); // code may set anything
    EXPECT_EQ(field.text(), "a1");

    QTest::keyClicks(&field, "b2c3");
    EXPECT_EQ(field.text(), "a123");

    QInputMethodEvent composed;
    composed.setCommitString("4x");
    QCoreApplication::sendEvent(&field, &composed);
    EXPECT_EQ(field.text(), "a123");

    Drop(field, "x");
    EXPECT_EQ(field.text(), "a123");

    QTest::keyClick(&field, Qt::Key_Home);
    QTest::keyClick(&field, Qt::Key_Delete);
    EXPECT_EQ(field.text(), "123");
}

TEST(EditFieldTests, ADroppedTextIsEnteredWhenTheUserLeavesTheField)
{
    Dialog<EditField> dialog;
    dialog.neighbour.setFocus();
    dialog.ends = 0;
    Drop(dialog.field, "5");
    EXPECT_EQ(dialog.field.text(), "5");
    dialog.neighbour.setFocus();
    EXPECT_EQ(dialog.ends, 1);
}

TEST(EditFieldTests, TheRuleSeesTheTextWithoutTheSelectionThatIsReplaced)
{
    Dialog<EditField> dialog;
    EditField& field = dialog.field;
    QString seen;
    field.SetCharacterRule([&](const QString& text, qsizetype position, QChar character) {
        seen = text.left(position) + "[" + character + "]" + text.mid(position);
        return true;
    });
    field.setText("aaaa");
    field.setSelection(1, 2);
    QTest::keyClick(&field, 'b');
    EXPECT_EQ(seen, "a[b]a");
    EXPECT_EQ(field.text(), "aba");
}

TEST(EditFieldTests, TakesAPasteAsItsRulesSay)
{
    struct
    {
        bool isChecked;
        const char* pasted;
        const char* result;
    } const cases[] = {
        {false, "4x", "14x"},
        {true, "4x", "1"},
        {true, "45", "145"},
        {false, "4567890", "14567"},
    };
    for (const auto& [isChecked, pasted, result] : cases) {
        EditField field;
        field.SetCharacterRule(IsDigit);
        field.SetLengthLimit(5);
        if (isChecked)
            field.CheckPastedText();
        field.setText("1");
        field.end(false);
        const QSignalSpy edits(&field, &QLineEdit::textEdited);
        Paste(field, pasted);
        EXPECT_EQ(field.text(), result) << pasted;
        EXPECT_EQ(edits.empty(), field.text() == "1");
    }
}

TEST(EditFieldTests, LimitsWhatUsersEnterAndNotWhatCodeSets)
{
    Dialog<EditField> dialog;
    EditField& field = dialog.field;
    field.SetLengthLimit(3);
    field.setText("12345");
    QTest::keyClicks(&field, "6");
    EXPECT_EQ(field.text(), "12345");
    field.selectAll();
    QTest::keyClicks(&field, "6789");
    EXPECT_EQ(field.text(), "678");
}

TEST(EditFieldTests, TurnsWhatUsersEnterToUpperCase)
{
    Dialog<EditField> dialog;
    EditField& field = dialog.field;
    field.TurnToUpperCase();
    field.setText("old ");
    QTest::keyClicks(&field, "new");
    Paste(field, "er");
    EXPECT_EQ(field.text(), "old NEWER");
}

TEST(EditFieldTests, ShortcutsWorkUnderEveryRule)
{
    Dialog<EditField> dialog;
    EditField& field = dialog.field;
    field.SetCharacterRule([](const QString&, qsizetype, QChar character) { return character.isLetter(); });
    field.CheckPastedText();
    field.TurnToUpperCase();
    field.SetLengthLimit(4);
    field.setText("OLD");
    const auto press = [&](Qt::Key key) {
        QTest::keyClick(&field, key, Qt::ControlModifier);
        return field.text();
    };
    press(Qt::Key_A);
    QTest::keyClicks(&field, "new");
    EXPECT_EQ(field.text(), "NEW");
    EXPECT_EQ(press(Qt::Key_Z), "OLD");
    press(Qt::Key_A);
    press(Qt::Key_C);
    EXPECT_EQ(press(Qt::Key_X), "");
    EXPECT_EQ(press(Qt::Key_V), "OLD");

    // A mended text can be taken back, too.
    QGuiApplication::clipboard()->setText("abcdef");
    EXPECT_EQ(press(Qt::Key_V), "OLDA");
    EXPECT_EQ(press(Qt::Key_Z), "OLD");
    QGuiApplication::clipboard()->setText("a1");
    press(Qt::Key_A);
    EXPECT_EQ(press(Qt::Key_V), "OLD");
}

template <typename Field>
class InputEnd : public testing::Test
{
};
using Fields = testing::Types<EditField, ChoiceList, DateField>;
TYPED_TEST_SUITE(InputEnd, Fields);

TYPED_TEST(InputEnd, ComesWithEnterAndWithTheLossOfTheFocus)
{
    Dialog<TypeParam> dialog;
    QWidget& field = dialog.field;
    QTest::keyRelease(&field, Qt::Key_Return); // was pressed in a box that has just closed
    EXPECT_EQ(dialog.ends, 0);

    QTest::keyPress(&field, Qt::Key_Return);
    for (int repetition = 0; repetition < 3; ++repetition) {
        QKeyEvent release(QEvent::KeyRelease, Qt::Key_Return, Qt::NoModifier, "\r", true);
        QKeyEvent press(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier, "\r", true);
        QCoreApplication::sendEvent(&field, &release);
        QCoreApplication::sendEvent(&field, &press);
    }
    EXPECT_EQ(dialog.ends, 0);
    QTest::keyRelease(&field, Qt::Key_Return);
    EXPECT_EQ(dialog.ends, 1);

    dialog.neighbour.setFocus();
    EXPECT_EQ(dialog.ends, 2);
    EXPECT_EQ(dialog.buttonClicks, 0);
}

TEST(DateFieldTests, TakesADateAsItIsTyped)
{
    struct
    {
        /// Where the user clicks first. -1 selects everything.
        int place;
        const char* typed;
        QDate date;
    } const cases[] = {
        {-1, "2021-07-05", {2021, 7, 5}}, {-1, "20210705", {2021, 7, 5}}, {-1, "2021-7-5", {2021, 7, 5}},
        {10, "2021-07-05", {2021, 7, 5}}, {10, "1999", {1999, 5, 14}},    {60, "7", {2023, 5, 7}},
    };
    for (const auto& [place, typed, date] : cases) {
        Dialog<DateField> dialog;
        DateField& field = dialog.field;
        field.setDate({2023, 5, 14});
        if (place >= 0)
            QTest::mouseClick(field.findChild<QLineEdit*>(), Qt::LeftButton, {}, {place, 10});
        else
            QTest::keyClick(&field, Qt::Key_A, Qt::ControlModifier);
        QTest::keyClicks(&field, typed);
        EXPECT_EQ(field.date().toString(Qt::ISODate), date.toString(Qt::ISODate)) << typed;
    }
}

TEST(ChoiceListTests, ShowsAFewEntriesInFullWhenItOpens)
{
    Dialog<ChoiceList> dialog;
    ChoiceList& field = dialog.field;
    for (int i = 0; i < 30; ++i)
        field.addItem(QString::number(i));
    field.addItem("an entry that is longer than the field " + QString(200, 'x'));
    field.setMaxVisibleItems(7);
    field.showPopup();
    const int shown = field.view()->viewport()->height() / field.view()->sizeHintForRow(0);
    EXPECT_EQ(shown, 7);
    EXPECT_GE(field.view()->viewport()->width(), field.view()->sizeHintForColumn(0));
}

TEST(ChoiceListTests, TellsWhatTheUserDoes)
{
    Dialog<ChoiceList> dialog;
    ChoiceList& field = dialog.field;
    field.addItems({"one", "two", "three"});
    std::string log;
    field.OnChosen([&] { log += "chosen " + field.currentText().toStdString() + " "; });
    field.OnClosed([&] { log += "closed " + field.currentText().toStdString() + " "; });
    const auto takeLog = [&] {
        QCoreApplication::processEvents();
        return std::exchange(log, {});
    };

    field.setCurrentIndex(1);
    EXPECT_EQ(takeLog(), "");
    QTest::keyClick(&field, Qt::Key_Down);
    EXPECT_EQ(takeLog(), "chosen three ");
    const auto open = [&] {
        field.showPopup();
        QCoreApplication::processEvents();
    };
    open();
    QTest::keyClick(field.view(), Qt::Key_Up);
    QTest::keyClick(field.view(), Qt::Key_Return);
    EXPECT_EQ(takeLog(), "chosen two closed two ");
    open();
    QTest::keyClick(field.view(), Qt::Key_Escape);
    EXPECT_EQ(takeLog(), "closed two ");
    EXPECT_EQ(dialog.ends, 0); // its own list is no other field
}

// A list keeps the focus after a choice, and the page may then be scrolled.
TEST(EntryFieldTests, LeaveTheWheelToThePage)
{
    Dialog<ChoiceList> dialog;
    dialog.field.addItems({"one", "two", "three"});
    QDateEdit date({2024, 5, 17}, &dialog);
    LeaveWheelToPage(date);
    date.show();
    for (QWidget* const field : std::initializer_list<QWidget*>{&dialog.field, &date}) {
        field->setFocus();
        QWheelEvent wheel({5, 5}, {5, 5}, {}, {0, -120}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
        QCoreApplication::sendEvent(field, &wheel);
        EXPECT_FALSE(wheel.isAccepted());
    }
    EXPECT_EQ(dialog.field.currentIndex(), 0);
    EXPECT_EQ(date.date(), QDate(2024, 5, 17));
}
