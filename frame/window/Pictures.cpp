#include "frame/window/Pictures.h"

#include "frame/FastClock.h"
#include "frame/HartChannel.h"
#include "frame/positioner/DeviceFaults.h"
#include "frame/window/HostedControl.h"
#include "interfaces/ParameterAccess.h"
#include "platform/text/Utf8.h"

#include <QComboBox>
#include <QLabel>
#include <QPushButton>
#include <QTreeWidget>
#include <QVBoxLayout>
#include <algorithm>
#include <utility>

using namespace std::chrono_literals;

namespace {

constexpr QSize windowSize(1240, 820);

/// Returns the page at this position, or null after the last. Opening a page can add or remove others, so look up each
/// one again.
QTreeWidgetItem* FindPage(QTreeWidget* tree, int index)
{
    return tree ? *(QTreeWidgetItemIterator(tree) += index) : nullptr;
}

QPushButton* FindButton(const QWidget& window, const QString& text)
{
    const auto buttons = window.findChildren<QPushButton*>();
    const auto found = std::ranges::find_if(buttons, [&](const QPushButton* button) {
        return button->isVisible() && button->isEnabled() && button->text().compare(text, Qt::CaseInsensitive) == 0;
    });
    return found == buttons.end() ? nullptr : *found;
}

bool LacksValue(const QWidget& window)
{
    return std::ranges::any_of(window.findChildren<QLabel*>(), [](const QLabel* label) {
        return label->isVisible() && label->toolTip().contains("not available");
    });
}

class Photographer
{
public:
    Photographer(const Instance& instance, const HartChannel& channel, FastClock& clock, DeviceFaults& faults,
                 std::filesystem::path folder)
        : m_instance(instance), m_channel(channel), m_clock(clock), m_faults(faults), m_folder(std::move(folder))
    {
    }

    void TakeUserInterface(const DeviceFunction& function)
    {
        const Text functionCall = MakeFunctionCall(function.id);
        if (!HostedControl::IsInstalled(m_instance, functionCall))
            return;

        QWidget frame;
        frame.resize(windowSize);
        HostedControl control(m_instance, functionCall, u"Pages", &frame);
        QVBoxLayout layout(&frame);
        layout.setContentsMargins({});
        layout.addWidget(control.GetWindow());
        frame.show();
        WaitForValues(frame); // it looks at the device first

        const QString functionName = QString::fromStdString(ToUtf8(function.name));
        if (FindButton(frame, "Start Test"))
            CompareValves(frame);
        auto* const tree = frame.findChild<QTreeWidget*>();
        if (!FindPage(tree, 0))
            Take(frame, functionName);
        for (int index = 0; QTreeWidgetItem* const page = FindPage(tree, index); ++index) {
            const QString title = page->text(0).replace('/', '-');
            const QString name = QString("%1/%2 %3").arg(functionName).arg(index + 1, 2, 10, QChar('0')).arg(title);
            tree->setCurrentItem(page);
            WaitForValues(frame);
            if (title.endsWith("trend"))
                RecordTrend();
            Take(frame, name);
            if (QPushButton* const method = FindButton(frame, "Show last result"))
                TakeMethod(frame, *tree, *method, name);
        }
        control.PrepareToClose();
    }

    int GetCount() const { return m_count; }

private:
    void Take(QWidget& window, const QString& name)
    {
        const std::filesystem::path file = m_folder / (name + ".png").toStdString();
        std::filesystem::create_directories(file.parent_path());
        if (window.grab().save(QString::fromStdString(file.string())))
            ++m_count;
    }

    /// Runs the method to its end, and saves a picture of its result.
    void TakeMethod(QWidget& window, const QTreeWidget& tree, QPushButton& method, const QString& name)
    {
        const QString title = method.text();
        method.click();
        WaitForValues(window);
        for (int page = 1; !tree.isEnabled(); ++page) {
            if (page == 2)
                Take(window, name + ", " + title);
            if (QPushButton* const next = FindButton(window, "OK"))
                next->click();
            WaitForValues(window);
        }
    }

    /// Tests the healthy valve, and then the same valve with friction.
    void CompareValves(const QWidget& window)
    {
        RunTest(window, "Baseline PST");
        FindButton(window, "Save as Baseline Data")->click();
        const double stiction = std::exchange(m_faults.stiction, 5);
        RunTest(window, "Normal PST");
        m_faults.stiction = stiction;
    }
    void RunTest(const QWidget& window, const QString& name)
    {
        auto& tests = *window.findChild<QComboBox*>();
        tests.setCurrentText(name);
        Q_EMIT tests.activated(tests.currentIndex());
        const FastClock::Hurry hurry(m_clock, 20);
        FindButton(window, "Start Test")->click();
        while (!FindButton(window, "Start Test"))
            m_clock.Sleep(1s);
    }

    /// The page reads its own values. It is complete when the line is silent and no value is marked as missing.
    void WaitForValues(const QWidget& window)
    {
        const auto giveUp = m_clock.Now() + 20s;
        do {
            WaitForSilence(150ms);
        } while (LacksValue(window) && m_clock.Now() < giveUp);
    }
    void WaitForSilence(std::chrono::milliseconds duration)
    {
        std::chrono::microseconds lineTime;
        do {
            lineTime = m_channel.GetLineTime();
            m_clock.Sleep(duration);
        } while (m_channel.GetLineTime() != lineTime);
    }

    /// Lets a few minutes pass while the valve moves. Asks for the values in the order of the page.
    void RecordTrend()
    {
        const auto parameters = m_instance.Get<IParameterAccess>();
        for (int sample = 0; sample < 52; ++sample) {
            m_clock.Skip(5s);
            for (const std::int32_t parameter : {Setpoint, ActualPosition, Temperature}) {
                VariantBool isAccepted = VARIANT_FALSE;
                parameters->RequestParameterRead(DataSetCode::Online, u"Pictures", parameter, VARIANT_FALSE,
                                                 &isAccepted);
            }
            WaitForSilence(50ms);
        }
    }
    static constexpr std::int32_t ActualPosition = 4, Temperature = 67, Setpoint = 79;

    const Instance& m_instance;
    const HartChannel& m_channel;
    FastClock& m_clock;
    DeviceFaults& m_faults;
    const std::filesystem::path m_folder;
    int m_count = 0;
};

} // namespace

int SavePictures(const Instance& instance, const HartChannel& channel, FastClock& clock, DeviceFaults& faults,
                 const std::filesystem::path& folder)
{
    VariantBool isEnabled = VARIANT_FALSE;
    instance.Get<IDtm>()->PrivateDialogEnabled(VARIANT_TRUE, &isEnabled);
    Photographer photographer(instance, channel, clock, faults, folder);
    for (const DeviceFunction& function : instance.GetFunctions())
        photographer.TakeUserInterface(function);
    return photographer.GetCount();
}
