#pragma once

#include "interfaces/ui/PropertyNames.h"
#include "platform/text/Format.h"
#include "tests/ui/EditModelFixture.h"
#include "ui/common/views/ApplicationViewBase.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDateEdit>
#include <QLineEdit>
#include <QRadioButton>
#include <QTest>
#include <gmock/gmock.h>

/// A field in which a user enters something.
struct EntryCase
{
    const char* name;
    std::u16string_view control;
    std::u16string_view value;
    /// Tells another value of the core.
    std::u16string_view news;
    void (*enter)(const QWidget& control);
};

template <typename Field>
void PressKeys(const QWidget& control, std::initializer_list<Qt::Key> keys)
{
    auto* const field = control.findChild<Field*>();
    field->setFocus();
    for (const Qt::Key key : keys)
        QTest::keyClick(field, key);
}

inline const EntryCase entryCases[] = {
    {"text", u"FdtTextControl", u"7", u"8",
     [](const QWidget& control) {
         PressKeys<QLineEdit>(control, {Qt::Key_1, Qt::Key_Return});
     }},
    {"packed text", u"FdtPackedAsciiControl", u"A", u"B",
     [](const QWidget& control) {
         PressKeys<QLineEdit>(control, {Qt::Key_1, Qt::Key_Return});
     }},
    {"number", u"FdtNumericControl", u"7", u"8",
     [](const QWidget& control) {
         PressKeys<QLineEdit>(control, {Qt::Key_1, Qt::Key_Return});
     }},
    {"date", u"FdtDatePickerControl", u"2023-05-14", u"2020-01-01",
     [](const QWidget& control) {
         PressKeys<QDateEdit>(control, {Qt::Key_Up, Qt::Key_Return});
     }},
    {"bits", u"FdtBitEnumeratedControl", u"2", u"0",
     [](const QWidget& control) { control.findChild<QCheckBox*>()->click(); }},
    {"options", u"FdtOptionControl", u"2", u"3",
     [](const QWidget& control) { control.findChild<QRadioButton*>()->click(); }},
    {"list", u"FdtComboBoxControl", u"2", u"3",
     [](const QWidget& control) { PressKeys<QComboBox>(control, {Qt::Key_Up}); }},
    {"list with confirmation", u"FdtCustomComboBoxControl", u"2", u"3",
     [](const QWidget& control) {
         PressKeys<QComboBox>(control, {Qt::Key_Up, Qt::Key_Return});
     }},
};

/// Shows each kind of field beside one with a valid change, and tries everything that could lose a refused entry.
template <typename EditModel>
class EntrySteps : public EditModelFixture<EditModel>
{
protected:
    void ExpectThatRefusedEntriesStay()
    {
        for (const EntryCase& test : entryCases) {
            SCOPED_TRACE(test.name);
            this->m_core->refusal = u"";
            ShowPage(test, test.value);
            ASSERT_EQ(this->GetButtons(), "OK CANCEL APPLY ");

            this->m_core->refusal = u"refused";
            test.enter(GetField());
            this->ProcessEvents();
            const auto entry = GetField().KeepEntry();
            ASSERT_TRUE(entry);
            EXPECT_NE(entry->shownValue, test.value);
            for (const UpdateCode code : {UpdateCode::BusyText, UpdateCode::LayoutChanged, UpdateCode::ViewsOutdated}) {
                this->Notify(code);
                this->ProcessEvents();
                const auto kept = GetField().KeepEntry();
                EXPECT_TRUE(kept && kept->entry.refusal == u"refused" && kept->shownValue == entry->shownValue);
                EXPECT_EQ(this->GetButtons(), "CANCEL ");
            }

            this->m_core->TakeCalls();
            this->m_core->answer = Fdt::PressedButton::Cancel;
            CViewChangingEvent leaving(7, 8);
            this->m_controller.HandleEvent(leaving);
            EXPECT_FALSE(leaving.isChangeAllowed);
            EXPECT_THAT(this->m_core->TakeCalls(), testing::Contains(testing::HasSubstr("INVALID")));
            EXPECT_FALSE(this->m_model.CanClose());
            EXPECT_THAT(this->m_core->TakeCalls(), testing::Contains(testing::HasSubstr("INVALID")));

            ShowPage(test, test.news);
            EXPECT_FALSE(GetField().KeepEntry());
            EXPECT_EQ(this->GetButtons(), "OK CANCEL APPLY ");
        }
    }

    /// The frame may keep the window open after OK or Cancel.
    void ExpectThatLaterEntriesAreAskedAbout()
    {
        this->m_core->answer = Fdt::PressedButton::Cancel;
        for (const auto button : {CEditModelBase::OkAction, CEditModelBase::CancelAction}) {
            SCOPED_TRACE(button);
            ShowPage(entryCases[0], u"7");
            this->Press(button);
            EXPECT_TRUE(this->m_model.CanClose());
            this->Notify(UpdateCode::WritingFinished);

            entryCases[0].enter(GetField());
            this->m_core->properties[std::u16string(Ui::Property::OfflineUIIcons)] =
                Text(u"<N><ApplicationView viewID='7' state='3'/></N>");
            EXPECT_FALSE(this->m_model.CanClose());
            EXPECT_EQ(this->GetButtons(), "OK CANCEL APPLY ");
            this->m_core->properties.erase(std::u16string(Ui::Property::OfflineUIIcons));
        }
    }

private:
    void ShowPage(const EntryCase& test, std::u16string_view value)
    {
        this->m_core->viewLayouts[7] = Format(
            u"<L><ApplicationArea><GenericView viewId='7' layoutManager='SingleColumnLayout'><%s tag='12'>"
            u"<ChoiceCollection><Choice caption='a' tag='1'/><Choice caption='b' tag='2'/><Choice caption='c' tag='3'/>"
            u"</ChoiceCollection><BitEnumerator value='1' label='a'/></%s><FdtTextControl tag='13'/></GenericView>"
            u"</ApplicationArea></L>",
            test.control, test.control);
        this->m_core->viewData = Format(u"<V><ControlData tag='12' parameterID='12' value='%s' valueType='EUInt8'/>"
                                        u"<ControlData tag='13' value='new' modified='1'/></V>",
                                        value);
        this->Notify(UpdateCode::LayoutChanged);
        this->ProcessEvents();
    }

    CFdtControlBase& GetField() const
    {
        for (const auto& [id, control] : this->m_controller.GetActiveView()->GetControls()) {
            if (control->GetTag() == u"12")
                return *control;
        }
        throw std::runtime_error("The page lacks the field");
    }
};
