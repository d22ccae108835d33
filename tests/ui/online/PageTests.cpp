#include "tests/ui/DriverFixture.h"
#include "ui/common/controls/ValueControl.h"

#include <QAbstractButton>
#include <QComboBox>
#include <QEventLoop>
#include <QLineEdit>
#include <QScrollArea>
#include <QScrollBar>
#include <QTimer>
#include <QTreeWidget>

namespace {

QString GetText(const QWidget& part)
{
    if (const auto* label = qobject_cast<const QLabel*>(&part))
        return label->text();
    if (const auto* button = qobject_cast<const QAbstractButton*>(&part))
        return button->text();
    if (const auto* field = qobject_cast<const QLineEdit*>(&part))
        return field->text();
    if (const auto* list = qobject_cast<const QComboBox*>(&part))
        return list->currentText();
    return {};
}

/// Returns the first text in the row.
QString GetLabel(const QWidget& part)
{
    const auto* const label = part.parentWidget()->findChild<QLabel*>();
    return label ? label->text() : QString();
}

std::string Describe(const QWidget& part)
{
    return (QString(part.metaObject()->className()) + " \"" + GetText(part) + "\" of \"" + GetLabel(part) + "\"")
        .toStdString();
}

/// Returns whether the text is too long for its field and isn't in the tooltip either.
bool IsCut(const QWidget& part)
{
    const auto* const label = qobject_cast<const QLabel*>(&part);
    const int flags = label && label->wordWrap() ? Qt::TextWordWrap : 0;
    const QRect room = label ? label->contentsRect() : part.rect();
    const QSize needed = part.fontMetrics().boundingRect(room, flags, GetText(part)).size();
    return (needed.width() > room.width() || needed.height() > room.height()) &&
           !part.toolTip().contains(GetText(part).toHtmlEscaped());
}

bool LacksValue(const QWidget& part)
{
    static const QImage notAvailable = GetStateIcon(DataState::NotAvailable, part).toImage();
    if (const auto* label = qobject_cast<const QLabel*>(&part))
        return label->pixmap().toImage() == notAvailable;
    return (qobject_cast<const QLineEdit*>(&part) || qobject_cast<const QComboBox*>(&part)) &&
           GetText(part).trimmed().isEmpty() && GetLabel(part) != "Setpoint: simulation"; // can only be written
}

/// Returns labels, fields and buttons, without the widgets inside them.
QWidgetList FindParts(QWidget& page)
{
    QWidgetList parts;
    QWidgetList open{&page};
    while (!open.isEmpty()) {
        for (QObject* child : open.takeFirst()->children()) {
            auto* const widget = qobject_cast<QWidget*>(child);
            if (!widget || !widget->isVisible())
                continue;
            const bool isComposed = widget->metaObject() == &QWidget::staticMetaObject &&
                                    !widget->findChildren<QWidget*>(Qt::FindDirectChildrenOnly).isEmpty();
            (isComposed ? open : parts).push_back(widget);
        }
    }
    return parts;
}

/// Opens all pages of the connected device and looks for faults that users would see.
class OnlinePageTests : public DriverFixture
{
protected:
    OnlinePageTests()
    {
        constexpr QSize commonSize(1240, 820);
        m_window->GetWidget().window()->resize(commonSize);
        m_window->GetWidget().resize(commonSize);
    }

    QScrollArea& GetPage() const
    {
        for (auto* page : m_window->GetWidget().findChildren<QScrollArea*>()) {
            if (page->isVisible())
                return *page;
        }
        throw std::runtime_error("No page is shown");
    }

    /// Each new value takes a turn of the event loop, so the loop must not sleep between them.
    void WaitForValues() const
    {
        QEventLoop loop;
        QTimer look;
        QObject::connect(&look, &QTimer::timeout, &loop, [&] {
            if (std::ranges::none_of(FindParts(*GetPage().widget()),
                                     [](const QWidget* part) { return LacksValue(*part); }))
                loop.quit();
        });
        look.start(10);
        QTimer::singleShot(20000, &loop, &QEventLoop::quit);
        loop.exec();
    }

    void CheckPage() const
    {
        WaitForValues();
        const QScrollArea& page = GetPage();

        EXPECT_EQ(page.horizontalScrollBar()->maximum(), 0) << "The page scrolls sideways.";
        const QWidgetList parts = FindParts(*page.widget());
        EXPECT_FALSE(parts.isEmpty());
        std::vector<QRect> places;
        for (const QWidget* part : parts) {
            EXPECT_FALSE(LacksValue(*part)) << Describe(*part);
            EXPECT_FALSE(IsCut(*part)) << Describe(*part);
            const QRect place(part->mapTo(page.widget(), QPoint()), part->size());
            for (std::size_t other = 0; other < places.size(); ++other) {
                EXPECT_FALSE(place.intersects(places[other]))
                    << Describe(*part) << " and " << Describe(*parts[static_cast<qsizetype>(other)]);
            }
            places.push_back(place);
        }
    }

    const std::unique_ptr<Window> m_window = OpenOnlineWindow();
    /// Values are outdated after some seconds. With a fast clock on a busy machine, that would happen at once.
    const FastClock::Hurry m_pace{m_clock, 1};
    QTreeWidget* const m_tree = m_window->GetWidget().findChild<QTreeWidget*>();
};

} // namespace

TEST_F(OnlinePageTests, AllCanBeReachedByKeyboardAndRead)
{
    m_tree->setFocus();
    QTest::keyClick(m_tree, Qt::Key_Home);
    int count = 0;
    for (const QTreeWidgetItem* shown = nullptr; shown != m_tree->currentItem(); ++count) {
        shown = m_tree->currentItem();
        SCOPED_TRACE(shown->text(0).toStdString());
        CheckPage();
        QTest::keyClick(m_tree, Qt::Key_Down);
    }
    EXPECT_GE(count, 54);
}
