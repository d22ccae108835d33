#include "frame/window/Pictures.h"

#include "frame/window/HostedControl.h"
#include "platform/text/Utf8.h"
#include "platform/threads/Clock.h"
#include "platform/window/QtText.h"

#include <QTreeWidget>
#include <QVBoxLayout>

using namespace std::chrono_literals;

namespace {

constexpr QSize PageSize(1240, 860);

/// The window when it has stopped to change: its values come from the device one after the other.
QImage TakePicture(QWidget& window)
{
    constexpr int MostRounds = 20;
    QImage picture;
    for (int round = 0; round < MostRounds; ++round) {
        GetClock().Sleep(50ms);
        QImage next = window.grab().toImage();
        if (next == picture)
            break;
        picture = std::move(next);
    }
    return picture;
}

/// Pages may come and go when one is opened, so each is looked for anew. Null after the last.
QTreeWidgetItem* FindPage(const QTreeWidget* tree, int index)
{
    return tree ? *(QTreeWidgetItemIterator(const_cast<QTreeWidget*>(tree)) += index) : nullptr;
}

} // namespace

int SavePictures(const Instance& instance, const std::filesystem::path& folder)
{
    int count = 0;
    for (const DeviceFunction& function : instance.GetFunctions()) {
        const Text functionCall = MakeFunctionCall(function.id);
        if (!HostedControl::IsInstalled(instance, functionCall))
            continue;

        const std::filesystem::path pages = folder / ToUtf8(function.name);
        std::filesystem::create_directories(pages);
        QWidget frame;
        frame.resize(PageSize);
        HostedControl control(instance, functionCall, u"Pictures", &frame);
        QVBoxLayout layout(&frame);
        layout.setContentsMargins({});
        layout.addWidget(control.GetWindow());
        frame.show();

        const auto* const tree = frame.findChild<QTreeWidget*>();
        int index = 0;
        do {
            QTreeWidgetItem* const page = FindPage(tree, index);
            if (page)
                page->treeWidget()->setCurrentItem(page);
            const QString title = page ? page->text(0).replace('/', '-') : ToQt(function.name);
            const QString name = QString("%1 %2.png").arg(++index, 2, 10, QChar('0')).arg(title);
            if (TakePicture(frame).save(QString::fromStdString(pages.string()) + "/" + name))
                ++count;
        } while (FindPage(tree, index));
        control.PrepareToClose();
    }
    return count;
}
