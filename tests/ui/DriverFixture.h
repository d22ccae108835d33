/*
 * Runs the driver's real user interface against a simulated positioner. The constructor registers
 * the driver's libraries and creates a configured instance. OpenOnlineWindow connects that
 * instance through the channel and the observed line to the device, and opens a window on it.
 * Tests then find fields and buttons by their visible texts, and actions such as Click and
 * OpenPage let the events settle before they return, so that results can be checked at once.
 */
#pragma once

#include "frame/FastClock.h"
#include "frame/HartChannel.h"
#include "frame/Instance.h"
#include "frame/positioner/SimulatedPositioner.h"
#include "frame/window/HostedControl.h"
#include "interfaces/ui/UserInterfaces.h"
#include "platform/com/ClassRegistry.h"
#include "platform/files/Paths.h"
#include "platform/text/Format.h"
#include "tests/core/ObservedPositioner.h"
#include "tests/core/TestMachine.h"
#include "tests/support/WaitFor.h"

#include <QDialog>
#include <QLabel>
#include <QPushButton>
#include <QTest>
#include <QTreeWidget>
#include <QWidget>
#include <gtest/gtest.h>
#include <memory>

/// The installed driver in a frame with windows.
class DriverFixture : public testing::Test
{
protected:
    /// A user interface of an instance in the frame's window.
    class Window
    {
    public:
        Window(const Instance& instance, std::int32_t functionId)
        {
            m_frameButton.setDefault(true);
            QObject::connect(&m_frameButton, &QPushButton::clicked, &m_frame, [this] { ++frameClicks; });
            m_frame.resize(760, 460);
            m_control = std::make_unique<HostedControl>(instance, MakeFunctionCall(functionId),
                                                        Format(u"Function%d", functionId), &m_frame);
            m_control->GetWindow()->resize(m_frame.size());
            m_frame.show();
            m_frame.activateWindow();
            Settle();
        }
        ~Window()
        {
            // A control that is still there must agree to close, or the test fails. After Close
            // has succeeded or Abandon was called there is none left to ask.
            EXPECT_TRUE(!m_control || Close());
            Settle();
        }

        // Without the leading colons this would call itself.
        static void Settle() { ::Settle(); }

        /// Returns the field in the row of the label.
        template <typename Field>
        Field& FindField(const char* label) const
        {
            for (const auto* text : GetWidget().findChildren<QLabel*>()) {
                // Hidden pages may have a label with the same text, so only visible ones count. A
                // label without such a field beside it is passed over, and the search goes on.
                if (text->isVisible() && text->text() == label) {
                    if (auto* const field = text->parentWidget()->findChild<Field*>())
                        return *field;
                }
            }
            throw std::runtime_error(std::string("The page lacks the field ") + label);
        }
        bool HasText(const char* text) const
        {
            // Unlike FindField, this also finds hidden labels, and a part of the text is enough.
            const auto labels = GetWidget().findChildren<QLabel*>();
            return std::ranges::any_of(labels, [&](const QLabel* label) { return label->text().contains(text); });
        }
        QPushButton& FindButton(const char* label) const
        {
            for (auto* button : GetWidget().findChildren<QPushButton*>()) {
                if (button->isVisible() && button->text() == label)
                    return *button;
            }
            throw std::runtime_error(std::string("The window lacks the button ") + label);
        }
        void Click(const char* label) const
        {
            QTest::mouseClick(&FindButton(label), Qt::LeftButton);
            Settle();
        }

        /// Returns whether the control has agreed.
        bool Close()
        {
            // When the control refuses, it stays in place and the window can be used further.
            const bool isReady = m_control->PrepareToClose();
            if (isReady)
                m_control.reset();
            return isReady;
        }

        /// Deletes the window without asking the control first.
        void Abandon()
        {
            m_control.reset();
            Settle();
        }

