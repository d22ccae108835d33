#include "frame/window/Pictures.h"

#include "frame/window/HostedControl.h"
#include "platform/text/Utf8.h"
#include "platform/threads/Clock.h"

#include <QTreeWidget>
#include <QVBoxLayout>
using namespace std::chrono_literals;

namespace {

constexpr QSize WindowSize(1240, 860);

/// Pages may come and go when one is opened, so each is looked for anew. Null after the last.
QTreeWidgetItem* FindPage(QTreeWidget* tree, int index)
{
    return tree ? *(QTreeWidgetItemIterator(tree) += index) : nullptr;
}

} // namespace

void VisitPages(const Instance& instance, std::chrono::milliseconds timeForPage,
                const std::function<void(const std::string& name, QWidget& window)>& visitor)
{
    for (const DeviceFunction& function : instance.GetFunctions()) {
        const Text functionCall = MakeFunctionCall(function.id);
        if (!HostedControl::IsInstalled(instance, functionCall))
            continue;

        QWidget frame;
        frame.resize(WindowSize);
        HostedControl control(instance, functionCall, u"Pages", &frame);
        QVBoxLayout layout(&frame);
        layout.setContentsMargins({});
        layout.addWidget(control.GetWindow());
        frame.show();
        GetClock().Sleep(500ms); // it looks at the device first

        const std::string functionName = ToUtf8(function.name);
        auto* const tree = frame.findChild<QTreeWidget*>();
        if (!FindPage(tree, 0))
            visitor(functionName, frame);
        for (int index = 0; QTreeWidgetItem* const page = FindPage(tree, index); ++index) {
            const QString title = page->text(0).replace('/', '-');
            tree->setCurrentItem(page);
            GetClock().Sleep(timeForPage);
            visitor(functionName + "/" + QString("%1 ").arg(index + 1, 2, 10, QChar('0')).toStdString() +
                        title.toStdString(),
                    frame);
        }
        control.PrepareToClose();
    }
}

int SavePictures(const Instance& instance, const std::filesystem::path& folder)
{
    int count = 0;
    VisitPages(instance, 300ms, [&](const std::string& name, QWidget& window) {
        const std::filesystem::path file = folder / (name + ".png");
        std::filesystem::create_directories(file.parent_path());
        if (window.grab().save(QString::fromStdString(file.string())))
            ++count;
    });
    return count;
}
