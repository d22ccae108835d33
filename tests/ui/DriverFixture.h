#pragma once

#include "frame/HartChannel.h"
#include "frame/Instance.h"
#include "frame/positioner/SimulatedPositioner.h"
#include "interfaces/HostedWindow.h"
#include "interfaces/fdt/DtmActiveXControl.h"
#include "interfaces/fdt/DtmActiveXInformation.h"
#include "platform/com/ClassRegistry.h"
#include "platform/files/Paths.h"
#include "platform/text/Format.h"
#include "platform/window/QtText.h"
#include "tests/support/FakeHostSystem.h"

#include <QDialog>
#include <QLabel>
#include <QPointer>
#include <QPushButton>
#include <QTest>
#include <QWidget>
#include <gtest/gtest.h>
#include <memory>

/// The driver as it is installed, in a frame with windows.
class DriverFixture : public testing::Test
{
protected:
    /// A user interface of an instance, as the frame holds it.
    class Window
    {
    public:
        Window(Instance& instance, std::int32_t functionId)
        {
            const Text invokeId = Format(u"Function%d", functionId);
            const Text call = Format(u"<FDT xmlns=\"x-schema:DTMFunctionCallSchema.xml\" "
                                     u"xmlns:func=\"x-schema:DTMFunctionsSchema.xml\">"
                                     u"<FDTFunctionCall func:functionId=\"%d\"/></FDT>",
                                     functionId);
            Text classId;
            QWidget* window = nullptr;
            ThrowIfFailed(instance.Get<IDtmActiveXInformation>()->GetActiveXGuid(call, &classId));
            m_control = ClassRegistry::Instance().CreateInstance<IDtmActiveXControl>(Guid::Parse(classId).value());
            ThrowIfFailed(m_control.Query<IHostedWindow>()->CreateIn(&m_frame, &window));
            m_window = window;
            m_frameButton.setDefault(true);
            QObject::connect(&m_frameButton, &QPushButton::clicked, &m_frame, [this] { ++frameClicks; });
            m_frame.resize(760, 460);
            m_window->resize(m_frame.size());
            VariantBool isStarted = VARIANT_FALSE;
            ThrowIfFailed(m_control->Init(invokeId, call, instance.Get<IDtm>().Get(), &isStarted));
            EXPECT_TRUE(IsTrue(isStarted));
            m_frame.show();
            m_frame.activateWindow();
            Settle();
        }
        ~Window()
        {
            EXPECT_TRUE(!m_control || Close());
            Settle();
        }

        /// Handles all that is there, and what follows from it.
        static void Settle() { QTest::qWait(150); }

        /// The field in the row of the label.
        template <typename Field>
        Field& FindField(const char* label) const
        {
            for (const auto* text : m_window->findChildren<QLabel*>()) {
                if (text->isVisible() && text->text() == label) {
                    if (auto* const field = text->parentWidget()->findChild<Field*>())
                        return *field;
                }
            }
            throw std::runtime_error(std::string("The page lacks the field ") + label);
        }
        QPushButton& FindButton(const char* label) const
        {
            for (auto* button : m_window->findChildren<QPushButton*>()) {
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
            VariantBool isReady = VARIANT_FALSE;
            ThrowIfFailed(m_control->PrepareToRelease(&isReady));
            if (!IsTrue(isReady))
                return false;
            delete m_window.data();
            m_control = nullptr;
            return true;
        }

        QWidget& GetWidget() const { return *m_window; }

        int frameClicks = 0;

    private:
        /// A dialog whose default button waits for an Enter that nobody takes.
        QDialog m_frame;
        QPushButton m_frameButton{"Frame", &m_frame};
        ComPtr<IDtmActiveXControl> m_control;
        QPointer<QWidget> m_window;
    };

    explicit DriverFixture(std::initializer_list<const char*> controlLibraries)
    {
        const auto folder = GetModulePath(reinterpret_cast<const void*>(&GetMachine)).parent_path();
        GetMachine();
        ClassRegistry& registry = ClassRegistry::Instance();
        registry.SetFile(m_folder.Path() / "classes");
        ClassRegistry::RegisterLibrary(folder / "libVarnetZorvikQ50.so");
        for (const char* library : controlLibraries)
            ClassRegistry::RegisterLibrary(folder / library);
        m_instance = CreateInstance(u"DEVICE");
        EXPECT_TRUE(m_instance->StartNew() && m_instance->SetDeviceType(m_instance->GetDeviceTypes().at(0)) &&
                    m_instance->Configure());
    }

    std::unique_ptr<Instance> CreateInstance(std::u16string_view systemTag) const
    {
        ClassRegistry& registry = ClassRegistry::Instance();
        const Guid classId = registry.FindCategory(IDtm::Category).at(0).classId;
        return std::make_unique<Instance>(m_frame, registry.CreateInstance<IDtm>(classId), systemTag);
    }

    /// In force to the end of the program: the log stays open so long.
    static FakeHostSystem& GetMachine()
    {
        static FakeHostSystem machine;
        return machine;
    }

    const TemporaryFolder m_folder;
    SimulatedPositioner m_device;
    const ComPtr<FrameHost> m_frame = MakeCom<FrameHost>();
    const ComPtr<HartChannel> m_channel = MakeCom<HartChannel>(m_device);
    std::unique_ptr<Instance> m_instance;
};