        /// Opens a page by its entry in the navigation.
        void OpenPage(const char* label) const
        {
            QTreeWidget& tree = GetNavigation();
            // The search covers nested entries too. If several have the same label, the first one
            // is opened.
            const auto pages = tree.findItems(label, Qt::MatchExactly | Qt::MatchRecursive);
            if (pages.empty())
                throw std::runtime_error(std::string("The navigation lacks the page ") + label);
            tree.setCurrentItem(pages.front());
            Settle();
        }

        /// Pages may have lists of their own, with titles above them.
        QTreeWidget& GetNavigation() const
        {
            const auto trees = GetWidget().findChildren<QTreeWidget*>();
            // The navigation is recognised by its hidden header, so the window must contain a tree
            // without a visible one.
            return **std::ranges::find_if(trees, &QTreeWidget::isHeaderHidden);
        }

        // The searches above all come through here, so none may be used after a successful Close
        // or after Abandon, when the control is gone.
        QWidget& GetWidget() const { return *m_control->GetWindow(); }

        // Counts the clicks on the frame's button, including those from an Enter that the control
        // let through.
        int frameClicks = 0;

    private:
        /// A dialog whose default button reacts to any Enter that isn't handled.
        QDialog m_frame;
        // Declared after its parent, so it is destroyed first and leaves the dialog's list of
        // children. Otherwise the dialog would try to delete it as well.
        QPushButton m_frameButton{"Frame", &m_frame};
        std::unique_ptr<HostedControl> m_control;
    };

    DriverFixture()
    {
        TestMachine();
        // The address of a function in this module leads to the folder where the driver's
        // libraries are expected.
        const auto folder = GetModulePath(reinterpret_cast<const void*>(&TestMachine)).parent_path();
        // Set before the registrations below, so that they go into this test's temporary folder.
        ClassRegistry::Instance().SetFile(m_folder.Path() / "classes");
        for (const char* library : {"libVarnetZorvikQ50.so", CONTROL_LIBRARIES})
            ClassRegistry::RegisterLibrary(folder / library);
        StartInstance();
    }

    /// Replaces the last window with a new one.
    void StartInstance()
    {
        m_instance = CreateInstance(u"DEVICE");
        // Each step needs the one before, and the chain stops at the first that fails. The former
        // instance is destroyed only after the new one has been created.
        EXPECT_TRUE(m_instance->StartNew() && m_instance->SetDeviceType(m_instance->GetDeviceTypes().at(0)) &&
                    m_instance->Configure());
    }

    /// The window of the connected device, with all values read.
    std::unique_ptr<Window> OpenOnlineWindow()
    {
        EXPECT_TRUE(m_instance->Connect(m_channel.Get()));
        auto window = std::make_unique<Window>(*m_instance, OnlineFunction);
        // WaitFor handles events meanwhile, which the reading depends on. If the text doesn't
        // appear in time, the test fails but still gets the window.
        EXPECT_TRUE(WaitFor([&] { return window->HasText("All values have been read from the device."); }));
        return window;
    }

    std::unique_ptr<Instance> CreateInstance(std::u16string_view systemTag) const
    {
        ClassRegistry& registry = ClassRegistry::Instance();
        const Guid classId = registry.FindCategory(IDtm::Category).at(0).classId;
        return std::make_unique<Instance>(m_frame, registry.CreateInstance<IDtm>(classId), systemTag);
    }

    // The order matters: members are destroyed from the last to the first, so the instance goes
    // while its frame, channel, line and device still exist, and the clock outlasts them all.
    FastClock m_clock;
    const FastClock::Hurry m_hurry{m_clock, 10};
    const TemporaryFolder m_folder;
    SimulatedPositioner m_device;
    ObservedPositioner m_line{m_device};
    const ComPtr<FrameHost> m_frame = MakeCom<FrameHost>();
    const ComPtr<HartChannel> m_channel = MakeCom<HartChannel>(m_line);
    std::unique_ptr<Instance> m_instance;
};
