#include "ui/common/controls/ImageControl.h"

#include "platform/files/NativePath.h"
#include "platform/files/Paths.h"
#include "platform/window/QtText.h"
#include "runtime/Conversions.h"
#include "ui/common/controls/UIController.h"

#include <QBitmap>
#include <QMouseEvent>
#include <QPainter>

QString FindPicture(std::u16string_view path)
{
    static const char inThisLibrary = 0;
    return ToQt(
        NativePath(IsAbsolutePath(path) ? std::u16string(path) : CombinePath(GetModuleDirectory(&inThisLibrary), path))
            .u16string());
}

namespace {

/// Makes the background transparent unless the picture has transparent parts. The first corner gives its colour.
QPixmap WithoutBackground(const QImage& picture)
{
    QPixmap shown = QPixmap::fromImage(picture);
    if (!picture.isNull() && !picture.hasAlphaChannel())
        shown.setMask(QBitmap::fromImage(picture.createMaskFromColor(picture.pixel(0, 0), Qt::MaskOutColor)));
    return shown;
}

} // namespace

CFdtImageControl::CFdtImageControl(const ControlDescription& description, IApplicationView& view,
                                   IUIController* controller)
    : CFdtControlBase(description, view, controller), m_actionId(description.actionId)
{
    Load(description.imagePath, description.imageSize);
}

void CFdtImageControl::UpdateEnableState()
{
    setEnabled(IsEditable());
}

void CFdtImageControl::Load(std::u16string_view path, QSize size)
{
    m_path = path;
    m_size = size;
    QPixmap picture = WithoutBackground(QImage(FindPicture(path)));
    if (picture.isNull())
        return;
    m_picture = std::move(picture);
    // A picture must fit on its page.
    constexpr QSize largest{350, 400};
    QSize shown = size.isEmpty() ? m_picture.size() : size;
    if (shown.width() > largest.width() || shown.height() > largest.height())
        shown.scale(largest, Qt::KeepAspectRatio);
    resize(shown);
    update();
}

void CFdtImageControl::ApplyData(const ControlData& answer)
{
    try {
        ApplyEnabled(answer);
        m_size = {CConversions::to_long(answer.width.value_or(u"0")),
                  CConversions::to_long(answer.height.value_or(u"0"))};
    } catch (const std::exception&) {
        return;
    }
    if (answer.imagePath && *answer.imagePath != m_path)
        Load(*answer.imagePath, m_size);
}

void CFdtImageControl::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawPixmap(rect(), m_picture);
}

void CFdtImageControl::mouseReleaseEvent(QMouseEvent* event)
{
    if (m_actionId == -1 || !GetController() || event->button() != Qt::LeftButton || AreEventsBlocked())
        return event->ignore();
    CActionEvent action(m_actionId);
    GetController()->HandleEvent(action);
}
